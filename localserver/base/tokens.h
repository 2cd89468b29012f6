#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "localserver/base/database.h"

namespace localserver {

enum class TokenKind { access = 1, refresh = 2, socket = 3, payment = 4, facebook = 5, google = 6 };

/// Tokens prove themselves: who and what for, until when, and a seal that only this server can make. So none has to be
/// stored, and all live through a restart.
class Tokens {
  public:
    static constexpr int valid_seconds = 30 * 24 * 3600;

    explicit Tokens(Database& database);

    std::string make(TokenKind kind, std::int64_t uid, std::int64_t now) const;
    /// Whom it was made for; none when it is no such token or has run out.
    std::optional<std::int64_t> ownerOf(const std::string& token, TokenKind kind, std::int64_t now) const;
    bool valid(const std::string& token, TokenKind kind, std::int64_t uid, std::int64_t now) const;

  private:
    std::string seal(const std::string& text) const;

    std::string secret_;
};

}  // namespace localserver
