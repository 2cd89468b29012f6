/*
 * Runs audio sources against SDL_mixer, and the limiter and the soft cuts on plain sample buffers.
 * Clips are either silent WAV files built in memory or packed sounds of the game. Sources hang
 * below the world's survivors, and the fixture's end resets the world, so no sound is carried into
 * the next test. Sample buffers hold two channels in turn, left at even and right at odd places.
 */
#include "engine/host/audio.h"

#include <SDL_mixer.h>
#include <gtest/gtest.h>

#include <chrono>
#include <cmath>
#include <fstream>
#include <iterator>
#include <thread>
#include <utility>

#include "engine/host/limiter.h"
#include "engine/host/soft_cuts.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

/// Silence of this length as a WAV file.
std::string makeWav(float seconds) {
    // With one byte for each sample, .3 seconds make 2400 bytes.
    constexpr std::uint32_t Rate = 8000;
    const auto size = static_cast<std::uint32_t>(seconds * Rate);
    std::string file;
    // WAV numbers have their low byte first: 8000 is 0x1F40 and becomes 40 1F 00 00.
    const auto number = [&](std::uint32_t value, int bytes) {
        for (int i = 0; i < bytes; ++i) file += static_cast<char>(value >> 8 * i);
    };
    file += "RIFF";
    // The size counts what follows it: 4 bytes for "WAVE", 24 for the format and 8 for the head of
    // the data, then the samples.
    number(36 + size, 4);
    file += "WAVEfmt ";
    // The format takes 16 bytes: plain PCM, one channel, samples and then bytes per second, one
    // byte per sample frame, 8 bits.
    for (const auto& [value, bytes] :
         {std::pair<std::uint32_t, int>{16, 4}, {1, 2}, {1, 2}, {Rate, 4}, {Rate, 4}, {1, 2}, {8, 2}})
        number(value, bytes);
    file += "data";
    number(size, 4);
    // Samples of 8 bits are unsigned, so silence is the middle value 0x80 and not zero.
    return file + std::string(size, '\x80');
}

void wait(float seconds) {
    std::this_thread::sleep_for(std::chrono::duration<float>(seconds));
}

class Audio : public testing::Test {
  protected:
    ~Audio() override { World::reset(); }
    AudioSource& addSource(const std::shared_ptr<const AudioClip>& clip) {
        const Ref<Node> node = Node::make("sound");
        // Below the survivors a source outlasts a change of scene, which one of the tests relies
        // on.
        node->setParent(&World::instance().survivors());
        AudioSource& source = node->add<AudioSource>();
        source.clip = clip;
        return source;
    }
};

TEST_F(Audio, PlaysForTheLengthOfItsClipWithOrWithoutASoundCard) {
    const auto clip = AudioClip::read("beep", makeWav(.3f));
    EXPECT_EQ(clip->name(), "beep");
    EXPECT_NEAR(clip->length(), .3f, .01f);
    AudioSource& once = addSource(clip);
    AudioSource& looping = addSource(clip);
    looping.loop = true;
    EXPECT_FALSE(once.playing());
    once.play();
    looping.play();
    EXPECT_TRUE(once.playing());
    // The clip takes .3 seconds. Started again at .2, it still plays at .4, where the first start
    // would have run out, and has ended by .6.
    wait(.2f);
    once.play();  // from the start
    wait(.2f);
    EXPECT_TRUE(once.playing());
    wait(.2f);
    EXPECT_FALSE(once.playing());
    EXPECT_TRUE(looping.playing());
    looping.stop();
    EXPECT_FALSE(looping.playing());
    EXPECT_THROW(AudioClip::read("text", "no sound"), std::runtime_error);
}

TEST_F(Audio, SourcesOfOneClipDoNotDisturbEachOther) {
    // Long enough that neither source ends by itself during the test.
    const auto clip = AudioClip::read("beep", makeWav(5));
    AudioSource& first = addSource(clip);
    AudioSource& second = addSource(clip);
    first.setVolume(7);
    second.setVolume(-1);
    EXPECT_EQ(first.volume(), 1);
    EXPECT_EQ(second.volume(), 0);
    first.play();
    second.play();
    // With -1 SDL_mixer counts all channels that are playing.
    EXPECT_EQ(Mix_Playing(-1), 2);
    first.stop();
    EXPECT_EQ(Mix_Playing(-1), 1);
    EXPECT_TRUE(second.playing());

    // A new scene must not silence the second source; destroying its node does, by the next step.
    World::instance().addScene("other", [](Node&) {});
    World::instance().openScene("other");
    EXPECT_EQ(Mix_Playing(-1), 1);
    second.node().destroy();
    World::instance().step(0);
    EXPECT_EQ(Mix_Playing(-1), 0);
}

