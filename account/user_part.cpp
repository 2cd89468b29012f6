/*
 * Holds what is known of the signed-in player and sends his changes to the server. InitUser fills
 * the static fields from a sign-in reply and hands the tokens to the network clients; it must have
 * succeeded once before the record is used. The plain setters change the local record alone and
 * raise an event for a new value. Choices such as figure, frame and gender go through sendCard,
 * which sends the whole card, while renaming has a request of its own and also settles the price.
 */
#include "account/user_part.h"

#include <algorithm>
#include <stdexcept>

#include "account/account_link.h"
#include "account/card_changes.h"
#include "account/events/apps_flyer.h"
#include "account/login_part.h"
#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/hub/part_mgr.h"
#include "core/tools/kept.h"
#include "core/tools/loger.h"
#include "core/tools/message_dump.h"
#include "core/tools/number_parser.h"
#include "net/clients/userinfo.h"
#include "net/rpc/ask_until.h"
#include "net/rpc/grpc_client.h"
#include "net/rpc/reply_head.h"
#include "net/socket/session_link.h"

namespace {

constexpr int DefaultHead = 10001_item, NoviceRow = 11006_define;

/// Stores a value that is new and says so.
template <class Value, class Set>
void change(const Value& old, const Value& value, PartEvent event, Set set) {
    // Compared first, so that a balance told again with the same amount does not wake the
    // listeners.
    if (old == value) return;
    set(value);
    // Raised after the value is stored: a listener that reads the record finds the new one.
    PartMgr::Event(event);
}

void report(const UserPart::Done& func, bool success) {
    if (func) func(success);
}

}  // namespace

Common::UserInfo& UserPart::record() {
    if (!userinfo) throw std::logic_error("nobody has signed in yet");
    return *userinfo;
}

// --- what he is and has ----------------------------------------------------------------------------------------------

std::string UserPart::Name() {
    return record().basic_info().nick_name();
}
void UserPart::Name(const std::string& value) {
    change(Name(), value, PartEvent::CHANGE_NAME,
           [](const auto& v) { record().mutable_basic_info()->set_nick_name(v); });
}

int UserPart::Coin() {
    return record().extend_info().balance_status().user_coin();
}
void UserPart::Coin(int value) {
    change(Coin(), value, PartEvent::CHANGE_COIN,
           [](int v) { record().mutable_extend_info()->mutable_balance_status()->set_user_coin(v); });
}

int UserPart::Diamond() {
    return record().extend_info().balance_status().user_diamond();
}
void UserPart::Diamond(int value) {
    change(Diamond(), value, PartEvent::CHANGE_DIAMOND,
           [](int v) { record().mutable_extend_info()->mutable_balance_status()->set_user_diamond(v); });
}

// The record keeps this balance as `user_wool`. It is a double compared exactly, so the slightest
// difference counts as a change.
double UserPart::XCoin() {
    return record().extend_info().balance_status().user_wool();
}
void UserPart::XCoin(double value) {
    change(XCoin(), value, PartEvent::CHANGE_XCOIN,
           [](double v) { record().mutable_extend_info()->mutable_balance_status()->set_user_wool(v); });
}

std::int64_t UserPart::Charm() {
    return record().extend_info().game_status().charm();
}
void UserPart::Charm(std::int64_t value) {
    change(Charm(), value, PartEvent::CHANGE_CHARM,
           [](auto v) { record().mutable_extend_info()->mutable_game_status()->set_charm(v); });
}

std::int64_t UserPart::Wealth() {
    return record().extend_info().game_status().wealth();
}
void UserPart::Wealth(std::int64_t value) {
    change(Wealth(), value, PartEvent::CHANGE_WEALTH,
           [](auto v) { record().mutable_extend_info()->mutable_game_status()->set_wealth(v); });
}

int UserPart::EXP() {
    return record().basic_info().level_info().exp();
}
// Does not use change(), because what is stored may differ from what is given: the record gets at
// least 0, while the event carries the value as it came.
void UserPart::EXP(int value) {
    if (EXP() == value) return;
    record().mutable_basic_info()->mutable_level_info()->set_exp(std::max(value, 0));
    PartMgr::Event(PartEvent::CHANGE_EXP, value);
}

// Unlike the other getters this one may be called before the first sign-in, and then gives 0.
int UserPart::STAR() {
    return userinfo ? userinfo->extend_info().game_status().starts_earned() : 0;
}

