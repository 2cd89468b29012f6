/*
 * Enters a room, builds the match from the state the server sends, and answers questions about it
 * from static state that the rest of the session shares. EnterRoom leads to askToEnter, which
 * repeats its question until enterReply gets an answer; a usable answer then refills the players,
 * the board and the turn. ClearGame must come before such a rebuild, since it stops delayed work
 * through halt and empties the board. The later questions find a player by his place in
 * player_list, so kindList has to keep the same order.
 */
#include "board/session/game_part.h"

#include <algorithm>
#include <stdexcept>

#include "board/records/block_info.h"
#include "board/rules/timings.h"
#include "board/session/game_logic_server.h"
#include "board/session/game_swaper.h"
#include "board/session/game_timer.h"
#include "board/session/game_tips.h"
#include "board/session/gskill_hammer.h"
#include "board/session/gskill_refresh.h"
#include "board/session/msg_queue.h"
#include "board/session/print.h"
#include "board/session/prop_mgr.h"
#include "board/session/seat.h"
#include "board/session/test_logic.h"
#include "core/hub/frame_hub.h"
#include "core/hub/part_mgr.h"
#include "core/tools/loger.h"
#include "core/tools/message_dump.h"

using Game::test_logic;
using nyFramework::ny_update;

namespace {

/// With less time left in the first turn, a match is joined as it stands.
constexpr int whole_turn = 25000;
constexpr int refresh_lock = 20001;
constexpr int hammer_lock = 20002;

/// Everybody is seated, and every cell has a tile.
bool complete(const VexMatch3::Match3Context& context) {
    if (context.player_info_list().empty()) return false;
    for (Game::cell c : Game::cells::all()) {
        const VexMatch3::BlockInfo* block = Game::block_in(context.block_table(), c);
        // The comparison takes the kinds from BkRed to BkPurple as one unbroken range: a kind
        // outside it makes the whole board count as incomplete, just as a missing cell does.
        if (!block || block->block_kind() < GameCommon::BkRed || block->block_kind() > GameCommon::BkPurple)
            return false;
    }
    return true;
}

bool refuse(std::string_view reason) {
    Loger::Debug(reason);
    return false;
}

}  // namespace

// Throws rather than hand out a null link, so LINK has to be set before the match is used;
// ClearGame tests LINK itself and may run earlier.
Game::match_link& GamePart::link() {
    if (!LINK) throw std::logic_error("no match without its link");
    return *LINK;
}

// The returned pointer keeps the scene alive for the length of the call, even if its owner lets go
// of it meanwhile.
std::shared_ptr<Game::board_view> GamePart::view() {
    static const auto silent = std::make_shared<Game::board_view>();
    const std::shared_ptr<Game::board_view> shown = VIEW.lock();
    return shown ? shown : silent;
}

void GamePart::EnterRoom() {
    // There is no room any more.
    if (ending_) return endMatch(*ending_);
    Game::GamePart_MsgQueue::Init();
    link().entering();
    askToEnter();
}

void GamePart::askToEnter() {
    constexpr const char* key = "askToEnter";
    constexpr float again_after = 3;
    entering_ = true;
    link().enter_room(enterReply);
    const auto again = [] {
        // An answer or halt lowers entering_, and the delayed call then does nothing, so neither
        // has to cancel it.
        if (entering_) askToEnter();
    };
    ny_update::ClearLater(key);
    ny_update::doLater(key, again, again_after);
}

