#include "localserver/base/tokens.h"

#include <openssl/crypto.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

#include <charconv>
#include <stdexcept>

namespace localserver {
namespace {

std::string hex(const unsigned char* bytes, size_t size) {
    static constexpr char digits[] = "0123456789abcdef";
    std::string text;
    for (size_t i = 0; i < size; ++i) {
        text += digits[bytes[i] >> 4];
        text += digits[bytes[i] & 15];
    }
    return text;
}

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
    secret_ = hex(random, sizeof random);
    database.run("INSERT INTO server (name, value) VALUES ('secret', ?)", secret_);
}

std::string Tokens::seal(const std::string& text) const {
    unsigned char sum[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    if (!HMAC(EVP_sha256(), secret_.data(), static_cast<int>(secret_.size()),
              reinterpret_cast<const unsigned char*>(text.data()), text.size(), sum, &size))
        throw std::runtime_error("no seal");
    return hex(sum, size);
}

std::string Tokens::make(TokenKind kind, std::int64_t uid, std::int64_t now) const {
    const std::string text = claim(kind, uid, now + valid_seconds);
    return text + "." + seal(text);
}

bool Tokens::valid(const std::string& token, TokenKind kind, std::int64_t uid, std::int64_t now) const {
    const size_t end = token.rfind('.');
    const size_t time = end == std::string::npos || end == 0 ? end : token.rfind('.', end - 1);
    if (end == std::string::npos || time == std::string::npos) return false;
    std::int64_t until = 0;
    std::from_chars(token.data() + time + 1, token.data() + end, until);
    const std::string expected = seal(claim(kind, uid, until));
    const std::string given = token.substr(end + 1);
    return until > now && given.size() == expected.size() &&
           CRYPTO_memcmp(given.data(), expected.data(), given.size()) == 0;
}

}  // namespace localserver
