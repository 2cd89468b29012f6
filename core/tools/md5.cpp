/*
 * Computes MD5 digests through OpenSSL; files are read whole into memory first.
 */
#include "core/tools/md5.h"

#include <fmt/format.h>
#include <openssl/evp.h>

#include <array>
#include <cerrno>
#include <cstring>
#include <fstream>
#include <iterator>
#include <stdexcept>

std::string MD5::Md5File(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    const std::string data((std::istreambuf_iterator<char>(file)), {});
    // Buffer iterators set no flags on the stream, so reaching the end is no failure and an empty
    // file still gets its digest.
    if (!file) throw std::runtime_error(std::string("md5file() fail, error:") + std::strerror(errno));
    return Md5String(data);
}

std::string MD5::Md5String(std::string_view data) {
    std::array<unsigned char, 16> digest;
    if (!EVP_Digest(data.data(), data.size(), digest.data(), nullptr, EVP_md5(), nullptr))
        throw std::runtime_error("md5file() fail, error:no digest");
    // Two digits per byte keep leading zeros: 0x0a gives "0a".
    return fmt::format("{:02x}", fmt::join(digest, ""));
}
