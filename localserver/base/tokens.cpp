/*
 * Makes and checks signed tokens of the form kind.uid.until.seal. The seal is an HMAC-SHA256 of
 * the first three parts, keyed with a secret that the constructor reads from the database or
 * creates there on the first start. Nothing is looked up when a token comes back: its seal is
 * worked out again and compared.
 */
#include "localserver/base/tokens.h"

#include <openssl/crypto.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

#include <sstream>
#include <stdexcept>

#include "localserver/base/hex.h"

namespace localserver {
namespace {

std::string claim(TokenKind kind, std::int64_t uid, std::int64_t until) {
    return std::to_string(static_cast<int>(kind)) + "." + std::to_string(uid) + "." + std::to_string(until);
}

}  // namespace

Tokens::Tokens(Database& database) {
    const auto rows = database.run("SELECT value FROM server WHERE name = 'secret'");
    if (!rows.empty()) {
        secret_ = rows[0].text(0);
        return;
    }
    unsigned char random[32];
    if (RAND_bytes(random, sizeof random) != 1) throw std::runtime_error("no random numbers");
    secret_ = hexOf({reinterpret_cast<const char*>(random), sizeof random});
    // Kept for the next start: with another secret, no token given out before would match.
    database.run("INSERT INTO server (name, value) VALUES ('secret', ?)", secret_);
}

std::string Tokens::seal(const std::string& text) const {
    unsigned char sum[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    if (!HMAC(EVP_sha256(), secret_.data(), static_cast<int>(secret_.size()),
              reinterpret_cast<const unsigned char*>(text.data()), text.size(), sum, &size))
        throw std::runtime_error("no seal");
    return hexOf({reinterpret_cast<const char*>(sum), size});
}

std::string Tokens::make(TokenKind kind, std::int64_t uid, std::int64_t now) const {
    // With now = 1000, an access token for uid 7 begins "1.7.2593000." and is refused from second
    // 2593000 on.
    const std::string text = claim(kind, uid, now + valid_seconds);
    return text + "." + seal(text);
}

std::optional<std::int64_t> Tokens::ownerOf(const std::string& token, TokenKind kind, std::int64_t now) const {
    std::int64_t of = 0, uid = 0, until = 0;
    char point = 0;
    std::istringstream text(token);
    if (!(text >> of >> point >> uid >> point >> until) || of != static_cast<int>(kind) || until <= now) return {};
    // The parsing above is lenient: it takes any character as a point and ignores what follows.
    // Building the whole token again and comparing all of it refuses such variants.
    const std::string made = claim(kind, uid, until), expected = made + "." + seal(made);
    const bool own = token.size() == expected.size() && CRYPTO_memcmp(token.data(), expected.data(), token.size()) == 0;
    return own ? std::optional(uid) : std::nullopt;
}

bool Tokens::valid(const std::string& token, TokenKind kind, std::int64_t uid, std::int64_t now) const {
    return ownerOf(token, kind, now) == uid;
}

}  // namespace localserver
