#include "castle/wall/CastleSkinService.h"

#include "abilities/attributes/ElementSetting.h"
#include "abilities/loot/ChestService.h"
#include "ads/IAnalyticGameService.h"
#include "cards/IGameAttributeProviderService.h"
#include "castle/campaign/CampaignMessages.h"
#include "castle/wall/CastleSkillService.h"
#include "castle/wall/CastleSkinSelectionData.h"
#include "castle/wall/WallData.h"
#include "events/IEventeryService.h"
#include "events/eventery/EventGroupData.h"
#include "events/eventery/EventeryEventSetting.h"
#include "framework/RegisterService.h"
#include "inventory/Invest.h"
#include "quests/IUserLevelService.h"
#include "shop/ShopProductSettings.h"
#include "ui/badges/INewNotificationService.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

const RegisterService<CastleSkinService> Registered;

/// The same moment of a year that has all days.
eng::DateTime InLeapYear(eng::DateTime time)
{
    return {2000, time.month(), time.day(), time.hour(), time.minute(), time.second()};
}

const CastleSkinLiveOpsSetting* AsEventSkin(const CastleSkinSetting& skin)
{
    return dynamic_cast<const CastleSkinLiveOpsSetting*>(&skin);
}

const ShopProductPriceTier* FirstPrice(const CastleSkinSetting& skin)
{
    const ShopProductSettings* product
        = skin.m_SkinShopProduct.IsEmpty() ? nullptr : skin.m_SkinShopProduct.GetSettings();
    return product && !product->m_PriceTiers.empty() ? &product->m_PriceTiers.front() : nullptr;
}

int PricePriority(const CastleSkinSetting& skin, bool isOwned)
{
    const ShopProductPriceTier* price = FirstPrice(skin);
    const bool isForMoney = price && price->PriceType() == PriceType::InAppPurchase;
    if (AsEventSkin(skin))
        return isOwned ? 2 : 1;
    if (isForMoney)
        return 0;
    if (price && price->PriceType() == PriceType::InventoryItem)
        return 3;
    return price && price->PriceType() == PriceType::Free ? 4 : 5;
}

void TellPurchase(IAnalyticGameService& analytics, const CastleSkinSetting& skin)
{
    const ShopProductPriceTier* tier = FirstPrice(skin);
    const PriceReport price = tier ? ReportPrice(*tier) : PriceReport();
    analytics.PurchaseSkin(SkinType::CASTLE, skin.GetName(), price.Currency, price.Value);
}

} // namespace

void CastleSkinService::OnStart(IContext& context)
{
    m_Common = context.Settings().Require<CastleCommonSetting>();
    m_Skins = context.Settings().Require<CastleSkinSettingCollection>();
    m_CastleData = context.UserData().Require<WallData>();
    m_Income = std::make_unique<CastleIncome>(*m_CastleData, context);
    DropDoubles(m_CastleData->m_CastleSkinData);
    AddMissingRecords();
    for (const CastleSkinSettingsId& skin : GetCastleSkins())
        if (!skin->m_UnlockItem.IsEmpty())
            Service<IInventoryController>().RegisterItemChange(
                skin->m_UnlockItem, {this, &CastleSkinService::OnUnlockItemChanged});
}

void CastleSkinService::OnFinish(IContext&)
{
    for (const CastleSkinSettingsId& skin : GetCastleSkins())
        if (!skin->m_UnlockItem.IsEmpty())
            Service<IInventoryController>().UnRegisterItemChange(
                skin->m_UnlockItem, {this, &CastleSkinService::OnUnlockItemChanged});
}

void CastleSkinService::AddMissingRecords()
{
    for (const CastleSkinSettingsId& id : GetCastleSkins()) {
        const bool isOwned = id->m_PurchasedByDefault
            || (!id->m_UnlockItem.IsEmpty()
                && Service<IInventoryController>().HasEnoughItems({{id->m_UnlockItem, 1}}));
        if (CastleSkinData* known = FindRecord(m_CastleData->m_CastleSkinData, id)) {
            known->State.IsOwned |= isOwned;
            continue;
        }
        m_CastleData->m_CastleSkinData.push_back({id, {isOwned, !isOwned}});
        if (id->m_EquippedByDefault)
            m_CastleData->m_EquippedCastleSkinID = id;
    }
    m_CastleData->Save();
}

void CastleSkinService::OnSlowUpdate(float)
{
    if (!m_GameplayRunning && m_Common->GetMaxLevel() > 0 && m_Income->Tick())
        Changed.tell();
}

// --- the level

int CastleSkinService::GetCastleLevel() const
{
    return m_CastleData->m_Levels.Castle;
}

bool CastleSkinService::MaxLevelReached() const
{
    return GetCastleLevel() >= m_Common->GetMaxLevel();
}

const ItemList& CastleSkinService::GetLevelPrice() const
{
    return m_Common->GetLevel(GetCastleLevel() + 1).Cost;
}

bool CastleSkinService::CanUpgradeCastle()
{
    return !MaxLevelReached() && AreSkinsUnlocked()
        && Service<IInventoryController>().HasEnoughItems(GetLevelPrice());
}

