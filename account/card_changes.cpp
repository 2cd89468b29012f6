#include "account/card_changes.h"

#include <deque>

#include "account/user_part.h"

namespace {

/// The first one is under way.
std::deque<std::function<void(bool cardIsKnown)>> changes;
/// A call that may have changed it was not answered: the server's may be another. Every sign-in brings a new one.
std::weak_ptr<Common::UserInfo> doubtful;

}  // namespace

void CardChanges::add(Change change) {
    changes.push_back(std::move(change));
    if (changes.size() == 1) begin();
}

void CardChanges::begin() {
    // A copy: it may end within the call.
    const Change change = changes.front();
    const auto doubted = doubtful.lock();
    const bool known = !doubted || doubted != UserPart::userinfo;
    known ? change(true) : UserPart::RefreshUserInfo(change);
}

void CardChanges::over(bool answered) {
    if (!answered) doubtful = UserPart::userinfo;
    changes.pop_front();
    if (!changes.empty()) begin();
}
