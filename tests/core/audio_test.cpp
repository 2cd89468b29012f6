/*
 * Plays music and effects through AudioManager's static calls and checks what the audio sources on
 * its node do. The fixture switches on the real bundles and both sound switches, then adds the
 * manager; the helpers collect the sources from its node, the first being the music and the rest
 * effects. Clips arrive only while the world is stepped, so a test plays, steps until the expected
 * count sounds, and settles where nothing more may happen.
 */
#include "core/resources/audio_manager.h"
#include "tests/support/content_fixture.h"

namespace {

using Manager::AudioManager;

class Audio : public ContentTest {
  protected:
    Audio() {
        useRealBundles();
        // The switches are static and outlive a manager, and tests below change them, so each test
        // has to start by turning both on.
        AudioManager::isMusic = AudioManager::isEffect = true;
        manager = &add("audio");
        manager->add<AudioManager>();
    }
    std::vector<engine::AudioSource*> sources() const { return manager->collect<engine::AudioSource>(); }
    engine::AudioSource& music() const { return *sources().at(0); }
    /// How many effects of that name sound.
    long sounding(const std::string& name) const {
        // The music source is left out, so a music clip never counts as an effect. The clip is
        // read only after playing() holds, which keeps sources that have no clip yet from being
        // dereferenced.
        return std::ranges::count_if(sources(), [&](const engine::AudioSource* source) {
            return source != &music() && source->playing() && source->clip->name() == name;
        });
    }
    // The long default time keeps effects from ending by themselves while a test steps; a test
    // about endings passes a short one.
    static void play(const std::string& name, bool overlay, float time = 100) {
        AudioManager::PlayEffect(name, 0.5f, time, overlay);
    }

    engine::Node* manager;
};

TEST_F(Audio, EffectsShareTenSources) {
    play("warning", true);
    for (int i = 0; i < 9; ++i) play("lightning", true);
    ASSERT_TRUE(stepUntil([&] { return sounding("lightning") == 9 && sounding("warning") == 1; }));
    EXPECT_EQ(sources().at(1)->volume(), 0.5f);
    // One warning and nine lightnings fill the ten effect sources, so this eleventh effect takes
    // over the oldest, which is the warning.
    play("lightning", true);
    ASSERT_TRUE(stepUntil([&] { return sounding("lightning") == 10; }));
    EXPECT_EQ(sounding("warning"), 0);
    // Without overlay an effect replaces those of its own name: ten lightnings become one.
    play("lightning", false);
    ASSERT_TRUE(stepUntil([&] { return sounding("lightning") == 1; }));
    AudioManager::SetEffect(false);
    play("warning", true);
    settle();
    EXPECT_EQ(sounding("lightning") + sounding("warning"), 0);
}

TEST_F(Audio, EffectsEndWhenTheyShould) {
    play("lightning", false, 3);
    play("lightning", false, 3);
    play("warning", false);
    // The stop comes before any step has brought the clip, so it must also cancel an effect that
    // is still waiting.
    AudioManager::StopEffect("warning");
    ASSERT_TRUE(stepUntil([&] { return sounding("lightning") > 0; }));
    settle();
    EXPECT_EQ(sounding("lightning"), 1) << "the second replaced the first, though neither had begun";
    EXPECT_EQ(sounding("warning"), 0) << "stopped before its clip came";
    ASSERT_TRUE(stepUntil([&] { return sounding("lightning") == 0; }));

    // Neither may the source's earlier clip take along the next one.
    for (int i = 0; i < 10; ++i) play("lightning", true);
    ASSERT_TRUE(stepUntil([&] { return sounding("lightning") == 10; }));
    // The warning takes one of the ten lightning sources while its own clip is pending. Stopping
    // lightning must then silence the other nine and leave this request alone.
    play("warning", true);
    AudioManager::StopEffect("lightning");
    ASSERT_TRUE(stepUntil([&] { return sounding("warning") == 1; }));

    // The source's earlier end must not cut what it plays now.
    play("lightning", true, 1);
    // These ten take every effect source, including the one whose lightning was due to end after
    // 1. The ten steps of 0.3 below pass that moment by far.
    for (int i = 0; i < 10; ++i) play("warning", true);
    ASSERT_TRUE(stepUntil([&] { return sounding("warning") == 10; }));
    for (int i = 0; i < 10; ++i) engine::World::instance().step(0.3f);
    EXPECT_EQ(sounding("warning"), 10);
}

TEST_F(Audio, MusicWaitsForItsSwitch) {
    // With 1 stored, InitSetAudio leaves the music off: a clip is loaded but stays silent until
    // SetMusic(true).
    engine::Preferences::set("music", 1);
    AudioManager::InitSetAudio();
    AudioManager::PlayMusic("music_match", 0.2f);
    // Both requests are made before a clip is there, and the later one wins.
    AudioManager::PlayMusic("music_lobby", 0.6f);
    ASSERT_TRUE(stepUntil([&] { return music().clip != nullptr; }));
    settle();
    EXPECT_FALSE(music().playing());
    AudioManager::SetMusic(true);
    EXPECT_TRUE(music().playing() && music().loop);
    EXPECT_EQ(music().clip->name(), "music_lobby");
    EXPECT_FLOAT_EQ(music().volume(), .6f);
    // This volume is a ceiling over the one given to PlayMusic: 0.6 drops to 0.3, a new piece made
    // at 0.5 also starts at 0.3, and raising the ceiling to 1 brings back 0.5.
    AudioManager::SetMusicVolume(.3f);
    EXPECT_FLOAT_EQ(music().volume(), .3f);
    AudioManager::PlayMusic("music_match", .5f);
    ASSERT_TRUE(stepUntil([&] { return music().clip->name() == "music_match"; }));
    EXPECT_FLOAT_EQ(music().volume(), .3f) << "somebody speaks";
    AudioManager::SetMusicVolume(1);
    EXPECT_FLOAT_EQ(music().volume(), .5f) << "no louder than it was made";
    // The name is that of the playing music, which StopEffect must leave alone.
    AudioManager::StopEffect("music_match");
    EXPECT_TRUE(music().playing());
    AudioManager::StopMusic();
    EXPECT_FALSE(music().playing());

    AudioManager::Clear();
    EXPECT_TRUE(sources().empty());
    // Between Clear and Reset there are no sources, and these calls have to get by without them.
    // Reset then builds one music and ten effect sources anew.
    AudioManager::PlayMusic("music_lobby", 1);
    play("warning", true);
    settle();
    AudioManager::SetMusic(true);
    AudioManager::Reset();
    EXPECT_EQ(sources().size(), 11u);
}

}  // namespace
