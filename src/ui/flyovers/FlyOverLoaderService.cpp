#include "core/Lifecycle.h"
#include "framework/IActivate.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "ui/flyovers/IFlyOverManager.h"

namespace Corvane {
namespace {

/// Gets the short messages of a scene ready before it is shown, and ends them when it is left.
class FlyOverLoaderService final : public IInitializeWithContext, public IActivate {
public:
    void Initialize(IContext& context) override
    {
        m_FlyOverManager = context.Services().Require<IFlyOverManager>();
    }
    void DeInitialize() override { m_FlyOverManager->Clear(IFlyOverManager::Cache::Free); }

private:
    eng::Task<> SetupBeforeActivate(const DependencyLocator&) override
    {
        return m_FlyOverManager->AllocateCache();
    }
    void Activate() override { }
    void DeActivate() override { m_FlyOverManager->Clear(IFlyOverManager::Cache::Keep); }

    IFlyOverManager* m_FlyOverManager = nullptr;
};

const RegisterService<FlyOverLoaderService> Registered;

} // namespace
} // namespace Corvane
