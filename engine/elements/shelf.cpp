/*
 * Keeps one table for the whole process in which sprites and puppet readers lie by name, each
 * marked with the owner who offered it. The find functions look things up there, and a puppet that
 * has been read goes into a second table for the next caller. Each access happens under one lock.
 */
#include "engine/elements/shelf.h"

#include <mutex>

namespace engine {
namespace {

template <class Thing>
struct Offer {
    std::uint64_t owner;
    Thing thing;
};

/// Guarded, since templates may be read on other threads.
struct Shelf {
    std::mutex lock;
    std::multimap<std::string, Offer<SpritePtr>> sprites;
    std::multimap<std::string, Offer<std::function<PuppetPtr()>>> puppets;
    /// Those that have been read, with whom they came from.
    std::map<std::string, Offer<PuppetPtr>> read;
};

Shelf& shelf() {
    static Shelf instance;
    return instance;
}

}  // namespace

SpritePtr findSprite(const std::string& name) {
    std::lock_guard guard(shelf().lock);
    // Equal names lie in the order of insertion, and lower_bound gives the first of them, while
    // find could give another.
    const auto found = shelf().sprites.lower_bound(name);
    return found == shelf().sprites.end() || found->first != name ? nullptr : found->second.thing;
}

PuppetPtr findPuppet(const std::string& name) {
    Offer<std::function<PuppetPtr()>> offer;
    {
        std::lock_guard guard(shelf().lock);
        if (const auto known = shelf().read.find(name); known != shelf().read.end()) return known->second.thing;
        const auto found = shelf().puppets.lower_bound(name);
        if (found == shelf().puppets.end() || found->first != name) return nullptr;
        // Copied, since the entry may be taken back once the lock is released. Reading happens
        // without the lock, so others need not wait for it.
        offer = found->second;
    }
    PuppetPtr puppet = offer.thing();
    std::lock_guard guard(shelf().lock);
    // A failed read is not kept, so the next caller tries again.
    if (puppet) shelf().read[name] = {offer.owner, puppet};
    return puppet;
}

void putOnShelf(const Identity& owner, const ShelfGoods& goods) {
    std::lock_guard guard(shelf().lock);
    for (const auto& [name, sprite] : goods.sprites) shelf().sprites.insert({name, {owner.value(), sprite}});
    for (const auto& [name, puppet] : goods.puppets) shelf().puppets.insert({name, {owner.value(), puppet}});
}

void takeFromShelf(const Identity& owner) {
    std::lock_guard guard(shelf().lock);
    const auto isHis = [&](const auto& entry) { return entry.second.owner == owner.value(); };
    std::erase_if(shelf().sprites, isHis);
    std::erase_if(shelf().puppets, isHis);
    // Puppets already read go too, or the name would hide the next owner's offer.
    std::erase_if(shelf().read, isHis);
}

}  // namespace engine
