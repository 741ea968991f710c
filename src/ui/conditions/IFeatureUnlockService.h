#pragma once

#include "core/Locatable.h"

namespace Corvane {

/// A place of a screen that opens with the player's progress.
class IFeatureUnlock {
public:
    virtual void SetUnlock(bool unlocked) = 0; // whatever its condition says

protected:
    ~IFeatureUnlock() = default;
};

/// Knows all features of the open screens.
class IFeatureUnlockService : public virtual Locatable {
public:
    virtual void RegisterFeatureUnlock(IFeatureUnlock& feature) = 0;
    virtual void UnRegisterFeatureUnlock(IFeatureUnlock& feature) = 0;
};

} // namespace Corvane