// Walks the tiers from the last to the first and takes the first one reached, which is the highest
// only while the table is sorted by rising Exp. With tiers at 0, 100 and 300, an experience of 150
// fails at 300 and stops at 100.
int UserPart::Level() {
    const auto tiers = DataManager::GetConfigs<Config::data_02_Segment>();
    for (auto tier = tiers.rbegin(); tier != tiers.rend(); ++tier)
        if ((*tier)->Exp <= EXP()) return (*tier)->ID;
    return -1;
}

bool UserPart::isNovice() {
    const auto row = DataManager::GetConfig<Config::data_00_define>(NoviceRow);
    // Without the table row nobody is a novice. A level of -1, below the first tier, is under any
    // limit from 0 up.
    return row && Level() < nyFramework::ny_Parser::toInt(row->Value);
}

// --- signing in ------------------------------------------------------------------------------------------------------

bool UserPart::InitUser(const std::shared_ptr<Sso::SignInResponse>& data) {
    // Both checks stand before the first assignment, so a bad answer leaves the tokens and record
    // of an earlier sign-in whole.
    if (data->resp_head().code() != 0) {
        Loger::Error("登录失败: " + data->resp_head().desc());
        return false;
    }
    // Without a token or a record nobody could go on.
    if (!data->has_access_token() || !data->has_user_info()) {
        Loger::Error("登录失败: the answer names no user");
        return false;
    }
    Loger::Debug("========= 初始化玩家 ============");
    Loger::Debug(AUtils::PrintInfo(data->user_info().basic_info()));
    Loger::Debug(AUtils::PrintInfo(data->user_info().extend_info().balance_status()));
    Loger::Debug(AUtils::PrintInfo(data->user_info().extend_info().game_status()));

    Uid = data->uid();
    access_token = data->access_token().token();
    refresh_token = data->refresh_token();
    tcp_token = data->tcp_token();
    encrypted_key = data->encrypted_key();
    has_profile = data->has_profile();
    LoginPart::ins().loginType = login_method = data->login_method();
    // The reply's own record, alive as long as somebody holds it.
    userinfo = {data, data->mutable_user_info()};
    ++SignIns;
    // The network clients get the new id and tokens before the event below, so a listener that
    // calls the server already does so under this sign-in.
    GrpcClient::head_uid = Uid;
    GrpcClient::head_token = access_token;
    SessionLink::instance().user = {Uid, tcp_token.token(), access_token};

    Common::UserBasicInfo& card = *record().mutable_basic_info();
    // Only for somebody with neither picture nor figure. The default is set in the local record
    // alone; the server learns of it with the next card sent, since sendCard sends every field.
    if (card.avatar().empty() && card.game_doll() == 0) card.set_game_doll(DefaultHead);
    PartMgr::Event(PartEvent::UPDATE_USERINFO);
    SDK::AppsFlyer::UpdateExp();
    return true;
}

void UserPart::RefreshUserInfo(Done func) {
    LoginPart::ins().SignIn(std::move(func));
}

void UserPart::InitRnamerInfo(std::function<void()> finish) {
    // The condition here is success, not just an answer: a refusal is asked again as well, and
    // `finish` runs only once the price is known.
    askUntil(GClientUserinfo::GetUpdateDisplayNameCount, {}, {"LoadChatRoomData", 1}, succeeded(NoHead::IsSuccess),
             [finish](const std::shared_ptr<Userinfo::GetUpdateDisplayNameCountRsp>& reply) {
                 RenamerCount = kept(reply->count());
                 RenamerCost = kept(reply->cost());
                 if (finish) finish();
                 Loger::Debug("=============获得改名次数:" + std::to_string(RenamerCount) + "下次改名花费：" +
                              std::to_string(RenamerCost));
             });
}

// --- what he changes -------------------------------------------------------------------------------------------------

