#include "core/LogOnce.h"
#include "framework/RegisterService.h"
#include "offers/IVipSystemService.h"

namespace Corvane {
namespace {

/// Stands in for the VIP passes, which don't exist yet: nobody holds one.
class NoVipSystemService final : public IVipSystemService {
    std::vector<const Locatable*> GetPasses() const override
    {
        m_Tell();
        return {};
    }

    LogOnce m_Tell{"VipSystemService isn't built yet: nobody holds a pass"};
};

const RegisterService<NoVipSystemService> Registered("VipSystemService");

} // namespace
} // namespace Corvane
