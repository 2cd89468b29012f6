/*
 * Runs the game without its scenes, steered by lines on standard input and answering on standard
 * output. runHeadlessClient puts a HeadlessLink in place of the game's own, sets the hooks for
 * signing in, entering and pausing, and adds commands by name. After sign-in, each play moves the
 * world by one frame, lets the RandomPlayer act and answers with the state: out, still or busy.
 */
#include "tests/soak/headless_client.h"

#include <fstream>
#include <iostream>
#include <sstream>

#include "account/user_part.h"
#include "app/test_commands.h"
#include "board/session/game_part.h"
#include "core/content/config_rows.h"
#include "core/content/config_tables.h"
#include "core/hub/frame_hub.h"
#include "core/startup/app_link.h"
#include "core/tools/loger.h"
#include "engine/host/step_door.h"
#include "engine/scene/world.h"
#include "match/play/client_match_link.h"
#include "match/search/match_part.h"
#include "net/socket/decode.h"
#include "net/socket/network_manager.h"
#include "net/socket/push_routes.h"
#include "net/socket/session_link.h"
#include "tests/support/random_player.h"

using HotFixProject::Manager::NetworkManager;
using nyFramework::ny_update;

namespace {

Config::Table readProps() {
    std::ostringstream text;
    text << std::ifstream(BUNDLES "/host/Config/01_Prop.txt").rdbuf();
    return Config::data_all::read(Config::data_01_Prop::file, text.str());
}

/// The game's own link, but where it would open something.
class HeadlessLink final : public ClientMatchLink {
  public:
    int enteredCount = 0;
    // True from the start, so a client who has had no match yet counts as out.
    bool resultShown = true;

    std::optional<int> prop_cost(GameCommon::PropsKind kind) const override {
        // Read at the first call and kept for the rest of the process.
        static const Config::Table props = readProps();
        const auto row = props.byId.find(kind);
        if (row == props.byId.end()) return std::nullopt;
        return std::static_pointer_cast<const Config::data_01_Prop>(row->second)->engine;
    }
    void entering() override {
        ++enteredCount;
        ClientMatchLink::entering();
    }
    void match_over() override {
        // Set before the call, so that a result shown from within it is not overwritten.
        resultShown = false;
        ClientMatchLink::match_over();
    }
    void show_result(const VexMatch3::GameOverRsp&) override { resultShown = true; }
};

struct Headless {
    std::shared_ptr<HeadlessLink> link = std::make_shared<HeadlessLink>();
    RandomPlayer player{0};
    bool loading = false;  // the panel that covers everything

    // The room may be gone before the result has come; he is out only when both are settled, so
    // the end of a match is not taken for granted too early.
    bool out() const { return !link->has_room() && link->resultShown; }
};

void signIn(const std::string& arguments) {
    std::istringstream from(arguments);
    SessionLink::User& user = SessionLink::instance().user;
    // Expects uid, token and port in this order, parted by spaces; a missing word, or one that is
    // no number where one is due, throws.
    if (!(from >> user.uid >> user.tcpToken >> SocketClient::Port)) throw std::runtime_error("too few words");
    UserPart::Uid = user.uid;
    SocketClient::IP = "127.0.0.1";
    NetworkManager::Init();
}

std::string play(Headless& client, const std::string& seconds) {
    engine::World::instance().step(std::stof(seconds));
    engine::World::instance().step(0);  // what has arrived in a frame is heard in the next one
    // Asked before the random player looks, so he is not called on without a match.
    if (client.out()) return "out";
    client.player.look(ny_update::TotalTime, client.loading);
    return matchIsStill() ? "still" : "busy";
}

/// What the scenes do in the whole game.
void enterWhatIsFound() {
    PushRoutes::instance().onNotice(Proto::SysNotify::GameNty, 1, [](const PushRoutes::Notice& notice) {
        const auto found = decode<GameMatchCommon::GameMatchResult>(notice.content());
        MatchPart::ins().adopt(found->room_session());
        MatchPart::ins().isMatch = true;
        ny_update::doLater("loadmatch", GamePart::EnterRoom, 1);
    });
    // Serves both after signing in and after a pause; without a room there is nothing to go back
    // to.
    const auto comeBack = [] {
        MatchPart::ins().isMatch = false;
        if (MatchPart::ins().roomSes) GamePart::EnterRoom();
    };
    AppLink::instance().isInit = true;
    AppLink::instance().onSignSuc = comeBack;
    engine::World::instance().onPause([comeBack](bool paused) { paused ? GamePart::ClearGame() : comeBack(); });
}

}  // namespace

int runHeadlessClient() {
    engine::Window window({.title = "headless", .width = 75, .height = 133, .hidden = true});
    ny_update::make();
    Headless client;
    GamePart::LINK = client.link;
    SessionLink::instance().room = [] { return MatchPart::ins().roomSes; };
    // Reports success at once, since uid and token come with the sign-in command.
    SessionLink::instance().SignIn = [](const std::function<void(bool)>& finish) { finish(true); };
    MatchPart::ins().Init();
    enterWhatIsFound();
    AppLink::instance().loading = [&](bool open) { client.loading = open; };

    addTestCommands();
    const auto add = [](const char* name, auto action) {
        // The actions return nothing, but whoever asks waits for an answer, so ok follows once the
        // action is through.
        engine::addStepCommand(name, [action](const std::string& arguments) {
            action(arguments);
            return "ok";
        });
    };
    add("sign-in", signIn);
    // A new RandomPlayer, so that his moves do not depend on the match before.
    add("seed",
        [&](const std::string& number) { client.player = RandomPlayer(static_cast<unsigned>(std::stoul(number))); });
    add("log", [](const std::string& wish) { Loger::isDebug = wish == "on"; });
    engine::addStepCommand("play", [&](const std::string& seconds) { return play(client, seconds); });
    // Leaves the list of players empty, to match what the server describes without its records.
    engine::addStepCommand("board", [](const std::string&) { return describeMatch(GamePart::board, {}); });
    engine::addStepCommand("round", [](const std::string&) {
        return std::to_string(GamePart::Round) + " " + std::to_string(GamePart::Round_Uid);
    });
    engine::addStepCommand("entered", [&](const std::string&) { return std::to_string(client.link->enteredCount); });
    // The commands refer to client, a local, so none may run after this method has ended.
    engine::runSteps(window, std::cin, std::cout);
    // The network ends first, then the global link is dropped, then the world goes, all while the
    // window still stands.
    NetworkManager::OnDestroy();
    GamePart::LINK = nullptr;
    engine::World::reset();
    return 0;
}
