#include "engine/host/audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <optional>
#include <stdexcept>

#include "engine/base/clock.h"
#include "engine/base/log.h"

namespace engine {
namespace {

constexpr int Rate = 44100, Channels = 2, BytesPerSample = 2, Voices = 32;

bool openCard() {
    return Mix_OpenAudio(Rate, AUDIO_S16SYS, Channels, 1024) == 0;
}

/// The sound card, or one that swallows everything where there is none.
void openMixer() {
    static const bool opened = [] {
        if (!openCard()) {
            log(LogLevel::Debug, std::string("no sound card: ") + Mix_GetError());
            // SDL chooses its way to the sound only when that part of it starts.
            SDL_QuitSubSystem(SDL_INIT_AUDIO);
            SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
            if (!openCard()) return false;
        }
        Mix_AllocateChannels(Voices);
        // The mixer would get its decoder ready with the first clip, and breaks when several threads read one then.
        Mix_Init(MIX_INIT_OGG);
        return true;
    }();
    if (!opened) throw std::runtime_error(std::string("no sound: ") + Mix_GetError());
}

double pausedSeconds = 0;
std::optional<double> pausedSince;

/// Stands still while the sounds are paused.
double soundSeconds() {
    return pausedSince.value_or(monotonicSeconds()) - pausedSeconds;
}

class Chunk final : public AudioClip {
  public:
    Chunk(std::string name, Mix_Chunk* chunk) : name_(std::move(name)), chunk_(chunk) {}
    ~Chunk() override { Mix_FreeChunk(chunk_); }
    const std::string& name() const override { return name_; }
    float length() const override { return static_cast<float>(chunk_->alen) / (Rate * Channels * BytesPerSample); }
    Mix_Chunk* chunk() const { return chunk_; }

  private:
    std::string name_;
    Mix_Chunk* chunk_;
};

}  // namespace

std::shared_ptr<const AudioClip> AudioClip::read(std::string name, const std::string& bytes) {
    openMixer();
    SDL_RWops* file = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
    Mix_Chunk* chunk = Mix_LoadWAV_RW(file, 0);
    SDL_RWclose(file);  // the mixer forgets this for very short files
    if (!chunk) throw std::runtime_error(Mix_GetError());
    return std::make_shared<Chunk>(std::move(name), chunk);
}

struct AudioSource::Voice {
    /// Kept while it sounds, whatever happens to the source's clip.
    std::shared_ptr<const AudioClip> clip;
    int channel = -1;
    double startedAt = 0;
    bool loops = false;
};

AudioSource::AudioSource() : voice_(std::make_unique<Voice>()) {}

AudioSource::~AudioSource() {
    stop();
}

void AudioSource::setVolume(float volume) {
    volume_ = std::clamp(volume, 0.f, 1.f);
    if (playing() && voice_->channel >= 0) Mix_Volume(voice_->channel, static_cast<int>(volume_ * MIX_MAX_VOLUME));
}

void AudioSource::play() {
    stop();
    const auto chunk = std::dynamic_pointer_cast<const Chunk>(clip);
    if (!chunk) return;
    // Without a free channel the source keeps its time, unheard.
    voice_->channel = Mix_PlayChannel(-1, chunk->chunk(), loop ? -1 : 0);
    voice_->clip = clip;
    voice_->startedAt = soundSeconds();
    voice_->loops = loop;
    setVolume(volume_);
}

void AudioSource::stop() {
    const auto chunk = std::dynamic_pointer_cast<const Chunk>(voice_->clip);
    // The channel may belong to somebody else by now.
    if (chunk && voice_->channel >= 0 && Mix_GetChunk(voice_->channel) == chunk->chunk() && playing())
        Mix_HaltChannel(voice_->channel);
    *voice_ = {};
}

bool AudioSource::playing() const {
    if (!voice_->clip) return false;
    return voice_->loops || soundSeconds() - voice_->startedAt < voice_->clip->length();
}

std::unique_ptr<Component> AudioSource::copy() const {
    auto twin = std::make_unique<AudioSource>();
    twin->clip = clip;
    twin->loop = loop;
    twin->volume_ = volume_;
    return twin;
}

void pauseSounds(bool paused) {
    if (paused == pausedSince.has_value()) return;
    paused ? Mix_Pause(-1) : Mix_Resume(-1);
    const double now = monotonicSeconds();
    if (!paused) pausedSeconds += now - *pausedSince;
    pausedSince = paused ? std::optional(now) : std::nullopt;
}

}  // namespace engine
