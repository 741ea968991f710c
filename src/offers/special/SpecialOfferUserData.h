#pragma once

#include "core/Deadline.h"
#include "core/RanAhead.h"
#include "offers/special/SpecialOfferSetting.h"
#include "userdata/DataModule.h"

namespace Corvane {

/// Saved games hold it as a vector.
struct OfferSegment {
    DESCRIBED(OfferSegment)
    FIELD(int, Index, eng::storedAs("x")) = -1; // -1: for everybody
};

/// One offer that runs for the player. Its times are local ones.
class SpecialOfferData {
    DESCRIBED(SpecialOfferData)
    FIELD(eng::DateTime, m_Start);
    FIELD(eng::DateTime, m_End); // the largest: it has none
    FIELD(SpecialOfferSettingID, m_SpecialOffer);
    FIELD(SpecialOfferType, m_Type) = SpecialOfferType::Timed;
    FIELD(int64_t, m_BoughtProducts, eng::storedAs("m_BFPM")) = 0; // bits
    FIELD(bool, m_Notification) = true; // the player hasn't seen it yet
    FIELD(OfferSegment, m_Segment, eng::storedAs("m_ExtraData")); // that it was begun with

public:
    SpecialOfferData() = default;
    SpecialOfferData(eng::DateTime start, eng::DateTime end, const SpecialOfferSettingID& offer, int segment);

    const SpecialOfferSettingID& SpecialOffer() const { return m_SpecialOffer; }
    eng::DateTime Start() const { return m_Start; }
    eng::DateTime End() const { return m_End; }
    bool IsKnown() const { return m_SpecialOffer.IsKnown(); } // else another version has it
    bool IsTimed() const { return m_Type == SpecialOfferType::Timed; }
    bool IsRunning(eng::DateTime now) const { return !IsTimed() || m_End > now; }
    bool IsOffered(eng::DateTime now) const // else it is over, or waits until it is open again
    {
        return IsRunning(now) && IsKnown() && m_SpecialOffer->OfferEnabled;
    }
    bool Prolong(eng::DateTime now, const IContext& context); // true: its time has got longer since it began
    bool MendTimes(eng::DateTime now) { return TakeBack(m_Start, m_End, now); } // true: they were wrong
    bool HasNotification() const { return m_Notification; }
    void SetNotification(bool isNew) { m_Notification = isNew; }

    const std::vector<ShopProductSettingsId>& GetProducts() const
    {
        return m_SpecialOffer->GetProducts(m_Segment.Index);
    }
    eng::AssetAddress GetPicture() const { return m_SpecialOffer->GetPicture(m_Segment.Index); }
    eng::AssetAddress GetMiniIcon() const { return m_SpecialOffer->GetMiniIcon(m_Segment.Index); }
    bool MendSegment(IContext& context); // true: new settings don't have it any more
    bool IsProductBought(size_t index) const { return (m_BoughtProducts >> index & 1) != 0; }
    bool CanBuyProduct(size_t index) const; // what the offer's flow says; the price is another question
    void MarkProductBought(size_t index) { m_BoughtProducts |= int64_t(1) << index; }
    /// Marks as bought, and answers, what costs nothing behind a product that was paid for.
    std::vector<ShopProductSettingsId> TakeFreeRest();
    bool IsOver() const; // all that may be bought of it was
    ShopProductSettingsId GetCurrentProduct() const; // the first that can be bought; empty without one
};

struct OfferSeenData {
    DESCRIBED(OfferSeenData)
    FIELD(SpecialOfferSettingID, Id);
    FIELD(eng::DateTime, Utc, eng::storedAs("DT"));
};

struct OfferUnavailablePeriodData {
    DESCRIBED(OfferUnavailablePeriodData)
    FIELD(SpecialOfferSettingID, Id);
    FIELD(Deadline, UtcEnd, eng::storedAs("ET")); // before it the offer doesn't come again
};

class SpecialOfferUserData final : public DataModule {
    DESCRIBED(SpecialOfferUserData, DataModule)
public:
    FIELD(std::vector<SpecialOfferData>, m_TimedOffers, eng::storedAs("m_TimedSO"));
    FIELD(std::vector<OfferSeenData>, m_SeenOffers, eng::storedAs("m_SeenSO"));
    FIELD(std::vector<OfferUnavailablePeriodData>, m_UnavailableOffers, eng::storedAs("m_BOT"));
    std::vector<SpecialOfferData> SessionOffers; // and the one that is shown once: not saved

    SavedSlot Slot() const override { return {"SOData", 1}; }

    std::vector<SpecialOfferData> GetKnownOffers() const; // timed ones first
    SpecialOfferData* GetOffer(const SpecialOfferSettingID& offer); // a running one, until another comes
    void AddSpecialOffer(SpecialOfferData offer);
    void RemoveOffer(const SpecialOfferSettingID& offer);

    void SetLastSeenTime(const SpecialOfferSettingID& offer, eng::DateTime utc);
    eng::DateTime GetLastSeenTime(const SpecialOfferSettingID& offer) const; // the smallest: never
    eng::DateTime GetTimeSeenByCount(int count) const; // when the last so many offers were seen
    void SetOfferUnavailablePeriod(const SpecialOfferSettingID& offer, eng::DateTime utcEnd);
    /// `latest`: when it can come again at the latest, if it was bought now.
    bool IsOfferUnavailable(
        const SpecialOfferSettingID& offer, eng::DateTime utcNow, eng::DateTime latest) const;
};

} // namespace Corvane
