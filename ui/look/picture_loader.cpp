/*
 * Brings pictures from the web into images through a queue, a cache for each kind and a record of
 * each image's last wish. A wish is answered from the cache, joins a running download, starts one
 * or waits; when a download ends, its picture goes only to images that still want it, and the next
 * one starts. Failed wishes stay with their image, or in a list for plain fetches, until a timer
 * or a reconnect asks again.
 */
#include "ui/look/picture_loader.h"

#include <algorithm>
#include <utility>

#include "core/hub/frame_hub.h"
#include "core/resources/resource_manager.h"
#include "core/tools/guard.h"
#include "engine/base/clock.h"

using nyFramework::ny_update;

PictureLoader& PictureLoader::instance() {
    static PictureLoader loader;
    return loader;
}

void PictureLoader::reset() {
    cache_.clear();
    loading_.clear();
    waiting_.clear();
    targets_.clear();
    missed_.clear();
    failures_.clear();
}

engine::SpritePtr PictureLoader::cached(const std::string& kind, const std::string& url) const {
    const auto pictures = cache_.find(kind);
    if (pictures == cache_.end()) return nullptr;
    const auto found = std::find_if(pictures->second.begin(), pictures->second.end(),
                                    [&](const Cached& entry) { return entry.url == url; });
    return found == pictures->second.end() ? nullptr : found->picture;
}

void PictureLoader::keep(const std::string& kind, const std::string& url, const engine::SpritePtr& picture) {
    // A missing picture is not kept, so a failed address can be asked for again.
    if (kind.empty() || url.empty() || !picture || cached(kind, url)) return;
    std::deque<Cached>& pictures = cache_[kind];
    pictures.push_back({url, picture});
    // The first one stored goes first, however recently it was used: the 26th of a kind pushes out
    // the 1st.
    if (pictures.size() > KeptPerKind) pictures.pop_front();
}

void PictureLoader::fetch(const std::string& url, const std::string& kind, Found done,
                          engine::Ref<engine::Component> needs) {
    // A hit answers within the call. Anything else goes straight to the ResourceManager, past the
    // queue and its limit.
    if (const engine::SpritePtr picture = cached(kind, url)) return done(picture);
    const auto answered = [this, wish = Fetch{url, kind, std::move(done), needs}](const engine::SpritePtr& picture) {
        keep(wish.kind, wish.url, picture);
        // Drops the fetches whose asker is gone, whatever this answer brought.
        std::erase_if(missed_, [](const Fetch& missed) { return !missed.needs; });
        if (picture) {
            failures_.erase(wish.url);
        } else if (wish.needs) {
            missed_.push_back(wish);
            askLater(wish.url);
        }
        wish.done(picture);
    };
    Manager::ResourceManager::LoadWebSprite(url, answered);
}

void PictureLoader::cancel(engine::Image& image) {
    // The request may stay in the queue or in a download; isCurrent turns it down there.
    if (const auto target = targets_.find(image); target != targets_.end())
        target->second.wish = target->second.missed = nullptr;
}

std::function<bool()> PictureLoader::claim(engine::Image& image) {
    const auto wish = std::make_shared<Request>(Request{&image, "", "", {}});
    targets_[image] = {image, "", wish, nullptr};
    // The address is compared with itself, so only the image's life and its last wish decide.
    return [this, wish] { return isCurrent(*wish, wish->url); };
}

bool PictureLoader::isSeen(const RequestPtr& request) {
    return request && request->image && request->image->node().shown();
}

std::function<bool()> PictureLoader::untilShown() {
    constexpr double Moment = .4;
    return [until = engine::monotonicSeconds() + Moment] {
        return engine::monotonicSeconds() > until ||
               std::ranges::none_of(instance().targets_, [](const auto& target) { return isSeen(target.second.wish); });
    };
}

void PictureLoader::put(engine::Image& image, const std::string& url, const engine::SpritePtr& picture) {
    // A fresh entry also ends the image's wish and any missed one.
    targets_[image] = {image, url, nullptr, nullptr};
    image.setSprite(picture);
    image.setOn(true);
}

void PictureLoader::show(const std::string& url, engine::Image& image, const std::string& kind, Finish finish) {
    if (const engine::SpritePtr picture = cached(kind, url)) {
        // Takes back a blanking that an earlier wish may have left for later.
        ny_update::ClearLater(image);
        put(image, url, picture);
        if (finish) finish();
        return;
    }
    Target& target = targets_[image];
    // Somebody else may have changed the image since.
    if (target.shown == url && image.on() && image.sprite() && image.sprite()->name == url) return;
    // Blank while it loads; a picture that arrives in this very frame cancels that.
    ny_update::doLater(
        image,
        [blank = engine::Ref(&image)] {
            if (!blank) return;
            blank->setSprite(nullptr);
            blank->setOn(false);
        },
        0);

    const auto request = std::make_shared<Request>(Request{&image, url, kind, std::move(finish)});
    // From here on, older requests of this image no longer count, even where they still wait in a
    // list.
    target = {image, "", request, nullptr};
    if (const auto running = loading_.find(url); running != loading_.end()) {
        running->second.push_back(request);
    } else if (loading_.size() < MostAtOnce) {
        load(url, {request});
    } else {
        const auto same =
            std::find_if(waiting_.begin(), waiting_.end(), [&](const auto& entry) { return entry.first == url; });
        if (same == waiting_.end())
            waiting_.push_back({url, {request}});
        else
            same->second.push_back(request);
    }
}