TEST(Limiter, LetsNothingExceedFullScaleAndLeavesTheRestAlone) {
    Limiter limiter(1000, 2);
    std::vector<float> quiet{.5f, -.5f, .3f, .2f};
    const std::vector<float> before = quiet;
    limiter.apply(quiet);
    EXPECT_EQ(quiet, before);
    // Three explosions at once.
    std::vector<float> loud;
    // Left peaks at 1.2 and right at 2.4. Both need the same gain, or the ratio of -2 and with it
    // the place of the sound would shift.
    for (int i = 0; i < 100; ++i) loud.push_back(i % 2 ? 2.4f : -1.2f);
    limiter.apply(loud);
    for (const float sample : loud) EXPECT_LE(std::abs(sample), 1);
    EXPECT_NEAR(loud[1] / loud[0], -2, .01f) << "both sides get quieter alike";
    // At 1000 frames a second this is one second in stereo. It starts near the gain of 1 / 2.4, so
    // .5 comes out at about .21, and by its end the gain must be back at exactly 1.
    std::vector<float> later(2000, .5f);
    limiter.apply(later);
    EXPECT_LT(later.front(), .3f);
    EXPECT_EQ(later.back(), .5f);
}

TEST(SoftCuts, LetNothingClickAndSoonAreSilent) {
    constexpr int Rate = 44100, Part = 1024;
    // The wave itself climbs by at most .5 * .07 = .035 from one sample to the next, so a step
    // above .04 can only come from a cut.
    constexpr float Loudest = .5f, Steepest = .04f;
    // Each count of parts ends the wave at another point, near a peak or near zero.
    for (int cut = 1; cut < 20; ++cut) {
        SoftCuts cuts(Rate, 2);
        float before = 0, steepest = 0;
        std::vector<float> part(2 * Part);
        // The left channel carries the wave or silence, the right one a steady .1 that the cut
        // must leave alone. The last sample is kept from part to part, so the seams are measured
        // as well.
        const auto play = [&](int number, bool sounds) {
            for (int i = 0; i < Part; ++i) {
                const float wave = Loudest * std::sin(static_cast<float>(number * Part + i) * .07f);
                part[2 * static_cast<std::size_t>(i)] = sounds ? wave : 0;
                part[2 * static_cast<std::size_t>(i) + 1] = .1f;
            }
            cuts.apply(part);
            for (std::size_t i = 0; i < part.size(); i += 2)
                steepest = std::max(steepest, std::abs(part[i] - std::exchange(before, part[i])));
        };
        for (int number = 0; number < cut; ++number) play(number, true);
        // An even cut plays one more part of the wave after this call, an odd one is silent from
        // here on; neither may click.
        cuts.expect();
        // The part that is under way already does not know of it.
        play(cut, cut % 2 == 0);
        // Three more silent parts, about 70 milliseconds, are the time in which the left channel
        // has to fade out.
        for (int number = 1; number < 4; ++number) play(cut + number, false);
        EXPECT_LT(steepest, Steepest) << cut;
        EXPECT_LT(std::abs(part.front()), .01f);
        EXPECT_NEAR(part[1], .1f, .001f) << "what sounds on";
    }
}

/// A clip as the game has it.
std::string packedSound(const std::string& name) {
    std::ifstream file(std::string(TEST_DATA "/../../assets/sounds/") + name + ".ogg", std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

TEST_F(Audio, StreamsMusicAndDecodesEffects) {
    const auto music = AudioClip::read("music", packedSound("music_match"));
    const auto effect = AudioClip::read("effect", packedSound("click"));
    EXPECT_NEAR(music->length(), 137.2f, .1f);
    EXPECT_NEAR(effect->length(), .16f, .01f);
    AudioSource& tune = addSource(music);
    tune.loop = true;
    tune.play();
    addSource(effect).play();
    EXPECT_TRUE(tune.playing());
    // Music has its own stream in SDL_mixer beside the channels, so the tune shows up here and
    // only the click is counted among the channels.
    EXPECT_TRUE(Mix_PlayingMusic());
    EXPECT_EQ(Mix_Playing(-1), 1);
    tune.stop();
    EXPECT_FALSE(Mix_PlayingMusic());
}

}  // namespace
}  // namespace engine
