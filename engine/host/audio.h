#pragma once

#include <memory>
#include <string>

#include "engine/scene/component.h"

namespace engine {

/// A sound, decoded once. Its name is the asset's.
class AudioClip {
  public:
    static std::shared_ptr<const AudioClip> read(std::string name, const std::string& bytes);
    virtual ~AudioClip() = default;
    virtual const std::string& name() const = 0;
    virtual float length() const = 0;
};

/// Plays one clip at a time. Works the same without a sound card.
class AudioSource final : public Component {
  public:
    AudioSource();
    ~AudioSource() override;

    std::shared_ptr<const AudioClip> clip;
    bool loop = false;
    float volume() const { return volume_; }
    void setVolume(float volume);
    /// From the start.
    void play();
    void stop();
    bool playing() const;
    /// Silent at first.
    std::unique_ptr<Component> copy() const override;

  private:
    struct Voice;
    std::unique_ptr<Voice> voice_;
    float volume_ = 1;
};

/// Opens the sound card, or one that swallows everything where there is none. Whoever wants to play or to hear does so
/// first, on any thread. False when there is neither.
bool openSound();

/// Holds all sounds where they are, and lets them go on.
void pauseSounds(bool paused);

}  // namespace engine
