#pragma once

#include "engine/base/Error.h"
#include "engine/tasks/Task.h"
#include "shop/store/IBillingService.h"

namespace Corvane {

ENUMERATION(IAPVerifyStatus, Valid, Invalid, DuplicateSameUser, DuplicateOtherUser)

struct IAPVerifyResult {
    IAPVerifyStatus Status = IAPVerifyStatus::Valid;
    bool IsSandbox = false; // nobody has really paid
    std::string OriginalUserId; // whom the backend knows it from
};

/// Asks somebody who can't be fooled whether a purchase is genuine, and whether it was used before.
class IIAPVerificationService : public virtual Locatable {
public:
    /// Throws when nobody can tell now; the purchase waits then, and is never taken for a forged one.
    virtual eng::Task<IAPVerifyResult> VerifyPurchase(std::string userId, StoreOrder order) = 0;
};

} // namespace Corvane
