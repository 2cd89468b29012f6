#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/host/audio.h"

namespace Manager {

/// Plays one piece of music and up to ten effects at a time, by the clips' names. Without a manager nothing sounds.
class AudioManager final : public engine::Component {
  public:
    /// The player's switches.
    static inline bool isMusic = true, isEffect = true;

    /// Reads the player's switches.
    static void InitSetAudio();
    /// Makes all sources anew.
    static void Reset();
    /// Takes all sources away until the next Reset.
    static void Clear();

    /// Switched on, the music starts from its beginning.
    static void SetMusic(bool on);
    static void SetEffect(bool on);
    /// From 0 to 1: the music is no louder than this, nor louder than it was made.
    static void SetMusicVolume(float v);

    /// With music switched off the clip waits for the switch.
    static void PlayMusic(const std::string& name, float volume);
    static void StopMusic();
    /// `time` above 0 repeats the effect for so many seconds. Without `repeat` it ends others of its name.
    static void PlayEffect(const std::string& name, float volume, float time, bool repeat);
    static void StopEffect(const std::string& name);

  protected:
    void created() override;

  private:
    struct Source;

    void Init();
    Source& getAsEffect();

    static inline engine::Ref<AudioManager> ins;
    std::shared_ptr<Source> as_music;
    std::vector<std::shared_ptr<Source>> as_effect;
    std::size_t as_effect_idx = 0;
    engine::Ref<engine::Node> sound;
};

}  // namespace Manager
