/*
 * Fetches texts and pictures with libcurl in background jobs and hands the outcome to the caller's
 * callback. A job runs the blocking transfer first and returns a second function that does nothing
 * but call `done`. The jobs share no data apart from the one-time libcurl setup. Failures travel
 * as words in the answer's error, or as a null sprite with a reason.
 */
#include "engine/web_request.h"

#include <curl/curl.h>

#include <algorithm>
#include <memory>

#include "engine/background.h"
#include "engine/picture_size.h"
#include "engine/texture.h"

namespace engine {
namespace {

constexpr std::size_t LargestText = 32u << 20, LargestPicture = 8u << 20;
constexpr int LargestSide = 4096;
constexpr long LongestSeconds = 30;

struct Download {
    std::string bytes;
    std::size_t most;
};

// libcurl takes a return value other than the number of bytes offered as a failure and ends the
// transfer. A picture of exactly 8388608 bytes still passes, one byte more does not, and memory
// stays bounded even when the server names no length.
std::size_t store(char* data, std::size_t size, std::size_t count, void* to) {
    Download& download = *static_cast<Download*>(to);
    if (download.bytes.size() + size * count > download.most) return 0;
    download.bytes.append(data, size * count);
    return size * count;
}

/// Runs on a worker thread: its own handle, nothing shared.
WebAnswer fetch(const std::string& url, const char* protocols, std::size_t most) {
    // A local static is initialised once even when several workers arrive together; the others
    // wait and then read the same result.
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    const std::unique_ptr<CURL, void (*)(CURL*)> curl(curl_easy_init(), curl_easy_cleanup);
    if (ready != CURLE_OK || !curl) return {.error = "no connection can be made"};
    Download download{{}, most};
    char reason[CURL_ERROR_SIZE] = "";
    curl_easy_setopt(curl.get(), CURLOPT_URL, url.c_str());
    curl_easy_setopt(curl.get(), CURLOPT_PROTOCOLS_STR, protocols);
    // Redirects stay with the web protocols even where the first address may be a file, so a
    // server cannot lead the request to a local file.
    curl_easy_setopt(curl.get(), CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(curl.get(), CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(curl.get(), CURLOPT_MAXREDIRS, 5L);
    curl_easy_setopt(curl.get(), CURLOPT_TIMEOUT, LongestSeconds);
    // Without this libcurl may use signals for its timeouts, which does not go together with
    // several threads.
    curl_easy_setopt(curl.get(), CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(curl.get(), CURLOPT_ERRORBUFFER, reason);
    curl_easy_setopt(curl.get(), CURLOPT_WRITEFUNCTION, store);
    curl_easy_setopt(curl.get(), CURLOPT_WRITEDATA, &download);

    WebAnswer answer;
    const CURLcode result = curl_easy_perform(curl.get());
    // Read before the result is checked, so that a transfer that broke off still reports the
    // status it got.
    curl_easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &answer.status);
    if (result != CURLE_OK) {
        answer.error = *reason ? reason : curl_easy_strerror(result);
        return answer;
    }
    // Reading a file succeeds without any response code, so 0 counts as success here. A 404 is no
    // failure to libcurl either: the answer then carries both the body and "status 404".
    const bool fromFile = answer.status == 0;
    if (!fromFile && answer.status / 100 != 2) answer.error = "status " + std::to_string(answer.status);
    answer.text = std::move(download.bytes);
    return answer;
}

// The job copies just the pointer `protocols`, so the characters must outlive it; both callers
// pass literals.
void getBy(const std::string& url, const char* protocols, std::function<void(const WebAnswer&)> done) {
    inBackground([=, done = std::move(done)]() -> std::function<void()> {
        return [answer = fetch(url, protocols, LargestText), done] { done(answer); };
    });
}

}  // namespace

void getText(const std::string& url, std::function<void(const WebAnswer&)> done) {
    getBy(url, "http,https", std::move(done));
}

void getTextOrFile(const std::string& url, std::function<void(const WebAnswer&)> done) {
    getBy(url, "http,https,file", std::move(done));
}

void getSprite(const std::string& url, std::function<void(SpritePtr, const std::string&)> done) {
    inBackground([url, done = std::move(done)]() -> std::function<void()> {
        const WebAnswer answer = fetch(url, "http,https", LargestPicture);
        if (!answer.error.empty() || !answer.text) return [=] { done(nullptr, answer.error); };
        // The reader given to the texture shares these bytes, so the picture can be decoded again
        // after it was dropped, without another download.
        const auto bytes = std::make_shared<const std::string>(*answer.text);
        PictureSize size;
        try {
            size = readPictureSize(*bytes);
        } catch (const std::exception& error) {
            return [done, reason = std::string(error.what())] { done(nullptr, reason); };
        }
        // Judged by the size read beforehand, so an oversized picture never gets a texture: a side
        // of 4096 passes, 4097 does not.
        if (std::max(size.width, size.height) > LargestSide) return [=] { done(nullptr, "the picture is too large"); };
        auto texture = std::make_shared<PictureTexture>(url, size.width, size.height, [bytes] { return bytes; });
        const Vec2 units{static_cast<float>(size.width), static_cast<float>(size.height)};
        return [=] { done(std::make_shared<Sprite>(Sprite{url, texture, {0, 0, 1, 1}, units}), ""); };
    });
}

}  // namespace engine
