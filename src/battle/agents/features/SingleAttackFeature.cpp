/*
 * Provides the plain attack feature, which fires its main attack from its fixed place, and the
 * setting that makes it. The base class decides when; Attack here reports whether anything was
 * fired and may hold up the next one.
 */
#include "battle/agents/attacks/AttackSequence.h"
#include "battle/agents/features/BaseAttackFeature.h"

namespace Corvane {

namespace {

/// Shoots its attack, like a unit that nobody aims.
class SingleAttackFeature final : public BaseAttackFeature {
public:
    using BaseAttackFeature::BaseAttackFeature;

private:
    bool Attack(float overdue) override
    {
        AttackData data;
        data.WantedTargetingPosition = data.FirePosition = Position();
        data.SimulationTime = overdue;
        const AttackActionSettingId& attack = Setting().MainAttackAction;
        if (!Agent().Attacks().Attack(attack, data, m_Unit))
            return false;
        // Needs no check, since the attack with this id has just succeeded.
        const AttackActionItem& action = *Agent().GetActionItem(attack);
        if (action.Setting.UseCooldownAfterHitCount) {
            const AttackFigures figures = Agent().GetFigures(action);
            // The cooldown waits until the hits are over: 4 hits at 0.5 seconds block it for 2
            // seconds.
            Cadence().Block(figures.HitInterval * static_cast<float>(figures.HitCount));
        }
        return true;
    }

    EmptyAttackUnit m_Unit;
};

} // namespace

class SingleAttackFeatureSetting final : public AttackFeatureSetting {
    DESCRIBED(SingleAttackFeatureSetting, AttackFeatureSetting)
    std::unique_ptr<BaseAttackFeature> ConstructAttackFeature() const override
    {
        // The feature keeps a reference to this setting, which must outlive it.
        return std::make_unique<SingleAttackFeature>(*this);
    }
};

} // namespace Corvane
