#pragma once

#include "battle/agents/AnimatorController.h"
#include "battle/agents/units/UnitBase.h"

namespace Corvane {

class EnemyBase;

/// A unit that lies in the enemies' way. It shoots at nobody: its attack acts on those it finds in its
/// volume.
class TrapBase : public UnitBase {
    DESCRIBED(TrapBase, UnitBase)
    FIELD(eng::Handle<eng::Collider>, m_Collider); // its volume: only the shape counts, nothing collides
    FIELD(eng::Handle<AnimatorController>, m_AnimatorController); // may be none
    FIELD(AnimationSettingId, m_AttackAnimation);
    FIELD(AnimationSettingId, m_DestroyAnimation);
    FIELD(float, m_DestroyTime) = 0; // seconds from its end until it has vanished; 0: it stays there

public:
    void Initialize(const UnitInventoryItem& card, IContext& context) override;
    void Spawn(int spawnIndex, const SpawnPointData& place, AgentService& owner) override;
    void ResetUnit() override;

protected:
    static constexpr size_t MostFound = 16; // colliders of one search; the others wait for the next

    /// The living, until the next search. By design one with several colliders comes as often.
    using Enemies = std::span<EnemyBase*>;
    Enemies FindInVolume(size_t most = MostFound);
    Enemies FindAround(float radius); // at any height
    /// Only those who aren't among the known yet; then they are.
    static Enemies TakeNew(Enemies enemies, std::vector<int>& knownSpawnIndices);
    /// The same, but who has left is forgotten, and new when he comes back.
    static Enemies TakeArrived(Enemies inside, std::vector<int>& knownSpawnIndices);

    void Hit(Enemies enemies, const AttackActionSettingId& action);
    void PlayAttackEffects(const AttackActionSettingId& action) const;
    void ShowPulse(const AttackActionSettingId& action) const; // without its sound
    void CountHeld(const EnemyBase& enemy) const; // for what the run tells of its cards
    void ShowAttack() { Play(m_AttackAnimation); }
    bool OnCooldown(float) override { return true; }
    void Kill() override;
    void UpdateAttributes() override;
    /// For those that don't last: whether their time is over, so many seconds later. It runs while enemies
    /// are near, and once it has waited for them for long.
    bool RunDown(float time);
    void MeetEnemies() { m_Patience = 0; }

private:
    Enemies Living(int found);
    void Play(const AnimationSettingId& animation);

    std::array<eng::Collider*, MostFound> m_CollidersPool;
    std::array<EnemyBase*, MostFound> m_Enemies;
    float m_LifeTime = 0, m_KillTimer = 0; // seconds in all, and left
    float m_Patience = 0; // seconds for which it will still wait for enemies
};

} // namespace Corvane
