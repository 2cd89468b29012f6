#pragma once

#include <functional>
#include <memory>

#include "core/tools/guard.h"
#include "net/rpc/rpc.h"

/// What the player changes on his card goes to the server one after the other. Most calls send the whole card, and
/// would take back what has not been answered yet.
class CardChanges {
  public:
    /// `request` makes the request when it is its turn, and may change the card that is shown meanwhile.
    template <class Request, class Reply, class MakeRequest>
    static void send(const Rpc<Request, Reply>& call, MakeRequest request,
                     typename Rpc<Request, Reply>::Callback answered) {
        add([=, &call](bool cardIsKnown) {
            const auto end = [answered](const std::shared_ptr<Reply>& reply) {
                guarded("card", "change", [&] { answered(reply); });
                over(reply != nullptr);
            };
            const Request made = request();
            cardIsKnown ? call(made, end) : end(nullptr);
        });
    }

    /// How often the player has chosen his head.
    static inline int heads = 0;

  private:
    using Change = std::function<void(bool cardIsKnown)>;

    static void add(Change change);
    static void begin();
    static void over(bool answered);
};
