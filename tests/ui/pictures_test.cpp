/*
 * Checks picture loading against a small HTTP server that runs on threads of its own. The tests
 * decide when an address is answered and whether it fails, and count how often it was asked for.
 * The fixture points config_url at this host, asks SpriteManager for pictures and steps frames
 * until an image shows the expected file or a callback has run. The request counts then tell
 * whether a picture was shared, kept, dropped or asked for again.
 */
#include <httplib.h>

#include <atomic>
#include <condition_variable>
#include <mutex>
#include <set>
#include <thread>

#include "tests/support/content_fixture.h"
#include "tests/support/pictures.h"
#include "ui/look/picture_loader.h"
#include "ui/look/sprite_manager.h"

namespace {

using engine::Image;

/// A file host that answers with a picture, each address only when it is told to. Addresses with "missing" have none.
class SlowHost {
  public:
    SlowHost() {
        // A held request blocks its thread, so the pool must be larger than the number held at
        // once, which the loader limits to five. The server takes ownership of the pool.
        server_.new_task_queue = [] { return new httplib::ThreadPool(16); };
        server_.Get(".*", [this](const httplib::Request& request, httplib::Response& response) {
            std::unique_lock guard(lock_);
            // Counted before the wait, so tests also see requests that are still being held.
            ++asked_[request.path];
            // The wait gives up the lock, which lets other requests in and lets answer() and
            // openAll() change what is tested here.
            changed_.wait(guard, [&] { return open_ || answered_.contains(request.path); });
            // Being broken comes before missing: 503 for every address, otherwise 404 or 200. The
            // body is the same picture each time, so only the status marks a failure.
            response.status = broken_ ? 503 : request.path.find("missing") == std::string::npos ? 200 : 404;
            response.set_content(picture_, "image/png");
        });
        // One request per connection, so no idle connection keeps a thread busy.
        server_.set_keep_alive_max_count(1);
        // Bound before the thread starts, so port_ is set by the time anyone calls address().
        port_ = server_.bind_to_any_port("127.0.0.1");
        thread_ = std::thread([this] { server_.listen_after_bind(); });
        while (!server_.is_running()) std::this_thread::yield();
    }
    ~SlowHost() {
        // Has to come first: handlers still waiting would never return, and the join would hang.
        openAll();
        server_.stop();
        thread_.join();
    }
    std::string address() const { return "http://127.0.0.1:" + std::to_string(port_) + "/"; }
    void answer(const std::string& path) {
        std::lock_guard guard(lock_);
        // Stays released, so later requests for this path are answered without waiting.
        answered_.insert(path);
        changed_.notify_all();
    }
    void openAll() {
        std::lock_guard guard(lock_);
        open_ = true;
        changed_.notify_all();
    }
    void breakDown(bool broken) { broken_ = broken; }
    int asked(const std::string& path) {
        std::lock_guard guard(lock_);
        return asked_[path];
    }
    int asked() {
        std::lock_guard guard(lock_);
        int all = 0;
        for (const auto& [path, times] : asked_) all += times;
        return all;
    }

  private:
    const std::string picture_ = makePng(8, 8);
    httplib::Server server_;
    int port_ = 0;
    std::thread thread_;
    std::mutex lock_;
    std::condition_variable changed_;
    std::map<std::string, int> asked_;
    std::set<std::string> answered_;
    bool open_ = false;
    // Changed without lock_ while server threads read it, hence atomic.
    std::atomic<bool> broken_ = false;
};

class Pictures : public ContentTest {
  protected:
    Pictures() { DataManager::config_url = host.address(); }
    ~Pictures() override {
        // Runs before the members are destroyed, so the loader is reset while host and finished,
        // which its callbacks write to, still exist.
        PictureLoader::instance().reset();
        DataManager::config_url.clear();
    }

    static Image& image() { return add("image").add<Image>(); }
    void show(const std::string& name, Image& image, const std::string& kind = "test") {
        // The name is copied because the callback may run long after show() has returned. It comes
        // for failures too, so finished lists what has ended, not what has succeeded.
        SpriteManager::LoadImageSprite(kind, name, image, [this, name] { finished += name + " "; });
    }
    /// The file that an image shows, without its folder.
    static std::string shown(const Image& image) {
        if (!image.on() || !image.sprite()) return "";
        const std::string& name = image.sprite()->name;
        // Without a slash, rfind gives npos, and npos + 1 wraps to 0, so the whole name is kept.
        return name.substr(name.rfind('/') + 1);
    }

