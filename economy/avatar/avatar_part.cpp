/*
 * Collects the dolls whose heads can be shown, and sends the player's choice to the server.
 * InitAvatar begins the list from the configuration; the server's reply and rewards add to it
 * through AddGameDoll. InitAvatar clears the list, so it has to come before the others, or what
 * they added is lost. A choice changes the local user info only after the server has accepted it.
 */
#include "economy/avatar/avatar_part.h"

#include <algorithm>

#include "account/account_link.h"
#include "account/card_changes.h"
#include "account/user_part.h"
#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/hub/part_mgr.h"
#include "core/tools/loger.h"
#include "net/clients/userinfo.h"
#include "net/rpc/ask_until.h"
#include "net/rpc/reply_head.h"

namespace {

constexpr int FreeHeadsRow = 11002_define;

}  // namespace

AvatarPart& AvatarPart::ins() {
    static AvatarPart part;
    return part;
}

void AvatarPart::InitAvatar() {
    avatarlist.clear();
    const auto row = DataManager::GetConfig<Config::data_00_define>(FreeHeadsRow);
    if (!row) return;
    const Config::Lists heads = DataManager::arrylist(row->Value);
    for (const int id : heads.front()) AddGameDoll(id);
}

void AvatarPart::AddGameDoll(int id) {
    // A known id is neither added nor told again, so the same reply can be taken repeatedly. If 5
    // is in the list and the server names 5 and 9, only 9 raises the event.
    if (std::ranges::find(avatarlist, id) != avatarlist.end()) return;
    avatarlist.push_back(id);
    PartMgr::Event(PartEvent::CHANGE_AVATARHEAD, id);
}

void AvatarPart::GetAvatarInfo(Done finish) {
    askUntil(GClientUserinfo::GetUserGameDoll, {}, {"LoadAvatarData", 1}, succeeded(NoHead::IsFailure),
             [this, finish](const std::shared_ptr<Userinfo::GetUserGameDollRsp>& reply) {
                 for (const auto id : reply->game_doll_ids()) {
                     Loger::Debug("拥有的特殊人偶：" + std::to_string(id));
                     AddGameDoll(static_cast<int>(id));
                 }
                 Loger::Debug("============加载avatar=======");
                 if (finish) finish(true);
             });
}

void AvatarPart::SetGameDoll(int id, Done func) {
    ++CardChanges::heads;
    const auto request = [id] {
        Userinfo::UpdateGameDollReq sent;
        sent.set_game_doll_id(id);
        return sent;
    };
    const auto answered = [id, func](const std::shared_ptr<Userinfo::UpdateGameDollRsp>& reply) {
        const bool success = succeeded(reply, NoHead::IsFailure);
        // Called before the local card changes: a callback that reads the game doll there still
        // finds the old one. It is called without a check, so it must not be empty.
        func(success);
        if (!success) return toastFailureAndReadAgain(reply);
        UserPart::userinfo->mutable_basic_info()->set_game_doll(id);
        PartMgr::Event(PartEvent::CHANGE_HEAD);
    };
    CardChanges::send(GClientUserinfo::UpdateGameDoll, request, answered);
}

void AvatarPart::AddAvatar(const RewardList& rewards) {
    for (const Common::RewardItem& item : rewards) {
        const std::string type = itemType(item.id());
        if (type == "gamedoll") {
            Loger::Debug("获得新头像：" + std::to_string(item.id()));
            AddGameDoll(static_cast<int>(item.id()));
        } else if (type == "avatar") {
            // The id of such an item doesn't go into the list itself; the server is asked which
            // dolls he has now.
            GetAvatarInfo();
        }
    }
}
