#pragma once

#include "core/Lifecycle.h"

#include <vector>

namespace Corvane {

/// A place of a screen that opens with the player's progress.
class IFeatureUnlock {
public:
    virtual void SetUnlock(bool unlocked) = 0; // whatever its condition says

protected:
    ~IFeatureUnlock() = default;
};

/// Reaches all features of the open screens at once: so developers see them before they have played for
/// weeks.
class FeatureUnlockService final : public IStarteableWithContext {
public:
    void OnStart(IContext& context) override;
    void RegisterFeatureUnlock(IFeatureUnlock& feature);
    void UnRegisterFeatureUnlock(IFeatureUnlock& feature) { std::erase(m_FeatureUnlocks, &feature); }
    void UnlockAllFeatures_Debug() const;

private:
    std::vector<IFeatureUnlock*> m_FeatureUnlocks; // in the order of their coming
};

} // namespace Corvane
