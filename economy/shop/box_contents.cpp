#include "economy/shop/box_contents.h"

#include <iterator>
#include <map>

#include "engine/elements/controls.h"
#include "engine/elements/image.h"
#include "ui/look/sprite_manager.h"
#include "ui/touch/util_button.h"

namespace {

/// The grades from common to legendary: their names in the template, and a booster of their colour.
constexpr struct {
    const char* mark;
    int booster;
} grades[] = {{"prop/tong", 101}, {"prop/yin", 104}, {"prop/jin", 106}, {"prop/zi", 200}};

/// Boosters of the grades from the first to the last; a map piece when there are none.
struct Contents {
    int first, last;
};
const std::map<int, Contents> boxes{{1013, {0, 0}}, {1014, {1, 1}}, {1015, {0, 2}},
                                    {1016, {2, 3}}, {1025, {2, 3}}, {1026, {-1, -1}}};

}  // namespace

BoxContents::BoxContents(engine::Node& dialog)
    : dialog_(dialog), list_(dialog.at("view"), &dialog.at("item"), nullptr) {
    Util_Button::Register(dialog.at("close").need<engine::Button>(), [this] { dialog_->setActive(false); });
}

void BoxContents::Open(int box) {
    list_.Clear();
    if (const auto known = boxes.find(box); known != boxes.end())
        for (int grade = known->second.first; grade <= known->second.last; ++grade) list_.Add()->Init(grade);
    dialog_->setActive(true);
}

void BoxContents::Content::Init(int grade) {
    const bool isBooster = grade >= 0;
    gameObject->at("map").setActive(!isBooster);
    gameObject->at("prop").setActive(isBooster);
    for (int i = 0; i < static_cast<int>(std::size(grades)); ++i) gameObject->at(grades[i].mark).setActive(i == grade);
    if (isBooster) SpriteManager::GetPropBg(grades[grade].booster, gameObject->at("prop").need<engine::Image>());
}