bool CastleSkinService::UpgradeCastle()
{
    const auto rise = [this]() -> std::vector<Upgraded> {
        ++m_CastleData->m_Levels.Castle;
        Service<CastleSkillService>().Unlock(GetCastleLevel());
        m_CastleData->Save();
        return {{UpgradeType::CASTLE, "castle", GetCastleLevel()}};
    };
    if (MaxLevelReached() || !Invest(Context(), GetLevelPrice(), {"upgrades", "castle"}, rise))
        return false;
    Messages::Publish(CampaignMessages::CASTLE_UPGRADED);
    Changed.tell();
    return true;
}

// --- who owns which skin

void CastleSkinService::OnUnlockItemChanged(const ItemPointer& item, ItemChangeStatus status, int)
{
    const bool isGain = status == ItemChangeStatus::IncreasedCount || status == ItemChangeStatus::NewItem;
    const bool isLoss = status == ItemChangeStatus::DecreasedCount || status == ItemChangeStatus::DeleteItem;
    if (!isGain && (!isLoss || Service<IInventoryController>().HasEnoughItems({{item->GetSettingsID(), 1}})))
        return;
    bool changed = false;
    for (CastleSkinData& skin : Known(m_CastleData->m_CastleSkinData)) {
        if (skin.Setting->m_UnlockItem != item->GetSettingsID() || skin.Purchased() == isGain)
            continue;
        if (isLoss && skin.Setting->m_PurchasedByDefault)
            continue;
        skin.State.IsOwned = isGain;
        changed = true;
        if (isGain)
            TellPurchase(Service<IAnalyticGameService>(), *skin.Setting.operator->());
        else if (IsEquipped(skin.Setting))
            SetEquipped((*m_Skins)[0]);
    }
    if (!changed)
        return;
    m_CastleData->Save();
    Changed.tell();
}

bool CastleSkinService::IsOwned(const CastleSkinSettingsId& skin) const
{
    const CastleSkinData* record = FindRecord(m_CastleData->m_CastleSkinData, skin);
    return record && record->Purchased();
}

std::vector<CastleSkinSettingsId> CastleSkinService::GetCastleSkins() const
{
    return m_Skins->GetAllSettingIds();
}

/// While only another version of the game has the one that is worn, the first castle stands in for it.
CastleSkinSettingsId CastleSkinService::GetEquipped() const
{
    const CastleSkinSettingsId& worn = m_CastleData->m_EquippedCastleSkinID;
    if (worn.IsValid(Report::Silent))
        return worn;
    return m_Skins->GetChildCount() > 0 ? CastleSkinSettingsId((*m_Skins)[0]) : CastleSkinSettingsId();
}

void CastleSkinService::SetEquipped(const CastleSkinSettingsId& skin)
{
    m_CastleData->m_EquippedCastleSkinID = skin;
    m_CastleData->Save();
    Service<IGameAttributeProviderService>().RebuildAttributeProviders();
    Changed.tell();
}

void CastleSkinService::AddAttributes(IRegisterGroupAttributes& player) const
{
    const CastleSkinSettingsId skin = GetEquipped();
    if (skin.IsEmpty())
        return;
    for (const BasicAttributeProviderSetting* attributes :
        {&skin->m_AttributeProviderSetting, &skin->m_WallAttributeProviderSetting})
        player.RegisterGroupAttributes(*attributes, Service<IUserLevelService>().GetLevel());
}

// --- the list of skins

bool CastleSkinService::IsOffered(const CastleSkinSetting& skin) const
{
    if (skin.m_EnabledWholeYear || !skin.m_EnabledByDate)
        return skin.m_EnabledWholeYear;
    const eng::DateTime now = InLeapYear(Service<ITimeService>().UtcNow());
    const eng::DateTime start = InLeapYear(skin.m_StartDate), end = InLeapYear(skin.m_EndDate);
    return start <= end ? start <= now && now <= end : now >= start || now <= end;
}

eng::DateTime CastleSkinService::EventStart(const CastleSkinSetting& skin) const
{
    const CastleSkinLiveOpsSetting* eventSkin = AsEventSkin(skin);
    return eventSkin
        ? Service<IEventeryService>().GetClosestStartTime(eventSkin->m_EventeryEventSettingId).StartTime
        : eng::DateTime::max();
}

/// Event skins that the player hasn't are shown around their event, and of those to come only the next ones.
void CastleSkinService::KeepCurrentEvents(std::vector<CastleSkinSettingsId>& skins) const
{
    std::sort(skins.begin(), skins.end(), [this](const auto& a, const auto& b) {
        return EventStart(*a.operator->()) < EventStart(*b.operator->());
    });
    const eng::DateTime now = Service<ITimeService>().Now();
    int places = m_Common->m_MaxStartingSoonCount;
    std::erase_if(skins, [&](const CastleSkinSettingsId& id) {
        const CastleSkinLiveOpsSetting* skin = AsEventSkin(*id.operator->());
        if (!skin || IsOwned(id))
            return false;
        const ScheduledEvent event
            = Service<IEventeryService>().GetClosestStartTime(skin->m_EventeryEventSettingId);
        if (event.StartTime > now)
            return event.StartTime > now + eng::TimeSpan::ofDays(m_Common->m_StartingSoonDays)
                || places-- <= 0;
        return event.EndTime < now - eng::TimeSpan::ofDays(m_Common->m_RecentlyEndedDays);
    });
}

