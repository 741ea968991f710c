#include "castle/hub/FeatureUnlockService.h"

#include "device/IDebugService.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"

namespace Corvane {

namespace {

const RegisterService<FeatureUnlockService> Registered;

} // namespace

void FeatureUnlockService::OnStart(IContext& context)
{
    if (auto* debug = context.Services().Get<IDebugService>())
        debug->AddCommand({"unlock", "opens all features that wait for the player's progress",
            [this](const std::string&) { UnlockAllFeatures_Debug(); }});
}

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
