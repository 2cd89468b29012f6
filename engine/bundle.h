#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/curve.h"
#include "engine/skeleton.h"
#include "engine/sprite.h"
#include "engine/template.h"

namespace engine {

class AudioClip;

/// Sprites by name, packed together.
class Atlas {
  public:
    virtual ~Atlas() = default;
    virtual SpritePtr sprite(const std::string& name) const = 0;
    virtual std::vector<std::string> names() const = 0;
};

/// An archive of assets. Assets load by name and type; an absent one is none. Answers arrive in a later frame.
class Bundle : public std::enable_shared_from_this<Bundle> {
  public:
    virtual ~Bundle() = default;

    /// Opens the file on another thread; answers none when it is no bundle.
    static void open(const std::string& path, std::function<void(std::shared_ptr<Bundle>)> done);
    static std::shared_ptr<Bundle> openNow(const std::string& path);

    /// T: Template, Atlas, Sprite, AudioClip, Puppet, Curve or std::string (a text).
    template <class T>
    void load(const std::string& name, std::function<void(std::shared_ptr<const T>)> done);
    template <class T>
    std::shared_ptr<const T> loadNow(const std::string& name);
    virtual std::vector<std::string> names(const std::string& type) const = 0;
    virtual std::shared_ptr<const std::string> bytes(const std::string& type, const std::string& name) const = 0;
    /// Forgets the file and everything that was loaded from it, pictures on the screen included.
    virtual void unload() = 0;
};

/// Pictures, puppets and curves of all open bundles, by name: what templates refer to.
SpritePtr findSprite(const std::string& name);
PuppetPtr findPuppet(const std::string& name);

}  // namespace engine
