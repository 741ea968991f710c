#include "castle/wall/CastleSkinService.h"

#include "abilities/attributes/ElementSetting.h"
#include "abilities/loot/ChestService.h"
#include "ads/IAnalyticGameService.h"
#include "cards/IGameAttributeProviderService.h"
#include "castle/campaign/CampaignMessages.h"
#include "castle/wall/CastleSkillService.h"
#include "castle/wall/CastleSkinSelectionData.h"
#include "castle/wall/OpeningBadge.h"
#include "castle/wall/WallData.h"
#include "events/IEventeryService.h"
#include "events/eventery/EventData.h"
#include "events/eventery/EventeryEventSetting.h"
#include "framework/RegisterService.h"
#include "inventory/Invest.h"
#include "inventory/SkinPrice.h"
#include "quests/IUserLevelService.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

namespace {

const RegisterService<CastleSkinService> Registered;

void TellPurchase(IAnalyticGameService& analytics, const CastleSkinSetting& skin)
{
    const PriceReport price = ReportSkinPrice(skin.GetFirstPrice());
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
    OpenWardrobe(context);
}

void CastleSkinService::AddMissingRecords()
{
    auto& inventory = Service<IInventoryController>();
    std::vector<CastleSkinData>& records = m_CastleData->m_CastleSkinData;
    for (const CastleSkinSettingsId& id : GetCastleSkins()) {
        const ItemSettingsID& item = id->m_UnlockItem;
        const bool isForAll = id->m_PurchasedByDefault,
                   hasItem = !item.IsEmpty() && inventory.HasEnoughItems({{item, 1}});
        if (std::ranges::count(records, id, &CastleSkinData::Setting) == 0) {
            records.push_back({id, {0, !hasItem && !isForAll}});
            if (id->m_EquippedByDefault)
                m_CastleData->m_EquippedCastleSkinID = id;
            continue;
        }
        CastleSkinState& state = ChangeRecordOf(records, &CastleSkinData::Setting, id).State;
        if (std::exchange(state.WasOwned, 0) > 0 && !hasItem && !item.IsEmpty() && !isForAll)
            inventory.ClaimReward({{item, 1}}); // once everybody had it
    }
    m_CastleData->Save();
}

void CastleSkinService::OpenWardrobe(IContext& context)
{
    std::vector<Wardrobe<CastleSkinSettingsId>::Piece> pieces;
    for (const CastleSkinSettingsId& skin : GetCastleSkins())
        if (skin->m_PurchasedByDefault || !skin->m_UnlockItem.IsEmpty())
            pieces.push_back({.Thing = skin,
                .Item = skin->m_PurchasedByDefault ? ItemSettingsID() : skin->m_UnlockItem,
                .SavedBadge = [this, skin]() -> int& {
                    return ChangeRecordOf(m_CastleData->m_CastleSkinData, &CastleSkinData::Setting, skin)
                        .State.HasBadge;
                }});
    m_Wardrobe.Open(context, std::move(pieces));
    m_Wardrobe.Gained.add({this, &CastleSkinService::OnGained});
    m_Wardrobe.Lost.add({this, &CastleSkinService::OnLost});
}

void CastleSkinService::UpdateBetweenRuns()
{
    if (GiveOpeningBadge(Context(), m_Common->m_SkinUnlockCondition.get(),
            m_Common->m_SkinsUnlockedNotificationID, m_CastleData->m_Levels.CastleBadgeWasGiven))
        m_CastleData->Save();
    if (m_Common->GetMaxLevel() > 0 && m_Income->Tick())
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

bool CastleSkinService::CanUpgradeCastle() const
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

// --- skins

void CastleSkinService::OnGained(const CastleSkinSettingsId& skin)
{
    TellPurchase(Service<IAnalyticGameService>(), *skin);
    Changed.tell();
}

void CastleSkinService::OnLost(const CastleSkinSettingsId& skin)
{
    if (m_CastleData->m_EquippedCastleSkinID == skin)
        SetEquipped(m_Wardrobe.Choose({}));
    else
        Changed.tell();
}

void CastleSkinService::SetSeen(const std::vector<CastleSkinSettingsId>& skins)
{
    for (const CastleSkinSettingsId& skin : skins)
        m_Wardrobe.SetNew(skin, false);
    m_CastleData->Save();
}

bool CastleSkinService::AreSkinsUnlocked() const
{
    return IsTrue(m_Common->m_SkinUnlockCondition.get(), Context());
}

CastleSkinSettingsId CastleSkinService::GetEquipped() const
{
    return m_Wardrobe.Choose(m_CastleData->m_EquippedCastleSkinID);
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
    for (const BasicAttributeProviderSetting& bonus : skin->GetBonuses())
        player.RegisterGroupAttributes(bonus, Service<IUserLevelService>().GetLevel());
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
    for (const BasicAttributeProviderSetting& bonus : skin->GetBonuses())
        for (const ItemAttribute& attribute : bonus.Attributes)
            text += (text.empty() ? "" : "\n")
                + attribute.Sid->GetLongDescription(attribute.Sid->GetDisplayPower(attribute.V), 1);
    return text.empty() ? m_Common->m_NoUniqueSkillDescription.GetTranslation() : text;
}

} // namespace Corvane
