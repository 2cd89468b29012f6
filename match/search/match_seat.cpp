/*
 * Shows one place before a match: the player's nodes and the loading mark are switched against
 * each other, and name, score and head are written for a taken place.
 */
#include "match/search/match_seat.h"

#include "account/user_part.h"
#include "core/content/string_part.h"
#include "engine/elements/text.h"
#include "ui/look/player_name.h"

void MatchSeat::show(const Common::UserBasicInfo* player) {
    for (const char* part : {"Head", "tx_Name", "go_segment"}) root_->at(part).setActive(player);
    root_->at("Load").setActive(!player);
    // A free place keeps its old texts, hidden with their nodes.
    if (!player) return;

    showPlayerName(root_->at("tx_Name").need<engine::Text>(), player->uid() == UserPart::Uid,
                   StringPart::ins().EditText(player->nick_name()));
    root_->at("go_segment/segmentS/tx_segment")
        .need<engine::Text>()
        .setText(std::to_string(player->level_info().exp()));
    head_.LoadInterface(player);
}
