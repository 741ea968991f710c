#pragma once

#include "battle/agents/IEnemyTarget.h"
#include "battle/agents/attacks/GameAttackActionAgent.h"
#include "battle/agents/attacks/IAttackUnit.h"
#include "battle/agents/wall/WallPowers.h"
#include "battle/agents/wall/WallStages.h"
#include "battle/effects/BattleEffects.h"
#include "core/Locatable.h"
#include "engine/collision/Collider.h"
#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"

namespace Corvane {

/// What the wall brings into a run: the skin that it wears, at its level, with its skills.
struct WallSetup {
    const AttributeAgentSetting& Attributes;
    eng::Guid SkinId;
    AttributeGroupId SubGroup{}; // more bonuses that it gets
    int Level = 1;
    const IAttributeOverride* Override = nullptr; // only for the call
    ItemAttributes Skills{};
    ItemAttribute Health{}; // by its level; may be empty
    AttributeSettingId AttackCancelChance{}; // of blows; may be empty, as the next
    AttackActionSettingId WaveHeal{}; // at the start of each wave
    DamageBonusPerHealth DamageBonus{};
    AgentHealing Healing{};
};

/// The wall that the player defends. The run is lost when it has no health left.
class WallDefendedBase final : public eng::Component,
                               public virtual Locatable,
                               public IDamageable,
                               private IAttributeAgentDamageListener {
    DESCRIBED(WallDefendedBase, eng::Component)
    FIELD(eng::Handle<eng::Object>, m_EnemyDestination); // how far enemies come; none: this object
    FIELD(std::vector<eng::Handle<eng::Collider>>, m_Hits); // where shots hit it
    FIELD(eng::Handle<WallStages>, m_WallStages); // may be none

public:
    WallDefendedBase();
    ~WallDefendedBase() override;

    void Initialize(const WallSetup& setup, IContext& context); // for each run
    void DeInitialize();
    void OnUpdate(float time); // in every frame of the battle
    void Revive(); // whole again, and strikes back

    enum class HitKind { Shot, Melee }; // blows may be parried
    void TakeDamage(AttackActionInfo& attack, eng::Vec3 hitPoint, HitKind kind);
    void TakeDamage(AttackActionInfo& attack, eng::Vec3 hitPoint) override
    {
        TakeDamage(attack, hitPoint, HitKind::Shot);
    }
    void OnWaveSpawned(); // heals it, if its skin does
    void Kill();

    int64_t GetCurrentHealth() const; // 1 before a run
    int64_t GetMaxHealth() const;
    int64_t GetCurrentDefense() const;
    float GetHealthPercentage() const; // 0 to 1
    int GetFirstHitsDefense() const; // hits that it will ignore
    bool IsDestroyed() const { return GetCurrentHealth() < 1; }
    bool CanBeHealed() const;
    eng::Vec3 DestinationForEnemies() const;
    GameAttackActionAgent& AttackActionAgent() { return *m_AttackActionAgent; }

    eng::Notice<> HealthChanged; // also when a hit was ignored

private:
    class BaseAgentAttributes;
    void created() override;
    void DamageReceived(const ResourceDamage& damage) override;
    void ResetAttributeAgent() override;
    void ApplyDamagePlayer(AttackActionInfo& attack, eng::Vec3 hitPoint, HitKind kind);
    void DealBackDamage(const AttackActionInfo& attack);
    int64_t Resource(const ResourceGroupId& id) const;

    std::unique_ptr<GameAttackActionAgent> m_AttackActionAgent; // none between runs
    BaseAgentAttributes* m_BaseAgentAttributes = nullptr;
    std::optional<WallDamageBonus> m_DamageBonus; // none between runs, as the next
    std::optional<WallHealing> m_Healing;
    const class GameplayCommonSetting* m_GameplayCommonSetting = nullptr;
    class FieldDescription* m_FieldDescription = nullptr;
    BattleEffects m_Effects;
    float m_AttackCancelChance = 0;
    AttackActionSettingId m_OnWaveStartHealActionId;
    EmptyAttackUnit m_EmptyAttackUnit;
};

} // namespace Corvane
