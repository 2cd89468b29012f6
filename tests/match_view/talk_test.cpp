/*
 * Checks how UserTack opens, mutes and remembers the voice of whoever sits on a seat. The fixture
 * puts a recording service behind sdk_Zego, a scripted phone behind HostBridge and a temporary
 * folder behind the preferences. A test then seats a user with Init, clicks the button or answers
 * the permission question, and compares the recorded calls, the stored text and the visible marks.
 * That state is global, so the constructor sets it up and the destructor takes it down.
 * calls.take() also empties the record, hence the bare takes that drop calls a test does not look
 * at.
 */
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

// HostBridge owns the instance, so the state is static for the tests to reach it without a
// pointer.
struct Phone final : engine::SilentHost {
    static inline bool granted = false;
    static inline std::function<void(engine::Permission)> asked;
    bool isGranted(const std::string&) const override { return granted; }
    void askFor(const std::string&, std::function<void(engine::Permission)> answered) override {
        // Nothing is answered here. The callback waits in asked until the test calls it, which
        // allows late and repeated answers.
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
        // Has to be in place before Init, so that sdk_Zego gets the recording engine. The engine
        // owns the service; the fixture keeps just a plain pointer to send notifications through.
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
        // Drops what Init itself caused, so that a test starts with an empty record.
        calls.take();
    }
    ~Talk() override {
        // The service was given calls, a member of the fixture, so it has to go while the members
        // still live.
        sdk_Zego::Destroy();
        // The lambda holds this, which would dangle once the test is over.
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
    // The user's own choice has one key for all seats, that of others a key for the seat (Place is
    // 3), not for the person.
    static std::string keyOf(std::int64_t uid) { return uid == Own ? SDK::PMMgr::OwnTalk : "player_talk_3"; }
    static std::string remembered(std::int64_t uid) { return engine::Preferences::text(keyOf(uid)); }
    // The id 55 is what stored texts of this match begin with. amongFriends is captured by copy
    // because the function outlives this call.
    UserTack::Match match(bool amongFriends) const {
        return {[] { return std::string("55"); }, [=] { return amongFriends; }, toggle->at("talker")};
    }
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

// Recorded calls end in a space, so expectations can be joined, as in Silent + Heard. Muting
// someone else keeps the stream playing at volume 0, while one's own voice is unpublished.
const std::string Speaks = "publish:sm_7 ", Silent = "unpublish ", Heard = "play:sm_8 volume:sm_8:150 ",
                  Muted = "play:sm_8 volume:sm_8:0 ";

// A stored text is a place, an underscore and open or close. In a room just the ending counts, so
// 55_open opens there and is rewritten as yaozhan_open. For one's own voice in a duel the place
// has to fit as well: 54_open stays silent and stays stored, but yaozhan_open against a friend
// opens and becomes 55_open. A missing permission closes one's own voice and has no effect on
// hearing others.
TEST_F(Talk, OpensAsItWasLeft) {
    enum Where { Room, Duel, FriendsDuel };
    const struct {
        const char* stored;
        Where where;
        bool granted;
        std::int64_t uid;
        std::string call;
        const char* after;
    } cases[] = {
        {"", Room, true, Own, Speaks, "yaozhan_open"},
        {"", Room, false, Own, Silent, "yaozhan_close"},
        {"yaozhan_close", Room, true, Own, Silent, "yaozhan_close"},
        {"55_open", Room, true, Own, Speaks, "yaozhan_open"},
        {"open", Room, true, Own, Speaks, "yaozhan_open"},
        {"yaozhan_", Room, true, Own, Silent, "yaozhan_close"},
        {"yaozhan_", Room, true, Other, Heard, "yaozhan_open"},
        {"", Room, false, Other, Heard, "yaozhan_open"},
        {"55_close", Room, true, Other, Muted, "yaozhan_close"},
        // In a match nobody is heard who has not chosen it there, or with the friend whom he plays.
        {"", Duel, true, Own, Silent, ""},
        {"54_open", Duel, true, Own, Silent, "54_open"},
        {"55_open", Duel, true, Own, Speaks, "55_open"},
        {"55_open", Duel, false, Own, Silent, "55_close"},
        {"yaozhan_open", Duel, true, Own, Silent, "yaozhan_open"},
        {"yaozhan_open", FriendsDuel, true, Own, Speaks, "55_open"},
        {"54_close", Duel, true, Other, Muted, "55_close"},
    };
    for (const auto& each : cases) {
        engine::Preferences::removeAll();
        // An empty text in the table stands for no entry at all.
        if (*each.stored) engine::Preferences::set(keyOf(each.uid), each.stored);
        Phone::granted = each.granted;
        UserTack talk(*toggle, Place,
                      each.where == Room ? std::nullopt : std::optional(match(each.where == FriendsDuel)));
        talk.Init(card(each.uid));
        EXPECT_EQ(calls.take(), each.call) << each.stored << " where " << each.where << " of " << each.uid;
        EXPECT_EQ(remembered(each.uid), each.after);
        EXPECT_EQ(shown("close"), each.call == Silent || each.call == Muted);
        // Exactly one of the two marks may show.
        EXPECT_NE(shown("close"), shown("open1"));
    }
}

/// Rooms and matches count their seats alike.
TEST_F(Talk, WhoIsSilentHimselfStillHearsOthersOnHisSeat) {
    {
        UserTack talk(*toggle, Place);
        talk.Init(card(Own));
        // Closes the user's own voice, which is stored under his own key and so must not mute the
        // next one on this seat.
        click();
        calls.take();
        talk.Init(card(Other));
        EXPECT_EQ(calls.take(), Silent + Heard) << "another one sits there now";
    }
    UserTack rival(*toggle, Place, match(false));
    rival.Init(card(Other));
    EXPECT_EQ(calls.take(), Heard);

    UserTack own(*toggle, Place, match(false));
    own.Init(card(Own));
    calls.take();
    click();
    EXPECT_EQ(calls.take(), Speaks) << "what the button shows changes, whatever is remembered of rooms";
}

TEST_F(Talk, APressChangesIt) {
    UserTack talk(*toggle, Place);
    // A click before Init finds no user and must not reach the service.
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
    // Empties asked but keeps the callback, which is called again further down.
    const auto answer = std::exchange(Phone::asked, nullptr);
    Phone::granted = true;
    answer(engine::Permission::Granted);
    EXPECT_EQ(calls.take(), Speaks);
    EXPECT_EQ(remembered(Own), "yaozhan_open");

    // On a closed screen, or where he does not sit any more, nobody may be heard.
    toggle->setActive(false);
    answer(engine::Permission::Granted);
    toggle->setActive(true);
    talk.Down();
    calls.take();
    // After Down the seat is empty, so a late answer must not publish anything.
    answer(engine::Permission::Granted);
    EXPECT_EQ(calls.take(), "");
}

TEST_F(Talk, ShowsWhoSpeaks) {
    UserTack talk(*toggle, Place);
    talk.Init(card(Other));
    // Reports a spectrum of one value for the other's stream and reads the mark after a Step.
    // 20001 does not count as speaking yet, 20002 does.
    const auto speaks = [&](float volume) {
        service->notifications.remoteSpectra({{"sm_8", {volume}}});
        nyFramework::ny_update::Step(.01f);
        return shown("talker");
    };
    EXPECT_FALSE(speaks(20001));
    EXPECT_TRUE(speaks(20002));
    talk.Down();
    // Loud enough, but Down has ended the interest in this stream.
    EXPECT_FALSE(speaks(30000));
}

}  // namespace
