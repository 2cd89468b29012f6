#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/hub/part_mgr.h"
#include "engine/base/key.h"
#include "engine/elements/image.h"

/// Puts downloaded pictures into images: each address is fetched once however many ask for it, a few at a time, and of
/// an image's wishes only the last one counts. What could not be had is asked for again a few times, ever more seldom,
/// and once more whenever a lost line is back: some pictures will never be there.
class PictureLoader final : public IPartListener {
  public:
    using Finish = std::function<void()>;
    using Found = std::function<void(const engine::SpritePtr& picture)>;

    static PictureLoader& instance();

    /// `kind` names the cache that keeps the picture. `finish` runs after each download, also when it failed.
    void show(const std::string& url, engine::Image& image, const std::string& kind, Finish finish = {});
    /// The picture by itself; none when it could not be had. Who needs it may say so: while he lives it is asked for
    /// again, and `done` runs after each download.
    void fetch(const std::string& url, const std::string& kind, Found done, engine::Ref<engine::Component> needs = {});
    /// The image's wish is forgotten; others that wait for the picture still get it.
    void cancel(engine::Image& image);
    /// The image waits for a picture that comes in another way: true while that is its last wish.
    std::function<bool()> claim(engine::Image& image);
    /// For engine::keepPicture: what comes into sight comes with its pictures, unless they take longer than a moment.
    static std::function<bool()> untilShown();
    /// The picture that a cache keeps under this name; none when it doesn't.
    engine::SpritePtr cached(const std::string& kind, const std::string& url) const;
    void keep(const std::string& kind, const std::string& url, const engine::SpritePtr& picture);
    /// Starts over, for a fresh world: what the old one was loading will never arrive.
    void reset();
    void OnPartEvent(PartEvent e, const engine::Data& data) override;

  private:
    static constexpr std::size_t KeptPerKind = 25, MostAtOnce = 5;
    static constexpr int TriesByItself = 4;
    static constexpr float FirstWait = 1;

    struct Request {
        engine::Ref<engine::Image> image;
        std::string url, kind;
        Finish finish;
    };
    using RequestPtr = std::shared_ptr<Request>;
    struct Fetch {
        std::string url, kind;
        Found done;
        engine::Ref<engine::Component> needs;
    };
    /// An image: what it shows, and its last wish, which is missed when it failed.
    struct Target {
        engine::Ref<engine::Image> image;
        std::string shown;
        RequestPtr wish, missed;
    };
    struct Cached {
        std::string url;
        engine::SpritePtr picture;
    };

    PictureLoader() { PartMgr::AddListener(*this, PartEvent::NET_RECONNECT); }
    static bool isSeen(const RequestPtr& request);
    void load(const std::string& url, std::vector<RequestPtr> requests);
    void loaded(const std::string& url, const engine::SpritePtr& picture);
    /// After a failure, unless there were too many.
    void askLater(const std::string& url);
    /// For all that is missed, or for one address.
    void askAgain(const std::string* only = nullptr);
    void startNext();
    void put(engine::Image& image, const std::string& url, const engine::SpritePtr& picture);
    bool isCurrent(const Request& request, const std::string& url) const;

    std::map<std::string, std::deque<Cached>> cache_;
    std::map<std::string, std::vector<RequestPtr>> loading_;
    std::vector<std::pair<std::string, std::vector<RequestPtr>>> waiting_;
    std::map<engine::Key, Target> targets_;
    std::vector<Fetch> missed_;
    /// How often each address has failed in a row.
    std::map<std::string, int> failures_;
};
