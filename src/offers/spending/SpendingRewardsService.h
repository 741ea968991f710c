#pragma once

#include "battle/run/BetweenRuns.h"
#include "core/Messages.h"
#include "inventory/RewardInfo.h"
#include "offers/spending/UniqueOffersTypeSetting.h"

namespace Corvane {

/// Runs the rewards for purchases with money: their rounds, and what players have earned in them.
class SpendingRewardsService final : public BetweenRuns {
public:
    void OnStart(IContext& context) override;

    std::vector<UniqueOffersTypeSettingId> GetRunningOffers() const;
    const UniqueOfferData* GetOfferData(const UniqueOffersTypeSettingId& offer) const; // none: it doesn't run
    bool HasNotification(const UniqueOffersTypeSettingId& offer) const; // something is to be claimed
    bool HasAnyNotification() const;

    /// Claims one step, and what earlier rounds have left. An empty answer: there is nothing.
    RewardInfo ClaimReward(const UniqueOffersTypeSettingId& offer, size_t step);
    RewardInfo ClaimUnclaimedRewards(const UniqueOffersTypeSettingId& offer);

    eng::Task<> DisplayAnnouncement(UniqueOffersTypeSettingId offer); // ends when the player has left it
    void UpdateLastSeenTime(const UniqueOffersTypeSettingId& offer);

private:
    enum class Occasion { GameStart, Session };
    void BeginBetweenRuns() override;
    void UpdateBetweenRuns() override;
    bool EndOffers(Occasion occasion);
    bool CreateOffers();
    void PayWhatIsOwed();
    void RestartWithNextGroup(UniqueOfferData& offer);
    bool IsFree(const UniqueOfferData& offer, size_t step) const;
    ItemList TakeUnclaimed(UniqueOfferData& offer) const; // of all rounds
    void PlanReminders(const UniqueOfferData& offer) const;
    void CancelReminders(const UniqueOfferData& offer) const;
    void OnSold(const ShopProductSettingsId& product, const ShopProductPriceTier& tier);
    UniqueOfferData* Find(const UniqueOffersTypeSettingId& offer) const;
    UniqueOffersTypeSetting::Moment Now() const;
    UniqueOfferUserData& Saved() const { return UserData<UniqueOfferUserData>(); }
};

/// Brings the screen of a spending reward the one that it shows.
struct UniqueOfferToShow final : Locatable {
    explicit UniqueOfferToShow(const UniqueOffersTypeSettingId& offer)
        : Offer(offer)
    {
    }
    UniqueOffersTypeSettingId Offer;
};

namespace SpendingRewardMessages {
inline const MessageChannel<> SPENDING_REWARD_CHANGED("SPENDING_REWARD_CHANGED", 23);
} // namespace SpendingRewardMessages

} // namespace Corvane
