#pragma once

#include <string>

#include "engine/scene/node.h"

/// The login scene: its progress bar, the buttons for signing in, and the dialog that sends the player to the store.
class scene_login {
  public:
    static void init();
    /// Moves the bar towards `n` in half a second, or to its end at once when `p` is 1.
    static void setProcess(float p, float n);
    /// Shows how much of a download is there, in kilobytes.
    static void HotUpdate(float lSize, float tSize);
    static void OpenLoadVersions();

    /// Lets the player sign in himself. The client does it for him, so the buttons stay hidden until somebody asks.
    static void onLoadFinish();
    static void onClickGuest();
    static void onClickFacebook();
    /// Asks the server where the player is: takes him into the match that it knows of, or out of the one that it has
    /// forgotten.
    static void onSignSuc();

    /// The progress bar, from 0 to 1. Its scene may be gone already when somebody reports.
    struct l_slider {
        engine::Ref<engine::Node> gameObject;
        float process = 0;

        void SetProcess(float value);
        /// With a text in place of the percentage.
        void SetProcess(float value, const std::string& txt);
        void SetLoading(const std::string& txt);
    };
};
