/*
 * Runs web requests side by side on one thread, using curl's multi interface. startTransfer queues
 * a Transfer under the lock and wakes the thread, whose loop makes a Running of it, lets curl work
 * and finishes whatever has ended. A Running owns its curl handle and gathers the bytes until it
 * calls done. Other threads touch only the queue, the ending flag and curl_multi_wakeup; while the
 * loop runs, the map of running requests is its own.
 */
#include "engine/files/transfers.h"

#include <SDL_thread.h>
#include <curl/curl.h>

#include <atomic>
#include <map>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/base/guarded.h"

namespace engine {
namespace {

constexpr long SecondsToConnect = 15, SecondsOfSilence = 30, LongestChain = 5, ConnectionsToOneHost = 8;

/// One request on its way.
class Running {
  public:
    // There is no limit on the total time: a request is given up when less than one byte a second
    // arrives for SecondsOfSilence. Signals are off because curl works outside the main thread.
    explicit Running(Transfer transfer) : transfer_(std::move(transfer)) {
        set(CURLOPT_URL, transfer_.url.c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        set(CURLOPT_FOLLOWLOCATION, 1L);
        set(CURLOPT_MAXREDIRS, LongestChain);
        set(CURLOPT_CONNECTTIMEOUT, SecondsToConnect);
        set(CURLOPT_LOW_SPEED_LIMIT, 1L);
        set(CURLOPT_LOW_SPEED_TIME, SecondsOfSilence);
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_ERRORBUFFER, reason_);
        set(CURLOPT_WRITEFUNCTION, store);
        set(CURLOPT_WRITEDATA, this);
    }
    // curl holds pointers to this object and its error buffer, so it must stay where it is.
    Running(const Running&) = delete;
    Running& operator=(const Running&) = delete;

    CURL* handle() const { return handle_.get(); }

    void finish(CURLcode result) {
        WebAnswer answer;
        curl_easy_getinfo(handle(), CURLINFO_RESPONSE_CODE, &answer.status);
        // Asked first, because curl reports a refused write only as a general write error.
        if (tooLarge_)
            answer.error = "the answer is too large";
        else if (result != CURLE_OK)
            answer.error = *reason_ ? reason_ : curl_easy_strerror(result);
        else {
            // 204 / 100 is 2 and passes; 404 sets the error, yet its body is still handed over.
            if (answer.status / 100 != 2) answer.error = "status " + std::to_string(answer.status);
            answer.text = std::move(bytes_);
        }
        guarded([&] { transfer_.done(std::move(answer)); });
    }

  private:
    template <class Value>
    void set(CURLoption option, Value value) {
        curl_easy_setopt(handle(), option, value);
    }
    static std::size_t store(char* data, std::size_t size, std::size_t count, void* to) {
        Running& running = *static_cast<Running*>(to);
        // Exactly the limit is allowed: with 90 bytes held and a limit of 100, 10 more fit and 11
        // do not.
        running.tooLarge_ = running.bytes_.size() + size * count > running.transfer_.most;
        // Taking fewer bytes than offered makes curl abort the request.
        if (running.tooLarge_) return 0;
        running.bytes_.append(data, size * count);
        return size * count;
    }

    Transfer transfer_;
    std::string bytes_;
    bool tooLarge_ = false;
    char reason_[CURL_ERROR_SIZE] = "";
    // Declared last and so destroyed first, while the buffers that curl points to still exist.
    std::unique_ptr<CURL, void (*)(CURL*)> handle_{curl_easy_init(), curl_easy_cleanup};
};

class Transfers {
  public:
    Transfers() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        multi_.reset(curl_multi_init());
        curl_multi_setopt(multi_.get(), CURLMOPT_MAX_HOST_CONNECTIONS, ConnectionsToOneHost);
        // Started last, because run uses the multi handle at once.
        thread_ = std::thread([this] { run(); });
    }
    ~Transfers() {
        ending_ = true;
        curl_multi_wakeup(multi_.get());
        thread_.join();
        // The thread has ended, so the map can be touched here. Requests still under way are
        // detached without a call to done.
        for (const auto& [handle, running] : running_) curl_multi_remove_handle(multi_.get(), handle);
    }

    void add(Transfer transfer) {
        {
            std::lock_guard lock(lock_);
            fresh_.push_back(std::move(transfer));
        }
        // Cuts short the poll in run, which could otherwise sleep for up to a second.
        curl_multi_wakeup(multi_.get());
    }

  private:
    void run() {
        while (!ending_) {
            beginFresh();
            int count = 0;
            curl_multi_perform(multi_.get(), &count);
            bool ended = false;
            while (const CURLMsg* message = curl_multi_info_read(multi_.get(), &count))
                if (message->msg == CURLMSG_DONE) {
                    // Removing the handle makes the message invalid; both values are read from it
                    // before that happens.
                    end(message->easy_handle, message->data.result);
                    ended = true;
                }
            // Whoever waited for a free connection only begins in the next round.
            if (!ended) curl_multi_poll(multi_.get(), nullptr, 0, 1000, nullptr);
        }
        // SDL did not start this thread, so its data for the thread has to be freed by hand.
        SDL_TLSCleanup();
    }

    void beginFresh() {
        std::vector<Transfer> fresh;
        {
            std::lock_guard lock(lock_);
            // Swapping keeps the lock short: requests are set up after it is released.
            std::swap(fresh, fresh_);
        }
        for (Transfer& transfer : fresh) {
            auto running = std::make_unique<Running>(std::move(transfer));
            // Taken before the move below, which leaves the pointer empty.
            CURL* handle = running->handle();
            running_.emplace(handle, std::move(running));
            curl_multi_add_handle(multi_.get(), handle);
        }
    }

    void end(CURL* handle, CURLcode result) {
        // Must come before the erase, which frees the handle.
        curl_multi_remove_handle(multi_.get(), handle);
        running_.at(handle)->finish(result);
        running_.erase(handle);
    }

    std::unique_ptr<CURLM, CURLMcode (*)(CURLM*)> multi_{nullptr, curl_multi_cleanup};
    std::map<CURL*, std::unique_ptr<Running>> running_;
    std::mutex lock_;
    std::vector<Transfer> fresh_;
    std::atomic<bool> ending_ = false;
    std::thread thread_;
};

}  // namespace

void startTransfer(Transfer transfer) {
    // Made, and its thread started, by the first call.
    static Transfers transfers;
    transfers.add(std::move(transfer));
}

}  // namespace engine
