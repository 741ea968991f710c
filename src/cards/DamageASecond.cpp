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
int OwnFigure(const AttackActionItem& action, const AttributeSettingId& attribute)
{
    const ItemAttributes& figures = action.Setting.m_Attributes;
    const auto own = std::ranges::find(figures, attribute, &ItemAttribute::Sid);
    return own == figures.end() ? 0 : eng::nearestInt(own->V);
}

class Volleys {
public:
    Volleys(IContext& context, GameAttackActionAgent& agent, const ShotTrial& trial)
        : m_Context(context)
        , m_Agent(agent)
        , m_Trial(trial)
    {
    }

    /// Of one volley, with all that it sets off.
    double DamageOf(const AttackActionSettingId& attack, bool isSetOff = false) const
    {
        const AttackActionItem* action = m_Agent.GetActionItem(attack);
        if (!action)
            return 0;
        const AttackFigures shot = m_Agent.GetFigures(*action);
        const double hit = DamageOfHit(m_Agent, *action),
                     hits = EnemiesReached(shot) * std::max(shot.HitCount, 1);
        const AttackActionSetting& setting = action->Setting;
        const double damage = hit * hits + DamageOfFollower(setting.EndSubAttack, true)
            + DamageOfFollower(setting.CustomSubAttack) + hits * DamageOfFollower(setting.HitSubAttack)
            + KillsOf(hit, hits) * ChanceOfKillAttack(setting) * DamageOfFollower(setting.KillSubAttack);
        // More shots and volleys of what is set off find nobody else there.
        const AttackActionSetupAttributes& ids = action->Figures;
        const int shots
            = isSetOff ? OwnFigure(*action, ids.ProjectilesCountAttributeId) : shot.ProjectilesCount,
            again = isSetOff ? OwnFigure(*action, ids.ProjectileFireAgainAttributeId) : shot.FireAgain;
        return (damage * std::max(shots, 1) + DamageOfFollower(setting.StartSubAttack, true)) * (1 + again);
    }

private:
    /// Of a crowd, by one shot: a wide one also hits the neighbours, and the further one pierces or bounces,
    /// the fewer still stand in its way. Each leap is a shot of its own.
    static double EnemiesReached(const AttackFigures& shot)
    {
        constexpr double Second = 0.5, OfTheOneBefore = 0.5, Neighbours = 0.5;
        const double others
            = Second * (1 - std::pow(OfTheOneBefore, shot.Penetration + shot.Bounce)) / (1 - OfTheOneBefore);
        const double byOne = 1 + others + Neighbours * std::max(static_cast<double>(shot.Size) - 1, 0.);
        return byOne * (1 + shot.TargetChain);
    }
    double KillsOf(double hit, double hits) const
    {
        constexpr double HitsForOne = 3;
        return hits * (m_Trial.EnemyHealth > 0 ? std::min(hit / m_Trial.EnemyHealth, 1.) : 1 / HitsForOne);
    }
    static double ChanceOfKillAttack(const AttackActionSetting& setting)
    {
        const auto* projectile = eng::as<const ProjectileAttackActionSetting>(&setting);
        return projectile ? static_cast<double>(projectile->KillSubAttackChance) : 1;
    }
    /// `isSure`: whatever asks for no card comes with each shot. In other moments it may need luck.
    double DamageOfFollower(const SubAttack& attack, bool isSure = false) const
    {
        const bool comes = attack.HasAction()
            && (std::ranges::find(m_Trial.SwitchedOn, attack.AttackId) != m_Trial.SwitchedOn.end()
                || (attack.ActivateCondition ? IsTrue(attack.ActivateCondition.get(), m_Context)
                                             : isSure && attack.ActivateAttributeId.IsEmpty()));
        return comes ? DamageOf(attack.AttackId, true) : 0;
    }

    IContext& m_Context;
    GameAttackActionAgent& m_Agent;
    const ShotTrial& m_Trial;
};

} // namespace

double GetDamageASecond(
    IContext& context, const UnitInventoryItem& card, int levelsAbove, const ShotTrial& trial)
{
    const auto& unit = *card.GetSettings<BaseUnitSetting>();
    GameAttackActionAgent agent;
    agent.Initialize(context, GameAttackActionAgent::Use::OnlyFigures);
    agent.InitUnit(card, levelsAbove);
    const auto& common = context.Settings<GameplayCommonSetting>();
    const AttributeSettingId& cooldown = common.GetCooldownAttrByElement(unit.m_ElementType);
    const double damage = GetDamageASecond(context, agent, unit.AttackActionId, cooldown, trial)
        + GetDamageASecond(context, agent, unit.SecondaryAttackId, cooldown, trial);
    agent.DeInitialize();
    return damage;
}

double GetShareOfBonus(IContext& context, const UnitInventoryItem& card, const AttributeSettingId& bonus)
{
    GameAttackActionAgent agent;
    agent.Initialize(context, GameAttackActionAgent::Use::OnlyFigures);
    agent.InitUnit(card);
    const double share = GetShareOfBonus(agent, card.GetSettings<BaseUnitSetting>()->AttackActionId, bonus);
    agent.DeInitialize();
    return share;
}

double GetShareOfBonus(
    GameAttackActionAgent& agent, const AttackActionSettingId& attack, const AttributeSettingId& bonus)
{
    const AttackActionItem* action = agent.GetActionItem(attack);
    if (!action)
        return 1;
    double share = 1;
    AttackActionInfo& info = agent.CreateAttackInfo(*action, 1, 0, false);
    for (const auto& [kind, value] : info.AttributeAttackInfo.AttackAttributes)
        if (const AttributeList& effects = kind->GetEffectAttributes();
            std::ranges::find(effects, bonus) != effects.end())
            share = value / ApplyEffects(effects, info.AttributeAttackInfo.PassiveBody, value);
    agent.ReturnAttackInfo(info);
    return share;
}

double GetDamageASecond(IContext& context, GameAttackActionAgent& agent, const AttackActionSettingId& attack,
    const AttributeSettingId& cooldown, const ShotTrial& trial)
{
    const double pause = agent.GetAgentAttributePower(cooldown);
    return pause > 0 ? Volleys(context, agent, trial).DamageOf(attack) / pause : 0;
}

} // namespace Corvane
