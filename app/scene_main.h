#pragma once

#include <functional>
#include <initializer_list>

/// Builds the lobby when its scene has become the active one.
class scene_main {
  public:
    /// What the player sees first comes while the start-up still waits for answers.
    static void fetch();
    /// With its home screen, or with the room in which the player sits.
    static void init();
    /// For a player who wants another match of the same kind.
    static void PlayInit();
    /// Opens the lobby anew every three seconds, to see whether it bears that.
    static void test_init();
    /// Runs once, when the lobby stands for the first time.
    static inline std::function<void()> onFirstEnter;

  private:
    /// Goes on when the panels that the lobby cannot do without are there.
    static void setUp(std::initializer_list<const char*> needed, const std::function<void()>& goOn);
    static void showWhereThePlayerIs();
    static void preload_ui();
};
