#include <gtest/gtest.h>

#include "account/user_part.h"
#include "economy/sdk/pm_mgr.h"
#include "engine/files/preferences.h"
#include "engine/host/host_bridge.h"
#include "match_view/user_tack.h"
#include "tests/support/client.h"
#include "tests/support/recording_service.h"
#include "tests/support/temp_folder.h"
#include "ui/touch/util_button.h"
#include "voice/sdk_zego.h"

namespace {

using SDK::sdk_Zego;

struct Phone final : engine::SilentHost {
    static inline bool granted = false;
    static inline std::function<void(engine::Permission)> asked;
    bool isGranted(const std::string&) const override { return granted; }
    void askFor(const std::string&, std::function<void(engine::Permission)> answered) override {
        asked = std::move(answered);
    }
};

class Talk : public testing::Test {
  protected:
    static constexpr std::int64_t Own = 7, Other = 8;
    static constexpr int Place = 3;

    Talk() {
        engine::Preferences::open(folder.path);
        engine::HostBridge::setInstance(std::make_unique<Phone>());
        Phone::granted = true;
        UserPart::Uid = Own;
        sdk_Zego::makeEngine = [this](const voice::Profile&) {
            auto made = std::make_unique<RecordingService>(calls);
            service = made.get();
            return made;
        };
        sdk_Zego::Init();
        toggle = engine::Node::make("btn_talk");
        toggle->setParent(&engine::World::instance().sceneRoot());
        toggle->add<engine::Button>();
        for (const char* mark : {"close", "open1", "open2", "talker"})
            engine::Node::make(mark)->setParent(toggle.get());
        calls.take();
    }
    ~Talk() override {
        sdk_Zego::Destroy();
        sdk_Zego::makeEngine = nullptr;
        sdk_Zego::is_Push = false;
        UserPart::Uid = 0;
        engine::HostBridge::setInstance(nullptr);
        engine::Preferences::close();
    }

    static Common::UserBasicInfo card(std::int64_t uid) {
        Common::UserBasicInfo card;
        card.set_uid(uid);
        return card;
    }
    void remember(const std::string& value) {
        if (value.empty())
            engine::Preferences::remove("player_talk_3");
        else
            engine::Preferences::set("player_talk_3", value);
    }
    static std::string remembered() { return engine::Preferences::text("player_talk_3"); }
    bool shown(const char* mark) const { return toggle->at(mark).active(); }
    void click() {
        nyFramework::ny_update::Step(.01f);
        Util_Button::onClick(toggle->need<engine::Button>());
    }

    const Client client;
    const TempFolder folder{"talk"};
    RecordingService::Calls calls;
    RecordingService* service = nullptr;
    engine::Ref<engine::Node> toggle;
};

const std::string Speaks = "publish:sm_7 ", Silent = "unpublish ", Heard = "play:sm_8 volume:sm_8:150 ",
                  Muted = "play:sm_8 volume:sm_8:0 ";

TEST_F(Talk, OpensAsItWasLeft) {
    const auto inMatch = [this] { return UserTack::Match{[] { return std::string("55"); }, toggle->at("talker")}; };
    const struct {
        const char* stored;
        bool match, granted;
        std::int64_t uid;
        std::string call;
        const char* after;
    } cases[] = {
        {"", false, true, Own, Speaks, "yaozhan_open"},
        {"", false, false, Own, Silent, "yaozhan_close"},
        {"yaozhan_close", false, true, Own, Silent, "yaozhan_close"},
        {"55_open", false, true, Own, Speaks, "yaozhan_open"},
        {"open", false, true, Own, Speaks, "yaozhan_open"},
        {"yaozhan_", false, true, Own, Silent, "yaozhan_close"},
        {"yaozhan_", false, true, Other, Heard, "yaozhan_open"},
        {"", false, false, Other, Heard, "yaozhan_open"},
        {"55_close", false, true, Other, Muted, "yaozhan_close"},
        // In a match nobody is heard who has not chosen it there.
        {"", true, true, Own, Silent, "55_close"},
        {"54_open", true, true, Own, Silent, "55_close"},
        {"55_open", true, true, Own, Speaks, "55_open"},
        {"55_open", true, false, Own, Silent, "55_close"},
        {"yaozhan_open", true, true, Own, Speaks, "55_open"},
        {"54_close", true, true, Other, Muted, "55_close"},
    };
    for (const auto& each : cases) {
        remember(each.stored);
        Phone::granted = each.granted;
        UserTack talk(*toggle, Place, each.match ? std::optional(inMatch()) : std::nullopt);
        talk.Init(card(each.uid));
        EXPECT_EQ(calls.take(), each.call) << each.stored << " match " << each.match << " of " << each.uid;
        EXPECT_EQ(remembered(), each.after);
        EXPECT_EQ(shown("close"), each.call == Silent || each.call == Muted);
        EXPECT_NE(shown("close"), shown("open1"));
    }
}

TEST_F(Talk, APressChangesIt) {
    UserTack talk(*toggle, Place);
    click();
    EXPECT_EQ(calls.take(), "") << "nobody sits here";
    talk.Init(card(Other));
    calls.take();
    click();
    EXPECT_EQ(calls.take(), Muted);
    click();
    EXPECT_EQ(calls.take(), Heard);
    talk.Down();
    EXPECT_EQ(calls.take(), "stop:sm_8 ");
    EXPECT_TRUE(shown("close"));
}

TEST_F(Talk, TheMicrophoneIsAskedForAndOpensThen) {
    Phone::granted = false;
    UserTack talk(*toggle, Place);
    talk.Init(card(Own));
    calls.take();
    click();
    EXPECT_EQ(calls.take(), Silent);
    ASSERT_TRUE(Phone::asked);
    const auto answer = std::exchange(Phone::asked, nullptr);
    Phone::granted = true;
    answer(engine::Permission::Granted);
    EXPECT_EQ(calls.take(), Speaks);
    EXPECT_EQ(remembered(), "yaozhan_open");

    // On a closed screen, or where he does not sit any more, nobody may be heard.
    toggle->setActive(false);
    answer(engine::Permission::Granted);
    toggle->setActive(true);
    talk.Down();
    calls.take();
    answer(engine::Permission::Granted);
    EXPECT_EQ(calls.take(), "");
}

TEST_F(Talk, ShowsWhoSpeaks) {
    UserTack talk(*toggle, Place);
    talk.Init(card(Other));
    const auto speaks = [&](float volume) {
        service->notifications.remoteSpectra({{"sm_8", {volume}}});
        nyFramework::ny_update::Step(.01f);
        return shown("talker");
    };
    EXPECT_FALSE(speaks(20001));
    EXPECT_TRUE(speaks(20002));
    talk.Down();
    EXPECT_FALSE(speaks(30000));
}

}  // namespace
