#pragma once

#include "abilities/attributes/AttributeUpgrades.h"
#include "battle/agents/IEnemyTarget.h"
#include "battle/agents/attacks/GameAttackActionAgent.h"
#include "battle/agents/attacks/IAttackUnit.h"
#include "battle/agents/wall/WallArmsSetup.h"
#include "battle/agents/wall/WallPowers.h"
#include "battle/agents/wall/WallRuin.h"
#include "battle/effects/BattleEffects.h"
#include "core/Locatable.h"
#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"

namespace Corvane {

class WallArms;
struct BuffSetup;

/// What the wall brings into a run: the skin that it wears, at its level, with its skills.
struct WallSetup {
    const AttributeAgentSetting& Attributes;
    eng::Guid SkinId;
    AttributeGroupId SubGroup{}; // more bonuses that it gets
    int Level = 1;
    std::optional<LeveledUpgrades> Upgrades{}; // what its level makes of the attributes
    ItemAttributes Skills{};
    ItemAttribute Health{}; // by its level; may be empty
    AttributeSettingId AttackCancelChance{}; // of blows; may be empty, as the next
    AttackActionSettingId WaveHeal{}; // at the start of each wave
    DamageBonusPerHealth DamageBonus{};
    AgentHealing Healing{};
    AttributeSettingId DealBackBuffChance{}; // for each hit
    const BuffSetup* DealBackBuff = nullptr; // that whoever hits it gets; may be none

    /// Whose bonuses it gets, besides those of its attributes' own group.
    std::vector<eng::Guid> GetGroups() const;
    void Strengthen(AttributeAgent& wall) const; // by its skills and its level
    const IAttributeOverride* GetOverride() const { return Upgrades ? &*Upgrades : nullptr; }
};

/// The wall that the player defends. The run is lost when it has no health left.
class WallDefendedBase final : public eng::Component,
                               public virtual Locatable,
                               public IDamageable,
                               private IAttributeAgentDamageListener {
    DESCRIBED(WallDefendedBase, eng::Component)
public:
    WallDefendedBase();
    ~WallDefendedBase() override;

    void Initialize(const WallSetup& setup, IContext& context); // for each run
    eng::Task<> TakeArms(WallArmsSetup arms); // once they are loaded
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
    int GetBrokenStages() const { return m_Ruin.GetBrokenStages(); } // that one sees
    int GetFirstHitsDefense() const; // hits that it will ignore
    EnemySettingId GetWorstEnemy() const; // whose kind took most of its health; empty while nobody has
    bool IsDestroyed() const { return GetCurrentHealth() < 1; }
    bool CanBeHealed() const;
    eng::Vec3 DestinationForEnemies() const;
    void SetBody(WallDefendedBaseData* body); // of the skin that was loaded; without one it has no face
    GameAttackActionAgent& AttackActionAgent() { return *m_AttackActionAgent; }
    const class WallWeapon* GetWeapon() const; // its first one; may be none

    eng::Notice<> HealthChanged; // also when a hit was ignored
    eng::Notice<int64_t> HealthLost; // or shield, in one hit
    eng::Notice<eng::Vec3> StageHealed; // a broken part stands again; enemies come so far

private:
    class BaseAgentAttributes;
    void DamageReceived(const ResourceDamage& damage) override;
    void ResetAttributeAgent() override { OnHealthChanged(); }
    void OnHealthChanged();
    void CountLoss(const eng::Guid& enemy, int64_t health);
    void ResetFirstHitsDefense();
    void FadeFlash(float time);
    void ApplyDamagePlayer(AttackActionInfo& attack, eng::Vec3 hitPoint, HitKind kind);
    void DealBackDamage(const AttackActionInfo& attack);
    void DealBackBuff(const AttackActionInfo& attack);
    int64_t Resource(const ResourceGroupId& id) const;

    std::unique_ptr<GameAttackActionAgent> m_AttackActionAgent; // none between runs
    BaseAgentAttributes* m_BaseAgentAttributes = nullptr;
    std::optional<WallDamageBonus> m_DamageBonus; // none between runs, as the next
    std::optional<WallHealing> m_Healing;
    std::unique_ptr<WallArms> m_Arms; // none before they are loaded
    IContext* m_Context = nullptr;
    const class GameplayCommonSetting* m_GameplayCommonSetting = nullptr;
    class FieldDescription* m_FieldDescription = nullptr;
    AttributeSettingId m_DealBackBuffChance;
    const BuffSetup* m_DealBackBuff = nullptr;
    BattleEffects m_Effects;
    float m_AttackCancelChance = 0;
    AttackActionSettingId m_OnWaveStartHealActionId;
    eng::Handle<WallDefendedBaseData> m_Body;
    WallRuin m_Ruin;
    std::vector<std::pair<eng::Guid, int64_t>> m_Losses; // by the settings of whoever caused them
    float m_FlashTime = 0; // seconds until it has its own colours again
    EmptyAttackUnit m_EmptyAttackUnit;
};

} // namespace Corvane
