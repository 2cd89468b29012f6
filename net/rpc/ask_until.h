#pragma once

#include <concepts>
#include <type_traits>
#include <utility>

#include "core/hub/frame_hub.h"
#include "net/rpc/rpc.h"

/// When a question is asked again. Whoever clears the key takes it back.
struct AskAgain {
    engine::Key key;
    float seconds;
};

/// Calls until a reply `isAnswer`, and gives that one to `told`. `make` makes each call's request anew: what it says of
/// the player may have changed meanwhile.
template <class Request, class Reply, std::invocable Make, class IsAnswer, class Told>
void askUntil(const Rpc<Request, Reply>& call, Make make, AskAgain again, IsAnswer isAnswer, Told told) {
    const auto answered = [=, &call](const std::shared_ptr<Reply>& reply) {
        if (isAnswer(reply)) return told(reply);
        nyFramework::ny_update::doLater(
            again.key, [=, &call] { askUntil(call, make, again, isAnswer, told); }, again.seconds);
    };
    call(make(), answered);
}

template <class Request, class Reply, class IsAnswer, class Told>
void askUntil(const Rpc<Request, Reply>& call, std::type_identity_t<Request> request, AskAgain again, IsAnswer isAnswer,
              Told told) {
    askUntil(
        call, [request = std::move(request)] { return request; }, std::move(again), std::move(isAnswer),
        std::move(told));
}
