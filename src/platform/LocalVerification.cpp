#include "framework/RegisterService.h"
#include "shop/store/IIAPVerificationService.h"

namespace Corvane {
namespace {

/// Stands in for the backend that verifies purchases: it believes the simulated store, and nobody else.
class LocalVerification final : public IIAPVerificationService {
    eng::Task<IAPVerifyResult> VerifyPurchase(std::string, StoreOrder order) override
    {
        const bool isOurs = order.Store == PurchaseStore::Mock;
        co_return IAPVerifyResult{isOurs ? IAPVerifyStatus::Valid : IAPVerifyStatus::Invalid, true, {}};
    }
};

const RegisterService<LocalVerification> Registered("BackendIAPVerificationService");

} // namespace
} // namespace Corvane
