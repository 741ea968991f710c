#include "cards/DamageASecond.h"

#include "battle/GameplayCommonSetting.h"
#include "battle/agents/attacks/AttackActionInfo.h"
#include "battle/agents/attacks/GameAttackActionAgent.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "cards/BaseUnitSetting.h"
#include "framework/IContext.h"
#include "inventory/items/UnitInventory.h"

#include <cmath>

namespace Corvane {

namespace {

/// Of a crowd, by one shot: a wide one also hits the neighbours, and the further one pierces or bounces, the
/// fewer still stand in its way. Each leap is a shot of its own.
double EnemiesReached(const AttackFigures& shot)
{
    constexpr double Second = 0.5, OfTheOneBefore = 0.8, Neighbours = 0.5;
    const double others
        = Second * (1 - std::pow(OfTheOneBefore, shot.Penetration + shot.Bounce)) / (1 - OfTheOneBefore);
    const double byOne = 1 + others + Neighbours * std::max(static_cast<double>(shot.Size) - 1, 0.);
    return byOne * (1 + shot.TargetChain);
}

/// Of an average hit, to somebody without armour.
double DamageOfHit(GameAttackActionAgent& agent, const AttackActionItem& action)
{
    AttackActionInfo& info = agent.CreateAttackInfo(action, 1, 0, false);
    const AttributeSet& all = info.AttributeAttackInfo.PassiveBody;
    double damage = 0;
    for (const auto& [kind, value] : info.AttributeAttackInfo.AttackAttributes) {
        if (kind->Target == AttackTarget::Self || kind->GetEffectMultiplier() > 0)
            continue;
        const AttributeSettings* chance = kind->GetCriticalChance();
        const AttributeSettings* factor = kind->GetCriticalMultiplier();
        const double criticals = chance && factor
            ? std::clamp(GetAnyAttributeEffect(*chance, all, {}), 0., 1.)
                * std::max(GetAnyAttributeEffect(*factor, all, {}) - 1, 0.)
            : 0;
        damage += ApplyEffects(kind->GetEffectAttributes(), all, value) * (1 + criticals);
    }
    agent.ReturnAttackInfo(info);
    return damage;
}

/// Without what cards add.
int OwnShots(const AttackActionItem& action)
{
    const ItemAttributes& figures = action.Setting.m_Attributes;
    const auto shots
        = std::ranges::find(figures, action.Figures.ProjectilesCountAttributeId, &ItemAttribute::Sid);
    return shots == figures.end() ? 1 : eng::nearestInt(shots->V);
}

/// Of one volley, with what it always sets off. More bursts at one place find nobody else there.
double DamageOfVolley(GameAttackActionAgent& agent, const AttackActionSettingId& attack, bool isSetOff)
{
    const AttackActionItem* action = agent.GetActionItem(attack);
    if (!action)
        return 0;
    const AttackFigures shot = agent.GetFigures(*action);
    double damage = DamageOfHit(agent, *action) * EnemiesReached(shot) * std::max(shot.HitCount, 1);
    for (const SubAttack* sub : {&action->Setting.StartSubAttack, &action->Setting.EndSubAttack})
        if (!sub->ActivateCondition && sub->ActivateAttributeId.IsEmpty() && sub->HasAction())
            damage += DamageOfVolley(agent, sub->AttackId, true);
    const int shots = isSetOff ? OwnShots(*action) : shot.ProjectilesCount;
    return damage * std::max(shots, 1) * (1 + shot.FireAgain);
}

} // namespace

double GetDamageASecond(IContext& context, const UnitInventoryItem& card, int levelsAbove)
{
    const auto& unit = *card.GetSettings<BaseUnitSetting>();
    GameAttackActionAgent agent;
    agent.Initialize(context, GameAttackActionAgent::Use::OnlyFigures);
    agent.InitUnit(card, levelsAbove);
    const auto& common = context.Settings<GameplayCommonSetting>();
    const AttributeSettingId& cooldown = common.GetCooldownAttrByElement(unit.m_ElementType);
    const double damage = GetDamageASecond(agent, unit.AttackActionId, cooldown)
        + GetDamageASecond(agent, unit.SecondaryAttackId, cooldown);
    agent.DeInitialize();
    return damage;
}

double GetDamageOfHit(IContext& context, const UnitInventoryItem& card, const AttackActionSettingId& attack)
{
    GameAttackActionAgent agent;
    agent.Initialize(context, GameAttackActionAgent::Use::OnlyFigures);
    agent.InitUnit(card);
    const AttackActionItem* action = agent.GetActionItem(attack);
    const double damage
        = action ? DamageOfHit(agent, *action) * std::max(agent.GetFigures(*action).HitCount, 1) : 0;
    agent.DeInitialize();
    return damage;
}

double GetShareOfBonus(IContext& context, const UnitInventoryItem& card, const AttributeSettingId& bonus)
{
    GameAttackActionAgent agent;
    agent.Initialize(context, GameAttackActionAgent::Use::OnlyFigures);
    agent.InitUnit(card);
    double share = 1;
    if (const AttackActionItem* action
        = agent.GetActionItem(card.GetSettings<BaseUnitSetting>()->AttackActionId)) {
        AttackActionInfo& info = agent.CreateAttackInfo(*action, 1, 0, false);
        for (const auto& [kind, value] : info.AttributeAttackInfo.AttackAttributes)
            if (const AttributeList& effects = kind->GetEffectAttributes();
                std::ranges::find(effects, bonus) != effects.end())
                share = value / ApplyEffects(effects, info.AttributeAttackInfo.PassiveBody, value);
        agent.ReturnAttackInfo(info);
    }
    agent.DeInitialize();
    return share;
}

double GetDamageASecond(
    GameAttackActionAgent& agent, const AttackActionSettingId& attack, const AttributeSettingId& cooldown)
{
    const double pause = agent.GetAgentAttributePower(cooldown);
    return pause > 0 ? DamageOfVolley(agent, attack, false) / pause : 0;
}

} // namespace Corvane
