#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "localserver/base/database.h"

namespace localserver {

/// The part of a list of so many entries that a request asks for by page and page size; the reply is told how much
/// there is.
template <class Request, class Reply>
Part partOf(std::int64_t count, const Request& request, Reply& reply) {
    constexpr std::int64_t longest_page = 100;
    const std::int64_t size = std::clamp<std::int64_t>(request.page_size(), 1, longest_page);
    const std::int64_t pages = (count + size - 1) / size;
    reply.set_total_count(count);
    reply.set_total_page(pages);
    if (request.page() < 1 || request.page() > pages) return {};
    const std::int64_t begin = (request.page() - 1) * size;
    return {begin, std::min(size, count - begin)};
}

template <class Entry, class Request, class Reply>
std::vector<Entry> pageOf(const std::vector<Entry>& all, const Request& request, Reply& reply) {
    const auto [begin, count] = partOf(static_cast<std::int64_t>(all.size()), request, reply);
    return {all.begin() + begin, all.begin() + begin + count};
}

}  // namespace localserver
