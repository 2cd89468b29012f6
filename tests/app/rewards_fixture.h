/*
 * Turns what the client believes and what the server holds into two maps from a readable key to a
 * number, and checks that they become equal. The heart is go(): it notes the server's state, lets
 * something happen, and steps the client, clicking reward windows away, until the server has
 * changed and both maps agree. The two sides must use the same keys and leave out the same things,
 * or equal possessions would look different.
 */
#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <string>

#include "app/links.h"
#include "core/hub/native_bridge.h"
#include "economy/avatar/avatar_frame_part.h"
#include "economy/avatar/avatar_part.h"
#include "economy/avatar/avatar_store_part.h"
#include "economy/owned/package_part.h"
#include "economy/owned/prop_part.h"
#include "economy/rewards/goods_ctrl.h"
#include "economy/sdk/app_lovin.h"
#include "economy/shop/store_part.h"
#include "engine/elements/controls.h"
#include "localserver/players/days.h"
#include "localserver/players/items.h"
#include "localserver/players/rewards.h"
#include "net/clients/phone.h"
#include "progress/daily_spin_part.h"
#include "progress/steps.h"
#include "tests/support/signed_in_player.h"
#include "ui/touch/util_button.h"

/// All that a player is and owns, as text, so that a difference can be read.
using Owned = std::map<std::string, double>;

/// Does things on the client, and compares what it believes with what the server says.
class Rewards : public SignedInPlayer {
  protected:
    Rewards() {
        fillLinks();
        registerProgressSteps();
        // What was asked before the sign-in is asked once more soon. Those answers must not tell of what he had before
        // a reward.
        for (int tenths = 0; tenths < 30; ++tenths) stepFrame(.1f);
        for (const char* step : {"SiginInfo", "PropInfo", "PropFragment", "GetAvatarInfo", "GetStorBuyAmout",
                                 "AvatarFramePart::LoadFramesInfo", "AvatarFramePart::LoadMedalsInfo", "GetAvatarStore",
                                 "AvatarStorePart::UpdateAvatarList", "DailyTimeInfo"})
            run(step);
    }
    ~Rewards() override { StartupSteps::instance().clear(); }

    /// As the client believes.
    static Owned believed() {
        Owned owned{{"coins", UserPart::Coin()},
                    {"diamonds", UserPart::Diamond()},
                    {"wool", UserPart::XCoin()},
                    {"free spins", DailySpinPart::ins().DailySpinNumber()}};
        note(owned, UserPart::userinfo->basic_info());
        const PropInfo& props = PropPart::ins().propInfo;
        // The four lists share the keys of the other items. note() overwrites, so an id found
        // twice keeps its last number instead of a sum.
        for (const auto* list :
             {&props.prop_jin_list, &props.prop_yin_list, &props.prop_tong_list, &props.prop_zi_list})
            for (const PropData& prop : *list) note(owned, prop.id, prop.number);
        for (const auto& entry : PackagePart::ins().PackList)
            note(owned, entry->pkg_content().kind(), entry->pkg_content().amount());
        for (const int head : AvatarPart::ins().avatarlist)
            if (head > LastFreeHead) note(owned, head, 1);
        for (const auto& frame : AvatarFramePart::ins().FrameList) note(owned, frame.avatar_frame_id(), 1);
        for (const auto& medal : AvatarFramePart::ins().MedalList) note(owned, medal.medal_id(), 1);
        for (const auto& [part, item] : AvatarStorePart::ins().part_dict) note(owned, part, 1);
        for (const auto& [place, part] : AvatarStorePart::ins().avatarInfo->avatar_info()) wear(owned, place, part);
        return owned;
    }
    /// As it is.
    Owned real() {
        // Held to the end, so that no change made under the same mutex, as in grant(), falls
        // between two of the readings.
        localserver::World& world = server->world();
        const std::lock_guard lock(world.mutex);
        const Common::BalanceInfo balance = localserver::balanceOf(world, uid);
        // One spin a day is free. After three spins this is -2, which is raised to 0 below before
        // the tickets are added: with two tickets that makes 2, not 0.
        const std::int64_t freeToday = 1 - localserver::dailyCount(world, uid, "spins");
        const std::int64_t tickets = localserver::itemsOf(world, uid, localserver::spin_tickets);
        Owned owned{{"coins", balance.user_coin()},
                    {"diamonds", balance.user_diamond()},
                    {"wool", balance.user_wool()},
                    {"free spins", static_cast<double>(std::max<std::int64_t>(freeToday, 0) + tickets)}};
        note(owned, localserver::cardOf(world, uid).value());
        for (const auto range :
             {localserver::props, localserver::prop_pieces, localserver::map_pieces, localserver::heads,
              localserver::dolls, localserver::frames, localserver::clothes, localserver::medals})
            for (const auto& [item, count] : localserver::itemsIn(world, uid, range)) {
                // believed() notes 1 for a head, frame, medal or garment, however many the server
                // has booked. So ids from 3000 to 40000 count as 1 here: 95 pieces of 2102 stay
                // 95, but two of 10011 become 1.
                const bool counted = item < 3000 || item > 40000;
                if (item > LastFreeHead || item < localserver::heads.first) note(owned, item, counted ? count : 1);
            }
        for (const auto& [place, part] : localserver::dressOf(world, uid)) wear(owned, place, part);
        return owned;
    }
    static void note(Owned& owned, int item, int count) {
        // Zero is the same as absent, so an item that the client still lists with number 0 does
        // not differ from one that the server no longer names.
        if (count != 0) owned["item " + std::to_string(item)] = count;
    }
    static void note(Owned& owned, const Common::UserBasicInfo& card) {
        owned["head"] = static_cast<double>(card.game_doll());
        owned["frame"] = card.avatar_frame();
        owned["gender"] = card.gender();
        // The map holds only numbers, so the name goes into the key; another name gives another
        // key, and the maps differ.
        owned["name " + card.nick_name()] = 1;
    }
    static void wear(Owned& owned, const std::string& place, int part) {
        if (part != 0) owned["on the " + place] = part;
    }

