#include "framework/IActivate.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "shop/IStoreWrapper.h"
#include "userdata/IUser.h"
#include "userdata/UserDocument.h"

namespace Corvane {
namespace {

/// Gives players what they have paid for in a save that another one has replaced: on another device, or on
/// this one while it had no net.
class ReplacedPurchases final : public IActivate, public UsesContext {
    void Activate() override
    {
        Service<IReplacedSaves>().SaveReplaced.add({this, &ReplacedPurchases::TakeOver});
    }

    void TakeOver(const UserDocument& replaced)
    {
        auto& purchases = Service<IPurchaseInfo>();
        for (const ProductRecord& record :
            purchases.GetMissing(*replaced.GetLocator().Require<PurchasesRecordData>())) {
            eng::logInfo("purchase " + record.m_TransId + " comes from a save that was replaced");
            eng::guard(nullptr, [&] { purchases.OnProductPurchased(record, true); });
        }
    }
};

const RegisterService<ReplacedPurchases> Registered;

} // namespace
} // namespace Corvane
