/*
 * Fills a fixed grid of backpack places from the entries that PackagePart keeps. LoadInterface and
 * LoadPropFrame each choose a list of entries, and show rebuilds the grid from it. Each place
 * draws a piece of a prop or of a map and sends its entry on when pressed.
 */
#include "economy/owned/back_pack_panel.h"

#include <string>

#include "core/content/data_manager.h"
#include "economy/owned/map_piece.h"
#include "economy/owned/prop_part.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "ui/look/sprite_manager.h"
#include "ui/touch/util_button.h"

void BackPackPanel::BackItem::Awake() {
    // Only one of the two views is shown at a time, so both buttons lead to the same event.
    for (const char* view : {"prop", "map"})
        Util_Button::Register(gameObject->at(view).need<engine::Button>(), [this] { BtnThisEvent(); });
}

void BackPackPanel::BackItem::Init(const PackagePart::Entry& entry) {
    engine::Node &prop = gameObject->at("prop"), &map = gameObject->at("map");
    // Both views are hidden first, so each early return below leaves an empty place.
    prop.setActive(false);
    map.setActive(false);
    data_ = entry;
    if (!entry) return;

    const Common::PkgContent& content = entry->pkg_content();
    const bool isMap = content.pkg_typ() == Common::PptmapFragement;
    const auto piece = DataManager::GetConfig<Config::data_01_1_Propfragment>(content.kind(), !isMap);
    // A prop piece without a row in the table has no picture to show. A map piece needs no such
    // row; showMapPiece looks it up elsewhere.
    if (!isMap && !piece) return;
    engine::Node& view = isMap ? map : prop;
    view.setActive(true);
    view.at("number/Text").need<engine::Text>().setText(std::to_string(content.amount()));
    engine::Image& icon = view.at("icon").need<engine::Image>();
    if (isMap) return showMapPiece(content.kind(), icon, view.at("icon_f"));
    SpriteManager::GetProp(piece->Prop, icon);
    SpriteManager::GetPropBg(piece->Prop, view.at("bg").need<engine::Image>());
}

BackPackPanel::BackPackPanel(engine::Node& root)
    : list(root.at("ScrollView/Viewport/Content"), &root.at("ScrollView/Viewport/item"), true), root_(root) {
    list.setView = {.paddingleft = 12,
                    .paddingtop = 45,
                    .paddingbottom = 95,
                    .spacing = {12, 12},
                    .ConstrainCout = PackagePart::PackLineNumber};
}

void BackPackPanel::show(const std::vector<PackagePart::Entry>& entries) {
    list.Clear();
    // The grid has PackNumber places however few entries there are: with 3 entries the first three
    // places are filled and the rest get null, which draws them empty.
    for (std::size_t place = 0; place < PackagePart::PackNumber; ++place)
        list.Add()->Init(place < entries.size() ? entries[place] : nullptr);
}

void BackPackPanel::LoadInterface() {
    std::vector<PackagePart::Entry> entries;
    // The list can hold entries with an amount of 0, and these take no place.
    for (const auto& entry : PackagePart::ins().PackList)
        if (entry->pkg_content().amount() > 0) entries.push_back(entry);
    show(entries);
}

void BackPackPanel::LoadPropFrame() {
    std::vector<PackagePart::Entry> entries;
    // Goes through the table of pieces and not through PackList, so the places follow the order of
    // the table.
    for (const auto& piece : DataManager::GetConfigs<Config::data_01_1_Propfragment>()) {
        const PackagePart::Entry owned = PackagePart::ins().LookPackgeInfo(piece->ID);
        const PropData* prop = PropPart::ins().GetProp(piece->Prop);
        if (owned && owned->pkg_content().amount() > 0) {
            entries.push_back(owned);
        } else if (prop && !prop->lockup) {
            // Made for display only and not added to PackList. Its id and amount keep the protobuf
            // default of 0, so the place shows 0 and a press sends an entry that the server does
            // not know.
            const auto none = std::make_shared<Props::PersonalPkgBase>();
            none->mutable_pkg_content()->set_pkg_typ(Common::PptpropPieces);
            none->mutable_pkg_content()->set_kind(piece->ID);
            entries.push_back(none);
        }
    }
    show(entries);
}
