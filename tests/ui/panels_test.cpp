/*
 * Drives the panel manager, the popup queue, the balance bar and the module's own panels through a
 * stepped scene. Small panels append each thing that happens to them to one shared string, story,
 * and the tests compare that string as a whole, so a wrong order or an extra call fails as surely
 * as a missing one. Views arrive in later frames: told() lets them settle and then empties story,
 * while reading story directly shows what a call did on the spot.
 */
#include "ui/panels/panels.h"
#include "account/user_part.h"
#include "core/content/text_manage.h"
#include "engine/elements/controls.h"
#include "tests/support/panel_fixture.h"
#include "ui/panels/hint_ctrl.h"
#include "ui/panels/panel_up_menu.h"

namespace {

using HotFixProject::Controller::BasePanelCtrl;
using HotFixProject::Controller::HintCtrl;
using HotFixProject::Controller::showToast;
using HotFixProject::Controller::showToastOfCode;
using HotFixProject::Manager::UIState;

/// What the panels below went through, in order.
std::string story;

// Each letter makes a type of its own, so one body serves several panels that can be registered
// separately and told apart in story.
template <char Name>
struct Panel final : BasePanelCtrl {
    // The closing zero turns the single letter into a C string, which tell() needs.
    static constexpr char ClassName[] = {Name, 0};
    void Init() override { tell("init"); }
    void OnMessage(int id, const engine::Data&) override { tell(std::to_string(id)); }
    void Open() override {
        // The base goes first, so "open" is noted only after its work has returned; Close keeps
        // the same order.
        BasePanelCtrl::Open();
        tell("open");
    }
    void Close() override {
        BasePanelCtrl::Close();
        tell("close");
    }
    // The brackets are needed: they make a std::string first, since two character arrays cannot be
    // added. For A, tell("init") appends "A:init ", with the blank parting it from the next entry.
    static void tell(const std::string& what) { story += ClassName + (":" + what) + " "; }
    static void done(bool) { tell("done"); }
};
using A = Panel<'A'>;
using B = Panel<'B'>;
using C = Panel<'C'>;
using Above = Panel<'^'>;

/// Looks for whatever it is told.
struct Seeker final : BasePanelCtrl {
    static constexpr const char* ClassName = "Seeker";
    // Static, so a test can set it before the manager has made an instance. It outlasts the test,
    // so whoever changes it must put it back.
    static inline std::string wanted = "Text";
    void Init() override { child(wanted); }
};

class Panels : public PanelTest {
  protected:
    // A, B and C share a layer and push each other out; Above sits on another one and borrows A's
    // template.
    Panels() {
        panels.Register<A>(UILayers::Layer2, "ui/hint.ab", "HintPanel");
        panels.Register<B>(UILayers::Layer2, "ui/forbid.ab", "ForbidPanel");
        panels.Register<C>(UILayers::Layer2, "ui/loading.ab", "LoadingPanel");
        panels.Register<Above>(UILayers::Layer3, "ui/hint.ab", "HintPanel");
        story.clear();
    }
    std::string told() {
        settle();
        // Leaves story empty, so the next expectation covers only what comes after this call.
        return std::exchange(story, "");
    }
};

// Two opens during one load give one init, one open and one done. Messages wait until after done,
// even the one sent before the first open.
TEST_F(Panels, OpenLoadsOnceAndThenDeliversWhatWaits) {
    panels.OnMessage<A>(1);
    panels.Open<A>(A::done);
    panels.Open<A>(A::done);
    panels.OnMessage<A>(2);
    EXPECT_EQ(told(), "A:init A:open A:done A:1 A:2 ");
    EXPECT_EQ(panels.GetCtrl<A>(false)->gameObject->parent()->name(), "Layer2");

    panels.Open<A>(A::done);
    EXPECT_EQ(told(), "") << "it is open";
    panels.Close<A>();
    // The view outlives Close, so 3 arrives before the panel is opened again, and that opening
    // needs no init.
    panels.OnMessage<A>(3);
    panels.Open<A>(A::done);
    EXPECT_EQ(told(), "A:close A:3 A:open A:done ");
}

TEST_F(Panels, OpenClosesTheOthersOfItsLayerAtOnce) {
    panels.Open<Above>();
    panels.Open<A>();
    told();
    panels.Open<B>();
    // No settle here, and story is not emptied either, which is why "A:close " turns up again in
    // the next line.
    EXPECT_EQ(story, "A:close ") << "before the new one has its view";
    EXPECT_EQ(told(), "A:close B:init B:open ");
    // Above is the only other open panel. The check is true because of it and turns false once
    // Layer3 is named.
    EXPECT_TRUE(panels.CheckMaskCtrl1(*panels.GetCtrl<B>(false)));
    EXPECT_FALSE(panels.CheckMaskCtrl1(*panels.GetCtrl<B>(false), {&UILayers::Layer3}));
}

TEST_F(Panels, PreLoadsTakeTurnsAndStayHidden) {
    panels.PreLoad<A>(A::done);
    panels.PreLoad<B>(B::done);
    panels.PreLoad<C>(C::done);
    // No frame has passed and A is first in line, so B has not begun to load.
    EXPECT_EQ(panels.GetCtrl<B>(false)->State, UIState::None);
    EXPECT_EQ(told(), "A:init A:done B:init B:done C:init C:done ");
    EXPECT_FALSE(panels.CheckOpen<A>() || panels.GetCtrl<A>(false)->gameObject->active());

    panels.PreLoad<A>(A::done);
    EXPECT_EQ(told(), "") << "it is loaded";
    panels.Open<Above>(Above::done);
    panels.PreLoad<Above>(Above::done);
    EXPECT_EQ(told(), "^:init ^:done ^:done ") << "a pre-load hides what was to be opened";
}

TEST_F(Panels, ALatePreLoadDoesNotOpenItAgain) {
    panels.PreLoad<A>();
    panels.PreLoad<B>();
    panels.Open<B>();
    // A and B load side by side, so only what B goes through has an order.
    const std::string heard = told(), opened = "B:open ";
    // Equal first and last positions mean no second opening. They would also be equal if there
    // were none, so CheckOpen below has to confirm that one took place.
    EXPECT_EQ(heard.find(opened), heard.rfind(opened)) << heard;
    EXPECT_TRUE(panels.CheckOpen<B>());
}

TEST_F(Panels, OneThatDoesNotFitItsTemplateTellsAndKeepsNobodyWaiting) {
    panels.Register<Seeker>(UILayers::Layer3, "ui/hint.ab", "HintPanel");
    const std::string fits = std::exchange(Seeker::wanted, "card/ok");
    panels.PreLoad<Seeker>();
    // A stands behind Seeker in the queue; its init shows that the failed one has given up its
    // turn.
    panels.PreLoad<A>();
    EXPECT_EQ(told(), "A:init ");
    Seeker::wanted = fits;
    EXPECT_TRUE(std::ranges::any_of(log.lines(), [](const LogLines::Line& line) {
        return line.text.find("HintPanel") != line.text.npos && line.text.find("card/ok") != line.text.npos;
    })) << "with the names of both";
}

TEST_F(Panels, ALobbyThatIsLeftTakesItsPanelsAlong) {
    panels.Open<A>();
    told();
    panels.Open<B>(B::done);
    panels.OnMessage<B>(1);
    // B is still loading here, with a callback and a message waiting. Neither may come through
    // afterwards, nor may B's init. The message that C gets without a canvas is lost too: C opens
    // further down without "C:1".
    canvas->destroy();
    panels.OnMessage<C>(1);
    makeCanvas();
    panels.Init();
    EXPECT_EQ(told(), "A:close ") << "a view that comes too late belongs to nobody";
    EXPECT_EQ(panels.GetCtrl<B>(false), nullptr);

    panels.Open<B>();
    panels.Open<C>();
    // C pushes B out while B is still loading. B is closed at once and still gets its init when
    // the view comes, but no open.
    EXPECT_EQ(told(), "B:close B:init C:init C:open ");
    panels.GetCtrl<C>(false)->Destroy();
    panels.Open<C>();
    EXPECT_EQ(told(), "C:init C:open ") << "a fresh view";
}

// --- popups ----------------------------------------------------------------------------------------------------------

class Popups : public Panels {
  protected:
    Popups() {
        // Above is not registered, so ShowPop<Above>(9) below leaves no trace.
        for (const char* name : {"A", "B", "C"}) pops.Register(name);
    }
    PopManager& pops = PopManager::ins();
};

TEST_F(Popups, WaitForTheirTurnWithTheirLatestMessage) {
    pops.ShowPop<A>(1);
    told();
    pops.ShowPop<B>(2);
    pops.ShowPop<C>(3);
    // B already waits with 2. Asking again replaces the message and moves B to the end, so C comes
    // first with 3, then B with 4.
    pops.ShowPop<B>(4);
    pops.ShowPop<Above>(9);
    EXPECT_EQ(told(), "B:init C:init ") << "they load meanwhile";
    pops.ClosePop();
    EXPECT_EQ(told(), "A:close C:open C:3 ");
    pops.ClosePop();
    EXPECT_EQ(told(), "C:close B:open B:4 ");
    pops.ShowPop<C>(5);
    // Goes ahead of C, which keeps its place and its 5 until A is closed.
    pops.ShowPopNow<A>(6);
    EXPECT_EQ(told(), "B:close A:open A:6 ");
    pops.ClosePop();
    pops.ClosePop();
    // Only A and C are left to close; this third call finds nothing and adds no entry.
    pops.ClosePop();
    EXPECT_EQ(told(), "A:close C:open C:5 C:close ");
}

TEST_F(Popups, GetTheirMessageOnceWhenTheViewComesLate) {
    const auto count = [](const std::string& text, const std::string& part) {
        int found = 0;
        for (std::size_t at = text.find(part); at != std::string::npos; at = text.find(part, at + 1)) ++found;
        return found;
    };
    pops.ShowPop<A>(1);
    // A's turn has already begun with 1, so 2 does not replace it but waits for a turn of its own.
    pops.ShowPop<A>(2);
    EXPECT_EQ(told(), "A:init A:open A:1 ") << "the second call must not hide it";
    pops.ClosePop();
    EXPECT_EQ(told(), "A:close A:open A:2 ");

    // Its turn comes while its view is still behind another one, and was asked for twice.
    panels.PreLoad<Above>();
    pops.ShowPop<B>(3);
    pops.ShowPop<B>(4);
    pops.ClosePop();
    // B's turn has come with 4, which had replaced 3 while waiting. This 5 is therefore a new
    // wish, served after B closes.
    pops.ShowPop<B>(5);
    const std::string late = told();
    EXPECT_EQ(count(late, "B:3"), 0) << late;
    EXPECT_EQ(count(late, "B:4"), 1) << late;
    EXPECT_TRUE(panels.CheckOpen<B>());
    pops.ClosePop();
    EXPECT_EQ(told(), "B:close B:open B:5 ");
}

// --- the balance bar -------------------------------------------------------------------------------------------------

TEST_F(Panels, TheBalanceBarCountsUpAndLeadsBack) {
    UserPart::userinfo = std::make_shared<Common::UserInfo>();
    UserPart::Coin(100);
    panels.Open<A>();
    panels.Open<Above>();
    told();
    engine::Ref<engine::Node> root;
    Manager::ResourceManager::LoadUI("ui/map.ab", "MapPanel", [&](const engine::Ref<engine::Node>& map) {
        root = map;
        root->setParent(canvas.get());
    });
    ASSERT_TRUE(stepUntil([&] { return static_cast<bool>(root); }));
    engine::Node& view = root->at("UpMenu");
    BalanceBar bar(view, true, A::ClassName);
    const engine::Text& coins = view.at("Coin/number/Text").need<engine::Text>();
    // An eighth is exact in binary, so the steps add up without rounding errors.
    const auto shownAfter = [&](int eighths) {
        for (int i = 0; i < eighths; ++i) engine::World::instance().step(.125f);
        return coins.text();
    };
    EXPECT_EQ(coins.text(), "100");
    UserPart::Coin(160);
    // A rise is spread over one second: halfway from 100 to 160 is 130.
    EXPECT_EQ(shownAfter(4), "130");
    EXPECT_EQ(shownAfter(4), "160");
    UserPart::Coin(200);
    EXPECT_EQ(shownAfter(4), "180");
    UserPart::Coin(120);
    // A lower balance is not counted down but shown with the next step.
    EXPECT_EQ(shownAfter(1), "120");
    UserPart::Coin(220);
    // Two eighths are a quarter of the way from 120 to 220, hence 145.
    EXPECT_EQ(shownAfter(2), "145");
    bar.Clear();
    // Nine eighths would have been enough to reach 220, so Clear has stopped the count.
    EXPECT_EQ(shownAfter(9), "145");

    view.at("btn_Return").need<engine::Button>().clicked.raise();
    // The button sends message 1 to the panel named in the constructor, then closes it; Above is
    // left alone.
    EXPECT_EQ(told(), "A:1 A:close ");
    root->destroy();
    // Static, so it would carry over into later tests.
    UserPart::userinfo = nullptr;
}

// --- this module's own -----------------------------------------------------------------------------------------------

class OwnPanels : public PanelTest {
  protected:
    OwnPanels() { registerUiPanels(); }
    // Gives "-" if the panel has no controller, no view or a hidden one, so callers can compare
    // plain texts.
    std::string toast() {
        const auto panel = panels.GetCtrl<HintCtrl>(false);
        if (!panel || !panel->gameObject || !panel->gameObject->shown()) return "-";
        return panel->gameObject->at("Text").need<engine::Text>().text();
    }
    static void frames(float seconds) {
        // The thousandth keeps rounding in the sum from adding a step: .35 seconds take exactly
        // seven.
        for (float time = 0; time < seconds - .001f; time += .05f) engine::World::instance().step(.05f);
    }
};

TEST_F(OwnPanels, AllFindWhatTheyBind) {
    for (const std::string& name : panels.classNames()) {
        bool open = false;
        panels.Open(name, [&](bool) { open = true; });
        // The callback is the proof that a panel opened; if it stays out, the panel's name is
        // printed.
        EXPECT_TRUE(stepUntil([&] { return open; })) << name;
    }
}

TEST_F(OwnPanels, AToastLastsASecondFromItsOpening) {
    showToast("first");
    ASSERT_TRUE(stepUntil([&] { return toast() == "first"; }, 0));
    frames(.6f);
    showToast("second");
    EXPECT_EQ(toast(), "second");
    // This makes .95 seconds since "first" opened, and the next .1 passes the full second,
    // although "second" is only .45 old by then.
    frames(.35f);
    EXPECT_EQ(toast(), "second");
    frames(.1f);
    EXPECT_EQ(toast(), "-") << "a later text does not keep it";
    showToast("third");
    frames(.9f);
    EXPECT_EQ(toast(), "third");
    // Code 0 takes the toast down at once, before its second is over.
    showToastOfCode(0);
    EXPECT_EQ(toast(), "-");
}

TEST_F(OwnPanels, AToastKnowsTheServersCodes) {
    TextManaage::InitSetLanguage();
    // The texts load in the background; without this wait both sides of the comparison below could
    // be empty.
    ASSERT_TRUE(stepUntil([] { return !TextManaage::GetTextInfo(48).empty(); }));
    for (const auto& [code, text] : {std::pair{143, 248}, {140, 48}, {2101, 48}, {2102, 72}, {106, 72}}) {
        showToastOfCode(code);
        ASSERT_TRUE(stepUntil([&] { return toast() != "-"; }, 0));
        EXPECT_EQ(toast(), TextManaage::GetTextInfo(text)) << code;
    }
    // The timer of a panel that has gone with its lobby finds nobody.
    panels.Clear();
    frames(1.2f);
}

}  // namespace
