#pragma once

#include "engine/scene/component.h"

/// The client's beginning: sets the resident managers up, chooses the bundles and hands over to the start-up. When its
/// scene is opened again, the client starts anew.
class GameEntrance final : public engine::Component {
  protected:
    void created() override;
    void start() override;

  private:
    static void _AddManager(engine::Node& go);
    static void InitPreManager();

    static inline bool add_mgr = false;
};
