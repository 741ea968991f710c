#pragma once

#include "abilities/buffs/BuffAgent.h"

#include <optional>

namespace Corvane {

class EnemyBase;

/// What buffs do to an enemy: push it, slow it, freeze it, and show that.
class EnemyBuffBehaviour final : public IBuffActionListener {
public:
    explicit EnemyBuffBehaviour(EnemyBase& enemy)
        : m_EnemyBase(enemy)
    {
    }

    // --- pushes: its state carries them out
    bool HasKnockbackStep() const { return m_KnockbackStep.has_value(); }
    std::optional<eng::Vec3> TakeKnockbackStep() { return std::exchange(m_KnockbackStep, {}); }
    void KnockbackBegin() { m_ProcessingKnockback = true; }
    void KnockbackEnd(); // a freeze that came meanwhile begins

    void OnDespawn(); // forgets everything

private:
    void StartBuffAction(const BuffSetting& buff, float actionPower, const AttackMetaData& attack) override;
    void EndBuffAction(const BuffSetting& buff) override;
    void HitBuffAction(const BuffSetting& buff) override;
    void Freeze(const BuffSetting& buff);
    void Show(const BuffSetting* buff, bool isShown);
    void ShowTint() const;

    using BuffList = std::vector<const BuffSetting*>;
    EnemyBase& m_EnemyBase;
    std::optional<eng::Vec3> m_KnockbackStep;
    float m_KnockbackShare = 1; // of a step; less with each, or quick shots would hold it off forever
    bool m_ProcessingKnockback = false;
    BuffList m_ActiveFreezeBuffs, m_ActiveSlowDownBuffs, m_ActiveParticleBuffs;
    const BuffSetting* m_QueuedFreeze = nullptr; // waits for the end of a push
    const BuffSetting* m_Freeze = nullptr; // the one that is shown; none: not frozen
    const BuffSetting* m_SlowDown = nullptr;
    float m_SlowDownMultiplier = 1;
};

} // namespace Corvane
