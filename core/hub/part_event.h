#pragma once

#include <string_view>

/// Changes of shared state that anybody may hear about. What an event carries stands beside it; most carry nothing.
enum class PartEvent {
    APP_NACTIVE,
    APP_ACTIVE,
    NET_DISCONNECT,
    NET_RECONNECT,
    UPDATE_USERINFO,
    CHANGE_COIN,
    CHANGE_DIAMOND,
    CHANGE_XCOIN,
    CHANGE_WEALTH,
    CHANGE_CHARM,
    CHANGE_NAME,
    CHANGE_EXP,      ///< the new experience value
    CHANGE_PROP,     ///< nothing, or the prop's id
    CHANGE_PACKAGE,  ///< nothing, or the fragment's id
    CHANGE_LANGUAGE,
    CHANGE_FRAME,
    CHANGE_HEAD,
    CHANGE_GENDER,
    CHANGE_SIGNINSTATE,
    CHANGE_DAILYSPIN,
    CHANGE_SEGMENT_HIGHEST,
    CHANGE_SEGMENTREWORD,
    CHANGE_STORELIMIT,
    CHANGE_AVATARHEAD,  ///< the avatar's id
    CHANGE_FIRSTPAY,
    CHANGE_GUIDE,
    ADD_FRIENDS,        ///< the friend's record
    UPDATA_FRIENDS,     ///< the friend's record
    UPDATA_PLAYERINFO,  ///< the player's record
    UNFOLLOW_FRIENDS,   ///< the friend's record
    UPDATA_CHATLIST,
    CHANGE_CHATLIST,  ///< 1 or 2
    CHANGE_MAP,       ///< the map's id
    CHANGE_STAR,
    CHANGE_SEASON,
    CHANGE_MEDAL,
    UPDATA_LOGIN,
    UPDATA_TIME,
    GAME_LOADPALYER,  ///< the match's player list
};

/// The event as it is spelled above.
std::string_view eventName(PartEvent event);
