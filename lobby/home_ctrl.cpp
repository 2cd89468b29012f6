/*
 * Runs a home screen whose pages and activities depend on the panels that the client has
 * registered. Init hides or removes what has no panel, then sets up scrolling, buttons and
 * listeners and draws the player's progress. A press on a ranked button plays its puppet and goes
 * through EventpCount, which stores the choice in MatchPart and starts from there. Opening the
 * panel and changing the page both restart the puppets through ResetPage.
 */
#include "lobby/home_ctrl.h"

#include <string>

#include "account/user_part.h"
#include "core/data_manager.h"
#include "core/loger.h"
#include "engine/controls.h"
#include "engine/image.h"
#include "engine/text.h"
#include "match/match_part.h"
#include "ui/ny_spineer.h"
#include "ui/sprite_manager.h"
#include "ui/ui_manager.h"
#include "ui/util_button.h"

namespace HotFixProject::Controller {
namespace {

using engine::Button;
using engine::Image;
using engine::Text;
using Manager::UIManager;

const std::string Pages = "ScrollView/Viewport/Content";
// Built from Pages, so it has to stay below it: strings at this level are set up in the order in
// which they are written.
const std::string Ranked = Pages + "/item1/Mune/";

/// The pages from left to right, each with the panel that its matches begin in. The client has the others as soon as it
/// has their panels.
constexpr struct {
    const char *name, *panel;
} pages[] = {{"item1", HomeCtrl::ClassName}, {"item2", "PlaceBetsIconCtrl"}, {"item3", "InviteRoomCtrl"}};

/// What the day has to offer; shown as soon as the client has its panel.
constexpr struct {
    const char *button, *panel;
} activities[] = {
    {"act_qiandao", "SignInCtrl"},           {"act_zuanpan", "DailySpinCtrl"}, {"act_Ranking", "RankingListCtrl"},
    {"act_wool", "InvitationRewardCtrl"},    {"act_Store", "AvatarStoreCtrl"}, {"act_FirstPay", "FirstPayCtrl"},
    {"act_Facebook", "BindingFacebookCtrl"},
};

/// The puppets of a page and the letters that their animations begin with.
constexpr struct {
    // The path is looked up under each page's "Mune", and a page may lack some of them. The letter
    // makes the names: "A" gives A00 for coming in, A02 for waiting and A03 for a press.
    const char *node, *letter;
} puppets[] = {{"anmition", ""}, {"btn_1v1/anmition", "A"}, {"btn_multiplayer/anmition", "B"}};

bool has(const char* panel) {
    return UIManager::Instance().isRegistered(panel);
}

/// Plays an animation once and then goes on with the one for waiting.
void playThenWait(engine::Node& puppet, const std::string& letter, const char* first,
                  const std::function<void()>& arrived = {}) {
    // The callback outlives this call, so it holds the node by reference count and copies the
    // letter and the function.
    ny_spineer(puppet).Play(letter + first, [node = engine::Ref<engine::Node>(puppet), letter, arrived] {
        if (arrived) arrived();
        ny_spineer(*node).Play(letter + "02", {}, true, true);
    });
}

}  // namespace

void HomeCtrl::Init() {
    for (const auto& activity : activities) {
        engine::Node& button = child(std::string("ActivityMune/") + activity.button);
        // The button is wired even while hidden, so its visibility alone decides whether the
        // player can reach the panel.
        button.setActive(has(activity.panel));
        Util_Button::Register(button.need<Button>(), [panel = activity.panel] { UIManager::Instance().Open(panel); });
    }
    int count = 0;
    for (const auto& page : pages) {
        // Pages without a panel are taken out before the ScrollPage is made further down, so that
        // it is built for the pages that stay.
        if (has(page.panel))
            ++count;
        else
            child(Pages + "/" + page.name).destroy();
    }
    // A single page needs no lights: with item1 alone the count is 1 and the slider is hidden.
    child("slider").setActive(count > 1);
    auto& rect = child("ScrollView").add<engine::ScrollRect>();
    rect.content = child(Pages);
    rect.horizontal = true;
    rect.vertical = false;
    pages_ = std::make_unique<ScrollPage>(rect, [this](int page) { pageChanged(page); });
    bindButtons();
    AddPartListner(PartEvent::CHANGE_EXP, [this] { Grad(); });
    AddPartListner(PartEvent::UPDATE_USERINFO, [this] {
        Grad();
        showStreak();
    });
    Grad();
    showStreak();
}

void HomeCtrl::Open() {
    BasePanelCtrl::Open();
    // The puppets can start only when the panel has its node.
    if (gameObject) ResetPage();
}

void HomeCtrl::Destroy() {
    // The scroller calls back into this object, so it goes before the base class takes the panel
    // down.
    pages_.reset();
    BasePanelCtrl::Destroy();
}

// --- into a match ----------------------------------------------------------------------------------------------------

void HomeCtrl::bindButtons() {
    const auto play = [this](const char* name, const char* letter, int players) {
        engine::Node& button = child(Ranked + name);
        // Letter and number of players are copied into the handler, while the button is held by
        // reference: it is the node that the handler is registered on.
        Util_Button::Register(button.need<Button>(), [this, &button, letter, players] {
            playThenWait(button.at("anmition"), letter, "03");
            EventpCount(Common::GptIntegral, players);
        });
    };
    play("btn_1v1", "A", 2);
    play("btn_multiplayer", "B", 4);
}

void HomeCtrl::EventpCount(Common::GamePlayType type, int pCount) {
    MatchPart& match = MatchPart::ins();
    // Both fields are set before MatchSegment, which is to start with the new choice.
    match.pCount = pCount;
    match.gamePlayType = type;
    Loger::Debug("===============type:" + Common::GamePlayType_Name(type) +
                 "=============pcount:" + std::to_string(pCount));
    match.MatchSegment();
}

// --- pages -----------------------------------------------------------------------------------------------------------

void HomeCtrl::pageChanged(int) {
    // The number of the page isn't needed, since all pages come in anew and not just the one in
    // view.
    ResetPage();
}

void HomeCtrl::ResetPage() {
    for (const auto& page : child(Pages).children()) {
        engine::Node& menu = page->at("Mune");
        // Held by a counted reference, because the puppets arrive after this loop has ended.
        const engine::Ref<engine::Node> caption = menu.at("text");
        caption->setActive(false);
        // Each puppet found on the page starts its entrance, and the first to arrive brings the
        // caption back; later ones just set it again.
        for (const auto& puppet : puppets)
            if (engine::Node* node = menu.find(puppet.node))
                playThenWait(*node, puppet.letter, "00", [caption] { caption->setActive(true); });
    }
}

// --- the player's progress -------------------------------------------------------------------------------------------

void HomeCtrl::Grad() {
    const int exp = UserPart::EXP();
    const DataManager::GradeInfo tiers(exp);
    // Points that fit no tier leave the card untouched, and the reads below rely on this check.
    if (!tiers.nowdata) return;
    const int from = tiers.nowdata->Exp, to = tiers.nextdata->Exp;
    const std::string card = Ranked + "segment/";
    const auto write = [&](const char* label, const std::string& text) { control<Text>(card + label).setText(text); };
    write("last/tx_segment", std::to_string(from));
    write("next/tx_segment", std::to_string(to));
    write("current/tx_segment", std::to_string(exp) + "/" + std::to_string(to));
    // With 250 points between 200 and 400 the bar is at (250 - 200) / (400 - 200) = 0.25. When
    // both bounds are equal there is no way left to measure, so the bar is full and nothing is
    // divided by zero.
    control<Image>(card + "sSlider/slider")
        .setFillAmount(from == to ? 1 : static_cast<float>(exp - from) / static_cast<float>(to - from));
    SpriteManager::GetSegment(tiers.nowdata->ID, control<Image>(card + "last/img_sIcon"));
    SpriteManager::GetSegment(tiers.nextdata->ID, control<Image>(card + "next/img_sIcon"));
}

void HomeCtrl::showStreak() {
    const int streak = UserPart::userinfo->extend_info().game_status().current_win_streak();
    const std::string strip = Ranked + "successmune/";
    constexpr int Full = 3;
    child(strip + "full").setActive(streak >= Full);
    child(strip + "nofull").setActive(streak < Full);
    // Runs over stars 1 and 2, as the third win switches to the "full" node. A streak of 2 gives
    // both the sprite of "have", a streak of 0 gives both that of "none".
    for (int star = 1; star < Full; ++star)
        control<Image>(strip + "nofull/item" + std::to_string(star))
            .setSprite(control<Image>(strip + (streak >= star ? "have" : "none")).sprite());
}

}  // namespace HotFixProject::Controller
