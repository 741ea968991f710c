#pragma once

#include "engine/objects/Scene.h"
#include "engine/tasks/Task.h"

#include <functional>

namespace eng {

/// A scene as data/scenes says it: several objects at the top level, and the colours around them.
///
///     <scene ambient="#A9A2D6" shadow="#8F7A9E">
///       <object name="Camera" position="0 60 -20" angles="42 0 0"><Camera size="19"/></object>
///       <use template="templates/hub/Map"/>
///     </scene>
struct SceneFile {
    std::unique_ptr<Object> holder; // of the top-level objects; it doesn't come into the scene
    std::optional<Colour> ambient, shadow; // none: as every new scene has them
};

enum class SceneMode {
    Replace, // all open ones leave in the frame in which it opens
    Add, // the active one stays so
};

/// Loads data/scenes/NAME.xml and opens it in step 2 of a frame. When this ends, the `start` hooks of its
/// objects have run. `tell` hears in each frame how much is loaded, from 0 to 1.
Task<Handle<Scene>> loadScene(
    std::string name, SceneMode mode = SceneMode::Replace, std::function<void(float progress)> tell = {});

/// Ends when its objects have gone. False for the last open scene: that one stays.
Task<bool> unloadScene(Handle<Scene> scene);

} // namespace eng
