#pragma once

#include "events/EventIds.h"
#include "framework/commands/BaseCommandSetup.h"
#include "settings/SettingsCollection.h"
#include "shop/ShopIds.h"
#include "shop/ShopProductSettings.h"

namespace Corvane {

ENUMERATION(SpecialOfferType, Timed, // as long as its TimeCondition says
    Session, // until the game is closed
    Instant) // shown once

/// When an offer may come again once it was bought.
ENUMERATION(OfferAvailabilityAfterBuy, Instant, Never, AfterTime, NextDay)

ENUMERATION(OfferProductsBuyFlow, BuyJustOne, BuyAsChain, BuyAllAny, BuyRepeatedly)

/// What some players are offered in place of the others' products.
struct SegmentedProducts {
    DESCRIBED(SegmentedProducts)
    FIELD(std::unique_ptr<Condition>, SegmentCondition);
    FIELD(std::vector<ShopProductSettingsId>, ShopProductIds);
};

/// Products that the player is offered at a certain moment, for a while.
class SpecialOfferSetting final : public SettingObject {
    DESCRIBED(SpecialOfferSetting, SettingObject)
public:
    FIELD(bool, OfferEnabled) = true;
    FIELD(SpecialOfferType, Type) = SpecialOfferType::Timed;
    FIELD(std::unique_ptr<Condition>, TimeCondition); // a window: the offer begins in it and ends with it

    // When it begins. The setup's events bring it up while its condition holds.
    FIELD(std::unique_ptr<Condition>, ActivationCondition); // asked when the game starts, and by the calendar
    FIELD(BaseCommandSetup, m_StartUpCmdSetup);
    FIELD(bool, StartOfferSilentlyWithNoPopUp) = false; // the player finds it by themselves
    FIELD(BaseCommandSetup, m_AnnouncementCmdSetup); // reminds of it; without events it doesn't
    FIELD(std::unique_ptr<Condition>, KeepRunningCondition); // of timed ones
    FIELD(OfferAvailabilityAfterBuy, AAB) = OfferAvailabilityAfterBuy::AfterTime;
    FIELD(eng::TimeSpan, AvailableAfterTime); // from the purchase, or from the next midnight

    FIELD(std::vector<ShopProductSettingsId>, ShopProductIds); // 31 at most
    FIELD(std::vector<SegmentedProducts>, SegmentedProducts); // the first whose condition holds, at the start
    FIELD(OfferProductsBuyFlow, BuyProductFlow) = OfferProductsBuyFlow::BuyJustOne;

    FIELD(LocalizedTermId, OfferName);
    FIELD(LocalizedTermId, MiniWidgetName); // where there is less room; none: the same
    FIELD(eng::AssetAddress, Icon); // the large picture; without one that of the first product
    FIELD(eng::AssetAddress, Stage); // in place of the picture: a corner of the world
    FIELD(eng::AssetAddress, MiniIcon); // on its way there; without one the large picture
    FIELD(eng::AssetAddress, m_ShopWidget); // its own tile, an OfferEntryWidget; none: like all others
    FIELD(eng::AssetAddress, m_MiniWidget); // the same on the main screen, where one offer is seen at a time
    FIELD(ScenerySettingId, SceneryId);
    FIELD(bool, ShowInShop) = false;
    FIELD(bool, ShowLocked) = false; // beforehand, until the stage opens that its start waits for
    FIELD(bool, ShowMiniWidget) = true; // on the main screen
    FIELD(int, MiniWidgetPriority) = 999; // the highest stands first
    FIELD(int, CalendarPriority) = -1; // below 0: it isn't in the calendar

    const std::vector<ShopProductSettingsId>& GetProducts(int segmentIndex) const;
    int GetSegmentIndex(IContext& context) const; // that holds now; -1: none
    eng::DateTime GetAvailabilityAfterBuyEndTime(eng::DateTime utcNow, eng::TimeSpan localOffset) const;
    eng::AssetAddress GetPicture(int segmentIndex) const;
    eng::AssetAddress GetMiniIcon(int segmentIndex) const
    {
        return MiniIcon.isEmpty() ? GetPicture(segmentIndex) : MiniIcon;
    }
};

class SpecialOfferSettingCollection final : public SettingsCollection<SpecialOfferSetting> {
    DESCRIBED(SpecialOfferSettingCollection, SettingsCollection<SpecialOfferSetting>)
public:
    FIELD(EventCalendarGroupSettingId, MainCalendarType); // of the most important offer in the calendar
    FIELD(EventCalendarGroupSettingId, CalendarType); // of the others
};

} // namespace Corvane
