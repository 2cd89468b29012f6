/*
 * Keeps a self-signed certificate and its P-256 key as two PEM files in one folder. certificateIn
 * makes both when either is missing, then reads them back from disk in any case, so that new and
 * old files pass the same parsing and the same check that they belong together. A file that fails
 * this ends in an exception naming it and is not replaced.
 */
#include "localserver/base/certificate.h"

#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <filesystem>
#include <fstream>
#include <memory>
#include <sstream>
#include <stdexcept>

namespace localserver {
namespace {

namespace fs = std::filesystem;

// In seconds and without leap days: 315,360,000, which still fits a 32-bit long.
constexpr long ten_years = 10L * 365 * 24 * 3600;

template <class Thing>
using Own = std::unique_ptr<Thing, void (*)(Thing*)>;

void check(bool good) {
    if (!good) throw std::runtime_error("the certificate could not be made");
}

void addExtension(X509* certificate, int kind, const char* value) {
    X509V3_CTX context;
    // Issuer and subject are the same certificate, since it signs itself.
    X509V3_set_ctx(&context, certificate, certificate, nullptr, nullptr, 0);
    const std::unique_ptr<X509_EXTENSION, decltype(&X509_EXTENSION_free)> extension(
        X509V3_EXT_conf_nid(nullptr, &context, kind, value), X509_EXTENSION_free);
    // X509_add_ext stores a copy, so the extension here is still ours to free; -1 appends it.
    check(extension && X509_add_ext(certificate, extension.get(), -1));
}

template <class Write>
std::string text(Write&& write) {
    const std::unique_ptr<BIO, decltype(&BIO_free)> memory(BIO_new(BIO_s_mem()), BIO_free);
    check(memory && write(memory.get()));
    char* data = nullptr;
    const long size = BIO_get_mem_data(memory.get(), &data);
    // The bytes belong to the BIO and go with it, so they are copied out here.
    return std::string(data, static_cast<size_t>(size));
}

Certificate make() {
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
    const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), X509_free);
    check(key && certificate);
    X509* x = certificate.get();
    // Versions count from zero: 2 stands for X.509 v3, the one that allows extensions.
    X509_set_version(x, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(x), 1);
    // Begins an hour ago, so a clock that is a little behind does not find it not yet valid.
    X509_gmtime_adj(X509_getm_notBefore(x), -3600);
    X509_gmtime_adj(X509_getm_notAfter(x), ten_years);
    X509_set_pubkey(x, key.get());
    X509_NAME* name = X509_get_subject_name(x);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"), -1, -1,
                               0);
    X509_set_issuer_name(x, name);
    addExtension(x, NID_basic_constraints, "critical,CA:TRUE");
    // Clients compare the host with these entries, and an address needs an IP entry of its own.
    addExtension(x, NID_subject_alt_name, "DNS:localhost,IP:127.0.0.1");
    // Signing comes last because the signature covers all that was set above. It returns the
    // signature's size, or 0 on failure.
    check(X509_sign(x, key.get(), EVP_sha256()) > 0);
    return {text([&](BIO* out) { return PEM_write_bio_X509(out, x); }), text([&](BIO* out) {
                return PEM_write_bio_PrivateKey(out, key.get(), nullptr, nullptr, 0, nullptr, nullptr);
            })};
}

std::unique_ptr<BIO, decltype(&BIO_free)> reading(const std::string& text) {
    // The BIO only points into the text, which must therefore outlive it.
    return {BIO_new_mem_buf(text.data(), static_cast<int>(text.size())), BIO_free};
}

Own<X509> certificateFrom(const std::string& text) {
    return {PEM_read_bio_X509(reading(text).get(), nullptr, nullptr, nullptr), X509_free};
}

Own<EVP_PKEY> keyFrom(const std::string& text) {
    char no_password[] = "";  // or it would ask for one
    return {PEM_read_bio_PrivateKey(reading(text).get(), nullptr, nullptr, no_password), EVP_PKEY_free};
}

[[noreturn]] void refuse(const fs::path& file, const char* reason) {
    throw std::runtime_error(file.string() + " " + reason + ". Without this file a new one is made.");
}

std::string read(const fs::path& path) {
    std::ifstream file(path);
    std::ostringstream contents;
    contents << file.rdbuf();
    return contents.str();
}

/// In one step, so that nobody ever sees half a file.
void write(const fs::path& path, const std::string& contents, fs::perms permissions) {
    const fs::path draft = path.string() + ".new";
    {
        std::ofstream file(draft);
        // Done while the draft is still empty, so the key is not written before its permissions
        // are narrowed.
        fs::permissions(draft, permissions);
        file << contents;
        // A full disk shows here at the latest, before the rename could replace a good file.
        if (!file.flush()) throw std::runtime_error(path.string() + " cannot be written");
    }
    fs::rename(draft, path);
}

}  // namespace

Certificate certificateIn(const std::string& folder) {
    const fs::path certificate = fs::path(folder) / "certificate.pem", key = fs::path(folder) / "key.pem";
    // One missing file renews both, since a new key would not fit the old certificate.
    if (!fs::exists(certificate) || !fs::exists(key)) {
        const Certificate made = make();
        const fs::perms own = fs::perms::owner_read | fs::perms::owner_write;
        write(key, made.key, own);
        write(certificate, made.certificate, own | fs::perms::group_read | fs::perms::others_read);
    }
    const Certificate kept{read(certificate), read(key)};
    const Own<X509> known = certificateFrom(kept.certificate);
    if (!known) refuse(certificate, "holds no certificate");
    const Own<EVP_PKEY> secret = keyFrom(kept.key);
    if (!secret) refuse(key, "holds no key");
    if (X509_check_private_key(known.get(), secret.get()) != 1) refuse(key, "belongs to another certificate");
    return kept;
}

}  // namespace localserver
