#include "castle/wall/WallSkinService.h"

#include "abilities/attributes/AttributeSystemService.h"
#include "ads/IAnalyticGameService.h"
#include "cards/IGameAttributeProviderService.h"
#include "castle/ICastleSkinService.h"
#include "castle/wall/CastleSkinSetting.h"
#include "castle/wall/WallCommonSetting.h"
#include "castle/wall/WallData.h"
#include "castle/wall/WallSkillService.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "inventory/Invest.h"
#include "settings/CheckedClass.h"
#include "settings/CheckedNumbers.h"

namespace Corvane {

namespace {

const CheckedNumbers<WallSkinSetting> Signed(NumberRange::AnySign, {"SortOrder"});
const RegisterService<WallSkinService> Registered;

const NeededMembers<WallSkinSetting> Needed{
    "m_Template", "m_FallenTemplate", "m_WallIcon", "m_WallName", "m_ElementSettingId"};
const NeededMembers<WallSkinSettingCollection> NeededSkins{"m_WallSkinSettingsId"};
const CheckedClass<WallSkinSetting> Checked([](const WallSkinSetting& wall) {
    Mistakes mistakes;
    if (wall.m_DefaultPurchase)
        return mistakes;
    if (!wall.m_PurchasePrice.Sid.IsValid())
        mistakes.emplace_back("has no m_PurchasePrice");
    if (wall.m_PreviousWall.IsEmpty())
        mistakes.emplace_back("has no m_PreviousWall: it never opens");
    return mistakes;
});

} // namespace

void WallSkinService::OnStart(IContext& context)
{
    m_Common = context.Settings().Require<WallCommonSetting>();
    m_Skins = context.Settings().Require<WallSkinSettingCollection>();
    m_WallData = context.UserData().Require<WallData>();
    DropDoubles(m_WallData->m_SkinData);
    AddMissingRecords();
    std::vector<Wardrobe<WallSkinSettingsId>::Piece> pieces;
    for (const WallSkinSettingsId& skin : GetWallSkins())
        pieces.push_back(
            {skin, {}, skin->m_NewNotificationSettingID, [this, skin] { return IsWallPurchased(skin); }});
    m_Wardrobe.Open(context, std::move(pieces));
    CheckWallUnlock(); // those that came with an update
}

void WallSkinService::AddMissingRecords()
{
    bool isNew = false;
    const std::vector<WallSkinSettingsId>& skins = GetWallSkins();
    for (size_t i = skins.size(); i-- > 0;) { // so that the first of several default skins is worn
        if (std::ranges::count(m_WallData->m_SkinData, skins[i], &WallSkinData::Setting) > 0)
            continue;
        isNew = true;
        const bool isOwned = skins[i]->m_DefaultPurchase;
        m_WallData->m_SkinData.push_back({skins[i], {isOwned, isOwned}});
        if (skins[i]->m_DefaultEquip)
            m_WallData->m_EquippedSkinID = skins[i];
    }
    if (isNew)
        m_WallData->Save();
}

// --- the level

int WallSkinService::GetWallLevel() const
{
    return m_WallData->m_Levels.Wall;
}

bool WallSkinService::MaxLevelReached() const
{
    return GetWallLevel() >= m_Common->GetMaxLevel();
}

const ItemList& WallSkinService::GetLevelPrice() const
{
    return m_Common->GetLevelCost(GetWallLevel()).Cost;
}

bool WallSkinService::CanUpgradeWall() const
{
    return !MaxLevelReached() && Service<WallSkillService>().AreSkillsUnlocked()
        && Service<IInventoryController>().HasEnoughItems(GetLevelPrice());
}

bool WallSkinService::UpgradeWall()
{
    const auto rise = [this]() -> std::vector<Upgraded> {
        ++m_WallData->m_Levels.Wall;
        CheckWallUnlock();
        m_WallData->Save();
        return {{UpgradeType::WALL, "wall", GetWallLevel()}};
    };
    if (MaxLevelReached() || !Invest(Context(), GetLevelPrice(), {"upgrades", "wall"}, rise))
        return false;
    Changed.tell();
    return true;
}

// --- skins

const std::vector<WallSkinSettingsId>& WallSkinService::GetWallSkins() const
{
    return m_Skins->m_WallSkinSettingsId;
}

WallSkinSettingsId WallSkinService::GetEquipped() const
{
    return m_Wardrobe.Choose(m_WallData->m_EquippedSkinID);
}

void WallSkinService::SetEquipped(const WallSkinSettingsId& skin)
{
    m_WallData->m_EquippedSkinID = skin;
    m_WallData->Save();
    Service<IGameAttributeProviderService>().RebuildAttributeProviders(); // its skills are theirs
    Changed.tell();
}

bool WallSkinService::IsWallUnlocked(const WallSkinSettingsId& skin) const
{
    return RecordOf(m_WallData->m_SkinData, &WallSkinData::Setting, skin).Unlocked();
}

bool WallSkinService::IsWallPurchased(const WallSkinSettingsId& skin) const
{
    return RecordOf(m_WallData->m_SkinData, &WallSkinData::Setting, skin).Purchased();
}

bool WallSkinService::BuySkin(const WallSkinSettingsId& skin)
{
    const InventoryItemCreateData& price = skin->m_PurchasePrice;
    if (IsWallPurchased(skin) || !Service<IInventoryController>().Consume({price}, {"upgrades", "wall"}))
        return false;
    ChangeRecordOf(m_WallData->m_SkinData, &WallSkinData::Setting, skin).State.IsOwned = 1;
    CheckWallUnlock();
    m_WallData->Save();
    Changed.tell();
    Service<IAnalyticGameService>().PurchaseSkin(
        SkinType::WALL, skin->GetName(), price.Sid.ToString(), price.Count);
    return true;
}

void WallSkinService::CheckWallUnlock()
{
    for (WallSkinData& record : Known(m_WallData->m_SkinData, &WallSkinData::Setting)) {
        const WallSkinSetting& skin = *record.Setting;
        if (record.Unlocked() || GetWallLevel() < skin.m_WallUnlockLevel
            || !IsWallPurchased(skin.m_PreviousWall))
            continue;
        m_Wardrobe.SetNew(record.Setting, true);
        record.State.IsUnlocked = 1;
        m_WallData->MarkAsDirty();
    }
}

void WallSkinService::SetSkinsSeen()
{
    for (const WallSkinSettingsId& skin : GetWallSkins())
        if (IsWallUnlocked(skin))
            m_Wardrobe.SetNew(skin, false);
}

bool WallSkinService::AreSkinsUnlocked() const
{
    return IsTrue(m_Common->m_SkinUnlockCondition.get(), Context());
}

// --- in battle

WallSetup WallSkinService::GetWallSetup(const WallSkinSettingsId& skinId, int wallLevel) const
{
    const WallSkinSetting& skin = *skinId;
    WallSetup setup{skin.AttributeData, skin.GetGuid(), skin.m_SubAttributeGroupId, wallLevel};
    setup.Upgrades.emplace(skin.AttrUpgrades, wallLevel);
    setup.Skills = Service<WallSkillService>().GetAttributes(skinId, wallLevel);
    setup.Health = skin.GetHealthAttribute(wallLevel);
    setup.AttackCancelChance = skin.m_AttackCancelChanceAttrId;
    setup.DamageBonus = skin.m_DamageBonusPerHealth;
    setup.Healing = skin.m_AgentHealing;
    setup.DealBackBuffChance = skin.m_DealBackBuffChanceAttrId;
    setup.DealBackBuff = &skin.m_DealBackBuffSetup;
    if (const CastleSkinSettingsId castle = Service<ICastleSkinService>().GetEquipped(); !castle.IsEmpty())
        setup.WaveHeal = castle->m_OnWaveEndHealActionId;
    return setup;
}

double WallSkinService::GetAttributePower(
    const WallSkinSettingsId& skin, const AttributeSettingId& attribute, int wallLevel) const
{
    auto& attributes = Service<AttributeSystemService>();
    const WallSetup setup = GetWallSetup(skin, wallLevel);
    AttributeGroupList groups{setup.Attributes.AttributeGroupId};
    for (const eng::Guid& group : setup.GetGroups())
        groups.push_back({group});
    AttributeAgent wall;
    wall.Initialize({setup.Attributes, groups, attributes, setup.GetOverride(), wallLevel, setup.SkinId});
    setup.Strengthen(wall);
    return attributes.GetAttributePower(*attribute, wall);
}

std::vector<WallAttackSetup> WallSkinService::GetActiveWallSkillsForCurrentWall(int wallLevel) const
{
    return Service<WallSkillService>().GetAttacks(GetEquipped(), wallLevel);
}

} // namespace Corvane
