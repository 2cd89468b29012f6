#pragma once

#include <gtest/gtest.h>

#include <deque>
#include <memory>
#include <set>

#include "board/session/game_part.h"
#include "core/hub/frame_hub.h"
#include "localserver/match/match.h"
#include "tests/support/random_player.h"

namespace Game {

// This client's session against the server's match, robots in the other seats. Both live in one stepped time, and what
// they say to each other takes a moment.
class Duel : public match_link {
  public:
    static constexpr float frame = 0.05f;
    static constexpr std::int64_t own_uid = 100;

    struct Setup {
        int players = 2;
        int seat = 0;  // of the client, in the server's order
        bool new_match = true;
        std::int64_t latency = 40;           // milliseconds, each way
        std::optional<PropsKind> prop = {};  // of everybody, charged; otherwise each has another one
    };

    Duel(std::int64_t seed, Setup setup);
    ~Duel() override;

    // One frame of the client and of the server.
    void step();
    void run(float seconds);
    // The server's time goes on, the client draws no frame.
    void freeze(float seconds);
    // Until it is this client's turn and he has made a move.
    void swapOnce();
    // Lets the client play whenever he may, as people do, until the match is over.
    void play();
    // One look of the player at his board: mostly he does something.
    void act();

    bool quiet() const;
    std::string difference() const;

    localserver::Match& match() { return *match_; }
    std::int64_t now = 1000;
    int entered_count = 0;
    int asked_count = 0;   // the server, to let him in
    int lost_answers = 0;  // so many more of its answers to that do not come
    int seated_count = 0;
    int refused_count = 0;
    int hints = 0;
    bool room = true;
    bool in_tutorial = false;
    bool deaf = false;  // drops what the server sends
    std::int64_t extra_delay = 0;
    std::optional<std::int32_t> countdown;  // told instead of the server's when the room is entered
    std::vector<GameCommon::Match3SEL> sent;
    std::set<GameCommon::PropsKind> used_props;  // by this client, and heard of
    VexMatch3::GameOverRsp result;
    std::vector<std::pair<std::int64_t, std::string>> remarks;  // whose moves robots may react to, and why

    std::int64_t Uid() const override { return own_uid; }
    bool locked(int) const override { return false; }
    std::optional<int> prop_cost(GameCommon::PropsKind) const override { return 6; }
    bool has_room() const override { return room; }
    void enter_room(std::function<void(const Room::EnterRoomRsp&)> finish) override;
    void exit_room() override {}
    void SendGameMsg(GameCommon::Match3SEL command, const google::protobuf::Message& message) override;
    void entering() override { ++entered_count; }
    void entered() override {}
    void refused() override { ++refused_count; }
    void seated(const std::vector<VexMatch3::PlayerInfo>&) override { ++seated_count; }
    bool take_new_match() override { return std::exchange(setup_.new_match, false); }
    void prop_used(GameCommon::PropsKind kind) override { used_props.insert(kind); }
    void match_over() override { room = false; }
    void show_result(const VexMatch3::GameOverRsp& shown) override { result = shown; }
    bool tutorial() const override { return in_tutorial; }
    bool can_show_hint() const override { return true; }
    void show_hint(const hint&) override { ++hints; }
    void hide_hint() override {}
    void run_in_background(std::function<void()> job) override { job(); }
    void match_started() override {}
    void big_move(std::int64_t uid) override { remarks.push_back({uid, "big"}); }
    void last_move(std::int64_t uid) override { remarks.push_back({uid, "last"}); }

  private:
    struct Letter {
        std::int64_t due;
        std::function<void()> open;
    };

    void post(std::deque<Letter>& way, std::function<void()> open);
    void deliver(std::deque<Letter>& way);
    void hear(const GameCommon::GameSrvMessage& message);

    Setup setup_;
    RandomPlayer player_;
    std::unique_ptr<localserver::Match> match_;
    std::deque<Letter> to_server_;
    std::deque<Letter> to_client_;
    std::int64_t quiet_since_ = 0;
};

}  // namespace Game
