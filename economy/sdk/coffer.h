#pragma once

#include <cstdint>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/signal.h"

namespace SDK {

/// Something that the phone's store sells for money. Texts are as the player reads them.
struct Goods {
    Goods(std::int64_t channel, const nlohmann::json& json);

    std::int64_t channel_id = 0;
    std::string name;
    int goodsId = 0;
    /// What it costs, and how much it gives.
    std::string gPrice, ticket;

    std::string ToString() const;
};

/// Payments. The phone shows the pages and the server delivers: what was bought arrives as a push, never from here.
namespace Coffer {

/// As the phone listed them last.
inline std::vector<Goods> goodsList;
/// They may come long after the start, when the line was lost meanwhile.
inline engine::Signal<> goodsListed;

void Init();
/// Asks the server for a credential, and with it the phone for what can be bought.
void InitCoffer();
/// Without goods nothing happens.
void Buy(const std::optional<Goods>& goods);

}  // namespace Coffer

}  // namespace SDK
