/*
 * Shows a doll beside icons of the clothes in the store tables, and a click on an icon puts that
 * piece on the doll. runWardrobe builds the client world and the window, waits for the tables, and
 * then makes the page, whose constructor already reads them. The page holds the current doll and
 * the icons of one kind at a time. With a picture name, savePictures drives the page through the
 * same calls that the buttons make, and steps frames while pictures load.
 */
#include "tools/viewer/wardrobe.h"

#include <cstdio>
#include <filesystem>
#include <stdexcept>
#include <thread>
#include <vector>

#include "core/content/data_manager.h"
#include "core/hub/frame_hub.h"
#include "core/settings/settings.h"
#include "core/tools/loger.h"
#include "economy/avatar/avatar_manage.h"
#include "engine/files/template.h"
#include "engine/host/main_loop.h"
#include "engine/host/window.h"
#include "engine/scene/world.h"
#include "tools/viewer/client_world.h"
#include "tools/viewer/packed.h"
#include "ui/look/sprite_manager.h"
#include "ui/touch/util_button.h"

using namespace engine;

namespace viewer {
namespace {

constexpr int Boy = 1, Girl = 2, Columns = 4;
// Four icons of this width take 720 of the grid's 750 units.
constexpr float Cell = 180;
// These words are parts of button paths, of the store's Type values and of picture file names, so
// a change must fit the template and the tables too.
const std::vector<std::string> kinds{"head", "body", "ornament"};

// The callbacks of its buttons and timer hold `this`, so a page must not be copied or moved.
class test_avatar {
  public:
    explicit test_avatar(Node& screen) : screen_(screen) {
        const auto bind = [&](const std::string& path, Util_Button::Action click) {
            Util_Button::Register(screen.at(path).need<Button>(), std::move(click));
        };
        bind("go_gen/btn_nan", [this] { showAvatar(Boy); });
        bind("go_gen/btn_nv", [this] { showAvatar(Girl); });
        for (const std::string& kind : kinds) bind("go_part/btn_" + kind, [this, kind] { showParts(kind); });
        showAvatar(Boy);
        showParts(kinds.front());
    }

    void showParts(const std::string& kind) {
        for (const Ref<Node>& icon : icons_) icon->destroy();
        icons_.clear();
        parts_.clear();
        for (const auto& row : DataManager::GetConfigs<Config::data_04_Store>()) {
            // Checked from left to right, so goods[0][0] is read only where it exists.
            if (row->Type != "avatar_" + kind || row->goods.empty() || row->goods[0].empty()) continue;
            if (DataManager::GetConfig<Config::data_07_1_AvatarParts>(row->goods[0][0])) addIcon(row->goods[0][0]);
        }
        // The division drops the remainder and one row is added back: 5 parts give 1 * 180 + 180 =
        // 360, room for two rows.
        const auto rows = static_cast<float>(parts_.size() / Columns);
        screen_->at("go_avatars").setSize({750, rows * Cell + Cell});
    }
    // A place past the end does nothing, so savePictures may ask for place 0 of a kind that has no
    // parts.
    void putOn(std::size_t place) {
        if (place >= parts_.size()) return;
        Loger::Debug("change part:" + std::to_string(parts_[place]));
        avatar_->ChangePart(parts_[place]);
    }

  private:
    void showAvatar(int gender) {
        if (avatar_) avatar_->node().destroy();
        // The new doll starts from an empty list of parts, so what the last one wore is not
        // carried over.
        avatar_ = AvatarManage::CraeteAvatarGen(gender, {});
        avatar_->PutInto(screen_->at("doll"));
        avatar_->SetRound(true);
        constexpr float MoveSeconds = 2;
        nyFramework::ny_update::doInterval(
            timers_,
            [this](int number) {
                using Avatar = Game::game_avatar;
                // The timer's number picks the move by its remainder: 5 % 4 = 1 plays PlayWin.
                constexpr void (Avatar::*moves[])() = {&Avatar::PlayNormal, &Avatar::PlayWin, &Avatar::PlayLose,
                                                       &Avatar::PlayTurn};
                ((*avatar_).*moves[number % 4])();
            },
            MoveSeconds);
    }
    void addIcon(int part) {
        // Taken before the push at the end, so it is the index that this part will have in parts_;
        // the click hands it to putOn.
        const std::size_t place = parts_.size();
        Node& grid = screen_->at("go_avatars");
        const Ref<Node> icon = grid.at("avatar").clone();
        icon->setParent(&grid);
        icon->setActive(true);
        const auto column = static_cast<float>(place % Columns), row = static_cast<float>(place / Columns);
        // Offsets are the cells' centres, with the columns even around the middle: place 5 is
        // column 1, row 1, at (-90, -270).
        icon->setOffset({(column - 1.5f) * Cell, (-row - .5f) * Cell});
        const Ref<Node> picture = Node::make("picture");
        picture->setParent(icon.get());
        picture->setSize({120, 120});
        SpriteManager::LoadImageSprite<Config::data_07_1_AvatarParts>("avatarpart", part, picture->add<Image>());
        Util_Button::Register(icon->need<Button>(), [this, place] { putOn(place); });
        icons_.push_back(icon);
        parts_.push_back(part);
    }

    Ref<Node> screen_;
    nyFramework::Timers timers_;
    AvatarManage::Avatar avatar_;
    std::vector<Ref<Node>> icons_;
    std::vector<int> parts_;
};

/// Frames in real time: pictures are on their way.
void wait(float seconds) {
    constexpr auto Frame = std::chrono::milliseconds(16);
    // The world advances by a fixed step, however long the frame really took: half a second is 32
    // steps.
    for (float time = 0; time < seconds; time += .016f) {
        World::instance().step(.016f);
        std::this_thread::sleep_for(Frame);
    }
}

void loadTables(const std::string& settings) {
    // The address has to be set before Awake starts loading from it.
    DataManager::config_url = Settings::read(settings).fileHostUrl();
    bool loaded = false;
    DataManager::Awake([&](float part) { loaded = part >= 1; });
    // Loading goes on only while frames are stepped; ten tries of half a second give it about five
    // seconds.
    for (int tries = 0; tries < 10 && !loaded; ++tries) wait(.5f);
    if (!loaded) throw std::runtime_error("the local server does not answer; ./play starts it");
}

void savePictures(Window& window, test_avatar& page, const std::filesystem::path& file) {
    for (const std::string& kind : kinds) {
        page.showParts(kind);
        page.putOn(0);
        wait(1.5f);
        // The kind goes between stem and extension: out/doll.png becomes out/doll-head.png.
        const std::string picture =
            file.parent_path() / (file.stem().string() + "-" + kind + file.extension().string());
        window.savePicture(picture);
        std::puts(picture.c_str());
    }
}

}  // namespace

void runWardrobe(const Options& options) {
    const ClientWorld client(options);
    Window window(
        {.title = "Wardrobe", .width = options.width, .height = options.height, .hidden = !options.picture.empty()});
    const Bundles bundles = openAll(options.bundles);
    loadTables(options.settings);
    const Ref<Node> screen = Template::read("Wardrobe", readFile("tools/viewer/wardrobe.xml"))->make();
    screen->setParent(&ClientWorld::makeCanvas());
    // Made after the tables are loaded, and declared last, so it ends before the screen, the
    // window and the world do.
    test_avatar page(*screen);
    if (options.picture.empty())
        runFrames(window);
    else
        savePictures(window, page, options.picture);
}

}  // namespace viewer
