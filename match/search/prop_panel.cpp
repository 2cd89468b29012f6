/*
 * Shows the props as cards in four lists, one per grade, inside one scrolling page. What a card
 * reports ends in GetItemEvent, which notes the prop's id and then marks, describes, buys or plays
 * it. The ids in propid and taken_ outlive the cards, so BuildView can throw all cards away and
 * put the marks back afterwards.
 */
#include "match/search/prop_panel.h"

#include <utility>

#include "core/content/text_manage.h"
#include "core/hub/native_bridge.h"
#include "core/tools/loger.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "ui/look/sprite_manager.h"
#include "ui/touch/util_button.h"

namespace {

const std::string Content = "PropMenu/ScrollView/Content";

}  // namespace

PropPanel::PropPanel(engine::Node& root, const Margins& margins, std::function<void(int)> play)
    : root_(root), play_(std::move(play)), manageView(root.at(Content)), buying_(root.at("BuyMenu")) {
    Loger::Debug("=============PropPanel1");
    for (std::size_t grade = 0; grade < lists_.size(); ++grade) {
        // The index picks the node, Content0 to Content3, and is the same one that Grade and
        // BuildView use.
        lists_[grade] = std::make_unique<List>(root.at(Content + "/Content" + std::to_string(grade)),
                                               &root.at("PropMenu/ScrollView/item"), false);
        lists_[grade]->setView = {.paddingleft = 30,
                                  .paddingright = 30,
                                  .paddingtop = margins.cards,
                                  .paddingbottom = 25,
                                  .spacing = {30, 60},
                                  .ConstrainCout = 3};
        // Holds this, so the panel must stay at its address while the lists live. An id that is no
        // integer arrives as 0, which propid takes for none.
        lists_[grade]->itemAction = [this](const std::string& event, const engine::Data& id) {
            GetItemEvent(event, static_cast<int>(id.integer().value_or(0)));
        };
    }
    manageView.setView = {.paddingtop = margins.top, .paddingbottom = 30, .spacing = {30, 40}};
    manageView.Init();
    Util_Button::Register(root.at("DescribeMenu/bg/close").need<engine::Button>(),
                          [dialog = engine::Ref(root.at("DescribeMenu"))] { dialog->setActive(false); });
    Loger::Debug("========PropPanel2");
}

void PropPanel::BuildView() {
    nyFramework::nyNative::LogToNative("创建道具！！！！");
    const PropInfo& props = PropPart::ins().propInfo;
    // In the order of Grade; list() would otherwise hand out the wrong cards.
    const std::vector<PropData>* const grades[] = {&props.prop_tong_list, &props.prop_yin_list, &props.prop_jin_list,
                                                   &props.prop_zi_list};
    for (std::size_t grade = 0; grade < lists_.size(); ++grade) {
        lists_[grade]->Clear();
        for (const PropData& prop : *grades[grade]) lists_[grade]->Add()->Init(prop);
    }
    Loger::Debug("========= view.manageView.SetViewMethod");
    manageView.SetViewMethod();
    // A known id goes to all lists, as its grade is not looked up. The free prop is sought among
    // the Tong cards alone, and propid stays 0 here.
    if (propid != 0)
        tellAll(PropItem::Chosen, propid);
    else
        list(Tong).ToItemEvent(PropItem::Chosen, PropPart::ins().IdlePropId);
    tellAll(PropItem::Taken, taken_);
}

void PropPanel::ChangePropState(int id) {
    nyFramework::nyNative::LogToNative("更新道具！！！！");
    tellAll(PropItem::Changed, id);
}

void PropPanel::tellAll(const char* event, int id) {
    for (const auto& list : lists_) list->ToItemEvent(event, id);
}

void PropPanel::GetItemEvent(const std::string& event, int id) {
    // Noted for each event, so a prop that was only looked at or opened for buying is also the one
    // that the next BuildView marks.
    propid = id;
    if (event == PropItem::Chosen) tellAll(PropItem::Chosen, id);
    if (event == PropItem::Details) describe(id);
    if (event == PropItem::Buy) {
        Loger::Debug("购买道具！" + std::to_string(id));
        buying_.Open(id);
    }
    if (event == PropItem::Play) play_(id);
}

void PropPanel::choose(int id) {
    taken_ = id;
    tellAll(PropItem::Taken, id);
    // Goes through GetItemEvent rather than tellAll, so that propid follows too and a later
    // BuildView keeps the choice.
    GetItemEvent(PropItem::Chosen, id);
}

void PropPanel::describe(int id) {
    const auto prop = DataManager::GetConfig<Config::data_01_Prop>(id);
    // Without a config the dialog is left as it was.
    if (!prop) return;
    root_->at("DescribeMenu").setActive(true);
    root_->at("DescribeMenu/bg/Text").need<engine::Text>().setText(TextManaage::GetTextInfo(prop->Des));
    SpriteManager::GetPropBg(id, root_->at("DescribeMenu/bg/propbg").need<engine::Image>());
    SpriteManager::GetProp(id, root_->at("DescribeMenu/bg/propbg/icon").need<engine::Image>());
}
