#include "castle/hub/FeatureUnlockService.h"

#include "framework/RegisterService.h"

namespace Corvane {

namespace {

const RegisterService<FeatureUnlockService> Registered;

} // namespace

void FeatureUnlockService::RegisterFeatureUnlock(IFeatureUnlock& feature)
{
    UnRegisterFeatureUnlock(feature);
    m_FeatureUnlocks.push_back(&feature);
}

void FeatureUnlockService::UnlockAllFeatures_Debug() const
{
    for (IFeatureUnlock* feature : m_FeatureUnlocks)
        feature->SetUnlock(true);
}

} // namespace Corvane
