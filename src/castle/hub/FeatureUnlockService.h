#pragma once

#include "core/Lifecycle.h"
#include "ui/conditions/IFeatureUnlockService.h"

#include <vector>

namespace Corvane {

/// Reaches all features of the open screens at once: so developers see them before they have played for
/// weeks.
class FeatureUnlockService final : public IFeatureUnlockService, public IStarteableWithContext {
public:
    void OnStart(IContext& context) override;
    void RegisterFeatureUnlock(IFeatureUnlock& feature) override;
    void UnRegisterFeatureUnlock(IFeatureUnlock& feature) override { std::erase(m_FeatureUnlocks, &feature); }
    void UnlockAllFeatures_Debug() const;

private:
    std::vector<IFeatureUnlock*> m_FeatureUnlocks; // in the order of their coming
};

} // namespace Corvane
