#pragma once

#include "battle/run/BetweenRuns.h"
#include "core/Messages.h"
#include "offers/ISpecialOffers.h"
#include "offers/special/SpecialOfferUserData.h"

#include <optional>

namespace Corvane {

/// Brings the screen of an offer the offer.
struct SpecialOfferToShow final : Locatable {
    explicit SpecialOfferToShow(const SpecialOfferSettingID& offer)
        : Offer(offer)
    {
    }
    SpecialOfferSettingID Offer;
};

/// Runs the special offers: they begin with their events, end with their time, and rest after a purchase.
/// What is bought of them is marked in the save of the delivery, wherever it was bought.
class SpecialOfferService final : public ISpecialOffers, public BetweenRuns {
public:
    void OnStart(IContext& context) override;

    std::vector<SpecialOfferData> GetRunningOffers() const; // timed ones first
    std::optional<SpecialOfferData> FindRunningOffer(const SpecialOfferSettingID& offer) const;
    bool IsOfferRunning(const SpecialOfferSettingID& offer) const
    {
        return FindRunningOffer(offer).has_value();
    }

    bool CanAddOffer(const SpecialOfferSettingID& offer) const; // it neither runs nor rests
    void StartNewOfferNow(const SpecialOfferSettingID& offer);
    void FinishSpecialOffer(const SpecialOfferSettingID& offer);
    eng::DateTime GetEndTime(const SpecialOfferSettingID& offer) const override;
    eng::Task<> ShowOffer(SpecialOfferSettingID offer) override;
    void SetNoticed(const SpecialOfferSettingID& offer); // among others: the badge goes
    void SetSeen(const SpecialOfferSettingID& offer); // when the player leaves its page; the same

private:
    void BeginBetweenRuns() override;
    void UpdateBetweenRuns() override { EndOffers(); }
    void EndOffers();
    void GiveRestOfEnded(const ShopProductSettingsId& product);
    void OnDelivered(const ShopProductSettingsId& product);
    SpecialOfferUserData& Saved() const { return UserData<SpecialOfferUserData>(); }
};

namespace OfferMessages {
inline const MessageChannel<> SPECIAL_OFFER_CHANGED("SPECIAL_OFFER_CHANGED", 25);
} // namespace OfferMessages

} // namespace Corvane
