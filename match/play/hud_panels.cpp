/*
 * Runs the pieces of the match's screen as panels of the UIManager. registerHudPanels must come
 * first, since ManageGameUI and ManageGameEndUI open and close the pieces by name. After that the
 * panels hear of the match in two ways: part events bring the list of players and changed
 * balances, and messages bring the next turn, emotes and gifts. Controllers with a view of their
 * own build it in Init on the nodes of their gameObject.
 */
#include "match/play/hud_panels.h"

#include "board/session/game_part.h"
#include "core/tools/loger.h"
#include "match/play/chat_part.h"
#include "match/play/gift_part.h"
#include "match/search/match_part.h"
#include "match/search/matching_ctrl.h"
#include "match_view/match_background.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"

using HotFixProject::Manager::UIManager;

namespace HotFixProject::Controller {

// --- pieces ----------------------------------------------------------------------------------------------------------

void GameBGCtrl::Open() {
    BasePanelCtrl::Open();
    if (gameObject) showMatchBackground(control<engine::Image>("bg_head"));
}

void GameUICtrl::Init() {
    bar_ = std::make_unique<::Game::turn_bar>(child("top/slider_turn"));
    const int players = MatchPart::ins().pCount;
    // Seats count from 1 in the scene and from 0 in seats_. The loop ends at the first missing
    // node, so a template with two seats yields two even when pCount is 4.
    for (int seat = 1; seat <= players && gameObject->find("topUI/player" + std::to_string(seat)); ++seat)
        seats_.push_back(std::make_unique<::Game::seat_panel>(*gameObject, seat, players));
    child("waiting").setActive(false);
    // It would lie over the board: here the background is a panel of its own.
    child("top/game_bg").setActive(false);
    Util_Button::Register(control<engine::Button>("topUI/btn_Setting"), [] {
        constexpr int ShowLanguages = 1;
        UIManager::Instance().Open("SettingsCtrl");
        UIManager::Instance().OnMessage("SettingsCtrl", ShowLanguages, false);
    });
    Util_Button::Register(control<engine::Button>("topUI/btn_Left"), [] { UIManager::Instance().Open<ConfirmCtrl>(); });
    AddPartListner(PartEvent::GAME_LOADPALYER, {});
}

void GameUICtrl::Destroy() {
    // The seats and the bar were built on this panel's nodes, so they go before the base class
    // runs its own Destroy.
    seats_.clear();
    bar_.reset();
    BasePanelCtrl::Destroy();
}

void GameUICtrl::OnPartEvent(PartEvent, const engine::Data& data) {
    // Only one event is listened to, so its kind isn't checked. Players take seats in the order of
    // the list, and the shorter of the two lists ends the loop; without a list nobody is bound.
    const auto players = data.object<std::vector<VexMatch3::PlayerInfo>>();
    for (std::size_t i = 0; players && i < seats_.size() && i < players->size(); ++i) seats_[i]->bind((*players)[i]);
}

// Whose turn it is comes from GamePart, not from the message, so GamePart must be up to date
// before NextPlayer is sent.
void GameUICtrl::OnMessage(int msgId, const engine::Data&) {
    if (msgId != NextPlayer || !gameObject) return;
    child("waiting").setActive(!GamePart::own_turn());
    for (const auto& seat : seats_) seat->highlight(seat->uid() == GamePart::Round_Uid);
}

void ConfirmCtrl::Init() {
    view_ = std::make_unique<ConfirmPanel>(*gameObject);
    Util_Button::Register(control<engine::Button>("btn_yes"), GamePart::GameLeft);
    Util_Button::Register(control<engine::Button>("btn_cancel"), [this] { Close(); });
}

void ConfirmCtrl::Open() {
    BasePanelCtrl::Open();
    if (view_) view_->Refresh();
}

// --- emotes and gifts ------------------------------------------------------------------------------------------------

void GameSocialCtrl::Init() {
    view_ = std::make_unique<GameSocialPanel>(
        *gameObject, [](int emote) { ChatPart::ins().SendExpressionInfo(emote); }, GiftPart::SendGift);
    for (const PartEvent e :
         {PartEvent::CHANGE_COIN, PartEvent::CHANGE_DIAMOND, PartEvent::UPDATE_USERINFO, PartEvent::GAME_LOADPALYER})
        AddPartListner(e, {});
}

void GameSocialCtrl::Destroy() {
    view_.reset();
    BasePanelCtrl::Destroy();
}

void GameSocialCtrl::OnPartEvent(PartEvent e, const engine::Data& data) {
    if (!view_) return;
    if (e != PartEvent::GAME_LOADPALYER) return view_->mGameGiftPanel.UpdataCost();
    Loger::Debug("用户信息加载！");
    std::vector<Common::UserBasicInfo> cards;
    if (const auto players = data.object<std::vector<VexMatch3::PlayerInfo>>())
        for (const VexMatch3::PlayerInfo& player : *players) cards.push_back(player.usr_basic_info());
    view_->LoadPlayerInfo(cards);
}

// Message number and payload type must agree, otherwise nothing plays. A chat without an emote is
// skipped too, and a Gift needs its target, while its from may be empty.
void GameSocialCtrl::OnMessage(int msgId, const engine::Data& msg) {
    if (!view_ || !gameObject) return;
    if (const auto chat = msg.object<VexMatch3::InGameChatRsp>(); chat && msgId == ShowChat)
        if (const auto emote = ChatPart::emoteOf(*chat)) view_->mExpressionPenel.Play(chat->uid(), *emote);
    if (const auto robots = msg.object<ChatPart::expressiondata>(); robots && msgId == ShowEmote)
        view_->mExpressionPenel.Play(robots->uid, robots->expid);
    if (const auto gift = msg.object<Gift>(); gift && msgId == ShowGift && gift->to)
        view_->mGameGiftPanel.pool.PlayGift(gift->id, gift->from.get(), *gift->to, {});
}

}  // namespace HotFixProject::Controller

