// A server that says anything at any time: nothing may break, and the next entry finds the true board again.
#include <google/protobuf/message.h>

#include "board/session/gskill_hammer.h"
#include "tests/board/duel.h"

namespace Game {
namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

// Fills protobuf messages with random values through reflection, so say() needs no field names to
// get both plausible and absurd ones. All draws come from one generator, so the seed decides the
// whole sequence.
class Nonsense {
  public:
    explicit Nonsense(int seed) : chance_(static_cast<unsigned>(seed)) {}

    // From 0 to end - 1; end must be above 0, because it is the divisor.
    int below(int end) { return static_cast<int>(chance_() % static_cast<unsigned>(end)); }

    template <class Body>
    std::shared_ptr<Body> body() {
        auto result = std::make_shared<Body>();
        fill(*result, 4);
        return result;
    }
    template <class Body>
    std::string bytes() {
        // One draw in ten gives plain text instead of a serialized message, so the reader of a
        // data field also meets bytes that were never one.
        return below(10) ? body<Body>()->SerializeAsString() : "\xff no message";
    }

  private:
    void fill(Message& message, int depth) {
        const auto* type = message.GetDescriptor();
        for (int i = 0; i < type->field_count(); ++i) {
            const FieldDescriptor& field = *type->field(i);
            // A repeated field gets 0 to 7 entries; a single one is set in five cases of six and
            // otherwise stays unset.
            for (int times = field.is_repeated() ? below(8) : below(6) > 0; times > 0; --times)
                set(message, field, depth);
        }
    }

    void set(Message& message, const FieldDescriptor& field, int depth) {
        const auto& fields = *message.GetReflection();
        const bool many = field.is_repeated();
        if (field.cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
            // The depth falls by one with each nested message, so filling ends even for a type
            // that contains itself.
            if (depth > 0)
                fill(*(many ? fields.AddMessage(&message, &field) : fields.MutableMessage(&message, &field)),
                     depth - 1);
        } else if (field.cpp_type() == FieldDescriptor::CPPTYPE_ENUM) {
            many ? fields.AddEnumValue(&message, &field, number()) : fields.SetEnumValue(&message, &field, number());
        } else if (field.cpp_type() == FieldDescriptor::CPPTYPE_INT32 && !many) {
            fields.SetInt32(&message, &field, number());
        } else if (field.cpp_type() == FieldDescriptor::CPPTYPE_INT64 && !many) {
            // One of four ids from own_uid upwards, so the local player is often meant. Strings
            // get no value in this chain, which is why say() sets the data fields itself.
            fields.SetInt64(&message, &field, Duel::own_uid + below(4));
        }
    }

    // Mostly one that a board could hold.
    int number() { return below(20) ? below(7) : below(40000) - 10000; }

    std::mt19937 chance_;
};

void say(Nonsense& nonsense) {
    const auto hear = [&](GameCommon::Match3SEL cmd, GamePart::Message body) {
        try {
            // One message in forty carries the code 5 instead of 0, with its body still filled.
            GamePart::GameSrvMessage(cmd, std::move(body), nonsense.below(40) ? 0 : 5);
        } catch (const std::exception&) {
            // The network logs it.
        }
    };
    if (nonsense.below(2)) {
        const auto move = nonsense.body<VexMatch3::BlockChangeRsp>();
        move->set_data(nonsense.bytes<VexMatch3::BlaockMoveReq>());
        hear(GameCommon::MsBlockMoveRsp, move);
    } else if (nonsense.below(2)) {
        const auto skill = nonsense.body<VexMatch3::UseSkillRsp>();
        const bool hammer = nonsense.below(2);
        // Replaces the random kind, so that the data set next has the type that goes with it.
        skill->set_skill_kind(hammer ? GameCommon::SkHammer : GameCommon::SkSwap);
        skill->set_data(hammer ? nonsense.bytes<VexMatch3::BlockChangeRsp>()
                               : nonsense.bytes<VexMatch3::Match3Context>());
        hear(GameCommon::MsUseSkillRsp, skill);
    } else if (nonsense.below(2)) {
        const auto mixed = nonsense.body<VexMatch3::CheckDeadlockRsp>();
        mixed->set_data(nonsense.bytes<VexMatch3::Match3Context>());
        hear(GameCommon::MsCheckDeadlockRsp, mixed);
    } else {
        hear(nonsense.below(2) ? GameCommon::MsTurnPlayBrd : GameCommon::MsRoundStartBrd,
             nonsense.body<VexMatch3::Match3Context>());
    }
}

TEST(Nonsense, BreaksNothing) {
    for (int seed = 1; seed <= 20; ++seed) {
        SCOPED_TRACE(seed);
        Nonsense nonsense(seed);
        Duel duel(seed, {.players = seed % 3 ? 2 : 4});
        duel.swapOnce();
        for (int i = 0; i < 600; ++i) {
            duel.step();
            duel.act();
            // With 600 steps and a chance of one in twenty, about 30 messages fall into each
            // seed's match.
            if (!nonsense.below(20)) say(nonsense);
        }
        GamePart::ClearGame();
        GamePart::EnterRoom();
        duel.play();
        if (HasFailure()) return;
    }
}

}  // namespace
}  // namespace Game
