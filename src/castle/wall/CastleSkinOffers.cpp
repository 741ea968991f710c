#include "castle/wall/CastleSkinOffers.h"

#include "abilities/attributes/ElementSetting.h"
#include "castle/wall/CastleSkinService.h"
#include "events/IEventeryService.h"
#include "framework/RegisterService.h"
#include "shop/ShopProductSettings.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<CastleSkinOffers> Registered;

/// The same moment of a year that has all days.
eng::DateTime InLeapYear(eng::DateTime time)
{
    return {2000, time.month(), time.day(), time.hour(), time.minute(), time.second()};
}

const CastleSkinLiveOpsSetting* AsEventSkin(const CastleSkinSetting& skin)
{
    return dynamic_cast<const CastleSkinLiveOpsSetting*>(&skin);
}

int PricePriority(const CastleSkinSetting& skin, bool isOwned)
{
    const ShopProductPriceTier* price = skin.GetFirstPrice();
    const bool isForMoney = price && price->PriceType() == PriceType::InAppPurchase;
    if (AsEventSkin(skin))
        return isOwned ? 2 : 1;
    if (isForMoney)
        return 0;
    if (price && price->PriceType() == PriceType::InventoryItem)
        return 3;
    return price && price->PriceType() == PriceType::Free ? 4 : 5;
}

} // namespace

// --- which there are

bool CastleSkinOffers::IsOffered(const CastleSkinSetting& skin) const
{
    if (skin.m_EnabledWholeYear || !skin.m_EnabledByDate)
        return skin.m_EnabledWholeYear;
    const eng::DateTime now = InLeapYear(Service<ITimeService>().UtcNow());
    const eng::DateTime start = InLeapYear(skin.m_StartDate), end = InLeapYear(skin.m_EndDate);
    return start <= end ? start <= now && now <= end : now >= start || now <= end;
}

eng::DateTime CastleSkinOffers::EventStart(const CastleSkinSetting& skin) const
{
    const CastleSkinLiveOpsSetting* eventSkin = AsEventSkin(skin);
    return eventSkin
        ? Service<IEventeryService>().GetClosestStartTime(eventSkin->m_EventeryEventSettingId).StartTime
        : eng::DateTime::max();
}

/// Event skins that the player hasn't are shown around their event, and of those to come only the next ones.
void CastleSkinOffers::KeepCurrentEvents(std::vector<CastleSkinSettingsId>& skins) const
{
    std::ranges::sort(skins, {}, [this](const CastleSkinSettingsId& skin) { return EventStart(*skin); });
    const auto& common = Settings<CastleCommonSetting>();
    const eng::DateTime now = Service<ITimeService>().Now();
    int places = common.m_MaxStartingSoonCount;
    std::erase_if(skins, [&](const CastleSkinSettingsId& id) {
        const CastleSkinLiveOpsSetting* skin = AsEventSkin(*id);
        if (!skin || Service<CastleSkinService>().IsOwned(id))
            return false;
        const ScheduledEvent event
            = Service<IEventeryService>().GetClosestStartTime(skin->m_EventeryEventSettingId);
        if (event.StartTime > now)
            return event.StartTime > now + eng::TimeSpan::ofDays(common.m_StartingSoonDays) || places-- <= 0;
        return event.EndTime < now - eng::TimeSpan::ofDays(common.m_RecentlyEndedDays);
    });
}

std::vector<CastleSkinSettingsId> CastleSkinOffers::GetSkins(const Filter& filter) const
{
    const auto& castle = Service<CastleSkinService>();
    std::vector<CastleSkinSettingsId> skins = castle.GetCastleSkins();
    std::erase_if(skins, [&](const CastleSkinSettingsId& skin) {
        return (filter && !filter(skin)) || (!IsOffered(*skin) && !castle.IsOwned(skin));
    });
    KeepCurrentEvents(skins);
    const CastleSkinSettingsId equipped = castle.GetEquipped();
    std::ranges::sort(skins, {}, [&](const CastleSkinSettingsId& skin) {
        const int element = skin->m_ElementSettingId.IsEmpty() ? 0 : skin->m_ElementSettingId->SortOrder;
        return std::make_tuple(skin != equipped, PricePriority(*skin, castle.IsOwned(skin)),
            EventStart(*skin), element, skin->SortOrder, skin->GetName());
    });
    return skins;
}

CastleSkinEventData CastleSkinOffers::GetEventData(const CastleSkinLiveOpsSetting& skin) const
{
    constexpr double DaysOfLastChance = 3;
    CastleSkinEventData data;
    data.IsBought = Service<CastleSkinService>().IsOwned(skin);
    data.TimeNow = Service<ITimeService>().Now();
    const ScheduledEvent event
        = Service<IEventeryService>().GetClosestStartTime(skin.m_EventeryEventSettingId);
    data.StartTime = event.StartTime;
    data.EndTime = event.EndTime;
    data.LastChanceTime = event.EndTime + eng::TimeSpan::ofDays(DaysOfLastChance);
    data.IsEventRunning = Service<IEventeryService>().IsRunning(skin.m_EventeryEventSettingId);
    data.IsEventPlanned = !data.IsEventRunning && data.StartTime > data.TimeNow;
    data.IsEventLastChance
        = !data.IsEventRunning && data.EndTime < data.TimeNow && data.LastChanceTime > data.TimeNow;
    return data;
}

// --- which are new

bool CastleSkinOffers::HasNews() const
{
    return std::ranges::any_of(GetSkins(), [this](const CastleSkinSettingsId& skin) { return IsNew(skin); });
}

bool CastleSkinOffers::IsNew(const CastleSkinSettingsId& skin) const
{
    const auto& castle = Service<CastleSkinService>();
    return castle.IsNew(skin) && IsOffered(*skin) && castle.AreSkinsUnlocked();
}

void CastleSkinOffers::MarkSeen()
{
    Service<CastleSkinService>().SetSeen(GetSkins());
}

} // namespace Corvane
