#pragma once

#include "engine/objects/Component.h"
#include "framework/IServiceProvider.h"

namespace Corvane {

/// What stands in the world of a scene though it is interface: the health bars of enemies.
class WorldSpaceCanvas final : public eng::Component, public ISceneInstaller {
    DESCRIBED(WorldSpaceCanvas, eng::Component)
public:
    void Add(eng::Object& element) { element.setParent(&object(), eng::KeepPlace::World); }
};

} // namespace Corvane
