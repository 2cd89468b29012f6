#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/drawing/sprite.h"
#include "engine/elements/shelf.h"
#include "engine/files/template.h"
#include "engine/scene/background.h"
#include "engine/scene/curve.h"
#include "engine/scene/puppet.h"

namespace engine {

class AudioClip;

/// A look that pictures can take on: Image::setGrey shows it.
struct Material {
    bool grey = false;
};

/// Sprites by name, packed together.
class Atlas {
  public:
    explicit Atlas(std::map<std::string, SpritePtr> sprites) : sprites_(std::move(sprites)) {}
    SpritePtr sprite(const std::string& name) const {
        const auto found = sprites_.find(name);
        return found == sprites_.end() ? nullptr : found->second;
    }
    const std::map<std::string, SpritePtr>& sprites() const { return sprites_; }

  private:
    std::map<std::string, SpritePtr> sprites_;
};

/// An archive of assets, in one folder per type. Assets load by name and type; an absent one is none.
class Bundle : public std::enable_shared_from_this<Bundle> {
  public:
    virtual ~Bundle() = default;

    /// Opens the file on another thread; answers in a later frame, with none when it is no bundle.
    static void open(const std::string& path, std::function<void(std::shared_ptr<Bundle>)> done);
    static std::shared_ptr<Bundle> openNow(const std::string& path);

    /// T: Template (a scene's too), Atlas, Sprite, AudioClip, Puppet, Curve, Material or std::string (a text). Answers
    /// in a later frame.
    template <class T>
    void load(const std::string& name, std::function<void(std::shared_ptr<const T>)> done) {
        inBackground([bundle = shared_from_this(), name, done = std::move(done)]() mutable -> std::function<void()> {
            std::shared_ptr<const T> asset = bundle->loadNow<T>(name);
            return [bundle = std::move(bundle), asset = std::move(asset), done = std::move(done)] { done(asset); };
        });
    }
    template <class T>
    std::shared_ptr<const T> loadNow(const std::string& name);

    virtual std::vector<std::string> names(const std::string& type) const = 0;
    virtual bool has(const std::string& type, const std::string& name) const = 0;
    /// The file's content, or none.
    virtual std::shared_ptr<const std::string> bytes(const std::string& type, const std::string& name) const = 0;
    virtual SpritePtr sprite(const std::string& name) const = 0;
    virtual std::shared_ptr<const Atlas> atlas(const std::string& name) const = 0;
    /// Takes its pictures and puppets out of what templates find.
    virtual void unload() = 0;
};

/// Every font file of the bundle, for all texts.
void loadFonts(const Bundle& bundle);

}  // namespace engine
