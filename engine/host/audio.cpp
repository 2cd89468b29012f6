#include "engine/host/audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <optional>
#include <span>
#include <stdexcept>
#include <vector>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/host/limiter.h"
#include "engine/host/ogg_samples.h"
#include "engine/host/soft_cuts.h"

namespace engine {
namespace {

constexpr int Rate = 44100, Channels = 2, Voices = 32;

/// Samples are floats: what sounds together may exceed full scale until the limiter has seen it.
bool openCard() {
    return Mix_OpenAudio(Rate, AUDIO_F32SYS, Channels, 1024) == 0;
}

/// All that sounds goes through these before it is heard.
struct Finish {
    SoftCuts cuts{Rate, Channels};
    Limiter limiter{Rate, Channels};
};

Finish& finish() {
    // Never destroyed: the sound card's thread may outlive the program's end.
    static Finish& instance = *new Finish;
    return instance;
}

void finishAll(void*, Uint8* bytes, int size) {
    const std::span samples(reinterpret_cast<float*>(bytes), static_cast<std::size_t>(size) / sizeof(float));
    finish().cuts.apply(samples);
    finish().limiter.apply(samples);
}

double pausedSeconds = 0;
std::optional<double> pausedSince;

/// Stands still while the sounds are paused.
double soundSeconds() {
    return pausedSince.value_or(monotonicSeconds()) - pausedSeconds;
}

/// A way to hear a clip: a channel of the mixer, or its music.
class Playable : public AudioClip {
  public:
    explicit Playable(std::string name) : name_(std::move(name)) {}
    const std::string& name() const override { return name_; }
    /// The channel that it got; it keeps its time, unheard, when there was none.
    virtual int play(bool loop) const = 0;
    virtual void stop(int channel) const = 0;
    virtual void setVolume(int channel, int volume) const = 0;

  private:
    std::string name_;
};

/// An effect: all of its samples are in memory.
class Chunk final : public Playable {
  public:
    Chunk(std::string name, std::vector<float> samples) : Playable(std::move(name)), samples_(std::move(samples)) {
        chunk_ = Mix_QuickLoad_RAW(reinterpret_cast<Uint8*>(samples_.data()),
                                   static_cast<Uint32>(samples_.size() * sizeof(float)));
    }
    Chunk(std::string name, Mix_Chunk* chunk) : Playable(std::move(name)), chunk_(chunk) {}
    ~Chunk() override { Mix_FreeChunk(chunk_); }

    float length() const override { return static_cast<float>(chunk_->alen) / (Rate * Channels * sizeof(float)); }
    int play(bool loop) const override { return Mix_PlayChannel(-1, chunk_, loop ? -1 : 0); }
    void stop(int channel) const override {
        // It may belong to somebody else by now.
        if (Mix_GetChunk(channel) == chunk_) Mix_HaltChannel(channel);
    }
    void setVolume(int channel, int volume) const override { Mix_Volume(channel, volume); }

  private:
    std::vector<float> samples_;
    Mix_Chunk* chunk_;
};

/// Music: decoded as it plays. The mixer plays one at a time.
class Stream final : public Playable {
  public:
    Stream(std::string name, std::string bytes) : Playable(std::move(name)), bytes_(std::move(bytes)) {
        music_ = Mix_LoadMUS_RW(SDL_RWFromConstMem(bytes_.data(), static_cast<int>(bytes_.size())), 1);
        if (!music_) throw std::runtime_error(Mix_GetError());
    }
    ~Stream() override {
        if (playing == this) playing = nullptr;
        Mix_FreeMusic(music_);
    }
    float length() const override { return static_cast<float>(Mix_MusicDuration(music_)); }
    int play(bool loop) const override {
        playing = this;
        return Mix_PlayMusic(music_, loop ? -1 : 0) == 0 ? 0 : -1;
    }
    void stop(int) const override {
        if (playing == this) Mix_HaltMusic();
    }
    void setVolume(int, int volume) const override {
        if (playing == this) Mix_VolumeMusic(volume);
    }

  private:
    static inline const Stream* playing = nullptr;
    std::string bytes_;
    Mix_Music* music_;
};

}  // namespace

bool openSound() {
    static const bool opened = [] {
        if (!openCard()) {
            log(LogLevel::Debug, std::string("no sound card: ") + Mix_GetError());
            // SDL chooses its way to the sound only when that part of it starts.
            SDL_QuitSubSystem(SDL_INIT_AUDIO);
            SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
            if (!openCard()) return false;
        }
        Mix_AllocateChannels(Voices);
        Mix_SetPostMix(finishAll, nullptr);
        // The mixer would get its decoder ready with the first clip, and breaks when several threads read one then.
        Mix_Init(MIX_INIT_OGG);
        // So would SDL with its converters: music that others read meanwhile would find none.
        SDL_AudioCVT any;
        SDL_BuildAudioCVT(&any, AUDIO_S16SYS, Channels, Rate, AUDIO_F32SYS, Channels, Rate);
        return true;
    }();
    return opened;
}

std::shared_ptr<const AudioClip> AudioClip::read(std::string name, const std::string& bytes) {
    if (!openSound()) throw std::runtime_error(std::string("no sound: ") + Mix_GetError());
    // The mixer holds its lock while it decodes a whole file, and everybody who wants a sound waits: so it never does.
    if (isOgg(bytes)) {
        constexpr double LongestEffect = 10;
        OggSamples file(bytes);
        if (file.seconds() > LongestEffect || file.rate() != Rate || file.channels() != Channels)
            return std::make_shared<Stream>(std::move(name), bytes);
        return std::make_shared<Chunk>(std::move(name), file.decode());
    }
    SDL_RWops* file = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
    if (!file) throw std::runtime_error("a sound without contents");
    Mix_Chunk* chunk = Mix_LoadWAV_RW(file, 0);
    SDL_RWclose(file);  // the mixer forgets this for very short files
    if (!chunk) throw std::runtime_error(Mix_GetError());
    return std::make_shared<Chunk>(std::move(name), chunk);
}

struct AudioSource::Voice {
    /// Kept while it sounds, whatever happens to the source's clip.
    std::shared_ptr<const Playable> clip;
    int channel = -1;
    double startedAt = 0;
    bool loops = false;

    void adjust(float volume) const {
        if (channel >= 0) clip->setVolume(channel, static_cast<int>(volume * MIX_MAX_VOLUME));
    }
};

AudioSource::AudioSource() : voice_(std::make_unique<Voice>()) {}

AudioSource::~AudioSource() {
    stop();
}

void AudioSource::setVolume(float volume) {
    volume_ = std::clamp(volume, 0.f, 1.f);
    if (!playing()) return;
    finish().cuts.expect();
    voice_->adjust(volume_);
}

void AudioSource::play() {
    stop();
    auto playable = std::dynamic_pointer_cast<const Playable>(clip);
    if (!playable) return;
    const int channel = playable->play(loop);
    *voice_ = {std::move(playable), channel, soundSeconds(), loop};
    voice_->adjust(volume_);
}

void AudioSource::stop() {
    if (voice_->channel >= 0 && playing()) {
        finish().cuts.expect();
        voice_->clip->stop(voice_->channel);
    }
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
    finish().cuts.expect();
    paused ? Mix_Pause(-1) : Mix_Resume(-1);
    paused ? Mix_PauseMusic() : Mix_ResumeMusic();
    const double now = monotonicSeconds();
    if (!paused) pausedSeconds += now - *pausedSince;
    pausedSince = paused ? std::optional(now) : std::nullopt;
}

}  // namespace engine
