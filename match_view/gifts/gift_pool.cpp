/*
 * Keeps gifts and value labels for reuse and joins a gift's flight to what it brings both players.
 * PlayGift looks up the gift's row, takes an idle object or clones a template, and shows the
 * values once it arrives. all_ and values_ own the objects, while uslist and valueislist point to
 * those that are idle.
 */
#include "match_view/gifts/gift_pool.h"

#include <algorithm>

#include "core/content/config_rows.h"
#include "core/content/data_manager.h"
#include "core/tools/loger.h"

namespace Game {
namespace {

engine::Node& copyInto(const engine::Node& original, engine::Node& parent) {
    const engine::Ref<engine::Node> copy = original.clone();
    copy->setParent(&parent);
    return *copy;
}

}  // namespace

gift_pool::gift_pool(engine::Node& root)
    : gifts_(root.at("gifts")),
      value_(root.at("value")),
      giftpool_(root.at("giftpool")),
      valuepool_(root.at("valuepool")) {}

gift_base* gift_pool::CreateGift(int id) {
    // An idle gift fits only its own kind, since clips and skeleton belong to the template it was
    // copied from.
    const auto idle = std::ranges::find(uslist, id, [](const gift_base* gift) { return gift->kind().id; });
    if (idle != uslist.end()) {
        gift_base* gift = *idle;
        uslist.erase(idle);
        return gift;
    }
    const gift_kind* kind = gift_base::kindOf(id);
    const engine::Node* original = kind ? gifts_->find(kind->name) : nullptr;
    // An unknown id or a missing template gives null, and PlayGift then shows nothing.
    if (!original) return nullptr;
    // It is cleared before it is listed as idle, so the next flight starts from a hidden object
    // without running timers.
    all_.push_back(std::make_unique<gift_base>(*kind, copyInto(*original, *giftpool_), [this](gift_base& gift) {
        gift.Clear();
        uslist.push_back(&gift);
        Loger::Debug("动画已经播放完毕：" + std::to_string(gift.kind().id));
    }));
    return all_.back().get();
}

void gift_pool::PlayGift(int id, const engine::Node* from, const engine::Node& to, std::function<void()> cheer) {
    const auto row = DataManager::GetConfig<Config::data_14_gamegift>(id);
    gift_base* gift = row ? CreateGift(id) : nullptr;
    if (!gift) return;
    // The dolls are held as references, because one may be gone before the gift lands; ShowValue
    // skips an empty one.
    gift->PlayGift(from, to, [=, this, sender = engine::Ref(from), receiver = engine::Ref(to)] {
        if (gift->kind().cheers && cheer) cheer();
        ShowValue(sender, row->wealth, ValueItem::Mark::wealth);
        ShowValue(receiver, row->charm, ValueItem::Mark::charm);
    });
}

void gift_pool::ShowValue(const engine::Ref<const engine::Node>& doll, std::int64_t value, ValueItem::Mark mark) {
    if (!doll) return;
    if (valueislist.empty()) {
        values_.push_back(std::make_unique<ValueItem>(copyInto(*value_, *valuepool_)));
        valueislist.push_back(values_.back().get());
    }
    ValueItem* item = valueislist.back();
    valueislist.pop_back();
    item->Init(*doll, value, mark, [this, item] { valueislist.push_back(item); });
}

// The idle list is emptied before all gifts are put in. Otherwise one that was idle already would
// stand there twice, and two flights would share one object.
void gift_pool::Clear() {
    uslist.clear();
    for (const auto& gift : all_) {
        gift->Clear();
        uslist.push_back(gift.get());
    }
}

}  // namespace Game
