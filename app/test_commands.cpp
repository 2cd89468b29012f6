/*
 * Registers text commands with which a test looks into the running client and plays it. Answers
 * come from the game's state or from the scene's nodes, while gestures become presses, moves and
 * releases of the pointer at places in screen pixels. Numbers that cannot be read and a click on a
 * hidden node end in an exception instead of an answer. The commands about the match ask
 * matchIsStill first, so a board in motion is not described.
 */
#include "app/test_commands.h"

#include <algorithm>
#include <set>
#include <sstream>
#include <stdexcept>

#include "account/user_part.h"
#include "app/test_all7x7.h"
#include "board/session/board_points.h"
#include "board/session/game_part.h"
#include "board/session/game_swaper.h"
#include "board/session/msg_queue.h"
#include "board/session/print.h"
#include "core/content/config_rows.h"
#include "core/content/data_manager.h"
#include "core/content/text_manage.h"
#include "core/startup/app_link.h"
#include "engine/elements/pointer.h"
#include "engine/elements/text.h"
#include "engine/host/step_door.h"
#include "engine/scene/world.h"
#include "match/guide/guide_part.h"
#include "match/search/match_part.h"
#include "match/tutorial/tutorial.h"
#include "ui/panels/panel_contents.h"
#include "ui/panels/ui_manager.h"
#include "voice/sdk_zego.h"

namespace {

engine::Node& canvas() {
    engine::Node* node = engine::World::instance().findByName("Canvas");
    return node ? *node : throw std::runtime_error("the scene has no canvas");
}

/// Where a point of a node lies on the screen, in pixels.
engine::Vec2 onScreen(const engine::Node& node, engine::Vec2 point) {
    // World coordinates start in the middle of the canvas, so half its size is added before the
    // scaling: on a canvas of 1000 by 2000 with a scale of 0.5, the world's point (100, 0) lies at
    // (300, 500).
    const engine::Vec2 middle = engine::World::instance().canvasSize() * .5f;
    return (node.worldTransform().apply(point) + middle) * engine::PointerRouter::instance().scale();
}

std::string match() {
    if (!matchIsStill()) return "";
    // The players are copied into a protobuf list, because that is the form that describeMatch
    // takes.
    return describeMatch(GamePart::board, {GamePart::player_list.begin(), GamePart::player_list.end()});
}

std::string swipe(const std::string& arguments) {
    std::istringstream from(arguments);
    int x = 0, y = 0, dx = 0, dy = 0;
    if (!(from >> x >> y >> dx >> dy)) throw std::runtime_error("a swipe is X Y DX DY");
    // This is the cell's place within the game node; onScreen carries it on to pixels.
    const Game::board_point cell = Game::posToPoint({x, y});
    engine::PointerRouter& finger = engine::PointerRouter::instance();
    engine::Vec2 at = onScreen(canvas().at("game"), {cell.x, cell.y});
    finger.press(at);
    // In steps, as a finger comes: the first ones only make it a drag.
    for (int step = 0; step < 4; ++step) {
        // A step is 15 canvas units for each unit of direction, and the scale turns them into
        // pixels. With DX 1 and DY 0 the finger has gone 60 units along x after four steps.
        at = at + engine::Vec2(static_cast<float>(dx), static_cast<float>(dy)) * (15 * finger.scale());
        finger.move(at);
    }
    finger.release(at);
    return "ok";
}

/// On the phone itself, in the match, or in a panel: there the path begins with the name of its template.
const engine::Node& reach(const std::string& path) {
    // The order decides between equal names: the survivors come first, then the scene's canvas,
    // then a panel.
    if (const engine::Node* ofPhone = engine::World::instance().survivors().find(path)) return *ofPhone;
    // Without a slash find gives npos, which min turns into the path's length. "Shop/buy" and
    // "Shop" both give 4, but in the second that is the whole path, and so the panel itself is
    // meant.
    const std::size_t end = std::min(path.find('/'), path.size());
    const engine::Node* panel = engine::World::instance().findByName(path.substr(0, end));
    // The canvas is also asked when no panel bears the first name, so a path that is found nowhere
    // fails there.
    const bool ofMatch = !panel || (engine::World::instance().findByName("Canvas") && canvas().find(path));
    if (ofMatch) return canvas().at(path);
    return end == path.size() ? *panel : panel->at(path.substr(end + 1));
}

std::string click(const std::string& path) {
    const engine::Node& node = reach(path);
    if (!node.shown()) throw std::runtime_error(path + " is hidden");
    engine::PointerRouter& finger = engine::PointerRouter::instance();
    // The press carries a place and not the node, so the pointer router decides what is hit there.
    const engine::Vec2 at = onScreen(node, {});
    finger.press(at);
    finger.release(at);
    return "ok";
}

/// What the tutorial's hand shows: "tap X Y" in pixels, "drag" for a swap, or "".
std::string hand() {
    const engine::Node* guide = GuidePart::Ctrl ? GuidePart::Ctrl->gameObject.get() : nullptr;
    // The hand is fetched with at, since a guide must have one. The touch target below is looked
    // up with find, since its absence is what tells a swap from a tap.
    if (!guide || !guide->at("hand").shown()) return "";
    const engine::Node* target = guide->find("toucher/touch");
    if (!target) return "drag";
    const engine::Vec2 at = onScreen(*target, {});
    // std::to_string writes six decimals, as in "tap 300.000000 500.000000"; the tap command can
    // read the two numbers back.
    return "tap " + std::to_string(at.x) + " " + std::to_string(at.y);
}

std::string tap(const std::string& arguments) {
    std::istringstream from(arguments);
    engine::Vec2 at;
    if (!(from >> at.x >> at.y)) throw std::runtime_error("a tap is X Y");
    engine::PointerRouter::instance().press(at);
    engine::PointerRouter::instance().release(at);
    return "ok";
}

/// In one line, each with its label's name.
std::string visibleTexts() {
    std::string all;
    for (const engine::Text* label : engine::World::instance().sceneRoot().collect<engine::Text>())
        all += label->node().name() + ": " + std::string(label->text()) + " | ";
    std::ranges::replace(all, '\n', ' ');
    return all;
}

// A missing canvas or a missing result screen counts as not shown, so this can be asked in any
// scene.
bool resultShown() {
    const engine::Node* node = engine::World::instance().findByName("Canvas");
    const engine::Node* screen = node ? node->find("game_end") : nullptr;
    return screen && screen->shown();
}

}  // namespace

