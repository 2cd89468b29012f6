/*
 * Opens an SDL sound device and has SDL call capture or play, which hand the bytes to the owner's
 * function as float samples. SDL keeps the address of frame_, so the object must stay in place
 * until the device is closed. One mute flag serves all capturing devices and is read anew in each
 * callback.
 */
#include "engine/host/headset.h"

#include <SDL.h>

#include <algorithm>
#include <atomic>

#include "engine/base/log.h"
#include "engine/host/audio.h"

namespace engine {
namespace {

std::atomic<bool> muted = false;

void run(const SoundDevice::Frame& frame, Uint8* bytes, int size) {
    frame({reinterpret_cast<float*>(bytes), static_cast<std::size_t>(size) / sizeof(float)});
}

void capture(void* frame, Uint8* bytes, int size) {
    // Muted, the function still runs at its usual pace, so its owner need not handle a gap.
    if (muted) std::fill_n(bytes, size, Uint8{0});
    run(*static_cast<const SoundDevice::Frame*>(frame), bytes, size);
}

void play(void* frame, Uint8* bytes, int size) {
    // SDL does not clear this buffer: samples that the function leaves out would sound as noise.
    std::fill_n(bytes, size, Uint8{0});
    run(*static_cast<const SoundDevice::Frame*>(frame), bytes, size);
}

/// The system's sound keeps something for each thread that uses it.
struct ThreadsPart {
    ~ThreadsPart() { SDL_TLSCleanup(); }
};

}  // namespace

void muteMicrophones(bool mute) {
    muted = mute;
}

SoundDevice::SoundDevice(bool captures, const std::string& name, SampleFrames frames, Frame frame)
    : frame_(std::move(frame)) {
    thread_local const ThreadsPart part;
    if (!openSound()) return;
    SDL_AudioSpec wanted{};
    wanted.freq = frames.rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 1;
    wanted.samples = static_cast<Uint16>(frames.length);
    wanted.callback = captures ? capture : play;
    wanted.userdata = const_cast<Frame*>(&frame_);
    // As no changes are allowed, SDL converts where the card differs, and the function gets mono
    // floats at the wanted rate.
    device_ = SDL_OpenAudioDevice(name.empty() ? nullptr : name.c_str(), captures, &wanted, nullptr, 0);
    if (device_ == 0)
        log(LogLevel::Warning, std::string(captures ? "no microphone: " : "no speaker: ") + SDL_GetError());
    else
        SDL_PauseAudioDevice(device_, 0);
}

SoundDevice::~SoundDevice() {
    // Waits until the function has run for the last time.
    if (device_ != 0) SDL_CloseAudioDevice(device_);
}

}  // namespace engine
