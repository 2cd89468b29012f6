#include "board/session/prop_mgr.h"

#include "board/records/prop_record.h"
#include "board/session/seat.h"
#include "board/session/test_logic.h"
#include "tests/board/duel.h"

namespace Game {
namespace {

// On this client's first turn, his prop charged.
struct Charged : Duel {
    explicit Charged(PropsKind kind) : Duel(1, {.prop = kind}) {
        for (int i = 0; i < 400 && !GamePart::CanPlay(); ++i) step();
        EXPECT_TRUE(GamePart::CanPlay());
        EXPECT_TRUE(GamePart::CanUseProp(own_uid));
    }
    long requests() const { return std::ranges::count(sent, GameCommon::MsUsePropsReq); }
    int energy() const { return GamePart::GetPlayerInfo(own_uid)->props().energy_points(); }
    void use(PropsKind kind) { gPropMgr::Show(static_cast<GameCommon::PropsKind>(kind)); }
    /// Until the board is at rest and both sides have spoken.
    void settle() {
        run(1);
        for (int i = 0; i < 1000 && !quiet(); ++i) step();
        EXPECT_EQ(difference(), "");
    }
};

// At once or on a picked tile, whichever side is faster: the board goes on, the energy begins at 0, nobody enters anew.
TEST(Props, EveryOwnUseIsConfirmed) {
    for (const prop_row& prop : all_props()) {
        for (const std::int64_t delay : {0, 1500, 9500}) {
            SCOPED_TRACE(std::to_string(prop.kind) + " after " + std::to_string(delay));
            Charged duel(prop.kind);
            const int moves = GamePart::GetPlayerInfo(Duel::own_uid)->remain_play_times();
            duel.extra_delay = delay;
            duel.use(prop.kind);
            EXPECT_EQ(duel.requests(), !prop.picks);
            gPropMgr::on_touch_down({3, 3});
            EXPECT_EQ(duel.requests(), 1);
            EXPECT_EQ(duel.energy(), 0);
            EXPECT_FALSE(GamePart::CanPlay());
            duel.step();
            duel.extra_delay = 0;
            duel.settle();
            EXPECT_EQ(duel.energy(), 0);
            EXPECT_EQ(GamePart::GetPlayerInfo(Duel::own_uid)->remain_play_times(), prop.kind == PkSrDeng ? 4 : moves);
            // An answer that comes later than the play and two seconds is a lost one.
            if (delay < 5000) {
                EXPECT_EQ(duel.entered_count, 1);
            }
        }
    }
}

TEST(Props, AClosedSelectionCostsNothing) {
    Charged duel(PkSrLightning);
    int used = 0;
    const auto open = [&] { gPropMgr::Show(GameCommon::PkSrLightning, [&] { ++used; }); };
    open();
    gPropMgr::HideAll();
    gPropMgr::on_touch_down({3, 3});
    EXPECT_EQ(duel.requests(), 0);
    EXPECT_GT(duel.energy(), 0);

    open();
    gPropMgr::on_touch_down({3, 7});  // beside the board
    test_logic::is_checking = true;   // the board is in motion
    gPropMgr::on_touch_down({3, 3});
    test_logic::is_checking = false;
    EXPECT_EQ(duel.requests(), 0);
    gPropMgr::on_touch_down({3, 3});
    gPropMgr::on_touch_down({3, 3});
    EXPECT_EQ(duel.requests(), 1);
    EXPECT_EQ(used, 1);
}

// Whatever becomes of the answer, the boards find together again.
TEST(Props, LostAndLateAnswersDoNoHarm) {
    for (const prop_row& prop : all_props()) {
        for (const bool lost : {true, false}) {
            SCOPED_TRACE(std::to_string(prop.kind) + (lost ? " lost" : " late"));
            Charged duel(prop.kind);
            duel.deaf = lost;
            duel.extra_delay = lost ? 0 : 20000;
            duel.use(prop.kind);
            gPropMgr::on_touch_down({3, 3});
            duel.run(1);
            duel.deaf = false;
            duel.extra_delay = 0;
            duel.play();
            if (HasFailure()) return;
        }
    }
}

// The prop was used on a board that is gone; its late answer must not lock the new one.
TEST(Props, AnAnswerThatNobodyAwaitsEntersTheRoom) {
    for (PropsKind kind : {PkBomb, PkMagicHat, PkSrPunkBoy}) {
        SCOPED_TRACE(kind);
        Charged duel(kind);
        VexMatch3::UsePropsRsp reply = reply_of({.kind = kind, .aims = {{3, 3}, {3, 3}}}, GamePart::board);
        write(reply, {.player = {}});
        gPropMgr::server_logic(reply.props_kind(), reply);
        EXPECT_EQ(duel.entered_count, 2);
        duel.settle();
    }
}

// Whatever the server says that another player's duck has swept: each column falls by one.
TEST(Props, ASweptRowIsPlayedAsTold) {
    Charged duel(PkDuck);
    GamePart::Round_Uid = Duel::own_uid + 2;
    const auto kind = [](cell c) { return GamePart::board.GetStar(c)->kind; };
    const BlockKind above = kind({2, 4}), beside = kind({3, 4});
    const BlockKind fresh = kind({2, 5}) == BkRed ? BkBlue : BkRed;
    prop_result result{.player = *GamePart::GetPlayerInfo(GamePart::Round_Uid)};
    VexMatch3::BlockMatchResult& step = *result.steps.Add();
    *step.add_clear_black() = block_at({2, 3});
    *step.add_new_black() = block_of({2, 6}, {.kind = fresh});
    VexMatch3::UsePropsRsp reply = reply_of({.kind = PkDuck}, GamePart::board);
    write(reply, result);
    gPropMgr::server_logic(reply.props_kind(), reply);
    duel.run(5);
    EXPECT_EQ(duel.entered_count, 1);
    EXPECT_EQ(kind({2, 3}), above);
    EXPECT_EQ(kind({2, 6}), fresh);
    EXPECT_EQ(kind({3, 4}), beside);
}

// As on the whole board that a server sends, the temporary kind alone makes a tile special.
TEST(Props, ALentSpecialMayBeToldByItsTemporaryKindAlone) {
    Charged duel(PkMagicHat);
    GamePart::Round_Uid = Duel::own_uid + 2;
    VexMatch3::UsePropsRsp reply = reply_of({.kind = PkMagicHat}, GamePart::board);
    *reply.add_black_list() = block_of({2, 3}, {.tempFun = BkSuperBomb, .kind = BkRed});
    gPropMgr::server_logic(reply.props_kind(), reply);
    EXPECT_EQ(GamePart::board.GetStar({2, 3})->fun, BkSuperBomb);
    EXPECT_EQ(duel.entered_count, 1);
}

// From whichever end the server names a line, its picture runs upwards or to the right.
TEST(Props, ALineMayBeToldFromEitherEnd) {
    Charged duel(PkSrPunkBoy);
    const BlockKind colour = GamePart::board.GetStar({4, 2})->kind;
    VexMatch3::UsePropsRsp reply = reply_of({.kind = PkSrPunkBoy, .aims = {{4, 2}, {1, 2}}}, GamePart::board);
    write(reply, {});
    const std::optional<prop_play> play = play_of(reply, *result_of(reply), GamePart::board);
    ASSERT_TRUE(play);
    EXPECT_EQ(play->aims, (std::vector<cell>{{1, 2}, {4, 2}}));
    apply(GamePart::board, *play);
    for (int x = 1; x <= 4; ++x) EXPECT_EQ(GamePart::board.GetStar({x, 2})->kind, colour);
}

TEST(Props, AnUnknownPropIsNoMatter) {
    Charged duel(PkBomb);
    gPropMgr::server_logic(static_cast<GameCommon::PropsKind>(999), {});
    EXPECT_EQ(duel.entered_count, 1);
    EXPECT_TRUE(GamePart::CanPlay());
}

// Nothing in a server's message may lead off the board.
TEST(Props, UnreadableRepliesEnterTheRoom) {
    const auto of = [](PropsKind kind, std::initializer_list<cell> black, std::initializer_list<cell> destroyed = {}) {
        VexMatch3::UsePropsRsp reply;
        reply.set_props_kind(static_cast<GameCommon::PropsKind>(kind));
        for (cell c : black) *reply.add_black_list() = block_at(c);
        for (cell c : destroyed) *reply.add_props_destroy_list() = block_at(c);
        return reply;
    };
    VexMatch3::UsePropsRsp garbage = of(PkBomb, {{3, 3}});
    garbage.set_data("\xff");
    VexMatch3::UsePropsRsp crooked = of(PkSrPunkBoy, {{1, 1}, {2, 3}});
    write(crooked, {});
    const VexMatch3::UsePropsRsp replies[] = {
        garbage,
        of(PkBomb, {}),
        of(PkBomb, {{7, 0}}),
        of(PkDuck, {}),
        of(PkPaint, {{1, 1}}),  // without a colour
        of(PkDragonfly, {}, {{0, -1}}),
        of(PkMagicHat, {{0, 0}}),  // without a special kind
        of(PkBalloon, {{1, 0}, {2, 0}}),
        of(PkOwl, {{1, 0}, {-5, 0}}),
        of(PkSrCaptainDuck, {{0, 9}}),
        of(PkSrSnake, {{0, 3}, {9, 9}}, {{0, 3}}),
        of(PkSrPunkBoy, {}),  // without a stage
        crooked,
    };
    for (const VexMatch3::UsePropsRsp& reply : replies) {
        SCOPED_TRACE(reply.ShortDebugString());
        Charged duel(PkBomb);
        GamePart::Round_Uid = Duel::own_uid + 2;  // another player's use
        gPropMgr::server_logic(reply.props_kind(), reply);
        EXPECT_EQ(duel.entered_count, 2);
    }
}

}  // namespace
}  // namespace Game
