#include "match/play/scene_game.h"

#include <memory>
#include <stdexcept>

#include "account/user_part.h"
#include "board/session/game_part.h"
#include "core/content/text_manage.h"
#include "core/resources/audio_manager.h"
#include "core/resources/resource_manager.h"
#include "core/tools/loger.h"
#include "engine/elements/image.h"
#include "engine/scene/world.h"
#include "match/guide/guide_part.h"
#include "match/play/chat_part.h"
#include "match/play/confirm_panel.h"
#include "match/play/gift_part.h"
#include "match/search/match_panel.h"
#include "match_view/match_screen.h"
#include "ui/panels/loading_ctrl.h"
#include "ui/panels/settings_panel.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"

namespace {

constexpr int RoundsOfAMatch = 4;

/// The better the player, the finer the place that he plays in.
void loadBackground(engine::Node& canvas) {
    constexpr int TiersEach = 4, Finest = 5;
    const int level = UserPart::Level();
    const std::string name = "0" + std::to_string((level < TiersEach * Finest ? level / TiersEach : Finest) + 1);
    const engine::Ref<engine::Image> picture = canvas.at("gameUI/top/game_bg").need<engine::Image>();
    Manager::ResourceManager::LoadAssetSprite("bg/game_bg/" + name + ".ab", name, [picture](engine::SpritePtr sprite) {
        if (picture && sprite) picture->setSprite(sprite);
    });
}

/// The match has a spinner of its own: the lobby's went with its scene.
void bindLoading(engine::Node& canvas) {
    const auto panel = std::make_shared<HotFixProject::Controller::LoadingCtrl>();
    panel->OnLoadDown(canvas.at("LoadingPanel"));
    panel->Open();
    canvas.onDestroy([panel] { panel->Destroy(); });
}

void bindLeaving(engine::Node& canvas) {
    const auto dialog = std::make_shared<ConfirmPanel>(canvas.at("ConfirmPanel"));
    dialog->SetButton(GamePart::GameLeft);
    Util_Button::Register(canvas.at("gameUI/topUI/btn_Left").need<engine::Button>(), [dialog] { dialog->Open(); });
}

void bindSettings(engine::Node& canvas) {
    const engine::Ref<engine::Node> root = canvas.at("SettingsPanel");
    const auto panel = std::make_shared<SettingsPanel>(*root, false);
    Util_Button::Register(canvas.at("gameUI/topUI/btn_Setting").need<engine::Button>(), [root, panel] {
        panel->LouadUI(false);
        root->setActive(true);
    });
}

void addEmotesAndGifts(engine::Node& canvas) {
    auto emotes = std::make_shared<ExpressionPenel>(canvas.at("ExpressionPenel"),
                                                    [](int emote) { ChatPart::ins().SendExpressionInfo(emote); });
    auto gifts = std::make_shared<Game::game_gift>(canvas.at("game_gift"), canvas.at("playerbtn"), GiftPart::SendGift);
    ChatPart::ins().expressionPanel = emotes;
    GiftPart::ins().giftpanel = gifts;
    canvas.onDestroy([emotes, gifts]() mutable {
        ChatPart::ins().Clear();
        emotes.reset();
        gifts.reset();
    });
}

void addGuide(engine::Node& view) {
    constexpr float HintAlpha = .5f;
    GuidePart::Ctrl = std::make_shared<HotFixProject::Controller::GuideCtrl>();
    GuidePart::Ctrl->isOpen = false;
    GuidePart::Ctrl->OnLoadDown(view);
    GuidePart::Ctrl->SetAlpha(HintAlpha);
    view.onDestroy([] { GuidePart::Ctrl = nullptr; });
}

}  // namespace

void scene_game::init(int pCount) {
    Loger::Debug("======================= init scene_game ================");
    Manager::AudioManager::StopMusic();
    HotFixProject::Manager::UIManager::Instance().Init();
    engine::Node* canvas = engine::World::instance().findByName("Canvas");
    if (!canvas) throw std::runtime_error("the match scene has no canvas");
    canvas->at("loading").setActive(false);
    TextManaage::SetPanelTextInfo(*canvas);
    loadBackground(*canvas);

    GamePart::tRound = RoundsOfAMatch;
    auto screen = std::make_shared<Game::match_screen>(*canvas, pCount);
    GamePart::VIEW = screen;
    // The screen lives as long as its scene.
    canvas->onDestroy([screen]() mutable { screen.reset(); });
    addEmotesAndGifts(*canvas);
    addGuide(canvas->at("game_guide"));
    MatchPanel::Show(canvas->at("MatchPanel"));
    bindLoading(*canvas);
    bindLeaving(*canvas);
    bindSettings(*canvas);
    GamePart::EnterRoom();
}
