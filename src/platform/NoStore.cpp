#include "framework/RegisterService.h"
#include "shop/IStoreWrapper.h"

namespace Corvane {
namespace {

/// Stands in for the platform's store, and is never ready: nothing can be bought for money.
class NoStore final : public IStoreWrapper {
    bool CanBuyProduct(std::string_view) const override { return false; }
    std::string GetStorePrice(std::string_view) const override { return {}; }
    eng::Task<PurchaseStatus> PurchaseProduct(std::string) override { co_return PurchaseStatus::Failed; }
};

const RegisterService<NoStore> Registered("StoreWrapper");

} // namespace
} // namespace Corvane
