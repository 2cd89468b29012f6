/*
 * Puts the game's widgets on one screen and either runs them in a window or saves two pictures of
 * them. runGallery starts the client, sets the sound table and the balances, waits until panels
 * and texts are loaded, and builds the screen from its template. Only then does it hand the nodes
 * to Gallery, whose constructor binds buttons, fills the lists and starts the animations. With a
 * picture name, savePictures plays the part of the user: it drags a list, then opens the loading
 * panel and a toast.
 */
#include "tools/viewer/gallery.h"

#include <chrono>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <memory>
#include <numbers>
#include <thread>

#include "account/user_part.h"
#include "core/content/data_manager.h"
#include "core/content/text_manage.h"
#include "core/hub/frame_hub.h"
#include "engine/elements/pointer.h"
#include "engine/files/template.h"
#include "engine/host/main_loop.h"
#include "engine/scene/world.h"
#include "tools/viewer/client_world.h"
#include "tools/viewer/packed.h"
#include "ui/lists/ny_scrollview.h"
#include "ui/lists/scroll_view_dynamic.h"
#include "ui/lists/scroll_view_general.h"
#include "ui/lists/scroll_view_multi.h"
#include "ui/lists/scroll_view_rank.h"
#include "ui/look/ny_number.h"
#include "ui/look/ny_spineer.h"
#include "ui/panels/hint_ctrl.h"
#include "ui/panels/loading_ctrl.h"
#include "ui/panels/panel_up_menu.h"
#include "ui/panels/panels.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/centring.h"
#include "ui/touch/scroll_page.h"
#include "ui/touch/util_button.h"

using namespace engine;
using HotFixProject::Controller::HintCtrl;
using HotFixProject::Controller::LoadingCtrl;
using HotFixProject::Controller::showToast;
using HotFixProject::Manager::UIManager;

namespace viewer {
namespace {

constexpr int HintOfInput = 1305;

struct Cell final : BaseItem {
    void Awake() override { gameObject->at("Text").need<Text>().setText(std::to_string(Count + 1)); }
};

/// A row that is as high as its text.
struct Letter final : ny_ScrollviewItem {
    // item_idx follows the order in which fillLists adds the views: 0 is rows/mine and 1 is
    // rows/other, so the two must change together.
    Letter(std::string words, bool mine) : text(std::move(words)) { item_idx = mine ? 0 : 1; }
    void RefreshData(Node& view) override {
        Text& label = view.at("Text").need<Text>();
        label.setText(text);
        const Vec2 size = view.size(), inside = label.node().size();
        // The width stays, and the text is measured at the label's own width; a text 60 high gives
        // a row of 80.
        view.setSize({size.x, label.preferredHeight(text, inside.x) + 20});
        RefreshFinish();
    }
    std::string text;
};

class Gallery {
  public:
    explicit Gallery(Node& all)
        : bar_(all.at("UpMenu"), true, HintCtrl::ClassName),
          grid_(all.at("grid/content"), &all.at("grid/content/cell"), true),
          dynamic_(all.at("dynamic/content"), all.at("dynamic/content/cell"),
                   {.paddingleft = 8, .paddingtop = 8, .spacing = {0, 8}}),
          rows_(all.at("rows"), {.top = 12, .bottom = 12}),
          pages_(pager(all.at("pages")), {}),
          centred_(pager(all.at("centred")).node()),
          ladder_(all.at("ladder/moved/content"), &all.at("ladder/moved/content/cell"), &all.at("ladder/moved")),
          sections_(all.at("sections/content")),
          girl_(all.at("puppet")) {
        bindButtons(all);
        fillLists(all);
        animate(all);
    }

  private:
    // Turns a plain node into a sideways scroller. It runs inside the initialiser list because
    // pages_ and centred_ are built from the ScrollRect that it adds.
    static ScrollRect& pager(Node& node) {
        ScrollRect& rect = node.add<ScrollRect>();
        rect.content = node.at("content");
        rect.horizontal = true;
        rect.vertical = false;
        return rect;
    }

