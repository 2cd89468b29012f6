// Four players who throw gifts and emotes while a prop does its work, and then every prop from its use until the board
// has been hit, on the match's own screen: how long does the slowest frame take? The first use counts as well; a frame
// has 16 ms.
#include <algorithm>
#include <cstdio>
#include <ctime>
#include <stdexcept>
#include <string>
#include <vector>

#include "account/user_part.h"
#include "board/session/game_part.h"
#include "board/session/prop_mgr.h"
#include "core/content/config_rows.h"
#include "core/content/data_manager.h"
#include "core/hub/frame_hub.h"
#include "core/resources/app_const.h"
#include "core/resources/asset_bundle_download.h"
#include "core/resources/resource_manager.h"
#include "core/resources/scene_mgr.h"
#include "engine/drawing/texture.h"
#include "engine/files/preferences.h"
#include "engine/host/device.h"
#include "engine/host/window.h"
#include "engine/scene/world.h"
#include "match/play/client_match_link.h"
#include "match_view/game_social_panel.h"
#include "match_view/match_screen.h"
#include "tests/support/frames.h"
#include "tests/support/game_tables.h"
#include "tests/support/temp_folder.h"
#include "ui/panels/panels.h"

using namespace Game;

namespace {

constexpr float Frame = 1 / 60.f;
// The price of every prop and also the energy each player gets in sit, so everybody can pay for
// exactly one use.
constexpr int cost = 10;

/// What this thread has done since, in milliseconds: whatever else keeps the machine busy does not count.
double now() {
    // Waiting does not count, and neither does work that other threads do for this one. 2 s and
    // 500000 ns give 2000.5.
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

/// A match that nobody hears.
class QuietLink final : public ClientMatchLink {
  public:
    // The player on this machine is the first one that sit creates, whose uid is 1.
    std::int64_t Uid() const override { return 1; }
    std::optional<int> prop_cost(GameCommon::PropsKind) const override { return cost; }
    void SendGameMsg(GameCommon::Match3SEL, const google::protobuf::Message&) override {}
};

// Loads the scene for two or four seats and puts a new screen on it. The screen also becomes
// GamePart::VIEW, so each call replaces the one before.
std::shared_ptr<match_screen> openMatch(int seats) {
    bool opened = false;
    HotFixProject::Manager::SceneMgr::LoadScene(seats == 2 ? "scene_game" : "scene_game4",
                                                [&](bool) { opened = true; });
    // The scene arrives through a callback while frames are stepped; without these steps opened
    // would stay false.
    if (!stepUntil([&] { return opened; })) throw std::runtime_error("the match's scene does not open");
    engine::Node& canvas = *engine::World::instance().findByName("Canvas");
    canvas.at("loading").setActive(false);
    const auto screen = std::make_shared<match_screen>(canvas, seats);
    GamePart::VIEW = screen;
    GamePart::isINIT = true;
    return screen;
}

// Gives everybody the same prop and full energy, with uids counted from 1. GamePart takes the
// players first, because the screen is then filled from its list.
void sit(match_screen& screen, PropsKind prop, int seats) {
    google::protobuf::RepeatedPtrField<VexMatch3::PlayerInfo> players;
    for (int uid = 1; uid <= seats; ++uid) {
        VexMatch3::PlayerInfo& player = *players.Add();
        player.mutable_usr_basic_info()->set_uid(uid);
        player.mutable_props()->set_props_kind(static_cast<GameCommon::PropsKind>(prop));
        player.mutable_props()->set_energy_points(cost);
    }
    GamePart::InitPlayer(players);
    screen.InitPlayer(GamePart::player_list);
}

// Puts a fresh board on the screen between two uses. Effects and stars of the last use are cleared
// first, so their cost does not run into the next measurement.
void lay(match_screen& screen, ny_Random& random) {
    screen.ClearAllEffect();
    screen.ClearView();
    GamePart::board = {};
    deal_board(GamePart::board, random);
    for (cell c : cells::all()) {
        screen.CreateStar(*GamePart::board.GetStar(c));
        GamePart::board.GetStar(c)->SetToPos();
    }
}

// Usual and slowest are in milliseconds of work, at is in seconds of played time.
struct Times {
    double usual = 0, slowest = 0, at = 0;
};

// Runs frames back to back without waiting for the display, each a sixtieth of a second of played
// time, so four seconds are about 240 frames. The span must be above zero, as the median needs at
// least one frame.
Times watch(engine::Window& window, float seconds) {
    std::vector<double> all;
    Times times;
    for (float passed = 0; passed < seconds; passed += Frame) {
        const double start = now();
        engine::World::instance().step(Frame);
        window.draw();
        all.push_back(now() - start);
        // The moment is that at which the frame began: for the third one 0.03 s. Of equally slow
        // frames the earliest stays.
        if (all.back() > times.slowest) times.slowest = all.back(), times.at = passed;
    }
    // This mixes up the order of the frames, so the slowest and its moment have to be found in the
    // loop above.
    std::ranges::nth_element(all, all.begin() + static_cast<std::ptrdiff_t>(all.size() / 2));
    times.usual = all[all.size() / 2];
    return times;
}

void print(const std::string& what, const Times& times) {
    std::printf("%s usual %5.2f ms, slowest %5.2f ms after %.2f s\n", what.c_str(), times.usual, times.slowest,
                times.at);
}

// Measures one use from its start to the hit. The play is chosen on the board as it stands, then
// the rules carry it out, and the screen shows that same play. Frames after the hit are left to
// the caller.
void use(engine::Window& window, match_screen& screen, const prop_row& prop, ny_Random& random,
         const std::string& what) {
    const prop_play play = prop.choose(GamePart::board, random, {3, 3});
    apply(GamePart::board, play);
    screen.PlayProp(play, GamePart::player_list[0]);
    print(what, watch(window, time_of(play).hit));
}

/// Ten gifts and an emote from everybody, while a prop does its work.
void crowd(engine::Window& window, ny_Random& random) {
    constexpr int Seats = 4, Gifts = 10;
    const GameTables tables;
    UserPart::userinfo = std::make_shared<Common::UserInfo>();
    const auto screen = openMatch(Seats);
    const prop_row& prop = all_props().front();
    sit(*screen, prop.kind, Seats);
    GameSocialPanel social(
        *engine::World::instance().findByName("Canvas"), [](int) {}, [](std::int64_t, int) {});
    // The cards are copied from the player list, so sit has to run before this.
    std::vector<Common::UserBasicInfo> cards;
    for (const VexMatch3::PlayerInfo& player : GamePart::player_list) cards.push_back(player.usr_basic_info());
    social.LoadPlayerInfo(cards);
    const auto kinds = DataManager::GetConfigs<Config::data_14_gamegift>();
    // The first round pays for whatever is loaded or built on first use; the later one shows what
    // remains after that.
    for (const char* time : {"first", "later"}) {
        lay(*screen, random);
        // Lets the new board settle. The result is dropped, so these frames do not count towards
        // the prop.
        watch(window, 4);
        // Each gift goes to the next seat: the first from player 1 to 2, the fourth from 4 back to
        // 1. If there are fewer than ten kinds, they repeat. No frame is stepped in between, so
        // all gifts start together with the emotes and the prop.
        for (int i = 0; i < Gifts; ++i)
            social.mGameGiftPanel.pool.PlayGift(kinds[static_cast<std::size_t>(i) % kinds.size()]->ID,
                                                &screen->avatarOf(i % Seats + 1)->node(),
                                                screen->avatarOf((i + 1) % Seats + 1)->node(), {});
        for (int uid = 1; uid <= Seats; ++uid) social.mExpressionPenel.Play(uid, uid);
        use(window, *screen, prop, random, std::string("crowd ") + time);
        // Gifts and emotes can outlast the hit at which use stops, so the watch goes on for four
        // more seconds.
        print("  until all have arrived", watch(window, 4));
    }
}

}  // namespace

// Takes the width of the window in pixels as an optional argument. The setup goes from folders and
// window to resources and the link, and only then are matches opened.
int main(int count, char** arguments) {
    // Declared first and so destroyed last: device and preferences are pointed at this folder and
    // not at the user's own.
    const TempFolder folder("props-bench");
    engine::Device::setUp("", folder.path, folder.path);
    engine::Preferences::open(folder.path);
    // A small window leaves out what the machine needs for the pixels.
    const int width = count > 1 ? std::atoi(arguments[1]) : 75;
    // The height keeps the proportions of a 750 by 1334 screen: a width of 75 gives 133.
    engine::Window window({.title = "props", .width = width, .height = width * 1334 / 750, .hidden = true});
    engine::decodeInBackground(true);  // as with a window that is seen
    nyFramework::ny_update::make();
    AppConst::InitPath();
    Manager::AssetBundleDownloadInfo::AB_PATH = std::string(BUNDLES) + "/ANDROID/ab/";
    engine::Node& managers = *engine::Node::make("managers");
    managers.setParent(&engine::World::instance().sceneRoot());
    managers.add<Manager::ResourceManager>();
    registerUiParts();
    Manager::ResourceManager::InitABManifestData();
    // In place before the first match, since it stands in for the connection that names the own
    // uid and the prices.
    GamePart::LINK = std::make_shared<QuietLink>();

    // One generator with a fixed seed serves all boards and plays, so runs repeat. A prop added in
    // the middle changes the boards of those after it.
    ny_Random random(1);
    // The crowd goes first, so its first round also carries what is loaded once for the whole
    // process.
    crowd(window, random);
    for (const prop_row& prop : all_props()) {
        // Every prop gets a newly opened match, so nothing on the screen of the previous one takes
        // part.
        const auto screen = openMatch(2);
        sit(*screen, prop.kind, 2);
        for (const char* time : {"first", "later"}) {
            lay(*screen, random);
            watch(window, 1);
            use(window, *screen, prop, random, std::to_string(prop.kind) + " " + time);
        }
    }
    GamePart::LINK = nullptr;
    // The world ends here, while the window and the folder still exist; both live until main
    // returns.
    engine::World::reset();
    return 0;
}
