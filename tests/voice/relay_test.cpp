/*
 * Lets real voice clients talk to each other through a local server. Each player has an account, a
 * token, a tone as microphone if the test needs one, and a file as loudspeaker, so what he hears
 * can be measured in that file. Room events and texts are collected in his heard string, and the
 * loudness of others in loudest. A test first makes players, then puts them into a room on the
 * server, and then lets them enter it; after that it steps the world until the expected sound or
 * word arrives.
 */
#include <gtest/gtest.h>

#include <chrono>

#include "localserver/base/voices.h"
#include "localserver/game/halls.h"
#include "localserver/game/matches.h"
#include "localserver/players/accounts.h"
#include "tests/support/frames.h"
#include "tests/support/local_server.h"
#include "tests/support/tones.h"
#include "voice/relay_client.h"
#include "voice/relay_connection.h"

namespace {

/// Friends in a room, each with a voice service and devices of his own.
class Voices : public testing::Test {
  protected:
    // speaker is the path of the file that receives his sound, heard the log of events, each
    // followed by a space, and loudest the highest first band since a test last set it to 0.
    struct Player {
        std::int64_t uid = 0;
        std::string speaker, heard;
        std::unique_ptr<voice::RelayClient> service;
        float loudest = 0;
        std::string stream() const { return "sm_" + std::to_string(uid); }
    };

    Voices() {
        // Sound goes into files: those of the devices' names, and the music into none.
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIOFILE", "/dev/null", 1);
        engine::World::reset();
    }

    // The first player opens the hall and the others join it. This makes them members at the
    // server; the voices begin with enter().
    std::string roomOf(const std::vector<Player*>& players) {
        localserver::World& world = server->world();
        // The running server works on the same world, so it is touched under its mutex.
        const std::lock_guard lock(world.mutex);
        localserver::Hall& hall =
            world.halls->open(players.front()->uid, Common::GptInvitation, Common::GrmTwoPlayers, "");
        for (std::size_t i = 1; i < players.size(); ++i) world.halls->join(hall, players[i]->uid);
        return hall.info.room_id();
    }

    Player player(const std::string& name, const std::string& microphone = "") {
        Player player;
        std::string token;
        {
            localserver::World& world = server->world();
            const std::lock_guard lock(world.mutex);
            player.uid = localserver::accountOf(world, name, "de");
            token = localserver::makeSessionToken(world, player.uid);
        }
        player.speaker = folder.path / (name + ".raw");
        const voice::RelayAccess access{"127.0.0.1", server->settings().voicePort, token};
        // The service gets a function instead of the access itself, and the function holds its own
        // copy of address, port and token.
        player.service = std::make_unique<voice::RelayClient>([access] { return access; },
                                                              voice::Headset{microphone, player.speaker});
        return player;
    }

    // The callbacks keep a reference to the player, so he has to stay where he is from here on and
    // outlive his service's work.
    static void enter(Player& player, const std::string& room) {
        const auto note = [&player](const std::string& what) { player.heard += what + " "; };
        // Makes the handler for one kind of text. It checks the room and notes kind, sender and
        // text, such as "barrage5:txt||hello" for the sender 5.
        const auto texts = [note, room](const std::string& kind) {
            return [=](const std::string& from, const std::vector<voice::Message>& messages) {
                EXPECT_EQ(from, room);
                for (const voice::Message& message : messages) note(kind + message.sender.id + ":" + message.text);
            };
        };
        player.service->setNotifications(
            {.capturedSpectrum = [](const auto&) {},
             .remoteSpectra =
                 [&player](const auto& spectra) {
                     for (const auto& [stream, bands] : spectra) player.loudest = std::max(player.loudest, bands[0]);
                 },
             .roomUsers =
                 [note](const std::string&, voice::Change change, const std::vector<voice::User>& users) {
                     for (const voice::User& user : users) note((change == voice::Change::Add ? "+" : "-") + user.name);
                 },
             .broadcast = texts("notice"),
             .barrage = texts("barrage"),
             .publisherState = [](const auto&, auto, int) {},
             .playerState = [](const auto&, auto, int) {}});
        player.service->startSpectra(100);
        // Comes after setNotifications, so that the first report of who is in the room finds its
        // handler.
        player.service->loginRoom(room, {std::to_string(player.uid), "p" + std::to_string(player.uid)}, {});
    }
    static std::string name(const Player& player) { return "p" + std::to_string(player.uid); }
    // Searches all that was heard so far. A test that waits for a word a second time has to clear
    // heard first.
    static bool hears(const Player& player, const std::string& what) {
        return stepUntil([&] { return player.heard.find(what) != std::string::npos; }, .001f);
    }