    void bindButtons(Node& all) {
        const auto button = [&](const char* path) -> Button& { return all.at(path).need<Button>(); };
        Util_Button::Register(button("buttons/toast"), [] {
            showToast("A toast lasts a second");
            UserPart::Coin(UserPart::Coin() + 250);
        });
        Util_Button::Register(button("buttons/wait"), [] {
            UIManager::Instance().Open<LoadingCtrl>();
            nyFramework::ny_update::doLater(
                "gallery", [] { UIManager::Instance().Close<LoadingCtrl>(); }, 2);
        });
        button("buttons/pressed").setPressed(true);
        Util_Button::ActiveButton(button("buttons/disabled"), false);
        for (const auto& node : all.at("toggles").children()) {
            const auto show = [on = Ref(node->at("on"))](bool isOn) { on->setActive(isOn); };
            node->need<Toggle>().changed.add(show);
            // Adding the listener does not run it, so the mark is hidden by hand; otherwise it
            // would keep the state it has in the template.
            show(false);
        }
        // Set after the loop, when this toggle's listener is in place to show its mark.
        all.at("toggles/2").need<Toggle>().setIsOn(true);
    }

    void fillLists(Node& all) {
        grid_.setView.ConstrainCout = 3;
        grid_.setView.paddingleft = grid_.setView.paddingtop = 11;
        grid_.setView.spacing = {8, 8};
        for (int i = 0; i < 40; ++i) grid_.Add();

        std::vector<ScrollView_Dynamic::ItemPtr> cells;
        for (int i = 0; i < 10'000; ++i) cells.push_back(std::make_shared<Cell>());
        dynamic_.AddList(cells, false);

        rows_.AddItem(all.at("rows/mine"));
        rows_.AddItem(all.at("rows/other"));
        constexpr const char* words[] = {"Hello!",
                                         "Rows are as high as their texts, and only a few of them have views.",
                                         "مرحبا بك في اللعبة", "Short", "The list stands at its end and follows it."};
        std::vector<ny_Scrollview::ItemPtr> letters;
        // The two remainders mix texts and sides: row 6 is words[1] as mine, row 7 is words[2] as
        // the other, and the pattern repeats after 15 rows.
        for (int i = 0; i < 100; ++i) letters.push_back(std::make_shared<Letter>(words[i % 5], i % 3 == 0));
        rows_.SetDatas(letters, 1);

        sections_.setView = {.paddingleft = -70, .paddingtop = 10, .spacing = {0, 10}};
        sections_.Init();
        sections_.SetViewMethod();

        all.at("centred/content").setLocalPosition({centred_.childrenPos().at(0), 0});

        ladder_.setView.Horizontal = false;
        for (int i = 0; i < 5; ++i) ladder_.Add();
    }

    void animate(Node& all) {
        girl_.Play("01", {}, true, true);
        all.at("list").add<spine_runer>(std::vector<std::string>{"03", "04"}, "loop");
        all.at("number").need<nyFramework::ny_number>().setValue("+12345");
        const auto breathing = std::make_shared<tweenScale>(all.at("breathing"), .8f);
        breathing->From = {1, 1};
        breathing->To = {1.2f, 1.2f};
        // A quarter of a sine wave, fast at first and slow at the end: 0 gives 0, .5 gives about
        // .71 and 1 gives 1.
        breathing->Curve = [](float part) { return std::sin(part * std::numbers::pi_v<float> / 2); };
        breathing->Play({}, nyFramework::ny_tweenType::PINGPONG);
        tweenAlpha::MOVETO(all.at("fading"), .3f, 1);
    }

    BalanceBar bar_;
    ScrollView_Multi<Cell> grid_;
    ScrollView_Dynamic dynamic_;
    ny_Scrollview rows_;
    ScrollPage pages_;
    ScrollRectCenter centred_;
    ScrollView_General<Cell> ladder_;
    ScrollView_Rank sections_;
    ny_spineer girl_;
};

/// So that buttons click and the balances show something.
void prepare() {
    const std::string sounds(Config::data_08_Sound::file);
    // The table is stored under its name before it is loaded by that name. Its path is relative,
    // so readFile throws unless the viewer runs in the project's folder.
    DataManager::save_file(sounds, "", readFile("assets/tables/" + sounds));
    DataManager::load_file(sounds);
    UserPart::userinfo = std::make_shared<Common::UserInfo>();
    UserPart::Coin(12450);
    UserPart::Diamond(380);
}

/// Holds a list past its start, as a finger does.
void pull(const Node& list) {
    PointerRouter& pointer = PointerRouter::instance();
    // World positions count from the centre of the canvas, the pointer from its corner: on a
    // canvas of 750x1334 a list at {0, 0} is pressed at {375, 667} times the scale.
    const Vec2 middle = (list.worldPosition() + World::instance().canvasSize() * .5f) * pointer.scale();
    pointer.press(middle);
    // Twenty moves of 10 canvas units add up to 200 towards negative y. The press is not released
    // here; the caller has to cancel it.
    for (int i = 1; i <= 20; ++i) pointer.move(middle - Vec2{0, static_cast<float>(10 * i)} * pointer.scale());
}

void savePictures(Window& window, const Node& all, const std::string& file) {
    pull(all.at("dynamic"));
    ClientWorld::runFor(.5f);
    window.savePicture(file);
    // Ends the hold that pull began, so that it does not last into the second picture.
    PointerRouter::instance().cancel();
    UIManager::Instance().Open<LoadingCtrl>();
    showToast("A toast lies above everything");
    ClientWorld::runFor(.5f);
    const std::filesystem::path path = file;
    // The suffix goes between stem and extension: out/gallery.png gives out/gallery-waiting.png.
    const std::string waiting = path.parent_path() / (path.stem().string() + "-waiting" + path.extension().string());
    window.savePicture(waiting);
    std::printf("%s\n%s\n", file.c_str(), waiting.c_str());
}

}  // namespace

void runGallery(const Options& options) {
    // Declared first and so destroyed last: the world is reset after the window, the bundles and
    // the node references below are gone.
    const ClientWorld client(options);
    prepare();
    Window window(
        {.title = "Gallery", .width = options.width, .height = options.height, .hidden = !options.picture.empty()});
    const Bundles bundles = openAll(options.bundles);
    World& world = World::instance();
    Node& canvas = ClientWorld::makeCanvas();
    registerUiPanels();
    registerUiParts();
    ClientWorld::runFor(.1f);
    UIManager::Instance().Init();
    // The panels' pictures and the balance bar come from the game's own bundles.
    int missing = 2;
    // Each callback counts missing down by reference, whatever its bool says; the loop below stays
    // in this function until both have come.
    for (const char* panel : {"HintCtrl", "LoadingCtrl"})
        UIManager::Instance().PreLoad(panel, [&](bool) { --missing; });
    // Steps of no length let loading go on while no world time passes, and the pause keeps the
    // loop from taking a whole core. A hint that is no longer empty shows that the texts have
    // arrived.
    while (missing > 0 || TextManaage::GetTextInfo(HintOfInput).empty()) {
        world.step(0);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    const Ref<Node> screen = Template::read("Gallery", readFile("tools/viewer/gallery.xml"))->make();
    TextManaage::SetPanelTextInfo(*screen);
    screen->setParent(&canvas);
    screen->setSiblingIndex(0);
    Node& all = screen->at("all");
    // Only UpMenu is wanted from the map's template. It has to move under all before the rest is
    // destroyed, and before Gallery looks it up there for its balance bar.
    const auto map = Template::read("MapPanel", *findFile(bundles, "template", "MapPanel"))->make();
    map->at("UpMenu").setParent(&all);
    map->destroy();
    ClientWorld::runFor(.5f);

    {
        // The block ends the widgets while screen still holds their nodes; the panels are cleared
        // before that, with the widgets still in place.
        Gallery gallery(all);
        ClientWorld::runFor(.5f);
        if (options.picture.empty())
            runFrames(window);
        else
            savePictures(window, all, options.picture);
        UIManager::Instance().Clear();
    }
}

}  // namespace viewer
