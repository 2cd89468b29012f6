/*
 * Opens the entrance scene several times and checks that each opening starts the game once while
 * the managers are created only once. The fixture registers a scene whose single node carries
 * GameEntrance and counts calls of AppLink's GameStart. The managers are looked up among the
 * world's survivors, the nodes that outlast a scene change.
 */
#include "core/resources/audio_manager.h"
#include "core/resources/scene_mgr.h"
#include "core/startup/app_link.h"
#include "core/startup/game_entrance.h"
#include "core/startup/game_manager.h"
#include "tests/support/content_fixture.h"

namespace {

class Entrance : public ContentTest {
  protected:
    Entrance() {
        packaged("files.txt", "1\n");
        AppLink::instance().GameStart = [this] { ++starts; };
        engine::World::instance().addScene("Entrance", [](engine::Node& root) {
            const engine::Ref<engine::Node> node = engine::Node::make("GameEntrance");
            node->setParent(&root);
            node->add<GameEntrance>();
        });
    }
    // The link is shared by the whole process and its callback captures this fixture, so it must
    // be emptied before the counter is gone.
    ~Entrance() override { AppLink::instance() = {}; }

    int starts = 0;
};

TEST_F(Entrance, EveryOpeningStartsTheGameButTheManagersStay) {
    for (int opening = 1; opening <= 3; ++opening) {
        sceneLoader::LoadScene("Entrance", {});
        ASSERT_TRUE(stepUntil([&] { return starts == opening; })) << opening;
        // Stepping on after the expected start would reveal a second one from the same opening.
        settle();
        EXPECT_EQ(starts, opening);
        const engine::Node& survivors = engine::World::instance().survivors();
        // A manager created again by a later opening would raise this count to 2.
        EXPECT_EQ(survivors.collect<Manager::GameManager>().size(), 1u);
        const auto sounds = survivors.collect<Manager::AudioManager>();
        ASSERT_EQ(sounds.size(), 1u);
        EXPECT_EQ(sounds[0]->node().collect<engine::AudioSource>().size(), 11u) << "one for music, ten for effects";
    }
}

}  // namespace
