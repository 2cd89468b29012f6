/*
 * Declares the client's implementation of the interface that the match logic calls. The longer
 * answers are in the source file; the short ones here go straight to GuidePart for the tutorial
 * and the hints, and to ChatPart for the moods of the robots. The class has no fields, so the
 * state it works on lives in the parts it calls.
 */
#pragma once

#include "board/session/match_link.h"
#include "match/guide/guide_part.h"
#include "match/guide/novice_hints.h"
#include "match/play/chat_part.h"

/// What a running match gets from the rest of the client: the game server, the user, the scenes.
class ClientMatchLink : public Game::match_link {
  public:
    std::int64_t Uid() const override;
    bool locked(int id) const override;
    std::optional<int> prop_cost(GameCommon::PropsKind kind) const override;

    bool has_room() const override;
    void enter_room(std::function<void(const Room::EnterRoomRsp& reply)> finish) override;
    void exit_room() override;
    void SendGameMsg(GameCommon::Match3SEL command, const google::protobuf::Message& message) override;

    void entering() override;
    void entered() override;
    void refused() override;
    void join_voices() override;
    void seated(const std::vector<VexMatch3::PlayerInfo>& list) override;
    bool take_new_match() override;
    void match_over() override;
    void show_result(const VexMatch3::GameOverRsp& result) override;

    bool tutorial() const override { return GuidePart::game_init; }

    // CanPlay is false while game_init is set, so a match that counts as tutorial is refused hints
    // here.
    bool can_show_hint() const override { return GuidePart::CanPlay(); }
    void show_hint(const Game::hint& hint) override { showHint(hint); }
    void hide_hint() override;
    void run_in_background(std::function<void()> job) override;

    void prop_used(GameCommon::PropsKind) override;

    // For these three ChatPart decides whether a robot shows anything; a match without robots
    // stays quiet.
    void match_started() override { ChatPart::ins().matchStarted(); }
    void big_move(std::int64_t uid) override { ChatPart::ins().bigMove(uid); }
    void last_move(std::int64_t uid) override { ChatPart::ins().lastMove(uid); }
};