    // Declared before the server and so removed after it. The players are locals of a test and are
    // gone before both.
    const TempFolder folder{"voices"};
    TestServer server;
};

/// A thread that misses the end would let this test wait for ever.
TEST_F(Voices, EndAtAnyMoment) {
    for (int life = 0; life < 2000; ++life) {
        voice::RelayClient service([] { return voice::RelayAccess(); }, {});
        service.loginRoom("1", {"1", "mia"}, {});
        service.logoutRooms();
        // Each life is a little longer than the one before, so that it ends at every step of the thread.
        const auto end = std::chrono::steady_clock::now() + std::chrono::nanoseconds(life * 50);
        // Waits actively, because a sleep is far too coarse for steps of 50 ns. The longest life
        // waits just under a tenth of a millisecond.
        while (std::chrono::steady_clock::now() < end) {
        }
    }
}

TEST_F(Voices, OneHearsTheTonesOfTheOther) {
    Player mia = player("mia", toneFile(folder, 440)), leo = player("leo", toneFile(folder, 1000));
    const std::string room = roomOf({&mia, &leo});
    const auto openSeats = [](Player& player, const Player& other) {
        player.service->startPublishing(player.stream());
        player.service->startPlaying(other.stream());
    };
    // A screen may be there before its room's voices.
    openSeats(mia, leo);
    // Mia has asked to publish and play before entering, Leo does so afterwards, and both orders
    // must lead to sound.
    enter(mia, room);
    enter(leo, room);
    openSeats(leo, mia);
    constexpr double Clear = .1, Nothing = .01;
    // Each tone has a frequency of its own, so the strength at 440 or 1000 tells whose voice has
    // reached a loudspeaker.
    ASSERT_TRUE(stepUntil([&] { return strengthIn(leo.speaker, 440) > Clear; }, .001f));
    ASSERT_TRUE(stepUntil([&] { return strengthIn(mia.speaker, 1000) > Clear; }, .001f));
    EXPECT_LT(strengthIn(leo.speaker, 1000), Nothing) << "nobody hears himself";
    EXPECT_LT(strengthIn(mia.speaker, 440), Nothing);

    // Who is muted still shows that he speaks.
    leo.service->setPlayVolume(mia.stream(), 0);
    ASSERT_TRUE(stepUntil([&] { return strengthIn(leo.speaker, 440) < Nothing; }, .001f));
    // loudest only rises, so it starts again here; otherwise a value from before the muting would
    // pass.
    leo.loudest = 0;
    EXPECT_TRUE(stepUntil([&] { return leo.loudest > 20001; }, .001f));
    // Far above this the bridge takes a sum for silence, as it does with 12'345'678, and the
    // speaker would not show.
    EXPECT_LT(leo.loudest, 10'000'000);

    leo.service->setPlayVolume(mia.stream(), 150);
    // A volume of 150 has to be clearly louder than the plain tone, hence a bar of .12 instead of
    // .1.
    ASSERT_TRUE(stepUntil([&] { return strengthIn(leo.speaker, 440) > 1.2 * Clear; }, .001f));
    engine::muteMicrophones(true);
    EXPECT_TRUE(stepUntil([&] { return strengthIn(leo.speaker, 440) < Nothing; }, .001f));
    // The switch belongs to no single player, so it is turned back before the test goes on with
    // the same tones.
    engine::muteMicrophones(false);
    ASSERT_TRUE(stepUntil([&] { return strengthIn(leo.speaker, 440) > Clear; }, .001f));
    mia.service->stopPublishing();
    EXPECT_TRUE(stepUntil([&] { return strengthIn(leo.speaker, 440) < Nothing; }, .001f));
}

TEST_F(Voices, WhoGoesIntoAnotherRoomStillSeesWhoSpeaks) {
    Player mia = player("mia", toneFile(folder, 440)), leo = player("leo", toneFile(folder, 1000));
    const std::string room = roomOf({&mia, &leo});
    enter(mia, room);
    mia.service->startPublishing(mia.stream());
    for (int visit = 0; visit < 3; ++visit) {
        enter(leo, room);
        // Publishing and playing are asked for again on every visit, after logoutRooms ended the
        // one before.
        leo.service->startPublishing(leo.stream());
        leo.service->startPlaying(mia.stream());
        leo.loudest = 0;
        ASSERT_TRUE(stepUntil([&] { return leo.loudest > 20001; }, .001f)) << visit;
        leo.service->logoutRooms();
        ASSERT_TRUE(hears(mia, "-" + name(leo)));
        // Cleared so that the next round waits for a new departure and does not find this one.
        mia.heard.clear();
    }
}

TEST_F(Voices, OnlyMembersSpeakAndOnlyAsThemselves) {
    Player mia = player("mia"), leo = player("leo"), eve = player("eve");
    const std::string room = roomOf({&mia, &leo});
    enter(mia, room);
    // Eve has an account and a valid token but is not in the hall. That alone must keep her out.
    enter(eve, room);
    enter(leo, room);
    ASSERT_TRUE(hears(mia, "+" + name(leo)));
    // Sent before Leo's text, so by the time his has arrived hers has had its chance to show up.
    eve.service->sendBarrage(room, "txt||I was never here");
    leo.service->sendBarrage(room, "txt||hello");
    ASSERT_TRUE(hears(mia, "barrage" + std::to_string(leo.uid) + ":txt||hello"));
    EXPECT_EQ(mia.heard.find("never"), std::string::npos);
    EXPECT_EQ(eve.heard, "");
    mia.service->sendBarrage(room, "txt||welcome");
    const std::string answer = "barrage" + std::to_string(mia.uid) + ":txt||welcome ";
    ASSERT_TRUE(hears(leo, answer));
    // The whole log is compared: on entering he is told that Mia is there, and then comes her
    // answer.
    EXPECT_EQ(leo.heard, "+" + name(mia) + " " + answer) << "neither his own text nor himself";
}

TEST_F(Voices, GoOnWhenOneSendsMoreThanAFrameHolds) {
    Player mia = player("mia"), leo = player("leo");
    enter(mia, roomOf({&mia, &leo}));
    // Leo has no client in use here; the test speaks the protocol for him, because it needs to
    // send a sound of its own making.
    const auto connection = voice::RelayConnection::open("127.0.0.1", server->settings().voicePort, false);
    ASSERT_TRUE(connection);
    Voice::ToServer message;
    {
        localserver::World& world = server->world();
        const std::lock_guard lock(world.mutex);
        // The login carries the same things that a client sends: the room, a token and the user's
        // id and name.
        message.mutable_login()->set_room(world.halls->of(leo.uid)->info.room_id());
        message.mutable_login()->set_token(localserver::makeSessionToken(world, leo.uid));
    }
    message.mutable_login()->mutable_user()->set_id(std::to_string(leo.uid));
    message.mutable_login()->mutable_user()->set_name(name(leo));
    connection->send(message);
    ASSERT_TRUE(hears(mia, "+" + name(leo)));
    message.set_publish(leo.stream());
    connection->send(message);
    // It fits as long as its stream's name is not added.
    message.set_sound(std::string(65'510, 'x'));
    connection->send(message);
    // Sent over the same connection after the oversized sound. If it arrives, neither the server
    // nor Leo's line has broken down.
    message.set_barrage("txt||still here");
    connection->send(message);
    EXPECT_TRUE(stepUntil([&] {
        // Nothing else drives this connection, so each step has to push out what is still waiting.
        connection->flush();
        return mia.heard.find("still here") != std::string::npos;
    }));
}

TEST_F(Voices, ComeBackAfterALoss) {
    Player mia = player("mia", toneFile(folder, 440)), leo = player("leo");
    const std::string room = roomOf({&mia, &leo});
    for (Player* each : {&mia, &leo}) enter(*each, room);
    mia.service->startPublishing(mia.stream());
    leo.service->startPlaying(mia.stream());
    ASSERT_TRUE(hears(leo, "+" + name(mia)));
    server.stop();
    // The loss of the line is reported as if the others had left the room.
    ASSERT_TRUE(hears(leo, "-" + name(mia)));
    // Cleared because the log already holds Mia's first arrival, which would satisfy the wait
    // further down.
    leo.heard.clear();
    server.start();
    // Rooms don't live through a restart, so this one is opened anew under its old name.
    {
        // roomOf takes the world's mutex itself and therefore runs before the lock below.
        const std::string another = roomOf({&mia, &leo});
        localserver::World& world = server->world();
        const std::lock_guard lock(world.mutex);
        // The clients still ask for the old room, so the new hall has to answer to that id.
        world.halls->find(another)->info.set_room_id(room);
    }
    // Nobody enters, publishes or plays again in this test. The clients have to restore all of it
    // on their own.
    ASSERT_TRUE(hears(leo, "+" + name(mia)));
    EXPECT_TRUE(stepUntil([&] { return strengthIn(leo.speaker, 440) > .1; }, .001f));
}

TEST_F(Voices, ThoseOfAMatchGoOnWhenItIsOver) {
    Player mia = player("mia"), leo = player("leo"), eve = player("eve");
    localserver::World& world = server->world();
    // Runs a piece of work under the world's mutex and returns its result, which is made before
    // the lock is released.
    const auto atServer = [&world](auto act) {
        const std::lock_guard lock(world.mutex);
        return act();
    };
    const std::string room = atServer([&] {
        world.matches->start({mia.uid, leo.uid}, {});
        return std::to_string(world.matches->sessionOf(mia.uid)->room_id());
    });
    for (Player* each : {&mia, &leo}) enter(*each, room);
    ASSERT_TRUE(hears(mia, "+" + name(leo)));
    // Leaving the match does not itself take away his line here; the next step removes it from the
    // voices explicitly.
    EXPECT_TRUE(atServer([&] { return world.matches->matchOf(leo.uid)->leave(leo.uid); }));
    atServer([&] { world.voices->remove(room, leo.uid); });
    ASSERT_TRUE(hears(mia, "-" + name(leo)));
    mia.heard.clear();
    // Eve tries the same room. Waiting for Leo's return gives her login time to be answered, so
    // her empty log means something.
    enter(eve, room);
    EXPECT_TRUE(hears(mia, "+" + name(leo))) << "his line comes back while they look at the result";
    EXPECT_EQ(eve.heard, "") << "she has not played";
}

TEST_F(Voices, TheGameSaysWhoIsAMember) {
    Player mia = player("mia"), leo = player("leo");
    const std::string room = roomOf({&mia, &leo});
    enter(mia, room);
    enter(leo, room);
    ASSERT_TRUE(hears(mia, "+" + name(leo)));
    {
        localserver::World& world = server->world();
        const std::lock_guard lock(world.mutex);
        // Mia is the one who kicks and Leo the one who goes. The test sends nothing through a
        // voice service; the notice and the departure both follow from this call.
        world.halls->kick(*world.halls->find(room), mia.uid, leo.uid);
    }
    ASSERT_TRUE(hears(leo, "notice" + std::to_string(mia.uid)));
    // Once this has come, a notice to Mia would have had time to arrive too, which makes the check
    // below worth something.
    ASSERT_TRUE(hears(mia, "-" + name(leo)));
    EXPECT_EQ(mia.heard.find("notice" + std::to_string(mia.uid)), std::string::npos) << "he knows what he has done";
}

}  // namespace
