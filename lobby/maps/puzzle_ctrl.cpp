/*
 * Runs the puzzle of one map. LoadPuzzle hands piece i of the map to place i, and a tap on a
 * place's button asks MapPart to use the piece. Once that is granted, the piece falls, the board
 * moves with it, and SetMapFull checks afterwards whether the map is complete. All delayed steps
 * hang on this panel, so loading a puzzle cancels those of the one before.
 */
#include "lobby/maps/puzzle_ctrl.h"

#include "core/content/data_manager.h"
#include "core/content/text_manage.h"
#include "core/tools/loger.h"
#include "engine/elements/text.h"
#include "ui/look/ny_spineer.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"

using nyFramework::ny_update;

namespace HotFixProject::Controller {
namespace {

constexpr const char *Board = "puzzleview", *Ribbon = "puzzleview/ny_sp";
/// The board's own move; at its end everything lies in its place.
constexpr const char* Complete = "p_all";
constexpr float FallSeconds = 1, RibbonAfter = .3f, RibbonSeconds = 1.8f;

}  // namespace

void PuzzleCtrl::open(int map) {
    Manager::UIManager::Instance().Open<PuzzleCtrl>();
    // The message needs the opened panel: Open first shows the last map again, then this one
    // replaces it.
    Manager::UIManager::Instance().OnMessage<PuzzleCtrl>(Map, map);
}

void PuzzleCtrl::Init() {
    Util_Button::Register(control<engine::Button>("return"), [this] { Close(); });
    engine::Node& view = child(Board);
    // The buttons decide how many places there are, and the other two kinds of node must have as
    // many.
    for (std::size_t i = 0; i < view.at("buttonlist").children().size(); ++i) {
        places_.push_back(std::make_unique<PuzzlePlace>(view, i));
        Util_Button::Register(places_[i]->button().need<engine::Button>(), [this, i] { Unlock(i); });
    }
    // Only the buttons are redrawn, so a change in the backpack doesn't interrupt a falling piece.
    AddPartListner(PartEvent::CHANGE_PACKAGE, [this] {
        for (const auto& place : places_) place->showButton();
    });
}

void PuzzleCtrl::Open() {
    ClosableCtrl::Open();
    LoadPuzzle(item);
}

void PuzzleCtrl::OnMessage(int msgId, const engine::Data& msg) {
    if (msgId == Map) LoadPuzzle(MapPart::ins().GetMapItem(static_cast<int>(msg.integer().value_or(0))));
}

void PuzzleCtrl::LoadPuzzle(const MapPart::Map& map) {
    item = map;
    ny_update::ClearLater(*this);
    // Starting at the end of the move puts right whatever an interrupted one has left out of
    // place.
    ny_animator(child(Board)).Play(Complete, 0, 1);
    child(Ribbon).setActive(false);
    for (std::size_t i = 0; i < places_.size(); ++i) {
        const bool has = map && i < static_cast<std::size_t>(map->user_fragment_size());
        // The pointer to the piece shares ownership of the whole map, so the piece stays valid for
        // as long as a place holds it. Places beyond the map's pieces get none.
        places_[i]->show(has ? PuzzlePlace::Piece(map, map->mutable_user_fragment(static_cast<int>(i))) : nullptr);
    }
    const auto row = map ? DataManager::GetConfig<Config::data_15_map>(map->map_id()) : nullptr;
    if (row) TextManaage::SetTextInfo(row->Des, control<engine::Text>("title/Text"));
}

void PuzzleCtrl::Unlock(std::size_t place) {
    // Holding the map while the request runs makes the later comparison of pointers reliable, as
    // no other map can take its address.
    const MapPart::Map map = item;
    const auto answered = [this, place, map, view = gameObject](bool placed) {
        // Another map may be on the board by now.
        if (!view || item != map) return;
        // Nobody has answered: the maps have been loaded again.
        if (!placed && MapPart::ins().GetMapItem(map->map_id()) != map)
            return LoadPuzzle(MapPart::ins().GetMapItem(map->map_id()));
        if (!placed) return;
        places_[place]->fall();
        // Places count from 0 and the moves from 1, so place 0 plays "p_1".
        const std::string move = "p_" + std::to_string(place + 1);
        Loger::Debug("plyername:" + move);
        ny_animator(child(Board)).Play(move);
        // One celebration, after the last piece of those that fall.
        ny_update::ClearLater(*this);
        ny_update::doLater(
            *this, [this] { SetMapFull(); }, FallSeconds);
    };
    MapPart::ins().UseMapFrament(map->map_id(), places_[place]->piece()->id(), answered);
}

void PuzzleCtrl::SetMapFull() {
    if (!MapPart::ins().GetMapSate(item->map_id())) return;
    ny_animator(child(Board)).Play(Complete);
    // The ribbon appears 0.3 seconds after the board starts to move and goes 1.8 seconds later,
    // 2.1 in all.
    ny_update::doLater(
        *this,
        [this] {
            child(Ribbon).setActive(true);
            ny_spineer::Play(child(Ribbon), "01");
            ny_update::doLater(
                *this, [this] { child(Ribbon).setActive(false); }, RibbonSeconds);
        },
        RibbonAfter);
}

}  // namespace HotFixProject::Controller
