#pragma once

/// The tutorial's match: played in the ordinary scene, but with a board, new tiles and a rival that are always the
/// same. No server knows of it.
struct scene_guide {
    /// Brings the scene to life as soon as it is the active one.
    static void init();
};
