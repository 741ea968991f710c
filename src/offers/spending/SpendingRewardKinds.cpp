#include "offers/spending/UniqueOffersTypeSetting.h"

#include <numeric>

// What counts for each kind of spending reward.
namespace Corvane {

/// Its own saved record, from the module's list of them.
template <class Record, std::vector<Record> UniqueOfferUserData::* List>
class SpendingRewardKind : public UniqueOffersTypeSetting {
public:
    UniqueOfferData& CreateUserData(UniqueOfferUserData& saved) const override
    {
        return (saved.*List).emplace_back();
    }

protected:
    static Record& Of(UniqueOfferData& data) { return static_cast<Record&>(data); }
    static const Record& Of(const UniqueOfferData& data) { return static_cast<const Record&>(data); }

    static bool IsFirstRound(const UniqueOfferData& data) { return data.m_Round.RoundsBefore == 0; }
    static eng::DateTime When(bool isDue, eng::DateTime time) { return isDue ? time : eng::DateTime::min(); }
};

/// The merchant's favour: a step for each day on which something was bought. Days without a purchase don't
/// count, but after a few of them it ends.
class DailyIAPRewardSetting final
    : public SpendingRewardKind<DailyIAPRewardData, &UniqueOfferUserData::m_SavedIAPData> {
    DESCRIBED(DailyIAPRewardSetting, UniqueOffersTypeSetting)
    FIELD(NotificationSettingId, m_FirstStartNotification);
    FIELD(NotificationSettingId, m_DidNotBuyPreviousNotification); // in the round before
    FIELD(NotificationSettingId, m_HalfPointNotification); // for those who did
    FIELD(NotificationSettingId, m_GracePeriodNotification); // a day before it ends without a purchase
    static constexpr int DaysOfGrace = 5;

    bool PurchaseMade(UniqueOfferData& data, const ShopProductSettingsId&, Moment now) const override
    {
        Update(data, now); // during a long battle the day may have ended
        DailyIAPRewardData& days = Of(data);
        const int count = static_cast<int>(GetSteps(data).size());
        if (days.m_Days.Day >= count)
            return false;
        const eng::DateTime today = now.Now.date();
        days.m_NextRewardTime = today + eng::TimeSpan::ofDays(1);
        days.m_GracePeriodStartTimer = today + eng::TimeSpan::ofDays(2);
        days.m_Days.LastWithPurchase = std::max(days.m_Days.LastWithPurchase, days.m_Days.Day);
        const bool isLast = days.m_Days.LastWithPurchase + 1 == count;
        days.m_GracePeriodEndTime = today + eng::TimeSpan::ofDays(isLast ? 1 : DaysOfGrace);
        return true;
    }
    bool Update(UniqueOfferData& data, Moment now) const override
    {
        DailyIAPRewardData& days = Of(data);
        const bool isMended = days.m_GracePeriodEndTime.Limit(
            (now.Now + Journey).date() + eng::TimeSpan::ofDays(DaysOfGrace));
        if (days.m_Days.Day != days.m_Days.LastWithPurchase || !days.m_NextRewardTime.IsDayOver(now.Now))
            return isMended;
        ++days.m_Days.Day;
        days.m_NextRewardTime = eng::DateTime::min();
        return true;
    }
    eng::DateTime GetEndTime(const UniqueOfferData& data) const override
    {
        return Of(data).m_Days.LastWithPurchase < 0 ? data.m_EndTime : Of(data).m_GracePeriodEndTime;
    }
    bool CheckEnd(const UniqueOfferData& data, eng::DateTime now) const override
    {
        return now > GetEndTime(data);
    }
    void Restart(UniqueOfferData& data) const override
    {
        PurchaseDays& days = Of(data).m_Days;
        days = {0, -1, days.LastWithPurchase >= 0 ? 1 : 0};
    }
    bool IsStepReached(const UniqueOfferData& data, size_t step) const override
    {
        return static_cast<int>(step) <= Of(data).m_Days.LastWithPurchase;
    }
    eng::DateTime GetNextStepTime(const UniqueOfferData& data) const override
    {
        return Of(data).m_NextRewardTime;
    }
    bool IsInGracePeriod(const UniqueOfferData& data) const override
    {
        const PurchaseDays& days = Of(data).m_Days;
        return days.LastWithPurchase >= 0
            && days.LastWithPurchase + 1 < static_cast<int>(GetSteps(data).size());
    }
    std::vector<Reminder> GetReminders(const UniqueOfferData& data, eng::DateTime) const override
    {
        const DailyIAPRewardData& days = Of(data);
        const bool isWaiting = days.m_Days.LastWithPurchase < 0, isFirst = IsFirstRound(data),
                   hadOne = days.m_Days.HadPurchaseBefore > 0;
        const bool isDone = days.m_Days.LastWithPurchase + 1 >= static_cast<int>(GetSteps(data).size());
        const eng::DateTime tomorrow = data.m_StartTime.date() + eng::TimeSpan::ofDays(1);
        return {{m_FirstStartNotification, When(isWaiting && isFirst, tomorrow + eng::TimeSpan::ofHours(18))},
            {m_DidNotBuyPreviousNotification, When(isWaiting && !isFirst && !hadOne, tomorrow)},
            {m_HalfPointNotification,
                When(isWaiting && !isFirst && hadOne, data.m_EndTime - eng::TimeSpan::ofDays(3.5))},
            {m_GracePeriodNotification,
                When(!isWaiting && !isDone, days.m_GracePeriodEndTime - eng::TimeSpan::ofDays(1))}};
    }
};

/// A race: purchases of some products bring tickets, as many as there is in them.
class RushOfferSetting final
    : public SpendingRewardKind<RushOfferData, &UniqueOfferUserData::m_SavedRushData> {
    DESCRIBED(RushOfferSetting, UniqueOffersTypeSetting)
    FIELD(std::vector<ShopProductSettingsId>, m_TrackedShopProducts); // the shop opens at the first
    FIELD(NotificationSettingId, m_FirstStartNotification);
    FIELD(NotificationSettingId, m_NearEndWithProgressNotification);
    FIELD(NotificationSettingId, m_FullCompleteNotification); // prizes wait

    bool PurchaseMade(UniqueOfferData& data, const ShopProductSettingsId& product, Moment) const override
    {
        if (std::ranges::find(m_TrackedShopProducts, product) == m_TrackedShopProducts.end())
            return false;
        const ItemList rewards = product->GetRewards();
        int& tickets = Of(data).m_Tickets.Count;
        tickets = std::accumulate(rewards.begin(), rewards.end(), tickets,
            [](int sum, const InventoryItemCreateData& item) { return AddCounts(sum, item.Count); });
        return true;
    }
    void Restart(UniqueOfferData& data) const override { Of(data).m_Tickets = {}; }
    bool IsStepReached(const UniqueOfferData& data, size_t step) const override
    {
        return Of(data).m_Tickets.Count >= GetSteps(data)[step].Goal;
    }
    int GetStepGoal(const UniqueOfferData& data, size_t step) const override
    {
        return GetSteps(data)[step].Goal;
    }
    ShopProductSettingsId GetShopProduct() const override
    {
        return m_TrackedShopProducts.empty() ? ShopProductSettingsId() : m_TrackedShopProducts.front();
    }
    std::string GetProgressText(const UniqueOfferData& data) const override
    {
        const RewardSteps& steps = GetSteps(data);
        if (steps.empty())
            return "";
        const int last = steps.back().Goal;
        return std::to_string(std::min(Of(data).m_Tickets.Count, last)) + " / " + std::to_string(last);
    }
    std::vector<Reminder> GetReminders(const UniqueOfferData& data, eng::DateTime now) const override
    {
        const RewardSteps& steps = GetSteps(data);
        const bool isWaiting = Of(data).m_Tickets.Count == 0;
        const bool isDone = !steps.empty() && IsStepReached(data, steps.size() - 1);
        eng::DateTime evening = now.date() + eng::TimeSpan::ofHours(18);
        if (now >= evening)
            evening = evening + eng::TimeSpan::ofDays(1);
        return {{m_FirstStartNotification, When(isWaiting && IsFirstRound(data), evening)},
            {m_NearEndWithProgressNotification,
                When(!isWaiting && !isDone, data.m_EndTime - eng::TimeSpan::ofDays(1))},
            {m_FullCompleteNotification,
                When(isDone && HasRewardsToClaim(data, now), now + eng::TimeSpan::ofHours(2))}};
    }
};

/// A present with the next purchase, whatever that is.
class PurchaseRewardSetting final
    : public SpendingRewardKind<PurchaseRewardData, &UniqueOfferUserData::m_SavedPurchaseRewardData> {
    DESCRIBED(PurchaseRewardSetting, UniqueOffersTypeSetting)

    bool PurchaseMade(UniqueOfferData& data, const ShopProductSettingsId&, Moment now) const override
    {
        SetTimes(data, now);
        Of(data).m_Purchase.WasMade = 1;
        return true;
    }
    bool CheckEnd(const UniqueOfferData& data, eng::DateTime now) const override
    {
        return Of(data).m_Purchase.WasMade > 0 && !HasRewardsToClaim(data, now) && now > data.m_EndTime;
    }
    eng::DateTime GetEndTime(const UniqueOfferData& data) const override
    {
        return Of(data).m_Purchase.WasMade > 0 ? data.m_EndTime : eng::DateTime::max();
    }
    void Restart(UniqueOfferData& data) const override { Of(data).m_Purchase = {}; }
    bool IsStepReached(const UniqueOfferData& data, size_t) const override
    {
        return Of(data).m_Purchase.WasMade > 0;
    }
};

/// One more thing to take after the main product, then the next: some at once, some the next day.
struct RetentionRewardStep {
    DESCRIBED(RetentionRewardStep)
    FIELD(ShopProductSettingsId, ShopProduct);
    FIELD(bool, UnlockNextDay) = false;
    FIELD(eng::TimeSpan, ResetTimeOffset);

