#pragma once

#include "core/Locatable.h"

namespace eng {
class Object;
}

namespace Corvane {

class ServiceFactory;

/// A service of the game that adds services to every scene.
class IServiceProvider : public virtual Locatable {
public:
    /// What needs objects may make them below the scene's root.
    virtual void CreateServices(eng::Object& sceneRoot, ServiceFactory& services) = 0;
};

/// A component that is a service of its scene wherever it stands in it.
class ISceneInstaller : public virtual Locatable { };

} // namespace Corvane
