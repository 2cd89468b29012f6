/*
 * Plays a short scene over a match that a search has just found: the seats and the card between
 * them are filled, then moved aside, and the panel hides itself. Show reads the players and
 * isMatch from MatchPart, so both have to be set before. moveAside holds the movement alone, for
 * any distance and time.
 */
#include "match/search/match_panel.h"

#include <memory>
#include <utility>

#include "core/hub/frame_hub.h"
#include "engine/elements/image.h"
#include "match/search/match_part.h"
#include "match/search/match_seat.h"
#include "ui/look/ny_spineer.h"
#include "ui/look/sprite_manager.h"
#include "ui/look/tweens.h"

using nyFramework::ny_update;

void MatchPanel::Show(engine::Node& root) {
    constexpr float ShownSeconds = 1, SlideSeconds = .6f, SlideWay = 1000;
    const MatchPart& match = MatchPart::ins();
    // LoadScence sets isMatch and UpdateRome clears it, so a player who comes back into a running
    // match does not see this.
    const bool shown = match.isMatch && match.gamePlayType != Common::GptInvitation;
    root.setActive(shown);
    if (!shown) return;

    const std::vector<const Common::UserBasicInfo*> players = match.seatedPlayers();
    const auto& places = root.at("Plyer").children();
    for (std::size_t i = 0; i < places.size(); ++i) {
        places[i]->setActive(i < players.size());
        if (i < players.size()) MatchSeat(*places[i]).show(players[i]);
    }
    engine::Node& card = root.at("introduc");
    // After a short search its picture may not be there: an empty card is no sight.
    card.setActive(false);
    SpriteManager::GetMatchTex(match.Introducid, card.at("icon").need<engine::Image>(), [shown = engine::Ref(card)] {
        if (shown) shown->setActive(true);
    });
    moveAside(root, SlideWay, SlideSeconds, [](float v) { return v * v; });
    ny_update::doLater(
        root,
        [panel = engine::Ref(root)] {
            if (panel) panel->setActive(false);
        },
        ShownSeconds);
}

void MatchPanel::moveAside(engine::Node& root, float cardWay, float cardSeconds, std::function<float(float)> curve) {
    ny_spineer(root.at("VS")).Play("02");
    ny_animator(root.at("Plyer")).Play("load");
    engine::Node& card = root.at("introduc");
    const auto slide = std::make_shared<tweenPosY>(card, cardSeconds);
    if (curve) slide->Curve = std::move(curve);
    // The way counts from where the card stands now: from y = 0, a way of 1000 takes it to -1000.
    slide->MoveTo(card.localPosition().y - cardWay);
}
