#pragma once

#include "core/Locatable.h"
#include "device/DeviceIds.h"
#include "engine/base/Maths.h"

#include <optional>

namespace Corvane {

/// Shakes the camera and lets the device tremble.
class IFeelAction : public virtual Locatable {
public:
    static inline IFeelAction* Current = nullptr; // for components, which have no context

    struct Source {
        std::optional<eng::Vec3> Position{}; // in the world; farther ones are felt less
        float Intensity = 1;
        float StartDelay = 0; // seconds
    };
    /// False when nothing is felt. An empty id, or one without settings, does nothing.
    virtual bool Start(const FeelActionSettingsId& action, const Source& source) = 0;
    bool Start(const FeelActionSettingsId& action) { return Start(action, Source()); }
};

} // namespace Corvane
