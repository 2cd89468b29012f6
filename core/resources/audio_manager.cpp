/*
 * Plays music through one speaker and effects through ten that take turns, with clips fetched by
 * name from the bundle "sound.ab". `Init` builds the speakers under one node; `Clear` destroys
 * that node but leaves the `Source` records, so a speaker is tested before use. Clips may arrive
 * late, and volume and looping are set on arrival. The switches and music volumes are static and
 * outlive a rebuild.
 */
#include "core/resources/audio_manager.h"

#include <algorithm>
#include <functional>

#include "core/hub/frame_hub.h"
#include "core/resources/resource_manager.h"
#include "core/tools/loger.h"
#include "engine/files/preferences.h"
#include "engine/scene/node.h"

namespace Manager {
namespace {

/// How loud the music was made, and how loud it may be meanwhile, whichever piece plays.
float musicVolume = 1, loudestMusic = 1;

}  // namespace

using nyFramework::ny_update;

/// A speaker and the clip that it waits for. The last one asked for wins, whenever they arrive.
struct AudioManager::Source : std::enable_shared_from_this<Source> {
    engine::Ref<engine::AudioSource> speaker;
    std::string awaited;
    // Number of the latest request; an answer that carries an older one is dropped.
    unsigned request = 0;

    void load(const std::string& name, std::function<void(engine::AudioSource&)> arrived) {
        awaited = name;
        // The callback keeps this record alive, but not the speaker, which may be gone when the
        // clip arrives. If A is asked for as request 1 and B as request 2, A's late answer finds 2
        // here and changes nothing.
        ResourceManager::LoadClip("sound.ab", name,
                                  [self = shared_from_this(), mine = ++request,
                                   arrived = std::move(arrived)](const std::shared_ptr<const engine::AudioClip>& clip) {
                                      if (mine != self->request || !self->speaker || !clip) return;
                                      self->awaited.clear();
                                      self->speaker->clip = clip;
                                      arrived(*self->speaker);
                                  });
    }
    /// Also what has not begun yet.
    void end() {
        // Makes the answer to a load that is still under way outdated, so its clip cannot start
        // after the stop.
        ++request;
        awaited.clear();
        if (speaker) speaker->stop();
    }
    /// While a clip is awaited the speaker still holds its last one.
    bool plays(const std::string& name) const {
        if (!awaited.empty()) return awaited == name;
        return speaker && speaker->clip && speaker->clip->name() == name;
    }
};

void AudioManager::created() {
    ins = this;
    Init();
}

void AudioManager::Reset() {
    if (ins) ins->Init();
}

void AudioManager::Clear() {
    if (ins && ins->sound) ins->sound->destroy();
}

void AudioManager::Init() {
    Loger::Debug("=========== 初始化语音 ============");
    // Without this a `Reset` would leave the former speakers beside the new ones.
    Clear();
    sound = engine::Node::make("sound");
    sound->setParent(&node());
    const auto addSource = [this](const char* name) {
        const engine::Ref<engine::Node> object = engine::Node::make(name);
        object->setParent(sound.get());
        const auto source = std::make_shared<Source>();
        source->speaker = object->add<engine::AudioSource>();
        return source;
    };
    as_music = addSource("as_music");
    as_effect.clear();
    for (int i = 0; i < 10; ++i) as_effect.push_back(addSource("as_effect"));
}

void AudioManager::InitSetAudio() {
    // A stored 0 means on, any other number off.
    SetMusic(engine::Preferences::integer("music") == 0);
    SetEffect(engine::Preferences::integer("sound") == 0);
}

void AudioManager::SetMusic(bool on) {
    isMusic = on;
    if (!ins || !ins->as_music->speaker) return;
    on ? ins->as_music->speaker->play() : ins->as_music->speaker->stop();
}

void AudioManager::SetEffect(bool on) {
    isEffect = on;
    // Ending the sources also cancels effects whose clips are still loading. Switching on starts
    // nothing by itself.
    if (!on && ins)
        for (const auto& source : ins->as_effect) source->end();
}

void AudioManager::SetMusicVolume(float v) {
    loudestMusic = v;
    // A piece made at 0.8 under a limit of 0.5 plays at 0.5, and returns to 0.8 when the limit is
    // raised to 1.
    if (ins && ins->as_music->speaker) ins->as_music->speaker->setVolume(std::min(musicVolume, loudestMusic));
}

void AudioManager::PlayMusic(const std::string& name, float volume) {
    if (!ins) return;
    StopMusic();
    ins->as_music->load(name, [volume](engine::AudioSource& speaker) {
        musicVolume = volume;
        speaker.setVolume(std::min(musicVolume, loudestMusic));
        speaker.loop = true;
        // Read on arrival, so a switch thrown during loading counts. When it is off, the clip is
        // already in the speaker for `SetMusic` to play.
        if (isMusic) speaker.play();
    });
}

void AudioManager::StopMusic() {
    if (ins && ins->as_music->speaker) ins->as_music->speaker->stop();
}

AudioManager::Source& AudioManager::getAsEffect() {
    // After ten effects the first source is taken again, even if it still sounds.
    if (as_effect_idx >= as_effect.size()) as_effect_idx = 0;
    return *as_effect.at(as_effect_idx++);
}

void AudioManager::PlayEffect(const std::string& name, float volume, float time, bool repeat) {
    if (!isEffect || !ins) return;
    if (!repeat) StopEffect(name);
    Source& source = ins->getAsEffect();
    if (!source.speaker) return;
    source.end();
    // A stop still scheduled for this speaker's previous effect would otherwise cut the new one
    // short.
    ny_update::ClearLater(*source.speaker);
    source.load(name, [volume, time](engine::AudioSource& speaker) {
        speaker.setVolume(volume);
        speaker.loop = time > 0;
        speaker.play();
        if (time <= 0) return;
        // Scheduled once the clip plays, so loading time does not shorten the effect.
        ny_update::doLater(
            speaker,
            [speaker = engine::Ref(speaker)] {
                if (speaker) speaker->stop();
            },
            time);
    });
}

void AudioManager::StopEffect(const std::string& name) {
    if (!ins) return;
    for (const auto& source : ins->as_effect)
        if (source->plays(name)) source->end();
}

}  // namespace Manager
