#include "cloud/account/ICloudAccount.h"
#include "framework/Condition.h"

namespace Corvane {

/// The player's castle could be kept in the cloud, and isn't.
class ConditionCloudOffered final : public Condition {
    DESCRIBED(ConditionCloudOffered, Condition)
    bool Holds(const IContext& context) const override
    {
        const auto& account = context.Service<ICloudAccount>();
        return account.CanSignIn() && !account.IsSigned();
    }
};

} // namespace Corvane
