#pragma once

#include "protocol/common/common.pb.h"

/// The own player follows the other one, whether or not he is followed back.
inline bool follows(Common::FollowRelation relation) {
    return relation == Common::FollowActionFollow || relation == Common::FollowActionMutualFollow;
}

/// What is left of it when he follows the other one no more.
inline Common::FollowRelation unfollowed(Common::FollowRelation relation) {
    const bool followed = relation == Common::FollowActionMutualFollow || relation == Common::FollowActionBeFollowed;
    return followed ? Common::FollowActionBeFollowed : Common::FollowActionUnKnown;
}
