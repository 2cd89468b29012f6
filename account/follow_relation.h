#pragma once

#include "protocol/common/common.pb.h"

/// The own player follows the other one, whether or not he is followed back.
inline bool follows(Common::FollowRelation relation) {
    return relation == Common::FollowActionFollow || relation == Common::FollowActionMutualFollow;
}