    SlowHost host;
    std::string finished;
};

TEST_F(Pictures, OfAnImagesWishesOnlyTheLastOneCounts) {
    Image &wanted = image(), &other = image();
    show("old", wanted);
    show("old", other);
    show("new", wanted);
    settle();
    EXPECT_FALSE(wanted.on()) << "blank while it loads";
    host.answer("/Icon/new.png");
    ASSERT_TRUE(stepUntil([&] { return shown(wanted) == "new.png"; }));
    host.answer("/Icon/old.png");
    ASSERT_TRUE(stepUntil([&] { return shown(other) == "old.png"; }));
    EXPECT_EQ(host.asked("/Icon/old.png"), 1) << "once for both";
    EXPECT_EQ(shown(wanted), "new.png");
    // "old" appears once, for the other image; the wish that "new" replaced is never reported.
    EXPECT_EQ(finished, "new old ");

    // Both are kept now; one that is there comes over one that has to be loaded, within the frame.
    show("missing", wanted);
    show("old", wanted);
    settle();
    // The host still holds "missing", so this cannot have waited for it; the replaced wish stays
    // out of finished again.
    EXPECT_EQ(shown(wanted), "old.png");
    EXPECT_EQ(finished, "new old old ");
}

TEST_F(Pictures, FiveLoadAtATimeAndTheNextFollows) {
    for (int i = 0; i < 7; ++i) show("many" + std::to_string(i), image());
    Image& gone = image();
    show("gone", gone);
    // Destroyed while it waits behind the first five, so its turn should pass without a request.
    gone.node().destroy();
    ASSERT_TRUE(stepUntil([&] { return host.asked() == 5; }));
    // Gives a sixth request the chance to arrive before the count is checked again.
    settle();
    EXPECT_EQ(host.asked(), 5);
    host.answer("/Icon/many3.png");
    ASSERT_TRUE(stepUntil([&] { return host.asked() == 6; }));
    host.openAll();
    // Each finished name ends in a blank, so seven blanks are the seven "many" pictures; "gone"
    // reports nothing.
    ASSERT_TRUE(stepUntil([&] { return std::ranges::count(finished, ' ') == 7; }));
    settle();
    EXPECT_EQ(host.asked("/Icon/gone.png"), 0) << "nobody wants it any more";
}

TEST_F(Pictures, AFailureIsToldAndMayBeAskedAgainAtOnce) {
    host.openAll();
    Image& wanted = image();
    int failures = 0;
    // A std::function, so that the lambda can pass itself on. The direct call counts as 1, and the
    // two failed loads bring it to 3, each new wish being made from inside the callback of the
    // failure before.
    std::function<void()> again = [&] {
        if (++failures < 3) SpriteManager::LoadImageSprite("test", "missing", wanted, again);
    };
    again();
    EXPECT_TRUE(stepUntil([&] { return failures == 3; }));
    EXPECT_FALSE(wanted.on());
}

TEST_F(Pictures, ALostLineKeepsThemBackOnlyUntilItIsThereAgain) {
    host.openAll();
    host.breakDown(true);
    Image &badge = image(), &missing = image(), &gone = image(), &replaced = image();
    show("badge", badge);
    show("missing", missing);
    show("gone", gone);
    show("old", replaced);
    // All four must have failed before the host recovers, or the counts below would not hold.
    ASSERT_TRUE(stepUntil([&] { return std::ranges::count(finished, ' ') == 4; }));
    host.breakDown(false);
    gone.node().destroy();
    show("new", replaced);
    // No NET_RECONNECT has been sent yet, so the loader has tried again by itself.
    EXPECT_TRUE(stepUntil([&] { return shown(badge) == "badge.png"; })) << "also when only the file host was gone";
    const auto waitLong = [] {
        for (int times = 0; times < 10; ++times) {
            stepFrame(4);
            settle();
        }
    };
    waitLong();
    EXPECT_EQ(host.asked("/Icon/badge.png"), 2);
    // The first try met the 503, four more met the 404, and then it stops. Each reconnect below
    // adds a single try, which makes 7.
    EXPECT_EQ(host.asked("/Icon/missing.png"), 5) << "nobody keeps asking";
    for (int times = 0; times < 2; ++times) {
        PartMgr::Event(PartEvent::NET_RECONNECT);
        waitLong();
    }
    EXPECT_EQ(host.asked("/Icon/missing.png"), 7) << "once for each time";
    EXPECT_EQ(host.asked("/Icon/gone.png"), 1);
    EXPECT_EQ(shown(replaced), "new.png");
}

TEST_F(Pictures, OneThatIsNeededByItselfIsAskedForAgainToo) {
    host.openAll();
    host.breakDown(true);
    Image &doll = image(), &gone = image();
    std::string told;
    const auto fetch = [&](const std::string& name, const engine::Ref<engine::Component>& needs) {
        // Takes name by value, since it can be called again after fetch() has returned.
        const auto answered = [&told, name](const engine::SpritePtr& picture) {
            told += name + (picture ? " came " : " failed ");
        };
        SpriteManager::load_spriteweb("test", host.address() + name, answered, needs);
        // Waiting for each failure keeps the three in a fixed order.
        EXPECT_TRUE(stepUntil([&] { return told.ends_with(name + " failed "); }));
    };
    fetch("shoe", doll);
    fetch("shawl", gone);
    fetch("spare", nullptr);
    EXPECT_EQ(told, "shoe failed shawl failed spare failed ");
    gone.node().destroy();
    host.breakDown(false);
    told.clear();
    PartMgr::Event(PartEvent::NET_RECONNECT);
    for (int times = 0; times < 10; ++times) {
        stepFrame(4);
        settle();
    }
    // Only the shoe still has a living component. The shawl's is destroyed and the spare never had
    // one, so neither is asked for again.
    EXPECT_EQ(told, "shoe came ");
    EXPECT_EQ(host.asked("/shawl"), 1);
    EXPECT_EQ(host.asked("/spare"), 1);
}

TEST_F(Pictures, WhoHasABrokenOneDoesNotGetThatOfThePlayerBefore) {
    host.openAll();
    Image& head = image();
    show("face", head);
    ASSERT_TRUE(stepUntil([&] { return shown(head) == "face.png"; }));
    Common::UserBasicInfo player;
    player.set_avatar("nowhere");
    bool told = false;
    SpriteManager::GetPalyerHead(&player, head, [&] { told = true; });
    std::this_thread::sleep_for(std::chrono::milliseconds(50));  // the failure comes within the same frame
    ASSERT_TRUE(stepUntil([&] { return told; }));
    settle();
    // The avatar could not be loaded, so the image has to be off rather than go on showing
    // face.png.
    EXPECT_FALSE(head.on());
}

TEST_F(Pictures, TheOldestOfAKindIsForgotten) {
    host.openAll();
    const auto loadInto = [&](Image& target, int number) {
        finished.clear();
        show("kept" + std::to_string(number), target, "kept");
        EXPECT_TRUE(stepUntil([&] { return !finished.empty(); }));
        return host.asked("/Icon/kept" + std::to_string(number) + ".png");
    };
    const auto load = [&](int number) { return loadInto(image(), number); };
    Image& first = image();
    loadInto(first, 0);
    // Together with 0 these are 26 pictures of one kind, one more than are kept. So 0 drops out,
    // while 1 is still there and its count stays at 1.
    for (int i = 1; i < 26; ++i) load(i);
    EXPECT_EQ(load(1), 1);

    finished.clear();
    // The image still holds its sprite although the picture was forgotten, so there is neither a
    // load nor a callback. A new image has to ask the host a second time.
    show("kept0", first, "kept");
    settle();
    EXPECT_EQ(finished, "") << "it shows that picture already";
    EXPECT_EQ(shown(first), "kept0.png");
    EXPECT_EQ(load(0), 2);
}

TEST_F(Pictures, ComeFromWhereTheyBelong) {
    host.openAll();
    Common::UserBasicInfo player;
    player.set_avatar(host.address() + "face.jpg");
    // "CN" and an empty country both give us.png, and segment 3 gives biggrad4.png, one above its
    // number.
    const std::pair<const char*, std::function<void(Image&)>> cases[]{
        {"us.png", [](Image& target) { SpriteManager::GetCountry("CN", target); }},
        {"us.png", [](Image& target) { SpriteManager::GetCountry("", target); }},
        {"fr.png", [](Image& target) { SpriteManager::GetCountry("FR", target); }},
        {"frame0.png", [](Image& target) { SpriteManager::GetFrame(0, target); }},
        {"biggrad4.png", [](Image& target) { SpriteManager::GetBigSegment(3, target); }},
        {"face.jpg", [&](Image& target) { SpriteManager::GetPalyerHead(&player, target); }}};
    for (const auto& [file, get] : cases) {
        Image& target = image();
        get(target);
        // The capture gives file a name of its own, as not every compiler lets a lambda capture a
        // structured binding directly.
        EXPECT_TRUE(stepUntil([&, &file = file] { return shown(target) == file; })) << file << shown(target);
    }

    useRealBundles();
    Manager::ResourceManager::InitABManifestData();
    Image& room = image();
    SpriteManager::GetRoomBg(2, room);
    // A sprite from the bundle has no file ending; room 99 is not in there and comes from the host
    // as 99.png.
    EXPECT_TRUE(stepUntil([&] { return shown(room) == "roombg2"; })) << shown(room);
    SpriteManager::GetRoomBg(99, room);
    EXPECT_TRUE(stepUntil([&] { return shown(room) == "99.png"; })) << "not in the bundle" << shown(room);
}

}  // namespace