void registerHudPanels() {
    using namespace HotFixProject::Controller;
    UIManager& panels = UIManager::Instance();
    panels.Register<GameBGCtrl>(UILayers::LGameBG, "ui/gamebg.ab", "GameBGPanel");
    panels.Register<GamePieceCtrl<Checkerboard>>(UILayers::LGameBG_effect, "ui/gamecheckerboard.ab",
                                                 "Gamecheckerboard");
    panels.Register<GameUICtrl>(UILayers::LGameUI, "ui/gameui.ab", "gameUIPanel");
    panels.Register<GamePieceCtrl<Effects>>(UILayers::LGameUI_effect, "ui/gameeffects.ab", "game_effects");
    panels.Register<GameSocialCtrl>(UILayers::LGame_Social, "ui/gamesocial.ab", "GameSocialPanel");
    panels.Register<GamePieceCtrl<Props>>(UILayers::LGame_Prop, "ui/gameprops.ab", "game_props");
    panels.Register<ConfirmCtrl>(UILayers::LGame_CtrlUI, "ui/confirm.ab", "ConfirmPanel");
    panels.Register<GamePieceCtrl<Skills>>(UILayers::LGame_Skill, "ui/gameskill.ab", "game_skill");
}

namespace {

// Each string equals the ClassName of a controller registered above. The background must stay
// first, because ManageGameUI picks it as pieces[0].
constexpr const char* pieces[] = {"GameBGCtrl",     "GamecheckerboardCtrl", "GameUICtrl",
                                  "GameSocialCtrl", "GameSkillCtrl",        "GamePropCtrl"};

}  // namespace

// For 2 players all six pieces open and Match2Ctrl is told that matching has ended; for 4 only
// GameBGCtrl opens. Comparing pointers is enough, as piece is copied from the same array.
void ManageGameUI(int players) {
    // Only a duel has more than its background.
    for (const char* piece : pieces)
        if (players == 2 || piece == pieces[0]) UIManager::Instance().Open(piece);
    using HotFixProject::Controller::Match2Ctrl;
    if (players == 2) UIManager::Instance().OnMessage<Match2Ctrl>(Match2Ctrl::EndMatching);
}

// Goes through all six whatever the number of players was, so Close also gets names that a match
// of four never opened.
void ManageGameEndUI() {
    for (const char* piece : pieces) UIManager::Instance().Close(piece);
}