bool PictureLoader::isCurrent(const Request& request, const std::string& url) const {
    if (!request.image || request.url != url) return false;
    const auto target = targets_.find(*request.image);
    // Compared by identity, not by address: after wishes for A, B and A again, only the last
    // request for A is current.
    return target != targets_.end() && target->second.wish.get() == &request;
}

void PictureLoader::load(const std::string& url, std::vector<RequestPtr> requests) {
    // Entered before the download is asked for, so that even an immediate answer finds its
    // requests.
    loading_[url] = std::move(requests);
    ::Manager::ResourceManager::LoadWebSprite(url,
                                              [this, url](const engine::SpritePtr& picture) { loaded(url, picture); });
}

void PictureLoader::loaded(const std::string& url, const engine::SpritePtr& picture) {
    // Taken out first: whoever is told may ask for the same address again.
    const auto requests = loading_.extract(url);
    if (!requests.empty())
        for (const RequestPtr& request : requests.mapped()) {
            if (!isCurrent(*request, url)) continue;
            engine::Image& image = *request->image;
            // The wish ends before finish runs, so a new wish made there is not wiped out.
            cancel(image);
            // Kept for each request, because the same address may be wanted under different kinds.
            keep(request->kind, url, picture);
            // After a failure the image goes blank all the same, should that still be ahead.
            if (picture) {
                ny_update::ClearLater(image);
                put(image, url, picture);
            } else {
                targets_[image].missed = request;
            }
            if (request->finish) guarded("picture", url, request->finish);
        }
    if (picture)
        failures_.erase(url);
    else
        askLater(url);
    // Entries of images that no longer exist would otherwise pile up.
    std::erase_if(targets_, [](const auto& target) { return !target.second.image; });
    startNext();
}

void PictureLoader::startNext() {
    while (loading_.size() < MostAtOnce && !waiting_.empty()) {
        // What is seen comes before what panels get ready unseen.
        auto next =
            std::ranges::find_if(waiting_, [](const auto& entry) { return std::ranges::any_of(entry.second, isSeen); });
        if (next == waiting_.end()) next = waiting_.begin();
        // Moved out before the erase, which destroys the entry.
        auto [url, requests] = std::move(*next);
        waiting_.erase(next);
        // Images may have changed their wish while waiting; an address that nobody wants any more
        // is not loaded.
        std::erase_if(requests,
                      [&, &address = url](const RequestPtr& request) { return !isCurrent(*request, address); });
        if (!requests.empty()) load(url, std::move(requests));
    }
}

void PictureLoader::askLater(const std::string& url) {
    // The waits are 2, 4, 8 and 16 seconds after the first four failures; a fifth in a row sets no
    // timer.
    if (const int times = ++failures_[url]; times <= TriesByItself)
        ny_update::doLater(
            "PictureLoader", [this, url] { askAgain(&url); }, FirstWait * static_cast<float>(1 << times));
}

void PictureLoader::askAgain(const std::string* only) {
    const auto wanted = [only](const std::string& url) { return !only || url == *only; };
    std::vector<RequestPtr> requests;
    // Collected first, because show changes the targets that are being walked here.
    for (auto& [key, target] : targets_)
        if (target.missed && wanted(target.missed->url)) requests.push_back(std::exchange(target.missed, nullptr));
    // An image that was switched on in the meantime has got its look elsewhere and is left alone.
    for (const RequestPtr& request : requests)
        if (request->image && !request->image->on())
            show(request->url, *request->image, request->kind, request->finish);

    // The wanted fetches move to the end, and partition returns just that part.
    const auto again = std::ranges::partition(missed_, [&](const Fetch& missed) { return !wanted(missed.url); });
    // Copied and removed before asking, since an answer may add to the missed list again.
    const std::vector<Fetch> fetches(again.begin(), again.end());
    missed_.erase(again.begin(), again.end());
    for (const Fetch& missed : fetches)
        if (missed.needs) fetch(missed.url, missed.kind, missed.done, missed.needs);
}

void PictureLoader::OnPartEvent(PartEvent, const engine::Data&) {
    // Asks for every missed picture, also those whose timed tries are used up.
    askAgain();
}