bool matchIsStill() {
    // isINIT is asked first; while it is false, none of the other conditions is evaluated.
    return GamePart::isINIT && !Game::game_logic2::checking() && !Game::game_swaper::Swaping && !GamePart::wait &&
           Game::GamePart_MsgQueue::isEmpty();
}

std::string describeMatch(const Game::board& board,
                          const google::protobuf::RepeatedPtrField<VexMatch3::PlayerInfo>& players) {
    std::string text = Game::GamePart_Print::StrS77(board);
    // Every client seats them in an order of its own.
    std::set<std::string> lines;
    // The set sorts the players' lines, so the seats A, B and B, A give the same text. Two equal
    // lines would become one.
    for (const VexMatch3::PlayerInfo& player : players) lines.insert(Game::GamePart_Print::StrPlayer(player));
    for (const std::string& line : lines) text += line;
    std::ranges::replace(text, '\n', ' ');
    return text;
}

void addTestCommands() {
    const auto add = [](const char* name, auto answer) {
        // The argument text is dropped, so commands added this way take none. The fixed return
        // type lets their answers be literals as well as strings.
        engine::addStepCommand(name, [answer](const std::string&) -> std::string { return answer(); });
    };
    add("scene", [] { return AppLink::instance().isInit ? engine::World::instance().activeScene() : ""; });
    add("home", [] {
        const auto& panels = HotFixProject::Manager::UIManager::Instance();
        const bool open = panels.CheckOpen("MainCtrl") && panels.CheckOpen("HomeCtrl");
        return open && panels.allShown() ? "yes" : "no";
    });
    add("uid", [] { return std::to_string(UserPart::Uid); });
    add("owns", [] { return UserPart::userinfo->ShortDebugString(); });
    add("voice", [] {
        using SDK::sdk_Zego;
        return !sdk_Zego::is_Push ? "" : sdk_Zego::room_id.empty() ? "nowhere" : sdk_Zego::room_type;
    });
    add("match", match);
    // match() is empty while something moves, so the turn counts as the player's own only on a
    // board that stands still.
    add("turn", [] { return !match().empty() && GamePart::CanPlay() ? "own" : "other"; });
    add("result", [] { return resultShown() ? "yes" : "no"; });
    add("texts", visibleTexts);
    add("tutorial", [] {
        registerTutorial();
        return GuidePart::create ? "ok" : "a panel is missing";
    });
    engine::addStepCommand("define", [](const std::string& id) {
        // A missing row answers with an empty text, just like a row whose value is empty.
        const auto row = DataManager::GetConfig<Config::data_00_define>(std::stoi(id), false);
        return row ? row->Value : "";
    });
    add("colour-splits", [] { return std::to_string(test_all7x7::Test()); });
    add("step-of-tutorial", [] { return std::to_string(GuidePart::GuideStep); });
    add("hand", hand);
    engine::addStepCommand("tap", tap);
    engine::addStepCommand("swipe", swipe);
    engine::addStepCommand("click", click);
    engine::addStepCommand("open", [](const std::string& panel) {
        PanelContents::open(panel);
        return "ok";
    });
    engine::addStepCommand("shown", [](const std::string& path) { return reach(path).shown() ? "yes" : "no"; });
    engine::addStepCommand("language", [](const std::string& index) {
        TextManaage::SetLanguage(std::stoi(index));
        return "ok";
    });
    engine::addStepCommand("find-match", [](const std::string& seats) {
        // The number of seats is stored before the search starts, because MatchSegment receives no
        // argument.
        MatchPart::ins().pCount = std::stoi(seats);
        MatchPart::ins().MatchSegment();
        return "ok";
    });
}
