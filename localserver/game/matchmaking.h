#pragma once

#include "localserver/game/matches.h"

namespace localserver {

/// Brings players together who want the same match. Robots take the seats that stay empty.
class Matchmaking {
  public:
    Matchmaking(World& world, Matches& matches) : world_(world), matches_(matches) {}

    void ask(std::int64_t uid, const Frame& request);
    void cancel(std::int64_t uid, const Frame& request);
    /// Ends his search; false when he had none.
    bool leave(std::int64_t uid);
    void tick();

  private:
    struct Waiting {
        MatchKind kind;
        std::vector<std::int64_t> players;
        std::int64_t robots_come;
    };

    RetCode join(std::int64_t uid, const Frame& request);
    void start(const Waiting& waiting);

    World& world_;
    Matches& matches_;
    std::list<Waiting> waiting_;
};

}  // namespace localserver
