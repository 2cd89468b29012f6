#include <gtest/gtest.h>

#include "localserver/players/notices.h"
#include "localserver/players/rewards.h"
#include "protocol/socket/sys_classify_user_info_update.pb.h"
#include "tests/support/players.h"
#include "tests/support/tones.h"

namespace {

class VoicesInAMatch : public testing::Test {
  protected:
    VoicesInAMatch() {
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIOFILE", "/dev/null", 1);
    }
    ~VoicesInAMatch() override { setenv("SDL_AUDIODRIVER", "dummy", 1); }

    Players::Player& join(const std::string& name, int tone) {
        Players::Player& player =
            players.add(name, {"--microphone", toneFile(folder, tone), "--speaker", folder.path / name});
        EXPECT_TRUE(players.await([&] { return (player.uid = std::stoll(player.ask("uid"))) != 0; }));
        // Early enough for him to have all skills when he comes to the lobby.
        const std::lock_guard lock(players.server->world().mutex);
        localserver::RewardList given;
        localserver::reward(players.server->world(), player.uid, localserver::stars, 20, given);
        return player;
    }
    bool hears(const char* name, int tone) const { return strengthIn(folder.path / name, tone) > .1; }
    const Players::Player& onTurn() {
        const Players::Player* found = nullptr;
        EXPECT_TRUE(players.await([&] {
            for (const auto& player : players.all)
                if (player.ask("turn") == "own") found = &player;
            return found != nullptr;
        }));
        return *found;
    }
    int entriesOf(const Players::Player& player) const {
        const std::string log = players.readLog(player), reply = "<<<< KRoomEnterRsp";
        int count = 0;
        for (std::size_t at = 0; (at = log.find(reply, at)) != log.npos; ++at) ++count;
        return count;
    }

    const TempFolder folder{"tones"};
    Players players;
};

TEST_F(VoicesInAMatch, AreHeardWhileTheirSeatsAreOpen) {
    const Players::Player &anna = join("anna", 440), &ben = join("ben", 1000);
    for (const auto& player : players.all) ASSERT_TRUE(players.awaitAnswer(player, "scene", "scene_main"));
    for (const auto& player : players.all) ASSERT_EQ(player.ask("find-match 2"), "ok");
    for (const auto& player : players.all)
        ASSERT_TRUE(players.await([&] { return !player.ask("match").empty(); })) << player.name;

    // The own seat is closed until its player opens it, and the phone asks him the first time.
    EXPECT_FALSE(hears("ben", 440) || hears("anna", 1000));
    for (const auto& player : players.all) {
        ASSERT_EQ(player.ask("click topUI/player1/btn_talk"), "ok");
        ASSERT_TRUE(players.awaitAnswer(player, "shown PhoneSheet/card/button0", "yes"));
        ASSERT_EQ(player.ask("key Return"), "ok");
    }
    const auto bothHear = [&] { return hears("ben", 440) && hears("anna", 1000); };
    EXPECT_TRUE(players.await(bothHear));
    EXPECT_FALSE(hears("anna", 440) || hears("ben", 1000)) << "nobody hears himself";

    // Who has new tiles laid compares his board with the server's first.
    const Players::Player& player = onTurn();
    ASSERT_EQ(player.ask("click bottom/Tools/tools_01/2"), "ok");
    ASSERT_TRUE(players.await([&] { return entriesOf(player) == 2; }));
    // What was heard until now says nothing.
    for (const char* name : {"anna", "ben"}) std::filesystem::resize_file(folder.path / name, 0);
    EXPECT_TRUE(players.await(bothHear, 20));

    ASSERT_EQ(anna.ask("click topUI/player1/btn_talk"), "ok");
    EXPECT_TRUE(players.await([&] { return !hears("ben", 440) && hears("anna", 1000); }));

    // He signs in on another device.
    {
        using namespace Proto;
        const std::lock_guard lock(players.server->world().mutex);
        localserver::notify(players.server->world(), ben.uid, SysNotify::UserInfoUpdateNty,
                            SysClassifyUserInfoUpdate::UiucAccount, SysNotify::SingleSysNotify());
    }
    ASSERT_TRUE(players.awaitAnswer(ben, "shown ForbidPanel", "yes"));
    ben.ask("pause");
    ben.ask("resume");
    EXPECT_TRUE(players.await([&] { return !hears("anna", 1000); }, 20));
    EXPECT_FALSE(players.await([&] { return hears("anna", 1000); }, 3)) << "nothing wakes him up";
}

}  // namespace
