#include "cloud/account/ICloudAccount.h"
#include "framework/Condition.h"
#include "userdata/IUser.h"

namespace Corvane {

/// The player's castle could be kept in the cloud, and isn't.
class ConditionCloudOffered final : public Condition {
    DESCRIBED(ConditionCloudOffered, Condition)
    bool Holds(const IContext& context) const override
    {
        return context.Service<ICloudAccount>().CanSignIn() && !context.Service<IUserCloudSync>().IsInCloud()
            && context.Service<IUser>().IsKept();
    }
};

} // namespace Corvane