void GamePart::enterReply(const Room::EnterRoomRsp& reply) {
    link().entered();
    // The match may have ended while the answer was on its way, and a second question has a second answer.
    if (!std::exchange(entering_, false) || !link().has_room()) return;
    VexMatch3::Match3Context context;
    const bool refused = reply.rsp_head().code() != 0;
    // The order counts: a refusal is never parsed, and complete reads the context only after
    // parsing has filled it.
    if (refused || !context.ParseFromString(reply.context()) || !complete(context)) {
        if (!refused) Loger::Error("the match's state cannot be read");
        // A result that arrived in the meantime goes before the refusal, so the player still sees
        // how the match ended.
        return ending_ ? endMatch(*ending_) : link().refused();
    }
    Loger::Debug(AUtils::PrintInfo(context));
    ClearGame();
    link().join_voices();
    InitPlayer(context.player_info_list());
    view()->InitPlayer(player_list);
    link().seated(player_list);
    PartMgr::Event(PartEvent::GAME_LOADPALYER, std::make_shared<std::vector<VexMatch3::PlayerInfo>>(player_list));
    GameInit(context.block_table());
    // ClearGame, called above and again inside GameInit, clears the queue, so it is started anew
    // only after both.
    Game::GamePart_MsgQueue::Init();
    // Set before the first takeTurn, which then sees no change of player and zeroes nobody's
    // counter.
    Round_Uid = context.current_uid();
    startMatch(context);
}

void GamePart::startMatch(const VexMatch3::Match3Context& context) {
    Game::game_timer::runTimer(turn_time(context));
    // take_new_match is asked first and so is called whatever the countdown says. A new match with
    // 24000 left skips the opening, while one with exactly 25000 gets it.
    if (!link().take_new_match() || context.countdown_tms() < whole_turn) {
        isINIT = true;
        logTurn(context);
        return takeTurn(context, Turn::resumed);
    }
    for (const VexMatch3::PlayerInfo& player : player_list) Game::seat::SetTurn(player.usr_basic_info().uid(), 0);
    test_logic::is_checking = true;
    view()->PlayGameStart(Game::timing::game_start);
    link().match_started();
    // Until this runs isINIT stays false, which keeps messages in the queue. The context is copied
    // because the caller's own is gone by then.
    const auto begin = [context] {
        test_logic::is_checking = false;
        isINIT = true;
        logRound(context);
        startRound(context);
        view()->PlaySound(turn_sound);
    };
    ny_update::doLater(ins, begin, Game::timing::game_start);
}

/// The players come in the order of their colours, which they keep wherever they sit.
void GamePart::InitPlayer(const google::protobuf::RepeatedPtrField<VexMatch3::PlayerInfo>& players) {
    kindList = {Game::BkRed, Game::BkYellow, Game::BkBlue, Game::BkGreen, Game::BkOrange, Game::BkPurple};
    player_list.assign(players.begin(), players.end());
    const auto exchange = [](size_t a, size_t b) {
        std::swap(player_list.at(a), player_list.at(b));
        std::swap(kindList.at(a), kindList.at(b));
    };
    const VexMatch3::PlayerInfo* own = GetPlayerInfo(link().Uid());
    if (!own) return;
    // The index has to be worked out before the exchange, after which own points at somebody
    // else's record.
    const auto place = static_cast<size_t>(own - player_list.data());
    exchange(0, place);
    // Partners arrive two places apart and must end up on seats 0 and 1. With A B C D and C as the
    // local player, the first exchange gives C B A D, and partner[2] then swaps seats 1 and 2 to
    // give C A B D. From place 3 the partner already sits on seat 1, so the table needs no fourth
    // entry.
    constexpr size_t partner[] = {2, 3, 2};
    if (player_list.size() == 4 && place < std::size(partner)) exchange(1, partner[place]);
}

void GamePart::GameInit(const VexMatch3::BlockTable& table) {
    ClearGame();
    for (const VexMatch3::BlockData& column : table.block_data()) {
        for (const VexMatch3::BlockInfo& block : column.block_list()) {
            if (Game::cell_of(block).on_board()) board.place(Game::cell_of(block), Game::star_of(block));
        }
    }
    Game::GamePart_Print::S77(board, "初始化棋盘");
    LOGIC.Init();
    wait = false;
}

void GamePart::GameLeft() {
    Loger::Debug("============ Left Game ===========");
    if (isINIT && link().has_room()) link().exit_room();
}

