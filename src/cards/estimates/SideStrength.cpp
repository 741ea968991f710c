/*
 * Measures the player's side as a few figures, with or without a supposed rise, and weighs two
 * such measurements against each other. Measure first puts the bonuses of the rise in force
 * through a WhatIf, then asks for the damage of cards and lets MeasureWall fill in the wall from a
 * model of its own. GainOver turns the figures before and after into one number, by the weights in
 * Shares.h.
 */
#include "cards/estimates/SideStrength.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/attacks/ModelFighter.h"
#include "cards/CardService.h"
#include "cards/estimates/Shares.h"
#include "cards/estimates/WhatIf.h"
#include "castle/wall/WallSkinService.h"
#include "framework/IContext.h"
#include "inventory/items/UnitInventory.h"

#include <cmath>

namespace Corvane {

namespace {

double GetWallShots(IContext& context, GameAttackActionAgent& wall, const WallSetup& setup, int level,
    const ShotTrial& trial = {})
{
    const auto& walls = context.Service<WallSkinService>();
    const AttributeSettingId& cooldown = context.Settings<GameplayCommonSetting>().GetCooldownAttrByElement(
        walls.GetEquipped()->m_ElementSettingId);
    double damage = 0;
    for (const WallAttackSetup& attack : walls.GetActiveWallSkillsForCurrentWall(level)) {
        // Each attack has to be set up on the model before its damage is asked for.
        wall.InitAdditionalAttack(attack.AttackActionId, setup.GetOverride());
        damage += GetDamageASecond(context, wall, attack.AttackActionId, cooldown, trial);
    }
    return damage;
}

void MeasureWall(IContext& context, const SideRise& rise, SideStrength& strength)
{
    const auto& walls = context.Service<WallSkinService>();
    const WallSkinSettingsId skin = walls.GetEquipped();
    // Without a skin the wall's figures stay 0, and GainOf counts what was 0 before as no gain.
    if (skin.IsEmpty())
        return;
    const int level = walls.GetWallLevel() + rise.WallLevels;
    WallSetup setup = walls.GetWallSetup(skin, level);
    // Added before the model is built from the setup, so that health, shield and shots all have
    // them. The raised level also goes to GetWallShots, which counts the attacks that are active
    // at that level.
    setup.Skills.insert(setup.Skills.end(), rise.WallSkills.begin(), rise.WallSkills.end());
    ModelFighter wall(context, setup);
    strength.Wall = wall.GetAgentAttributePower(skin->m_HealthAttribute.Sid);
    strength.Shield = static_cast<double>(wall.GetAttributeAgent().GetResourceMaxValue(
        context.Settings<GameplayCommonSetting>().DefenseResourceGroupId));
    strength.WallShots = GetWallShots(context, wall, setup, level);
}

} // namespace

SideStrength SideStrength::Measure(IContext& context, const SideRise& rise)
{
    // Has to live until the end of the function: everything below is measured under it.
    const WhatIf risen(context, rise.Bonus);
    auto& cards = context.Service<CardService>();
    const auto damageOf = [&](int uid) {
        const UnitInventoryItem* card = cards.GetCard(uid);
        // 1 for the card that rises and 0 for others, so only that card is measured a level
        // higher.
        const int levelsAbove = card && cards.GetUnitSettingsID(uid) == rise.Card;
        return card ? GetDamageASecond(context, *card, levelsAbove) : 0;
    };
    double heroesDamage = 0;
    for (const int uid : cards.GetCompleteCardList(UnitCardType::Hero, CardService::Unlocked::Only))
        heroesDamage += damageOf(uid);
    const auto typical = [&](UnitCardType kind) {
        int count = 0;
        double roots = 0; // some traps kill with one bite: the usual mean would be theirs alone
        for (const int uid : cards.GetCompleteCardList(kind, CardService::Unlocked::Only))
            if (const double damage = damageOf(uid); damage > 0) {
                // The mean of the roots, squared: 100 and 10000 give roots of 10 and 100, a mean
                // of 55 and so 3025, where the usual mean is 5050. Cards without damage are left
                // out and don't pull it down.
                roots += std::sqrt(damage);
                ++count;
            }
        return count > 0 ? std::pow(roots / count, 2) : 0;
    };
    const UnitInventoryItem* inHand = cards.GetCard(cards.GetEquipped());
    SideStrength strength{.Weapon = inHand ? damageOf(inHand->ItemUID()) : 0,
        .Heroes = heroesDamage,
        .DrawnWeapon = typical(UnitCardType::Weapon),
        .Traps = typical(UnitCardType::Trap),
        .InHand = inHand ? cards.GetUnitSettingsID(inHand->ItemUID()) : UnitSettingId()};
    MeasureWall(context, rise, strength);
    return strength;
}

double GetWallShots(IContext& context, const ShotTrial& trial)
{
    const auto& walls = context.Service<WallSkinService>();
    if (walls.GetEquipped().IsEmpty())
        return 0;
    const WallSetup setup = walls.GetWallSetup();
    ModelFighter wall(context, setup);
    return GetWallShots(context, wall, setup, walls.GetWallLevel(), trial);
}

double GetWallShareOfBonus(IContext& context, const AttributeSettingId& bonus)
{
    const auto& walls = context.Service<WallSkinService>();
    const WallSetup setup = walls.GetWallSetup();
    ModelFighter wall(context, setup);
    double share = 1;
    for (const WallAttackSetup& attack : walls.GetActiveWallSkillsForCurrentWall(walls.GetWallLevel())) {
        wall.InitAdditionalAttack(attack.AttackActionId, setup.GetOverride());
        // The least share among the attacks, so what is told holds for each of them. It starts at
        // 1, which is also the answer for a wall without attacks.
        share = std::min(share, GetShareOfBonus(wall, attack.AttackActionId, bonus));
    }
    return share;
}

double SideStrength::GainOver(const SideStrength& before, bool bringsWeapon) const
{
    const double weapon
        = bringsWeapon ? GainOf(before.Weapon, Weapon) : GainOf(before.DrawnWeapon, DrawnWeapon);
    // Health and shield are added before they are compared. A shield that grows from 50 to 100
    // beside a wall of 500 is 600 / 550, a gain of 0.09 that counts as 0.023, and not a doubling.
    return Share::OfWeapon * weapon + Share::OfHeroes * GainOf(before.Heroes, Heroes)
        + Share::OfTraps * GainOf(before.Traps, Traps)
        + Share::OfWall * GainOf(before.Wall + before.Shield, Wall + Shield);
}

} // namespace Corvane
