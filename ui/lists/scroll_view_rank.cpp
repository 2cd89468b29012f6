/*
 * Stacks sections of differing size along one axis and lets them be dragged as a whole. Init, Add
 * and Remove change only the order held in ItemList; nothing moves on screen until SetViewMethod
 * is called, which stops the drag, sizes the content and then places the sections. The drag limits
 * are read from the content's size.
 */
#include "ui/lists/scroll_view_rank.h"

#include <algorithm>

ScrollView_Rank::ScrollView_Rank(engine::Node& content) : content_(content), viewport_(content.parent()) {
    const auto limits = [this] { return ListDrag::Limits{0, GetDistance()}; };
    drag_ = std::make_unique<ListDrag>(ListDrag::Options{
        .moved = content_, .viewport = viewport_, .vertical = [this] { return setView.Horizontal; }, .limits = limits});
}

void ScrollView_Rank::Init() {
    // Appends without a check for duplicates, unlike Add, so it belongs before any Add of the same
    // children.
    for (const auto& child : content_->children()) ItemList.emplace_back(child.get());
}

void ScrollView_Rank::Add(engine::Node& section, int index) {
    const engine::Ref<engine::Node> added = section;
    if (std::find(ItemList.begin(), ItemList.end(), added) != ItemList.end()) return;
    const int count = static_cast<int>(ItemList.size());
    // An index beyond the end also means last.
    ItemList.insert(ItemList.begin() + (index < 0 ? count : std::min(index, count)), added);
}

void ScrollView_Rank::Remove(engine::Node& section) {
    std::erase(ItemList, engine::Ref<engine::Node>(section));
}

void ScrollView_Rank::SetViewMethod() {
    drag_->stop();
    // Null references must go first, since room reads the size of every section.
    std::erase(ItemList, nullptr);
    const bool down = setView.Horizontal;
    const auto room = [&](const engine::Ref<engine::Node>& section) {
        return down ? section->size().y + setView.spacing.y : section->size().x + setView.spacing.x;
    };
    // The size first: sections that do not hang from the content's start would move with it.
    float cursor = down ? setView.paddingtop : setView.paddingleft, end = cursor;
    // With a top padding of 10, a gap of 5 and heights of 100 and 50, end becomes 170, which
    // includes a gap after the last section. The sections then go to -10 and -115.
    for (const engine::Ref<engine::Node>& section : ItemList) end += room(section);
    const engine::Vec2 now = content_->size();
    content_->setSize(down ? engine::Vec2{now.x, end + setView.paddingbottom}
                           : engine::Vec2{end + setView.paddingright, now.y});
    for (const engine::Ref<engine::Node>& section : ItemList) {
        section->setLocalPosition(down ? engine::Vec2{setView.paddingleft, -cursor}
                                       : engine::Vec2{cursor, -setView.paddingtop});
        cursor += room(section);
    }
}

float ScrollView_Rank::GetDistance() const {
    const engine::Vec2 more = content_->size() - viewport_->size();
    return setView.Horizontal ? more.y : more.x;
}