void GamePart::ClearGame() {
    // The tutorial has no room, and goes on.
    if (!LINK || (!link().has_room() && link().tutorial())) return;
    Game::game_timer::Clear();
    Game::GamePart_MsgQueue::Clear();
    // A match that is over keeps its last board, and its result is still to come.
    if (!link().has_room()) return;
    // Stops delayed calls and running logic before the tiles are taken away, so that none of it
    // comes back to a tile already handed to the view.
    halt();
    isOver = false;
    ending_ = nullptr;
    view()->ClearAllEffect();
    for (Game::cell c : Game::cells::all()) {
        if (const Game::star_ref star = board.take(c)) view()->RecylceStar(*star);
    }
    for (auto& queue : Stars_7xN) queue.clear();
    view()->ClearView();
}

void GamePart::halt() {
    isINIT = wait = entering_ = false;
    ny_update::ClearLater(ins);
    LOGIC.Clear();
    Game::game_tips::Clear();
    Game::game_swaper::Cancel();
    Game::gSkill_refresh::Clear();
    Game::gSkill_hammer::Clear();
    Game::gPropMgr::Clear();
    Game::game_logic_server::Clear();
}

// Null for an unknown uid. The pointer leads into player_list and must not be kept across a new
// InitPlayer or the clearing in endMatch.
VexMatch3::PlayerInfo* GamePart::GetPlayerInfo(std::int64_t uid) {
    const auto player =
        std::ranges::find(player_list, uid, [](const auto& info) { return info.usr_basic_info().uid(); });
    return player == player_list.end() ? nullptr : &*player;
}

VexMatch3::PlayerInfo* GamePart::GetTeamerInfo(std::int64_t uid) {
    if (player_list.size() != 4) return nullptr;
    const VexMatch3::PlayerInfo* player = GetPlayerInfo(uid);
    const auto seat = static_cast<size_t>(player ? player - player_list.data() : 0);
    // Flipping the lowest bit pairs seats 0 with 1 and 2 with 3. An unknown uid counts as seat 0
    // and so gets seat 1.
    return &player_list[seat ^ 1];
}

Game::BlockKind GamePart::UserKind(std::int64_t uid) {
    const VexMatch3::PlayerInfo* player = GetPlayerInfo(uid);
    if (player_list.empty()) return Game::BkRed;
    return kindList.at(static_cast<size_t>(player ? player - player_list.data() : 0));
}

bool GamePart::CanPlay() {
    // The tutorial passes over every check below, those on the timer and on wait included.
    if (link().tutorial()) return true;
    if (!isINIT) return refuse("未初始化");
    if (Game::game_logic2::checking()) return refuse("正在消除");
    if (!Game::game_timer::CanPlay()) return false;
    if (Game::game_swaper::Swaping) return refuse("正在切换");
    if (!own_turn()) return refuse("不是你的回合");
    const VexMatch3::PlayerInfo* player = GetPlayerInfo(link().Uid());
    if (!player || player->remain_play_times() < 1) return refuse("玩家步数用完了");
    if (wait) return refuse("等待服务器返回");
    return true;
}

bool GamePart::CanUseProp(std::int64_t uid) {
    const VexMatch3::PlayerInfo* player = GetPlayerInfo(uid);
    if (!player) return false;
    const auto cost = link().prop_cost(player->props().props_kind());
    // A prop without a known cost cannot be used; points equal to the cost are enough.
    return cost && player->props().energy_points() >= *cost;
}

bool GamePart::SkillLocked(GameCommon::SkillsKind kind) {
    // Any kind other than SkHammer is looked up under refresh_lock.
    return link().locked(kind == GameCommon::SkHammer ? hammer_lock : refresh_lock);
}

bool GamePart::CanUseSkill(std::int64_t uid, GameCommon::SkillsKind kind) {
    if (SkillLocked(kind)) return false;
    const VexMatch3::PlayerInfo* player = GetPlayerInfo(uid);
    if (!player) return false;
    const auto& skills = player->skills_list();
    const auto skill = std::ranges::find(skills, kind, &VexMatch3::Skills::skills_kind);
    return skill != skills.end() && skill->can_use();
}

Game::star_ref GamePart::GetStar(int x, int y) {
    if (!isINIT && !link().tutorial()) return nullptr;
    return board.GetStar(x, y);
}
