#pragma once

#include "battle/agents/IEnemyTarget.h"
#include "battle/agents/attacks/AttackActionInfo.h"
#include "battle/agents/projectiles/ProjectileSetup.h"
#include "battle/agents/projectiles/StruckOnce.h"
#include "battle/effects/BattleEffects.h"
#include "engine/collision/Collider.h"
#include "engine/collision/Colliders.h"
#include "engine/render/ParticleEffect.h"

#include <array>
#include <optional>

namespace Corvane {

class ProjectileAttackActionSetting;
class ProjectileManager;
struct TargetingLayers;

/// Whatever an attack sends over the field. It comes from a pool, flies, hits, ends, fades and goes back.
/// What a kind does with its hits, and how it moves, stands in the classes that derive from this one.
class ProjectileBase : public eng::Component {
    DESCRIBED(ProjectileBase, eng::Component)
    FIELD(float, m_HitRadiusSizeRatio) = 0.38f;
    FIELD(eng::Handle<eng::Object>, m_MainVisual); // may be none; it is moved and turned as it flies
    FIELD(float, m_EndOfLifeCooldown) = 1; // seconds that its particles need to fade
    FIELD(eng::Vec3, m_RotationSpeed) { 0 }; // spin of the visual, degrees a second
    FIELD(eng::Vec3, m_StartRotation) { 0 };
    FIELD(std::vector<eng::Handle<eng::Object>>, m_SizeScale); // what grows with its size
    FIELD(std::vector<eng::Handle<eng::ParticleEffect>>, m_StopParticlesOnEnd);
    FIELD(std::vector<eng::Handle<eng::Object>>, m_DisableOnEnd);
    FIELD(bool, m_ScaleEnemyHitBySize) = false;

public:
    // --- called by its pool and by the projectile manager
    virtual void InitializeOnNewInstance(const ProjectileAttackActionSetting& setting, IContext& context);
    virtual void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup);
    void OnUpdate(float time);
    virtual void DeSpawn() { }
    /// Leaves at once, and tells nobody: after a failure.
    void Abort() { m_EndOfLife = true, m_EndOfLifeCooldownTimer = 0; }
    bool IsOver() const { return m_EndOfLife && m_EndOfLifeCooldownTimer <= 0; }

    AttackActionInfo& GetAttack() const { return *m_AttackActionInfo; }
    const ProjectileAttackActionSetting& Setting() const { return *m_ProjectileSetting; }
    bool HasEnded() const { return m_EndOfLife; } // it only fades

protected:
    virtual void MoveProjectile(eng::Vec3 oldPosition, eng::Vec3 oldForward, float time);
    virtual void TargetCollisionDetection(eng::Vec3 oldPosition, eng::Vec3 oldForward, float time);
    /// Whom it touches on the way of this frame, which began at `from`.
    virtual int Sweep(eng::Vec3 from, eng::Vec3 direction, float length, std::span<eng::Hit> hits);
    /// That of wide kinds, which reach `half` to each side: whom they touch from the start is hit where he
    /// stands, not in their middle.
    int SweepWide(
        eng::Vec3 from, eng::Vec3 half, eng::Vec3 direction, float length, std::span<eng::Hit> hits) const;
    virtual void HitTarget(std::span<const eng::Hit> hits, eng::Vec3 direction) = 0; // the nearest first
    virtual void SetSize(float size);
    virtual void OnEnemyKilled(const SubAttackInfo& info);
    /// True when it has ended here instead.
    virtual bool CheckBounce(eng::Vec3 hitPosition, eng::Vec3 direction, bool isFirstOfFrame);

    /// False when the enemy took no harm. Without a multiplier the attack keeps its own.
    virtual bool HitEnemy(IEnemyTarget& target, eng::Vec3 hitPosition, eng::Vec3 hitDirection,
        std::optional<float> damageMultiplier);
    bool HitEnemy(IEnemyTarget& target, eng::Vec3 hitPosition, eng::Vec3 hitDirection)
    {
        return HitEnemy(target, hitPosition, hitDirection, {});
    }
    /// False when that was the last enemy that it could pierce: it has ended there.
    bool CheckPenetration(eng::Vec3 hitPosition, int protectedSpawnIndex);

    enum class EndEffect { Hidden, Shown };
    /// The attack that follows begins at `nextAttackAt`, or where the projectile is.
    void EndOfLife(EndEffect effect, eng::Vec3 position, int protectedSpawnIndex = 0,
        std::optional<eng::Vec3> nextAttackAt = {});

    void MoveBounce(
        eng::Vec3 position, eng::Vec3 direction, float travelDistance, bool isFirstOfFrame = true);
    /// Off an enemy: its neighbours can be hit again.
    void DoBounce(eng::Vec3 normal, eng::Vec3 hitPosition, float travelDistance, int hitTargetSpawnIndex);

    /// All colliders that one search can find: more than ever lie on the field.
    using Found = std::array<eng::Collider*, 640>;
    /// The enemies among them who can be hit, each once: also over several calls with the same list.
    template <class Act>
    static void ForEachEnemy(const Found& found, int count, StruckOnce& struck, const Act& act)
    {
        for (const eng::Collider* collider : std::span(found).first(static_cast<size_t>(count))) {
            IEnemyTarget* target = GetEnemy(collider);
            if (target && target->IsValidTarget() && struck.Add(target->GetSpawnIndex()))
                act(*target, *collider);
        }
    }
    void StrikeAround(eng::Vec3 centre, float radius); // everybody, once

    struct Edge {
        eng::Vec3 Point;
        eng::Vec3 Onward; // the way of what bounces off there; level
    };
    /// Where a ray meets the edge of the field, or some other wall. None within that reach.
    std::optional<Edge> FindEdge(const eng::Ray& ray, float reach) const;
    /// Fields are closed: a beam that finds no edge is a mistake of theirs.
    Edge RequireEdge(const eng::Ray& ray, float reach) const;

    double OwnerPower(const AttributeSettingId& attribute) const; // of the attacker; 0 once it is gone

    bool CanBeHit(int targetSpawnIndex) const;
    void StartHitCooldown(int targetSpawnIndex);
    static IEnemyTarget* GetEnemy(const eng::Collider* collider); // none for walls
    const TargetingLayers& Layers() const { return *m_TargetingLayers; }
    eng::LayerMask EnemyHitLayerMask() const;
    eng::LayerMask EnvironmentLayerMask() const;
    const BattleEffects& Effects() const { return m_Effects; }

    ProjectileSetup m_Setup;
    float m_EffectSize = 1; // of what one sees where it ends and meets walls
    float m_HitRadius = 0;
    float m_LifeTime = 0; // seconds since its start
    float m_TraveledDistance = 0;
    int m_EnemyHitCount = 0; // hits that did harm
    int m_Bounced = 0;
    float m_CooldownHit = 0; // seconds until it can hit the same enemy again

private:
    struct HitCooldown {
        int SpawnIndex;
        float Until; // life time of the projectile
    };
    void SetOnEndActive(bool active);
    void PlaceVisual();

    const ProjectileAttackActionSetting* m_ProjectileSetting = nullptr;
    const TargetingLayers* m_TargetingLayers = nullptr;
    AttackActionInfo* m_AttackActionInfo = nullptr;
    BattleEffects m_Effects;
    SoundId m_MoveSound;
    std::vector<HitCooldown> m_HitCooldowns;
    bool m_EndOfLife = true;
    float m_EndOfLifeCooldownTimer = 0;
};

} // namespace Corvane
