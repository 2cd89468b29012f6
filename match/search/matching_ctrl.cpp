/*
 * Runs the panel that waits for players, from a single taken place to a full table. Open seats the
 * player himself and starts the clock and the pictures; messages then bring more players, either
 * from MatchPart or inside a room's data, and both ways end in seat and, once every place is
 * filled, in complete. The clock is registered on the controller itself, so Close and Destroy each
 * take it off. The variant for two adds a way out: the panel moves aside first and closes after a
 * delay.
 */
#include "match/search/matching_ctrl.h"

#include <string>
#include <utility>
#include <vector>

#include "account/user_part.h"
#include "core/content/config_rows.h"
#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/hub/frame_hub.h"
#include "core/tools/kept.h"
#include "core/tools/loger.h"
#include "engine/elements/text.h"
#include "engine/host/window.h"
#include "match/search/match_panel.h"
#include "match/search/match_part.h"
#include "ui/look/ny_spineer.h"
#include "ui/look/picture_loader.h"
#include "ui/look/sprite_manager.h"
#include "ui/touch/util_button.h"

using nyFramework::ny_update;

namespace HotFixProject::Controller {
namespace {

/// It may still ring from the lobby.
constexpr int MapPieceSound = 29_sound;

/// One after the other.
void fetchPictures(std::vector<std::string> addresses) {
    if (addresses.empty()) return;
    const std::string next = std::move(addresses.back());
    addresses.pop_back();
    // The rest of the list travels in the callback, so the next picture is asked for only when
    // this one has reported back. Of three addresses the last goes first.
    SpriteManager::load_spriteweb("head", next, [left = std::move(addresses)](const auto&) { fetchPictures(left); });
}

/// Those who are found are seen for a moment only: their heads have to be there by then.
void fetchHeads() {
    std::vector<std::string> addresses;
    for (const auto& item : DataManager::GetConfigs<Config::data_00_All>())
        if (item->Type == "gamedoll") addresses.push_back(SpriteManager::iconaddress() + item->Icon + ".png");
    fetchPictures(std::move(addresses));
}

}  // namespace

void MatchingCtrl::Init() {
    seats_.clear();
    // The number of children here decides how many players make a match complete.
    for (const auto& place : child("Plyer").children()) seats_.emplace_back(*place);
    slides_ = std::make_unique<MatchSlides>(control<engine::Image>("introduc/icon"));
    Util_Button::Register(control<engine::Button>("btn_cancel"), [] {
        Loger::Debug("取消匹配");
        MatchPart::ins().CancelMatch();
    });
}

void MatchingCtrl::Open() {
    BasePanelCtrl::Open();
    // Everything below reaches into the loaded panel and slides_, which Init creates.
    if (!gameObject) return;
    Loger::Debug("开始匹配！");
    ny_spineer(child("VS")).Play("01", {}, true, true);
    slides_->Open();
    seat({&UserPart::userinfo->basic_info()});
    searching(true);
    // Each opening is a new search, whose bet has yet to be taken.
    paid_ = false;
    startClock();
    fetchHeads();
}

void MatchingCtrl::Close() {
    BasePanelCtrl::Close();
    DataManager::StopSound(MapPieceSound);
    stopClock();
    // There are no slides before Init or after Destroy.
    if (slides_) slides_->Close();
}

void MatchingCtrl::Destroy() {
    DataManager::StopSound(MapPieceSound);
    stopClock();
    slides_.reset();
    BasePanelCtrl::Destroy();
}

void MatchingCtrl::OnMessage(int msgId, const engine::Data& msg) {
    if (!gameObject) return;
    if (msgId == ShowPlayers) showFound();
    const auto room = msg.object<GameHallCommon::NormalMatchRoomData>();
    if (msgId == ShowRoom && room) showRoom(*room);
}

// --- players ---------------------------------------------------------------------------------------------------------

void MatchingCtrl::showFound() {
    const MatchPart& match = MatchPart::ins();
    const std::vector<const Common::UserBasicInfo*> found = match.seatedPlayers();
    // With fewer players than places the clock runs on and no bet is taken. Otherwise the first
    // full answer finds paid_ false and takes, say, 100 coins off; a second one finds it true and
    // takes nothing.
    if (found.size() < seats_.size()) return Loger::Debug("——————————————正在匹配！");
    seat(found);
    complete();
    // The server has taken the bet; the next balance that it sends says so too.
    if (match.gamePlayType == Common::GptCoin && !std::exchange(paid_, true))
        UserPart::Coin(keptSum(UserPart::Coin(), -match.coinCount));
}

void MatchingCtrl::showRoom(const GameHallCommon::NormalMatchRoomData& room) {
    std::vector<const Common::UserBasicInfo*> members;
    for (const GameHallCommon::RoomUserInfo& member : room.room_user_info())
        members.push_back(&member.user_basic_info());
    MatchPart::seatOwnFirst(members);
    seat(members);
    // This runs for each state of the room, so a short list also switches back on what complete
    // may have switched off.
    members.size() < seats_.size() ? searching(true) : complete();
}

void MatchingCtrl::complete() {
    Loger::Debug("==============================匹配成功！");
    stopClock();
    searching(false);
}

void MatchingCtrl::seat(const std::vector<const Common::UserBasicInfo*>& players) {
    // With one player and four places, the first place shows him and the other three get nullptr,
    // which marks them as free.
    for (std::size_t i = 0; i < seats_.size(); ++i) seats_[i].show(i < players.size() ? players[i] : nullptr);
    // Whoever is found comes with his head.
    engine::keepPicture(PictureLoader::untilShown());
}

void MatchingCtrl::searching(bool on) {
    child("tx_Match").setActive(on);
    child("btn_cancel").setActive(on);
}

// --- the clock -------------------------------------------------------------------------------------------------------

void MatchingCtrl::startClock() {
    time_ = 0;
    ny_update::doUpdate(*this, [this](float seconds) {
        time_ += seconds;
        // The cast cuts the fraction off: after 3.9 seconds the text reads 3S.
        control<engine::Text>("tx_Match/Text1/time").setText(std::to_string(static_cast<int>(time_)) + "S");
    });
}

void MatchingCtrl::stopClock() {
    ny_update::RemoveUpdate(*this);
}

// --- the end of a search for two -------------------------------------------------------------------------------------

void Match2Ctrl::Open() {
    // A close that still waits from the last search would otherwise shut the panel that opens now.
    leaving_.clear();
    // cardPlace_ is set only once the panel has moved aside, so the first opening has nothing to
    // put back.
    if (gameObject && cardPlace_) {
        ny_animator(child("Plyer")).Play("load", 0);
        child("introduc").setLocalPosition(*cardPlace_);
    }
    MatchingCtrl::Open();
}

void Match2Ctrl::OnMessage(int msgId, const engine::Data& msg) {
    if (msgId != EndMatching) return MatchingCtrl::OnMessage(msgId, msg);
    if (gameObject) leave();
}

void Match2Ctrl::leave() {
    constexpr float CardWay = 200, CardSeconds = .4f, ShownSeconds = 1;
    // Taken once, before the first move; a later call could find the card already shifted and keep
    // the wrong place.
    if (!cardPlace_) cardPlace_ = child("introduc").localPosition();
    MatchPanel::moveAside(*gameObject, CardWay, CardSeconds);
    // The move takes .4 of this one second, so the panel stands aside for about .6 seconds before
    // it closes.
    nyFramework::ny_update::doLater(
        leaving_,
        [this] {
            Loger::Debug("匹配结束！");
            Close();
        },
        ShownSeconds);
}

}  // namespace HotFixProject::Controller
