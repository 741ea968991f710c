#include "engine/base/Log.h"
#include "framework/RegisterService.h"
#include "offers/IVipSystemService.h"

namespace Corvane {
namespace {

/// Stands in for the VIP passes, which don't exist yet: nobody holds one.
class NoVipSystemService final : public IVipSystemService {
    std::vector<const Locatable*> GetPasses() const override
    {
        if (!std::exchange(m_Told, true))
            eng::logInfo("VipSystemService isn't built yet: nobody holds a pass");
        return {};
    }
    mutable bool m_Told = false;
};

const RegisterService<NoVipSystemService> Registered("VipSystemService");

} // namespace
} // namespace Corvane
