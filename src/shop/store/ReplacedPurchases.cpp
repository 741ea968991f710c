#include "framework/IActivate.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "shop/IStoreWrapper.h"
#include "userdata/IUser.h"
#include "userdata/UserDocument.h"

namespace Corvane {
namespace {

/// Gives players what they have paid for in a save that a newer one has replaced: on another device, or on
/// this one while it had no net.
class ReplacedPurchases final : public IActivate, public UsesContext {
    void Activate() override // the shop has started
    {
        Service<IReplacedSaves>().SaveReplaced.add({this, &ReplacedPurchases::OnReplaced});
        TakeOver();
    }

    void OnReplaced()
    {
        TakeOver();
        Service<IUserSave>().SaveNow(); // even in a fight: the cloud forgets them now
    }
    void TakeOver()
    {
        for (const std::string& save : Service<IReplacedSaves>().TakeReplacedSaves())
            eng::guard(nullptr, [&] { // a damaged one has nothing to give
                UserDocument document;
                document.Read(save);
                document.Load(nullptr);
                for (const ProductRecord& record :
                    document.GetLocator().Require<PurchasesRecordData>()->GetRecords())
                    TakeOver(record);
            });
    }
    void TakeOver(const ProductRecord& record)
    {
        auto& purchases = Service<IPurchaseInfo>();
        if (purchases.ContainsTransaction(record.m_Store, record.m_TransId))
            return;
        eng::logInfo("purchase " + record.m_TransId + " comes from a save that was replaced");
        eng::guard(nullptr, [&] { purchases.OnProductPurchased(record, true); });
    }
};

const RegisterService<ReplacedPurchases> Registered;

} // namespace
} // namespace Corvane
