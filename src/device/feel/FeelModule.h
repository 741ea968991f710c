#pragma once

#include "device/feel/CameraShakeReceiver.h"
#include "engine/types/Described.h"

namespace Corvane {

class IHapticProvider;

/// What a module knows of the action that it belongs to. It is passed in: settings never change.
struct FeelRun {
    float Time = 0; // seconds since the module began
    float Shake = 0; // how strongly cameras shake; 1 is as designed
    float Haptic = 0; // how strongly the device trembles, 0..1
    eng::Vec3 FromSource{0}; // from there to the camera: to its right, up and ahead
    float Chance = 0; // 0..1, another one for each start
    IHapticProvider* Device = nullptr;
};

/// One thing that players feel of an action.
class FeelModule {
    DESCRIBED(FeelModule)
public:
    FIELD(float, StartTime) = 0; // seconds after the action began

    virtual ~FeelModule() = default;
    virtual bool CanStart(const FeelRun& run) const = 0;
    virtual float Seconds() const = 0;
    virtual void Begin(const FeelRun& run) const { static_cast<void>(run); }
    virtual CameraShake ShakeOf(const FeelRun& run) const // from its begin to its end
    {
        static_cast<void>(run);
        return {};
    }
    virtual void End(const FeelRun& run) const { static_cast<void>(run); } // also when it is broken off
};

} // namespace Corvane
