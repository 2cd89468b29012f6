#pragma once

#include <functional>
#include <string>

/// Opens a scene whose bundle is loaded, and tells when it is the active one.
class sceneLoader {
  public:
    using Finish = std::function<void(bool)>;

    /// The scene of the last switch.
    static inline std::string scene_anme = "Entrance";
    /// `reserve`: beside the running scene, which stays below it.
    static void LoadScene(const std::string& name, Finish finish, bool reserve = false);
};

namespace HotFixProject::Manager {

/// Switches scenes; a scene's bundle may be loaded ahead of the switch.
class SceneMgr {
  public:
    using Finish = sceneLoader::Finish;

    /// Replaces the scene; `finish` runs when the new one is active.
    static void LoadScene(const std::string& sName, Finish finish);
    /// Only one scene is remembered; loading it ahead a second time calls nobody back.
    static void PreLoad(const std::string& sName, Finish finish = {});

  private:
    static void open(const std::string& sName);
    static void failed(const std::string& sName);

    /// The scene last asked for, and the one whose bundle is loaded ahead.
    static inline std::string sceneName, sceneName_preLoad;
    /// That bundle is there.
    static inline bool preLoaded = false;
    /// A switch waits for its bundle; loading ahead alone never switches.
    static inline bool waiting = false;
    static inline Finish onFinish;
};

}  // namespace HotFixProject::Manager
