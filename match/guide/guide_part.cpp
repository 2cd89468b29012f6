#include "match/guide/guide_part.h"

#include "account/user_part.h"
#include "board/session/game_part.h"
#include "core/content/config_rows.h"
#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/tools/loger.h"
#include "core/tools/number_parser.h"

bool GuidePart::CanPlay() {
    constexpr int HighestLevel = 11006_define;
    const auto limit = DataManager::GetConfig<Config::data_00_define>(HighestLevel, false);
    if (limit && nyFramework::ny_Parser::toInt(limit->Value) < UserPart::Level()) return false;
    if (game_init || !GamePart::own_turn() || Game::game_logic2::checking()) return false;
    const VexMatch3::PlayerInfo* own = GamePart::GetPlayerInfo(UserPart::Uid);
    if (own && own->remain_play_times() > 0) return true;
    Loger::Debug("玩家步数用完了");
    return false;
}