    eng::DateTime GetUnlockTime(eng::DateTime from) const // the smallest: at once
    {
        if (!UnlockNextDay && ResetTimeOffset <= eng::TimeSpan())
            return eng::DateTime::min();
        return (UnlockNextDay ? from.date() + eng::TimeSpan::ofDays(1) : from) + ResetTimeOffset;
    }
};

/// A product that goes on giving for some days.
class RetentionOfferSetting final
    : public SpendingRewardKind<RetentionOfferData, &UniqueOfferUserData::m_SavedRetentionData> {
    DESCRIBED(RetentionOfferSetting, UniqueOffersTypeSetting)
    FIELD(ShopProductSettingsId, m_MainProduct);
    FIELD(std::vector<RetentionRewardStep>, m_Steps);
    FIELD(std::unique_ptr<Condition>, VisibilityCondition); // whether its steps are shown; none: always
    FIELD(bool, m_IsOneTimeOffer) = false;
    FIELD(NotificationSettingId, m_RewardReadyNotification);

    bool PurchaseMade(UniqueOfferData& data, const ShopProductSettingsId& product, Moment now) const override
    {
        RetentionOfferData& offer = Of(data);
        const size_t next = GetCurrentStep(data);
        if (!offer.m_IsStarted && product == m_MainProduct) {
            offer.m_IsStarted = true;
            offer.m_EndTime = eng::DateTime::max();
        } else if (offer.m_IsStarted && next < m_Steps.size() && product == m_Steps[next].ShopProduct) {
            data.m_Claimed.Add(next);
        } else {
            return false;
        }
        const size_t waits = GetCurrentStep(data);
        offer.m_NextStepUnlockTime = waits < m_Steps.size() && waits > 0
            ? m_Steps[waits].GetUnlockTime(now.Now)
            : eng::DateTime::min();
        return true;
    }
    size_t GetCurrentStep(const UniqueOfferData& data) const
    {
        size_t step = 0;
        while (data.m_Claimed.IsClaimed(step))
            ++step;
        return step;
    }
    bool CheckEnd(const UniqueOfferData& data, eng::DateTime now) const override
    {
        return GetCurrentStep(data) >= m_Steps.size() || now > data.m_EndTime;
    }
    bool AreStepsShown(IContext& context) const override
    {
        return IsTrue(VisibilityCondition.get(), context);
    }
    bool CountsOnlyMoney() const override { return false; } // some of its steps are free
    bool EndsInSession() const override { return false; }
    bool IsOneTimeOffer() const override { return m_IsOneTimeOffer; }
    void Restart(UniqueOfferData& data) const override { Of(data).m_IsStarted = false; }

    ItemList GetFirstRewards() const override { return m_MainProduct->GetRewards(); }
    size_t GetStepCount(const UniqueOfferData&) const override { return m_Steps.size(); }
    ItemList GetStepRewards(const UniqueOfferData&, size_t step) const override
    {
        return m_Steps[step].ShopProduct->GetRewards();
    }
    ShopProductSettingsId GetStepProduct(const UniqueOfferData&, size_t step) const override
    {
        return m_Steps[step].ShopProduct;
    }
    RewardState GetStepState(const UniqueOfferData& data, size_t step, eng::DateTime now) const override
    {
        return data.m_Claimed.GetState(step, IsStepReached(data, step) && IsUnlocked(Of(data), step, now));
    }
    bool IsUnlocked(const RetentionOfferData& data, size_t step, eng::DateTime now) const
    {
        return data.m_NextStepUnlockTime.IsOver(now, m_Steps[step].GetUnlockTime(now + Journey));
    }
    bool IsStepReached(const UniqueOfferData& data, size_t step) const override
    {
        return Of(data).m_IsStarted && step == GetCurrentStep(data);
    }
    eng::DateTime GetNextStepTime(const UniqueOfferData& data) const override
    {
        return Of(data).m_NextStepUnlockTime;
    }
    ShopProductSettingsId GetWantedProduct(const UniqueOfferData& data) const override
    {
        return Of(data).m_IsStarted ? ShopProductSettingsId() : m_MainProduct;
    }
    bool CountsShopPurchases() const override { return false; } // the rest takes only time
    std::vector<Reminder> GetReminders(const UniqueOfferData& data, eng::DateTime) const override
    {
        return {{m_RewardReadyNotification, Of(data).m_NextStepUnlockTime}};
    }
};

} // namespace Corvane
