#include "castle/wall/WallSkinService.h"

#include "abilities/attributes/AttributeSystemService.h"
#include "ads/IAnalyticGameService.h"
#include "castle/wall/CastleSkinSetting.h"
#include "castle/wall/WallCommonSetting.h"
#include "castle/wall/WallData.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "ui/badges/INewNotificationService.h"

namespace Corvane {

namespace {

const RegisterService<WallSkinService> Registered;

} // namespace

void WallSkinService::Initialize(IContext& context)
{
    m_Context = &context;
    m_Inventory = context.Services().Require<IInventoryController>();
    m_Badges = context.Services().Require<INewNotificationService>();
    m_Analytics = context.Services().Require<IAnalyticGameService>();
}

void WallSkinService::OnStart(IContext& context)
{
    m_Common = context.Settings().Require<WallCommonSetting>();
    m_Skins = context.Settings().Require<WallSkinSettingCollection>();
    m_Skills = context.Settings().Require<WallSkillSettingCollection>();
    m_WallData = context.UserData().Require<WallData>();
    DropStrangers(m_WallData->m_SkinData);
    DropStrangers(m_WallData->m_WallSkillData);
    AddMissingRecords();
}

void WallSkinService::AddMissingRecords()
{
    bool isNew = false;
    const std::vector<WallSkinSettingsId>& skins = GetWallSkins();
    for (size_t i = skins.size(); i-- > 0;) { // so that the first of several default skins is worn
        if (FindRecord(m_WallData->m_SkinData, skins[i]))
            continue;
        isNew = true;
        const bool isOwned = skins[i]->m_DefaultPurchase;
        m_WallData->m_SkinData.push_back({skins[i], {isOwned, isOwned, 0, 0}});
        if (skins[i]->m_DefaultEquip)
            m_WallData->m_EquippedSkinID = skins[i];
    }
    for (const WallSkillSettingId& id : GetAllSkills())
        if (!FindRecord(m_WallData->m_WallSkillData, id)) {
            isNew = true;
            m_WallData->m_WallSkillData.push_back({id, {1, 0, 0, 0}});
        }
    if (isNew)
        m_WallData->Save();
}

// --- the level

int WallSkinService::GetWallLevel() const
{
    return m_WallData->m_Data.x;
}

bool WallSkinService::MaxLevelReached() const
{
    return GetWallLevel() >= m_Common->GetMaxLevel();
}

const ItemList& WallSkinService::GetLevelPrice() const
{
    return m_Common->GetLevelCost(GetWallLevel()).Cost;
}

bool WallSkinService::CanUpgradeWall()
{
    return !MaxLevelReached() && AreSkillsUnlocked() && m_Inventory->HasEnoughItems(GetLevelPrice());
}

bool WallSkinService::UpgradeWall()
{
    if (MaxLevelReached() || !m_Inventory->Consume(GetLevelPrice()))
        return false;
    ++m_WallData->m_Data.x;
    CheckWallUnlock();
    m_Analytics->Upgrade(UpgradeType::WALL, "wall", GetWallLevel());
    m_WallData->Save();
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
    return m_WallData->m_EquippedSkinID;
}

void WallSkinService::SetEquipped(const WallSkinSettingsId& skin)
{
    m_WallData->m_EquippedSkinID = skin;
    Changed.tell();
    m_WallData->Save();
}

bool WallSkinService::IsWallUnlocked(const WallSkinSettingsId& skin) const
{
    return GetRecord(m_WallData->m_SkinData, skin).Unlocked();
}

bool WallSkinService::IsWallPurchased(const WallSkinSettingsId& skin) const
{
    return GetRecord(m_WallData->m_SkinData, skin).Purchased();
}

bool WallSkinService::PurchaseSkinWall(const WallSkinSettingsId& skin)
{
    WallSkinData& record = GetRecord(m_WallData->m_SkinData, skin);
    const InventoryItemCreateData& price = skin->m_PurchasePrice;
    if (!m_Inventory->Consume({price}))
        return false;
    record.D.x = 1;
    CheckWallUnlock();
    m_WallData->Save();
    Changed.tell();
    m_Analytics->PurchaseSkin(SkinType::WALL, skin->GetName(), price.Sid.ToString(), price.Count);
    return true;
}

void WallSkinService::CheckWallUnlock()
{
    for (WallSkinData& record : m_WallData->m_SkinData) {
        const WallSkinSetting& skin = *record.WSId.operator->();
        if (record.Unlocked() || GetWallLevel() < skin.m_WallUnlockLevel)
            continue;
        const WallSkinData* previous = FindRecord(m_WallData->m_SkinData, skin.m_PreviousWall);
        if (!previous || !previous->Purchased())
            continue;
        m_Badges->AddNotification(skin.m_NewNotificationSettingID);
        record.D.y = 1;
    }
}

bool WallSkinService::AreSkinsUnlocked() const
{
    return IsTrue(m_Common->m_SkinUnlockCondition.get(), *m_Context);
}

// --- skills

std::vector<WallSkillSettingId> WallSkinService::GetAllSkills() const
{
    return m_Skills->GetAllSettingIds();
}

int WallSkinService::GetSkillLevel(const WallSkillSettingId& skill) const
{
    return GetRecord(m_WallData->m_WallSkillData, skill).Level();
}

bool WallSkinService::SkillMaxLevelReached(const WallSkillSettingId& skill) const
{
    return GetSkillLevel(skill) >= skill->GetSkillMaxLevel();
}

const InventoryItemCreateData& WallSkinService::GetSkillUpgradePrice(const WallSkillSettingId& skill) const
{
    return skill->GetPrice(GetSkillLevel(skill));
}

bool WallSkinService::CanUpgradeSkill(const WallSkillSettingId& skill) const
{
    return !SkillMaxLevelReached(skill) && m_Inventory->HasEnoughItems({GetSkillUpgradePrice(skill)});
}

bool WallSkinService::UpgradeWallSkill(const WallSkillSettingId& skill)
{
    if (SkillMaxLevelReached(skill) || !m_Inventory->Consume({GetSkillUpgradePrice(skill)}))
        return false;
    WallSkillData& record = GetRecord(m_WallData->m_WallSkillData, skill);
    record.D.x = record.Level() + 1;
    m_Analytics->Upgrade(UpgradeType::WALL_SKILL, skill->GetName(), record.Level());
    m_WallData->Save();
    Changed.tell();
    return true;
}

bool WallSkinService::AreSkillsUnlocked()
{
    if (!m_Common->m_SkillUnlockCondition)
        return true;
    if (!IsTrue(m_Common->m_SkillUnlockCondition.get(), *m_Context))
        return false;
    int& badgeWasGiven = m_WallData->m_Data.z;
    if (badgeWasGiven != 1) {
        badgeWasGiven = 1;
        m_Badges->AddNotification(m_Common->m_SkinsUnlockedNotificationID);
        m_WallData->Save();
    }
    return true;
}

std::string WallSkinService::GetWallSkillDescription(const WallSkillSettingId& skill) const
{
    return GetWallSkillDescription(skill, GetSkillLevel(skill));
}

std::string WallSkinService::GetWallSkillDescription(const WallSkillSettingId& skill, int level) const
{
    std::vector<std::string> powers;
    for (const ItemAttribute& attribute : skill->GetItemAttributeSetup(level).m_Attributes)
        powers.push_back(
            attribute.Sid->FormatData(attribute.Sid->GetDisplayPower(attribute.V), 1, {.OnlyValue = true}));
    if (powers.empty())
        return skill->m_SkillDescription.GetTranslation();
    return skill->m_SkillDescription.Fill(std::vector<eng::FormatValue>(powers.begin(), powers.end()));
}

template <class Call>
void WallSkinService::ForEachActiveSkill(const WallSkinSettingsId& skin, int wallLevel, Call&& call) const
{
    for (const WallSkillSettingId& id : skin->m_SkillSettingIds)
        if (id->IsSkillUnlocked(wallLevel))
            call(id, id->GetItemAttributeSetup(GetSkillLevel(id)));
}

// --- in battle

WallSetup WallSkinService::GetWallSetup(const WallSkinSettingsId& skinId, int wallLevel)
{
    const WallSkinSetting& skin = *skinId.operator->();
    m_Upgrades.emplace(skin.AttrUpgrades, wallLevel);
    WallSetup setup{skin.AttributeData, skin.GetGuid(), skin.m_SubAttributeGroupId, wallLevel};
    setup.Override = &*m_Upgrades;
    setup.Skills = GetSkillsAttributes(skinId, wallLevel);
    setup.Health = skin.GetHealthAttribute(wallLevel);
    setup.AttackCancelChance = skin.m_AttackCancelChanceAttrId;
    setup.DamageBonus = skin.m_DamageBonusPerHealth;
    setup.Healing = skin.m_AgentHealing;
    setup.DealBackBuffChance = skin.m_DealBackBuffChanceAttrId;
    setup.DealBackBuff = &skin.m_DealBackBuffSetup;
    if (const auto* castle = m_WallData->m_EquippedCastleSkinID.IsEmpty()
            ? nullptr
            : m_WallData->m_EquippedCastleSkinID.GetSettings())
        setup.WaveHeal = castle->m_OnWaveEndHealActionId;
    return setup;
}

double WallSkinService::GetAttributePower(
    const WallSkinSettingsId& skin, const AttributeSettingId& attribute, int wallLevel)
{
    auto& attributes = *m_Context->Services().Require<AttributeSystemService>();
    const WallSetup setup = GetWallSetup(skin, wallLevel);
    AttributeGroupList groups{setup.Attributes.AttributeGroupId};
    for (const eng::Guid& group : setup.GetGroups())
        groups.push_back({group});
    AttributeAgent wall;
    wall.Initialize({setup.Attributes, groups, attributes, setup.Override, wallLevel, setup.SkinId});
    setup.Strengthen(wall);
    return attributes.GetAttributePower(*attribute.operator->(), wall);
}

ItemAttributes WallSkinService::GetSkillsAttributes(const WallSkinSettingsId& skin, int wallLevel) const
{
    ItemAttributes attributes;
    ForEachActiveSkill(skin, wallLevel, [&](const WallSkillSettingId&, const WallSkillTierSetup& tier) {
        if (tier.m_UWA)
            attributes.insert(attributes.end(), tier.m_Attributes.begin(), tier.m_Attributes.end());
    });
    return attributes;
}

void WallSkinService::AddAttributes(IRegisterGroupAttributes& player) const
{
    if (GetEquipped().IsEmpty())
        return;
    for (const BasicAttributeProviderSetting& skill : GetActiveSkillsGroupAttributes(GetWallLevel()))
        player.RegisterGroupAttributes(skill, GetWallLevel());
}

std::vector<BasicAttributeProviderSetting> WallSkinService::GetActiveSkillsGroupAttributes(
    int wallLevel) const
{
    std::vector<BasicAttributeProviderSetting> groups;
    ForEachActiveSkill(
        GetEquipped(), wallLevel, [&](const WallSkillSettingId&, const WallSkillTierSetup& tier) {
            if (!tier.m_UWA)
                groups.push_back({tier.AttrGroupId, tier.m_Attributes});
        });
    return groups;
}

std::vector<WallAttackSetup> WallSkinService::GetActiveWallSkillsForCurrentWall(int wallLevel) const
{
    std::vector<WallAttackSetup> attacks;
    for (const WallSkillSettingId& id : GetEquipped()->m_SkillSettingIds)
        if (id->m_HasAttack && id->IsSkillUnlocked(wallLevel))
            attacks.push_back({id->m_AttackSetup.AttackActionId, id});
    return attacks;
}

} // namespace Corvane
