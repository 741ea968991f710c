#include "framework/IActivate.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "ui/flyovers/IFlyOverManager.h"

namespace Corvane {
namespace {

/// Gets the short messages of a scene ready before it is shown, and ends them when it is left.
class FlyOverLoaderService final : public IActivate, public UsesContext {
    eng::Task<> SetupBeforeActivate(const DependencyLocator&) override
    {
        return Service<IFlyOverManager>().AllocateCache();
    }
    void Activate() override { }
    void DeActivate() override { Service<IFlyOverManager>().Clear(IFlyOverManager::Cache::Keep); }
};

const RegisterService<FlyOverLoaderService> Registered;

} // namespace
} // namespace Corvane