namespace {

using Card = Common::UserBasicInfo;

/// Sends the whole card, with `change` made on it.
void sendCard(std::function<void(Card& card)> change, UserPart::Done func) {
    // A function, not a finished message: the card is read and changed when this is called, so it
    // holds whatever the record has by then. The change is made on the shared record itself, and
    // its holders see it before the server has answered.
    const auto request = [change = std::move(change)] {
        Card& card = *UserPart::userinfo->mutable_basic_info();
        change(card);
        Userinfo::AccountBasicInfoRequest sent;
        *sent.mutable_user_info() = card;
        return sent;
    };
    const auto answered = [func = std::move(func)](const std::shared_ptr<Userinfo::AccountBasicInfoResponse>& reply) {
        const bool success = succeeded(reply, NoHead::IsSuccess);
        // `reply` may be null when no answer came; only a real refusal is logged, but both count
        // as failure.
        if (reply && !success) Loger::Debug("设置人偶失败");
        // The caller hears first, so choose() has put the old value back before
        // toastFailureAndReadAgain takes over.
        report(func, success);
        // His clothes, too, depend on it.
        if (!success) toastFailureAndReadAgain(reply);
    };
    CardChanges::send(GClientUserinfo::UpdateAccountBasicInfo, request, answered);
}

/// A number on the card that the player chooses.
struct Field {
    // Getter and setter must name the same field of the card: choose() saves with the one what it
    // restores with the other.
    int (Card::*get)() const;
    void (Card::*set)(int);
    PartEvent changed;
    /// Who chooses what he has changes nothing.
    bool onlyNews = false;
};

/// Shows the new value at once, and the old one again when the server refuses it.
void choose(const Field& field, int id, const UserPart::Done& func) {
    // Shared between the two functions below: the old value is known only when the request is
    // built, and needed when the answer comes.
    const auto before = std::make_shared<int>();
    // Captures by value: `field` refers to a temporary of the caller, which is gone long before
    // the answer.
    const auto change = [=](Card& card) {
        *before = (card.*field.get)();
        (card.*field.set)(id);
    };
    sendCard(change, [=](bool success) {
        report(func, success);
        // Written once more when he has taken it: a sign-in that was under way has brought the old card.
        (UserPart::userinfo->mutable_basic_info()->*field.set)(success ? id : *before);
        // With figure 3 on the card and 5 chosen, the record shows 5 from the request on. A
        // refusal brings back 3 without an event; success keeps 5 and raises it. With `onlyNews`,
        // choosing 3 again is sent but raises nothing.
        if (success && !(field.onlyNews && *before == id)) PartMgr::Event(field.changed);
    });
}

}  // namespace

// Changes nothing itself: it sends the card as it stands, with whatever was set locally before.
void UserPart::update_userinfo(Done func) {
    sendCard([](Card&) {}, std::move(func));
}

void UserPart::SetGameDoll(int id, Done func) {
    Loger::Debug("修改GameDoll:" + std::to_string(id));
    choose({&Card::game_doll, &Card::set_game_doll, PartEvent::CHANGE_HEAD}, id, func);
}

void UserPart::SetFragment(int id, Done func) {
    choose({&Card::avatar_frame, &Card::set_avatar_frame, PartEvent::CHANGE_FRAME, true}, id, func);
}

void UserPart::SetGender(int id, Done func) {
    choose({&Card::gender, &Card::set_gender, PartEvent::CHANGE_GENDER}, id, func);
}

// A text, so choose() with its number fields does not serve it. No event is raised and no caller
// is told.
void UserPart::SetAvatar(const std::string& icon) {
    sendCard([icon](Card& card) { card.set_avatar(icon); }, {});
}

// Unlike the choices on the card, a new name is not shown until the server has agreed.
void UserPart::Renamer(const std::string& name, Done func) {
    const auto request = [name] {
        Userinfo::UpdateDisplayNameReq sent;
        sent.set_name(name);
        return sent;
    };
    // The price that the player has seen.
    const auto answered = [func, cost = RenamerCost](const std::shared_ptr<Userinfo::UpdateDisplayNameRsp>& reply) {
        if (!succeeded(reply, NoHead::IsSuccess)) {
            report(func, false);
            toastFailure(reply);
            // The server may have renamed him all the same, and has been paid for it then.
            if (!reply) InitRnamerInfo([] { RefreshUserInfo(); });
            return;
        }
        // Takes the name from the server's record, not the one typed in; the setter raises
        // CHANGE_NAME if it differs from the old one.
        if (reply->has_user_info()) Name(reply->user_info().basic_info().nick_name());
        // The balance is worked out here from the price captured at the call: 100 diamonds and a
        // cost of 30 leave 70. RenamerCost may have changed since then, and two lines on it
        // becomes the price of the next renaming.
        Diamond(Diamond() - cost);
        ++RenamerCount;
        RenamerCost = kept(reply->cost_next());
        // Reported last, when name, balance and next price are all in place for the caller to
        // show.
        report(func, true);
    };
    CardChanges::send(GClientUserinfo::UpdateDisplayName, request, answered);
}
