/*
 * Makes dolls that are handed out empty and filled as their assets arrive. The Create methods
 * build the node and start loading its body; SetAvatarInfo chooses between a whole doll and the
 * plain figure, and dresses the latter in skin and pieces. LoadPart serves the clothes: it turns
 * the slots of a piece into pictures and reports when each slot has an answer. Loads can outlast
 * the doll, so the callbacks here check that it is still there before they touch it.
 */
#include "economy/avatar/avatar_manage.h"

#include <optional>
#include <string>

#include "account/user_part.h"
#include "core/content/content_ids.h"
#include "core/resources/resource_manager.h"
#include "core/tools/loger.h"
#include "economy/avatar/avatar_store_part.h"
#include "ui/look/sprite_manager.h"

using Manager::ResourceManager;

namespace {

using Avatar = AvatarManage::Avatar;

constexpr int Boy = 1, Girl = 2, FirstDoll = 10001_item;

Avatar newAvatar() {
    return engine::Node::make("avatar")->add<Game::game_avatar>();
}

const char* plainBody(int gender) {
    return gender == Boy ? "boy" : "girl";
}

const Config::Numbers& slotsOf(const Config::data_07_1_AvatarParts& part, int gender) {
    return gender == Boy ? part.SlotsBoy : part.SlotsGirl;
}

void loadBody(Game::game_avatar& avatar, const std::string& name, const char* failure) {
    const auto arrived = [name, failure, target = Avatar(avatar)](const engine::TemplatePtr& found) {
        if (!found) return Loger::Debug(failure + name);
        if (!target) return;
        const engine::Ref<engine::Node> body = found->make();
        // Only the child "spine" is handed over. The rest of the made node is destroyed right
        // after, so SetAvatar has to take what it needs during the call.
        target->SetAvatar(body->at("spine"));
        body->destroy();
    };
    ResourceManager::LoadAsset<engine::Template>("prefabs/avatar/" + name + ".ab", "avatar_" + name, arrived);
}

}  // namespace

Avatar AvatarManage::CreateAvatar() {
    const Avatar avatar = newAvatar();
    avatar->uid = UserPart::Uid;
    if (const auto& own = AvatarStorePart::ins().avatarInfo) SetAvatarInfo(*avatar, *own);
    return avatar;
}

Avatar AvatarManage::CreateAvatar(std::int64_t uid) {
    if (uid == 0) {
        constexpr int FlowerWreath = 14007_item, GingerBraids = 14018_item, HeartSweater = 14038_item;
        return CraeteAvatarGen(Girl, {FlowerWreath, GingerBraids, HeartSweater});
    }
    const Avatar avatar = newAvatar();
    avatar->uid = uid;
    AvatarStorePart::ins().LoadUserAvatar(uid, [avatar](const Userinfo::UserAvatarDressInfo& info) {
        if (avatar) SetAvatarInfo(*avatar, info);
    });
    return avatar;
}

Avatar AvatarManage::CraeteAvatarGen(int gender, const std::vector<int>& parts) {
    const Avatar avatar = newAvatar();
    avatar->gen = gender;
    loadBody(*avatar, plainBody(gender), "加载默认人偶失败：");
    for (const int part : parts) avatar->ChangePart(part);
    return avatar;
}

Avatar AvatarManage::CreateAvatarID(int id) {
    const Avatar avatar = newAvatar();
    loadBody(*avatar, std::to_string(id == 0 ? FirstDoll : id), "加载人偶失败：");
    return avatar;
}

void AvatarManage::SetAvatarInfo(Game::game_avatar& avatar, const Userinfo::UserAvatarDressInfo& info) {
    // A copy, because doll and skin are taken out before the loop over the pieces. A missing entry
    // reads as 0, which means that none is worn.
    std::map<std::string, int> worn(info.avatar_info().begin(), info.avatar_info().end());
    const int doll = worn[AvatarStorePart::WholeDoll];
    worn.erase(AvatarStorePart::WholeDoll);
    const int skin = worn["skin"];
    worn.erase("skin");
    avatar.gen = info.gender();
    const bool fits = AvatarStorePart::CheckAvatarGen(doll, info.gender());
    loadBody(avatar, fits ? std::to_string(doll) : plainBody(info.gender()), "加载人偶失败：");
    if (doll > 0) return;
    if (skin > 0) avatar.ChangeSkin(skin);
    for (const auto& [place, id] : worn) {
        if (id <= 0) continue;
        Loger::Debug("部位：" + place + "，对应的id:" + std::to_string(id));
        const auto part = DataManager::GetConfig<Config::data_07_1_AvatarParts>(id);
        // A piece can lack slots for one gender; it would have nothing to show on this body and is
        // passed over.
        if (part && !slotsOf(*part, info.gender()).empty()) avatar.ChangePart(id);
    }
}

void AvatarManage::LoadPart(int part, int gen, PartLoaded finish, Avatar wearer) {
    const Part row = DataManager::GetConfig<Config::data_07_1_AvatarParts>(part);
    // For an unknown piece finish is never called, whereas one without slots for this gender
    // reports at once with no pictures.
    if (!row) return;
    const Config::Numbers& slots = slotsOf(*row, gen);
    if (slots.empty()) return finish(row, {});
    using Answers = std::vector<std::optional<engine::SpritePtr>>;
    // One place for each slot, shared by all the callbacks. An empty optional is still awaited; a
    // null picture is an answer too, and means that there is none.
    const auto answers = std::make_shared<Answers>(slots.size());
    const auto arrived = [answers, row, finish](std::size_t place, const engine::SpritePtr& picture) {
        (*answers)[place] = picture;
        std::vector<engine::SpritePtr> pictures;
        // Finish runs only when no place is empty. With three slots answered in the order 2, 0, 1,
        // the first two answers return here, and the third passes on the pictures as 0, 1, 2. A
        // second answer for a slot finds all places filled and so reports again.
        for (const auto& answer : *answers) {
            if (!answer) return;
            pictures.push_back(*answer);
        }
        finish(row, pictures);
    };
    for (std::size_t i = 0; i < slots.size(); ++i) {
        const auto slot = DataManager::GetConfig<Config::data_07_2_AvatarSlots>(slots[i]);
        if (!slot) {
            // A slot without a row has to count as answered, or the others would wait for it
            // forever. If it is the last one open, finish runs inside this loop.
            arrived(i, nullptr);
            continue;
        }
        SpriteManager::load_spriteweb(
            "avatarslot", SpriteManager::iconaddress() + slot->Icon + ".png",
            [arrived, i](const engine::SpritePtr& picture) { arrived(i, picture); }, wearer);
    }
}
