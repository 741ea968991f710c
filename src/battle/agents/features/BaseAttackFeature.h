#pragma once

#include "battle/agents/attacks/AttackCadence.h"
#include "battle/agents/attacks/GameAttackActionAgent.h"
#include "battle/agents/features/AttackFeatureSetting.h"
#include "battle/effects/BattleEffects.h"
#include "engine/tasks/Task.h"

namespace Corvane {

class GameplayCommonSetting;

/// An attack without a body: it comes from the main weapon's place by itself, whenever its cooldown is over.
class BaseAttackFeature {
public:
    explicit BaseAttackFeature(const AttackFeatureSetting& setting)
        : m_Setting(setting)
    {
    }
    virtual ~BaseAttackFeature() = default;

    virtual eng::Task<> Initialize(IContext& context, int level); // until all that it shows is loaded
    virtual void Spawn(eng::Vec3 position);
    void OnUpdate(float time);

protected:
    /// False when there was nobody to attack.
    virtual bool Attack(float overdue) = 0;

    const AttackFeatureSetting& Setting() const { return m_Setting; }
    GameAttackActionAgent& Agent() { return m_Agent; }
    AttackCadence& Cadence() { return m_Cadence; }
    const BattleEffects& Effects() const { return m_Effects; }
    const GameplayCommonSetting& Common() const { return *m_Common; }
    eng::Vec3 Position() const { return m_Position; }

private:
    const AttackFeatureSetting& m_Setting;
    const GameplayCommonSetting* m_Common = nullptr;
    GameAttackActionAgent m_Agent;
    BattleEffects m_Effects;
    AttackCadence m_Cadence;
    bool m_HasAttacked = false; // the first attack comes sooner
    eng::Vec3 m_Position{0};
};

} // namespace Corvane
