#include "cards/estimates/UpgradeSteps.h"

#include "cards/CardService.h"
#include "cards/CharacterInventoryService.h"
#include "castle/wall/CastleSkillService.h"
#include "castle/wall/CastleSkillSetting.h"
#include "castle/wall/WallSkillService.h"
#include "castle/wall/WallSkinService.h"
#include "engine/text/Texts.h"
#include "framework/IContext.h"
#include "inventory/items/EquipmentInventory.h"
#include "inventory/items/UnitInventory.h"
#include "quests/IUserLevelService.h"

namespace Corvane {

namespace {

void AddCards(IContext& context, std::vector<UpgradeStep>& steps)
{
    auto& cards = context.Service<CardService>();
    std::vector<int> fighters;
    for (const UnitCardType kind : {UnitCardType::Hero, UnitCardType::Trap, UnitCardType::Weapon})
        std::ranges::copy(
            cards.GetCompleteCardList(kind, CardService::Unlocked::Only), std::back_inserter(fighters));
    for (const int uid : fighters) {
        const UnitInventoryItem* card = cards.GetCard(uid);
        if (!card || card->GetSettings<BaseUnitSetting>()->ReachedMaxLevel(card->GetLevel()))
            continue;
        const UnitSettingId unit = cards.GetUnitSettingsID(uid);
        steps.push_back({UpgradeKind::Card, unit.GetGuid(), unit->GetItemName(), card->GetLevel() + 1,
            cards.GetPrice(uid)});
        steps.back().Rise.Card = unit;
    }
}

void AddGear(IContext& context, std::vector<UpgradeStep>& steps)
{
    const auto& worn = context.Service<CharacterInventoryService>();
    for (const EquipmentSlotType slot : AllEquipmentSlots)
        if (const EquipmentInventoryItem* item = worn.GetEquipment(slot)) {
            const auto& gear = *item->GetSettings<EquipmentSetting>();
            UpgradeStep& step = steps.emplace_back(UpgradeKind::Gear, gear.GetGuid(), gear.GetItemName(),
                item->GetLevel() + 1, worn.GetEquipUpgradeCost(slot));
            AddGearLevels(step.Rise, *item, 1);
        }
}

void AddCastleSkills(IContext& context, std::vector<UpgradeStep>& steps)
{
    const auto& skills = context.Service<CastleSkillService>();
    if (!skills.AreSkillsUnlocked())
        return;
    for (const CastleSkillSettingId& skill : skills.GetAllSkills())
        if (const SkillLook look = skills.GetLook(skill.GetGuid()); look.IsUnlocked) {
            UpgradeStep& step = steps.emplace_back(
                UpgradeKind::CastleSkill, skill.GetGuid(), look.Name, look.Level + 1, look.Price);
            step.Rise.Bonus.Initialize(skill->AttributeGroupId);
            const int playerLevel = context.Service<IUserLevelService>().GetLevel();
            step.Rise.Add(skill->GetAttribute(look.Level + 1), playerLevel);
            step.Rise.Add(skill->GetAttribute(look.Level), playerLevel, -1);
        }
}

void AddTier(SideRise& rise, int wallLevel, const WallSkillTierSetup& tier, double times)
{
    if (!tier.m_UWA && !rise.Bonus.Group().IsValid())
        rise.Bonus.Initialize(tier.AttrGroupId);
    for (const ItemAttribute& attribute : tier.m_Attributes)
        if (tier.m_UWA)
            rise.WallSkills.push_back({attribute.Sid, times * attribute.V});
        else
            rise.Add(attribute, wallLevel, times);
}

void AddWall(IContext& context, std::vector<UpgradeStep>& steps)
{
    auto& walls = context.Service<WallSkinService>();
    auto& skills = context.Service<WallSkillService>();
    const int wallLevel = walls.GetWallLevel();
    const WallSkinSettingsId wall = walls.GetEquipped();
    if (wall.IsEmpty() || !skills.AreSkillsUnlocked())
        return;
    if (!walls.MaxLevelReached()) {
        steps.push_back(
            {UpgradeKind::Wall, {}, eng::translate("ADVICE_WALL"), wallLevel + 1, walls.GetLevelPrice()});
        steps.back().Rise.WallLevels = 1;
    }
    for (const WallSkillSettingId& skill : wall->m_SkillSettingIds) {
        const SkillLook look = skills.GetLook(skill.GetGuid());
        if (!look.IsUnlocked || look.Price.empty())
            continue;
        UpgradeStep& step = steps.emplace_back(
            UpgradeKind::WallSkill, skill.GetGuid(), look.Name, look.Level + 1, look.Price);
        AddTier(step.Rise, wallLevel, skill->GetItemAttributeSetup(look.Level + 1), 1);
        AddTier(step.Rise, wallLevel, skill->GetItemAttributeSetup(look.Level), -1);
    }
}

} // namespace

std::vector<UpgradeStep> GetUpgradeSteps(IContext& context)
{
    std::vector<UpgradeStep> steps;
    AddCards(context, steps);
    AddGear(context, steps);
    AddCastleSkills(context, steps);
    AddWall(context, steps);
    return steps;
}

void AddGearLevels(SideRise& rise, const EquipmentInventoryItem& item, int levels)
{
    const auto& gear = *item.GetSettings<EquipmentSetting>();
    if (!rise.Bonus.Group().IsValid())
        rise.Bonus.Initialize(gear.AttributeGroupId);
    for (const ItemAttribute& attribute : gear.ItemAttributeData) {
        rise.Add(attribute, item.GetLevel() + levels);
        rise.Add(attribute, item.GetLevel(), -1);
    }
}

} // namespace Corvane