std::vector<CastleSkinSettingsId> CastleSkinService::GetCastleSkinsData(const Filter& filter)
{
    std::vector<CastleSkinSettingsId> skins = GetCastleSkins();
    std::erase_if(skins, [&](const CastleSkinSettingsId& id) {
        return (filter && !filter(id)) || (!IsOffered(*id.operator->()) && !IsOwned(id));
    });
    KeepCurrentEvents(skins);
    const CastleSkinSettingsId equipped = GetEquipped();
    const auto order = [&](const CastleSkinSettingsId& id) {
        const CastleSkinSetting& skin = *id.operator->();
        const bool isOwned = IsOwned(id) || skin.m_PurchasedByDefault;
        const int element = skin.m_ElementSettingId.IsEmpty() ? 0 : skin.m_ElementSettingId->SortOrder;
        return std::make_tuple(id != equipped, PricePriority(skin, isOwned), EventStart(skin), element,
            skin.SortOrder, skin.GetName());
    };
    std::sort(skins.begin(), skins.end(), [&](const auto& a, const auto& b) { return order(a) < order(b); });
    return skins;
}

bool CastleSkinService::AreSkinsUnlocked()
{
    if (!m_Common->m_SkinUnlockCondition)
        return true;
    if (!IsTrue(m_Common->m_SkinUnlockCondition.get(), Context()))
        return false;
    int& badgeWasGiven = m_CastleData->m_Levels.CastleBadgeWasGiven;
    if (badgeWasGiven != 1) {
        badgeWasGiven = 1;
        Service<INewNotificationService>().AddNotification(m_Common->m_SkinsUnlockedNotificationID);
        m_CastleData->Save();
    }
    return true;
}

bool CastleSkinService::HasNotification()
{
    const std::vector<CastleSkinSettingsId> skins = GetCastleSkinsData();
    return std::any_of(skins.begin(), skins.end(), [this](const auto& id) { return HasNotification(id); });
}

bool CastleSkinService::HasNotification(const CastleSkinSettingsId& skin)
{
    const CastleSkinData* record = FindRecord(m_CastleData->m_CastleSkinData, skin);
    return record && record->HasNotification() && IsOffered(*skin.operator->()) && AreSkinsUnlocked();
}

void CastleSkinService::SetSkinsSeen()
{
    for (const CastleSkinSettingsId& skin : GetCastleSkinsData())
        GetRecord(m_CastleData->m_CastleSkinData, skin).State.HasBadge = false;
    m_CastleData->Save();
}

CastleSkinEventData CastleSkinService::GetCastleEventData(const CastleSkinLiveOpsSetting& skin) const
{
    constexpr double DaysOfLastChance = 3;
    CastleSkinEventData data;
    data.IsBought = IsOwned(skin);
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

eng::Task<> CastleSkinService::ShowCastleSkin(CastleSkinSettingsId skin, bool isFromEvent) const
{
    co_await Service<ISceneryService>()
        .Show(m_Skins->m_DefaultCastleSkinSceneryId, {CastleSkinSelectionData(skin, isFromEvent)})
        .WaitForShow();
}

eng::Task<> CastleSkinService::ShowWonCastle(CastleSkinSettingsId skin, RewardInfo reward) const
{
    ChestRewardData won;
    won.Chests.push_back({{}, std::move(reward)});
    const ScenerySettingId& scenery = Settings<GameScenerySettingCollection>().ItemReward;
    co_await Service<ISceneryService>().Show(scenery, {std::move(won)}).WaitForHide();
    co_await ShowCastleSkin(skin, true);
}

eng::Task<> CastleSkinService::OpenSkinEvent(EventeryEventSettingId event) const
{
    if (Service<IEventeryService>().IsRunning(event))
        co_await Service<ISceneryService>().Show(event->m_EventScenery, {EventData(event)}).WaitForShow();
}

CastleSkinSettingsId CastleSkinService::GetSkinOf(const ItemSettingsID& unlockItem) const
{
    for (const CastleSkinSettingsId& skin : GetCastleSkins())
        if (!unlockItem.IsEmpty() && skin->m_UnlockItem == unlockItem)
            return skin;
    return {};
}

std::string CastleSkinService::GetPowerDescription(const CastleSkinSettingsId& skin) const
{
    std::string text;
    for (const BasicAttributeProviderSetting* provider :
        {&skin->m_AttributeProviderSetting, &skin->m_WallAttributeProviderSetting})
        for (const ItemAttribute& attribute : provider->Attributes)
            text += (text.empty() ? "" : "\n")
                + attribute.Sid->GetDescription(attribute.Sid->GetDisplayPower(attribute.V), 1);
    return text.empty() ? m_Common->m_NoUniqueSkillDescription.GetTranslation() : text;
}

} // namespace Corvane
