#pragma once

#include "device/DeviceIds.h"
#include "framework/ITimeCondition.h"
#include "framework/commands/BaseCommandSetup.h"
#include "inventory/InventorySource.h"
#include "inventory/RewardLadder.h"
#include "offers/spending/UniqueOfferUserData.h"
#include "settings/SettingsCollection.h"
#include "shop/ShopIds.h"
#include "shop/ShopProductSettings.h"

namespace Corvane {

/// What some players get in place of the others' rewards.
struct SegmentationRewardEntry {
    DESCRIBED(SegmentationRewardEntry)
    FIELD(std::unique_ptr<Condition>, m_Condition);
    FIELD(RewardSteps, m_Steps);
};

/// The rewards of one round.
struct UniqueOfferGroup {
    DESCRIBED(UniqueOfferGroup)
    FIELD(std::vector<SegmentationRewardEntry>, m_SegmentationRewards); // the last whose condition holds
};

/// Rewards players for what they buy with money. Each kind says what counts; all climb a ladder of steps
/// whose rewards the player claims. Settings know the rules, the saved record is one player's.
class UniqueOffersTypeSetting : public SettingObject {
    DESCRIBED(UniqueOffersTypeSetting, SettingObject)
public:
    FIELD(LocalizedTermId, m_Title);
    FIELD(LocalizedTermId, m_OfferDescription);
    FIELD(LocalizedTermId,
        m_OfferDescriptionGracePeriod); // while it waits for one more purchase, and then ends
    FIELD(LocalizedTermId, m_OfferInfo); // its rules, for who asks; mostly none
    FIELD(eng::AssetAddress, m_Icon);
    FIELD(eng::AssetAddress, m_Stage); // behind its screen; none: the icon on the common ground
    FIELD(eng::AssetAddress, m_OfferWidget); // its own tile, an OfferEntryWidget; none: like the offers'
    FIELD(ScenerySettingId, m_ScenerySettingId);
    FIELD(int, m_CalendarPriority) = -1; // below 0: it isn't in the calendar
    FIELD(BaseCommandSetup, AnnouncementCommand); // without events it isn't announced
    FIELD(std::unique_ptr<Condition>, StartupCondition);
    FIELD(std::unique_ptr<Condition>, DurationCondition); // a window
    FIELD(bool, m_DoesCycleAfterCompletion) = false; // the next round has the next group
    FIELD(std::vector<UniqueOfferGroup>, m_CycleingGroups);
    FIELD(Corvane::InventorySource, m_InventorySource);

    /// Who asks, and when: local time.
    struct Moment {
        IContext& Context;
        eng::DateTime Now;
    };
    virtual UniqueOfferData& CreateUserData(UniqueOfferUserData& saved) const = 0;
    virtual bool CountsOnlyMoney() const { return true; } // otherwise the player may have paid in any way
    /// Something was bought. True: it counts.
    virtual bool PurchaseMade(UniqueOfferData& data, const ShopProductSettingsId& product, Moment now) const
        = 0;
    virtual bool Update(UniqueOfferData&, Moment) const { return false; } // true: something has changed
    virtual bool CheckEnd(const UniqueOfferData& data, eng::DateTime now) const
    {
        return now > data.m_EndTime;
    }
    virtual eng::DateTime GetEndTime(const UniqueOfferData& data) const { return data.m_EndTime; }
    virtual bool EndsInSession() const { return true; } // otherwise only with the next start
    virtual bool IsOneTimeOffer() const { return false; }
    virtual void Restart(UniqueOfferData& data) const = 0; // the kind's own part of a new round

    virtual bool AreStepsShown(IContext&) const { return true; }
    virtual size_t GetStepCount(const UniqueOfferData& data) const { return GetSteps(data).size(); }
    virtual ItemList GetStepRewards(const UniqueOfferData& data, size_t step) const
    {
        return GetSteps(data)[step].Rewards;
    }
    /// What the wanted product brings by itself, before all steps.
    virtual ItemList GetFirstRewards() const { return {}; }
    virtual int GetStepGoal(const UniqueOfferData&, size_t) const { return 0; } // 0: steps are days
    /// What has to be paid for the step itself; empty: nothing.
    virtual ShopProductSettingsId GetStepProduct(const UniqueOfferData&, size_t) const { return {}; }
    virtual RewardState GetStepState(const UniqueOfferData& data, size_t step, eng::DateTime now) const;
    bool HasRewardsToClaim(const UniqueOfferData& data, eng::DateTime now) const;
    bool IsAllClaimed(
        const UniqueOfferData& data) const; // it waits for its end, and has nothing more to give
    /// When the next step opens, or the next purchase counts. Nothing to wait for once that has passed.
    virtual eng::DateTime GetNextStepTime(const UniqueOfferData&) const { return eng::DateTime::min(); }
    /// What the player has to buy; empty: goods of the shop, if that helps at all.
    virtual ShopProductSettingsId GetWantedProduct(const UniqueOfferData&) const { return {}; }
    /// Where the shop opens for who is led there; empty: at its top.
    virtual ShopProductSettingsId GetShopProduct() const { return {}; }
    virtual bool CountsShopPurchases() const { return true; }
    virtual bool IsInGracePeriod(const UniqueOfferData&) const { return false; }
    virtual std::string GetProgressText(const UniqueOfferData&) const { return ""; }

    /// What the device shall say while the game is closed, and when: local time.
    struct Reminder {
        NotificationSettingId Id;
        eng::DateTime Time; // past: never
    };
    virtual std::vector<Reminder> GetReminders(const UniqueOfferData&, eng::DateTime) const { return {}; }

    const RewardSteps& GetSteps(const UniqueOfferData& data) const; // of the player's group and segment
    void ChooseSegment(UniqueOfferData& data, IContext& context) const;
    void SetTimes(UniqueOfferData& data, Moment now) const; // from the DurationCondition
    bool Prolong(
        UniqueOfferData& data, Moment now) const; // the same, where it has got longer. False: it hasn't

protected:
    virtual bool IsStepReached(const UniqueOfferData& data, size_t step) const = 0;

private:
    ITimeCondition::Window GetWindow(Moment now) const;
};

class UniqueOffersTypeCollection final : public SettingsCollection<UniqueOffersTypeSetting> {
    DESCRIBED(UniqueOffersTypeCollection, SettingsCollection<UniqueOffersTypeSetting>)
};

} // namespace Corvane
