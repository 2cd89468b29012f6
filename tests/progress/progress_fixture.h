/*
 * Sets up a player, his tables and a server with prepared replies, so that the progress tests can
 * load a season and read back what happened. The constructor has season 1 asked for once and then
 * empties heard, so a test begins without notes. Later inSeason changes the server's answer, and
 * startSeason or SeasonPart's own asking brings it to the client.
 */
#pragma once

#include "account/account_link.h"
#include "account/user_part.h"
#include "core/content/data_manager.h"
#include "core/hub/part_mgr.h"
#include "net/rpc/grpc_client_thread.h"
#include "progress/season_part.h"
#include "progress/segment_part.h"
#include "progress/unlock_part.h"
#include "protocol/account/season.pb.h"
#include "tests/support/client.h"
#include "tests/support/content_fixture.h"
#include "tests/support/told_server.h"

/// A player with small tables of his own, a server that says what a test tells it, and a note of all that happens.
class ProgressTest : public ContentTest, public IPartListener {
  protected:
    ProgressTest() {
        table("02_Segment", R"({"ID": 0}, {"ID": 1, "Exp": 30}, {"ID": 2, "Exp": 90}, {"ID": 3, "Exp": 180})");
        table("02_1_SegmentRewrad", R"({"ID": 1, "Exp": 30, "reward": [{"value": [1, 300]}, {"value": [4, 2]}]},
            {"ID": 7, "Exp": 90}, {"ID": 2, "Exp": 90}, {"ID": 3, "Exp": 180})");
        table("13_SeasonReward", R"({"ID": 1}, {"ID": 2}, {"ID": 3})");

        GrpcClientThread::rest = 1;
        askServer(server.port());
        AccountLink::instance().toast = [this](int text) { note("toast" + std::to_string(text)); };
        AccountLink::instance().toastOfCode = [this](int code) { note("code" + std::to_string(code)); };
        UserPart::Uid = 7;
        UserPart::userinfo = std::make_shared<Common::UserInfo>();
        // Of all events only these three get into heard.
        for (const PartEvent event :
             {PartEvent::CHANGE_SEASON, PartEvent::CHANGE_SEGMENT_HIGHEST, PartEvent::CHANGE_SEGMENTREWORD})
            PartMgr::AddListener(*this, event);
        inSeason(1, 0);
        startSeason(false);
        heard.clear();
    }
    // The toasts hold this fixture, so they are dropped before it goes; a later one would call
    // into a destroyed object.
    ~ProgressTest() override { AccountLink::instance() = {}; }

    void OnPartEvent(PartEvent event, const engine::Data&) override { note(std::string(eventName(event))); }
    // Each note ends in a space, so the expected texts do too.
    void note(const std::string& what) { heard += what + " "; }

    // The rows come without their outer brackets; these are added here, and the table is loaded at
    // once.
    static void table(const std::string& name, const std::string& rows) {
        DataManager::save_file(name + ".txt", "1", R"({"value": [)" + rows + "]}");
        DataManager::load_file(name + ".txt");
    }
    /// What the server knows of the player's season.
    void inSeason(int id, int highestExp) {
        Season::GetGameSeasonRcdRsp reply;
        reply.mutable_season_record()->set_season_id(id);
        reply.mutable_season_record()->set_latest_highest_exp(highestExp);
        server.put("GetGameSeasonRcd", reply);
    }
    /// Loads it; `endKnown`: the server also tells when the season ends.
    bool startSeason(bool endKnown = true) {
        // Without an answer to this call the load reports failure, even though the server has the
        // season's record.
        if (endKnown)
            server.put("UserGetLatestGameSeason", Season::GetLatestGameSeasonRsp());
        else
            server.take("UserGetLatestGameSeason");
        int reports = 0;
        bool success = false;
        SeasonPart::ins().Init([&](bool value) {
            ++reports;
            success = value;
        });
        // The callback writes to locals of this method, so the report is awaited here; a second
        // one by then fails the test.
        EXPECT_TRUE(stepUntil([&] { return reports > 0; }));
        EXPECT_EQ(reports, 1);
        return success;
    }

    ToldServer server;
    std::string heard;
};
