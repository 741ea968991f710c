#include "framework/Condition.h"
#include "framework/ConditionCompare.h"
#include "shop/PurchasesRecordData.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// Whether the player has ever paid with money.
class ConditionIsPayer final : public Condition {
    DESCRIBED(ConditionIsPayer, Condition)
    FIELD(bool, m_IsTrue) = true;
    const IPurchasesRecord* m_PurchasesRecordData = nullptr;

    void OnGameContexts(IContext& context) override
    {
        m_PurchasesRecordData = context.UserData().Require<IPurchasesRecord>();
    }
    bool OnIsTrue() const override { return m_PurchasesRecordData->IsPayer() == m_IsTrue; }
};

ENUMERATION(PurchaseReferencePoint, FirstPurchase, LastPurchase)

/// Whether that much time has passed since the day of a purchase began. False for who never paid.
class ConditionTimeSincePurchase final : public Condition {
    DESCRIBED(ConditionTimeSincePurchase, Condition)
    FIELD(PurchaseReferencePoint, m_PurchaseReferencePoint) = PurchaseReferencePoint::FirstPurchase;
    FIELD(bool, m_NextDay) = false; // since the day after it began
    FIELD(eng::TimeSpan, m_Time);
    const PurchasesRecordData* m_PurchasesRecordData = nullptr;
    const ITimeService* m_TimeService = nullptr;

    void OnGameContexts(IContext& context) override
    {
        m_PurchasesRecordData = context.UserData().Require<PurchasesRecordData>();
        m_TimeService = context.Services().Require<ITimeService>();
    }
    bool OnIsTrue() const override
    {
        if (!m_PurchasesRecordData->IsPayer())
            return false;
        const eng::DateTime day = (m_PurchaseReferencePoint == PurchaseReferencePoint::FirstPurchase
                ? m_PurchasesRecordData->GetFirstPurchaseTime()
                : m_PurchasesRecordData->GetLastPurchaseTime())
                                      .date();
        return day + eng::TimeSpan::ofDays(m_NextDay) + m_Time <= m_TimeService->Now();
    }
};

/// Compares the exact time since the last purchase; for who never paid that is ages ago.
class ConditionTimeSinceLastPurchase final : public Condition {
    DESCRIBED(ConditionTimeSinceLastPurchase, Condition)
    FIELD(ConditionCompare, m_Compare) = ConditionCompare::BiggerEqual;
    FIELD(eng::TimeSpan, m_Time) { 300 * eng::TimeSpan::TicksPerSecond };
    const PurchasesRecordData* m_PurchasesRecordData = nullptr;
    const ITimeService* m_TimeService = nullptr;

    void OnGameContexts(IContext& context) override
    {
        m_PurchasesRecordData = context.UserData().Require<PurchasesRecordData>();
        m_TimeService = context.Services().Require<ITimeService>();
    }
    bool OnIsTrue() const override
    {
        return Compare(
            m_Compare, m_TimeService->Now() - m_PurchasesRecordData->GetLastPurchaseTime(), m_Time);
    }
};

} // namespace Corvane