    /// Collects what the reward window shows; false once it is gone.
    bool collecting() {
        if (!panels.CheckOpen<HotFixProject::Controller::GoodsCtrl>()) return false;
        const auto& window = panels.GetCtrl<HotFixProject::Controller::GoodsCtrl>(false)->gameObject;
        // The window can be open before its object is there, so that is checked first. After a
        // click the answer is still true; whether the window has gone is found out by the next
        // call.
        if (window && window->at("panel/Button").shown())
            Util_Button::onClick(window->at("panel/Button").need<engine::Button>());
        return true;
    }

    /// Something happens, and afterwards the client knows exactly what the player has.
    void go(const std::string& way, const std::function<void()>& act) {
        const Owned before = real();
        act();
        // collecting() comes first, as it also does the clicking, and nothing is compared while a
        // window is open. An act that changes nothing on the server runs out of time here, even if
        // both sides agree.
        EXPECT_TRUE(stepUntil([&] { return !collecting() && real() != before && believed() == real(); }, .1f)) << way;
        EXPECT_EQ(believed(), real()) << way;
    }
    static void buy(int row, std::size_t price) {
        StorePart::BuyStore(price, DataManager::GetConfig<Config::data_04_Store>(row));
    }
    /// As a phone shows it: the server books the gift, and then the game hears of it.
    void watchFilm(int advert) {
        const auto tell = [](const std::string& notice) {
            nyFramework::nyNative::SendToGame(R"({"key": "applovin", "method": ")" + notice + R"("})");
        };
        SDK::AppLovin::Init();
        tell("onadloaded");
        SDK::AppLovin::ShowAD(advert);
        Phone::OpenFilmReq request;
        request.set_advert(advert);
        std::shared_ptr<Phone::OpenFilmRsp> film;
        GClientPhone::OpenFilm(request, [&](const auto& reply) { film = reply; });
        ASSERT_TRUE(stepUntil([&] { return film != nullptr; }));
        // The server is told the length of the film in milliseconds, 30 seconds as 30000, so that
        // the test need not wait for it.
        server.wind(film->seconds() * 1000);
        Phone::EndFilmReq end;
        end.set_showing(film->showing());
        // Copied, because the answer may come when this function and its locals are gone.
        GClientPhone::EndFilm(end, [tell](const auto&) { tell("onuserrewarded"); });
    }
    void grant(const std::function<void(localserver::World&)>& change) {
        const std::lock_guard lock(server->world().mutex);
        change(server->world());
    }

    static constexpr int LastFreeHead = 10010;
    const std::int64_t uid = UserPart::Uid;
};
