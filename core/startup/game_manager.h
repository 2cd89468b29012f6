#pragma once

#include <string>

#include "engine/scene/component.h"

namespace Manager {

/// Holds the entrance's object alive and hosts the start-up.
class GameManager final : public engine::Component {
  public:
    /// On in test builds only: the server chooser, the forced tutorial and other help for testers.
    static inline bool TEST = false;

    /// Throws when there is none.
    static GameManager& Instance();
    /// Begins the start-up.
    void Init();
    /// "main", or in a test build the server that the tester chose: "test" or "dev".
    static std::string CurServer();

  protected:
    void created() override;

  private:
    static inline engine::Ref<GameManager> _instance;
};

}  // namespace Manager

/// Removes its scene object from builds that are not for testers.
class CheckTest final : public engine::Component {
  protected:
    void update(float seconds) override;
};
