#include "framework/Condition.h"
#include "framework/ConditionCompare.h"
#include "shop/IPurchaseService.h"
#include "shop/IShopService.h"
#include "shop/PurchasesRecordData.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// Whether the player has ever paid with money.
class ConditionIsPayer final : public Condition {
    DESCRIBED(ConditionIsPayer, Condition)
    FIELD(bool, m_IsTrue) = true;

    bool Holds(const IContext& context) const override
    {
        return context.UserData<IPurchasesRecord>().IsPayer() == m_IsTrue;
    }
};

ENUMERATION(PurchaseReferencePoint, FirstPurchase, LastPurchase)

/// Whether that much time has passed since the day of a purchase began. False for who never paid.
class ConditionTimeSincePurchase final : public Condition {
    DESCRIBED(ConditionTimeSincePurchase, Condition)
    FIELD(PurchaseReferencePoint, m_PurchaseReferencePoint) = PurchaseReferencePoint::FirstPurchase;
    FIELD(bool, m_NextDay) = false; // since the day after it began
    FIELD(eng::TimeSpan, m_Time);

    bool Holds(const IContext& context) const override
    {
        const auto& record = context.UserData<PurchasesRecordData>();
        if (!record.IsPayer())
            return false;
        const eng::DateTime day = (m_PurchaseReferencePoint == PurchaseReferencePoint::FirstPurchase
                ? record.GetFirstPurchaseTime()
                : record.GetLastPurchaseTime())
                                      .date();
        return day + eng::TimeSpan::ofDays(m_NextDay) + m_Time <= context.Service<ITimeService>().Now();
    }
};

/// Compares the exact time since the last purchase; for who never paid that is ages ago.
class ConditionTimeSinceLastPurchase final : public Condition {
    DESCRIBED(ConditionTimeSinceLastPurchase, Condition)
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::BiggerEqual;
    FIELD(eng::TimeSpan, m_Time) { 300 * eng::TimeSpan::TicksPerSecond };

    bool Holds(const IContext& context) const override
    {
        return Compare(m_Compare,
            context.Service<ITimeService>().Now()
                - context.UserData<PurchasesRecordData>().GetLastPurchaseTime(),
            m_Time);
    }
};

/// One of some products can be had now, at a price that is announced.
class ConditionShopProductAvailable final : public Condition {
    DESCRIBED(ConditionShopProductAvailable, Condition)
    FIELD(std::vector<ShopProductSettingsId>, m_ProductIds);

    bool Holds(const IContext& context) const override
    {
        const auto& purchases = context.Service<IPurchaseService>();
        return context.Service<IShopService>().IsShopOpened()
            && std::ranges::any_of(m_ProductIds, [&](const ShopProductSettingsId& product) {
                   const ShopProductPriceTier* tier = purchases.CanBuyProduct(product).Tier;
                   return tier && tier->m_IsAnnounced;
               });
    }
};

} // namespace Corvane
