/*
 * Runs jobs on a few shared threads and brings their answers back through the world's mailbox.
 * inBackground queues a job, a worker runs it, and the function it returns is posted. Job and
 * answer both hold a shared ticket, whose count tells whether anything is still under way.
 */
#include "engine/scene/background.h"

#include <SDL_thread.h>

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/base/guarded.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

class Workers {
  public:
    Workers() {
        // The system may report 0 when it does not know, which gives two threads; 16 gives four.
        const unsigned count = std::clamp(std::thread::hardware_concurrency(), 2u, 4u);
        for (unsigned i = 0; i < count; ++i)
            threads_.emplace_back([this] {
                work();
                // SDL did not start this thread, so its thread-local data has to be freed by hand.
                SDL_TLSCleanup();
            });
    }

    ~Workers() {
        {
            std::lock_guard guard(lock_);
            closing_ = true;
        }
        wake_.notify_all();
        for (std::thread& thread : threads_) thread.join();
    }

    void add(std::function<void()> job) {
        {
            std::lock_guard guard(lock_);
            jobs_.push_back(std::move(job));
        }
        wake_.notify_one();
    }

  private:
    void work() {
        std::unique_lock guard(lock_);
        while (true) {
            wake_.wait(guard, [this] { return closing_ || !jobs_.empty(); });
            // Jobs still waiting are dropped at the end; the running ones are finished, as the
            // destructor joins.
            if (closing_) return;
            std::function<void()> job = std::move(jobs_.front());
            jobs_.pop_front();
            guard.unlock();
            guarded(job);
            job = nullptr;  // frees what it holds before the next wait
            guard.lock();
        }
    }

    std::mutex lock_;
    std::condition_variable wake_;
    std::deque<std::function<void()>> jobs_;
    bool closing_ = false;
    std::vector<std::thread> threads_;
};

/// Everything that is on its way holds it.
const std::shared_ptr<const bool>& ticket() {
    static const auto one = std::make_shared<const bool>();
    return one;
}

}  // namespace

void inBackground(std::function<std::function<void()>()> work) {
    static Workers workers;
    // The mailbox is fetched here, on the main thread, so that the worker need not touch the
    // world.
    workers.add([mailbox = World::instance().mailbox(), work = std::move(work), held = ticket()] {
        if (std::function<void()> answer = work()) mailbox->post([answer = std::move(answer), held] { answer(); });
    });
}

bool anythingOnItsWay() {
    // The static pointer itself counts as one.
    return ticket().use_count() > 1;
}

}  // namespace engine
