/// Codes that bring new players, and the wool that they earn.
#include "localserver/players/accounts.h"
#include "localserver/players/invitation_codes.h"
#include "localserver/players/rewards.h"
#include "localserver/services/services.h"
#include "protocol/account/userinfo.pb.h"

namespace localserver {
namespace {

RetCode getUserInvtDetail(World& world, std::int64_t uid, const Userinfo::GetUserInvtDetailReq&,
                          Userinfo::GetUserInvtDetailRsp& reply) {
    reply.set_invt_code(invitationCodeOf(uid));
    if (const std::int64_t inviter = note(world, uid, "inviter")) reply.set_bind_invt_code(invitationCodeOf(inviter));
    reply.set_activity_sub_user(static_cast<std::int32_t>(note(world, uid, "invited")));
    reply.set_wait_receive_wool(static_cast<double>(note(world, uid, "invitation wool")));
    reply.set_income_wool(static_cast<double>(note(world, uid, "invitation income")));
    return CommonRsp::Success;
}

RetCode bindUserInvtCode(World& world, std::int64_t uid, const Userinfo::BindUserInvtCodeReq& request,
                         Userinfo::BindUserInvtCodeRsp& reply) {
    const std::int64_t inviter = inviterWith(world, request.invt_code());
    if (inviter == 0 || inviter == uid) return CommonRsp::CommonErrorInvalidInvtCode;
    if (note(world, uid, "inviter")) return CommonRsp::CommonErrorAccountAlreadyBound;
    setNote(world, uid, "inviter", inviter);
    reply.set_up_level_uid(inviter);
    reward(world, uid, world.tables.define(12004), *reply.mutable_reward_items());

    const int earned = world.tables.define(12005).at(0).at(1);
    setNote(world, inviter, "invited", note(world, inviter, "invited") + 1);
    setNote(world, inviter, "invitation wool", note(world, inviter, "invitation wool") + earned);
    setNote(world, inviter, "invitation income", note(world, inviter, "invitation income") + earned);
    return CommonRsp::Success;
}

}  // namespace

void addInvitations(Rpcs& rpcs) {
    rpcs.service("userinfo.AccountSystemService")
        .add("GetUserInvtDetail", getUserInvtDetail)
        .add("BindUserInvtCode", bindUserInvtCode);
}

}  // namespace localserver
