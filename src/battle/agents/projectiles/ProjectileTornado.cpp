/*
 * Whirls that pull enemies in and live by a PulseClock. ProjectileVortex holds what they share:
 * the search around them, the pull, and the clock that calls Strike and ends the shot when it is
 * over. The subclasses decide how to move and what a strike does, and have to call PullEnemies
 * from their own MoveProjectile. One stands still, one wanders from enemy to enemy, and one of the
 * wanderers also tells its attack when it begins.
 */
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/projectiles/ProjectileBase.h"
#include "battle/agents/projectiles/PulseClock.h"
#include "engine/data/Random.h"

namespace Corvane {

using eng::Vec3;

/// Drags all who are near towards itself.
class ProjectileVortex : public ProjectileBase {
    DESCRIBED(ProjectileVortex, ProjectileBase)
    FIELD(float, m_EnemyPullRadiusMultiplier) = 2.5f; // times its radius
    FIELD(float, m_EnemyPullPowerMultiplier) = 0.3f; // per unit of size: the share of their way in a second

public:
    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override
    {
        ProjectileBase::InitializeOnSpawn(attack, setup);
        m_Pulses.Begin(setup.HitCount, setup.HitInterval);
    }

protected:
    virtual void Strike() = 0;

    /// Upright, and as high as everybody is.
    int FindAround(float radius, eng::LayerMask layers, Found& found) const
    {
        const Vec3 position = object().position();
        return eng::Colliders::current().overlapCapsule(
            position, position + Vec3(0, 3, 0), radius, layers, found);
    }

    void PullEnemies(float time)
    {
        // Capped at 1, so that a long frame never pulls anyone past the centre. At size 1 and
        // power 0.3, a frame of 0.1 seconds takes 0.03 of the way: an enemy 5 units off comes 0.15
        // nearer. Heights stay as they are.
        const float share = std::min(m_Setup.Size * m_EnemyPullPowerMultiplier * time, 1.f);
        const Vec3 centre = object().position();
        Found found;
        StruckOnce pulled;
        const int count = FindAround(m_HitRadius * m_EnemyPullRadiusMultiplier, EnemyHitLayerMask(), found);
        ForEachEnemy(found, count, pulled, [&](IEnemyTarget& target, const eng::Collider&) {
            const Vec3 place = target.GetPosition();
            target.PullAgent(place + (centre - place) * Vec3(share, 0, share));
        });
    }

    void TargetCollisionDetection(Vec3, Vec3, float time) override
    {
        if (time <= 0 || HasEnded())
            return;
        // With 3 hits and an interval of 0.5 it strikes at once, then after about 0.5 and 1
        // second, and ends with its effect on the last one. With a single hit the clock is over
        // right after the first strike, and the end is hidden.
        const PulseClock::State state = m_Pulses.Advance(time, [this] { Strike(); });
        if (state != PulseClock::State::GoesOn)
            EndOfLife(state == PulseClock::State::OverWithStrike ? EndEffect::Shown : EndEffect::Hidden,
                object().position());
    }
    void HitTarget(std::span<const eng::Hit>, Vec3) override { }

private:
    PulseClock m_Pulses;
};

/// Stays where it began, and hurts nobody itself.
class ProjectileStaticTornado final : public ProjectileVortex {
    DESCRIBED(ProjectileStaticTornado, ProjectileVortex)
    void MoveProjectile(Vec3, Vec3, float time) override { PullEnemies(time); }
    // Empty, but the clock still counts these strikes, and they decide how long it stands.
    void Strike() override { }
};

/// Wanders from one enemy to another, and strikes all in it again and again.
class ProjectileTornado : public ProjectileVortex {
    DESCRIBED(ProjectileTornado, ProjectileVortex)

public:
    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override
    {
        constexpr float StraightAtFirst = 6; // world units
        ProjectileVortex::InitializeOnSpawn(attack, setup);
        m_TargetMoveDistance = StraightAtFirst;
    }

private:
    void MoveProjectile(Vec3 oldPosition, Vec3 oldForward, float time) override
    {
        ProjectileVortex::MoveProjectile(oldPosition, oldForward, time);
        // At a speed of 3 the first 6 units last 2 seconds, then it turns. At a speed of 0 the
        // distance never runs out, so TurnToNextTarget doesn't come to divide by it.
        m_TargetMoveDistance -= m_Setup.Speed * time;
        if (m_TargetMoveDistance < 0)
            TurnToNextTarget();
        // Pulls after the move and the turn, towards the place where it is now.
        PullEnemies(time);
    }

    void TurnToNextTarget()
    {
        constexpr float SearchRadius = 20, BeyondIt = 1; // world units
        Found found;
        const int count = FindAround(SearchRadius, Layers().m_EnemyTargetingLayer, found);
        size_t living = 0;
        // Moves the living to the front of the same array. That works because living never runs
        // ahead of the entry being read.
        for (eng::Collider* collider : std::span(found).first(static_cast<size_t>(count)))
            if (const IEnemyTarget* enemy = GetEnemy(collider); enemy && enemy->IsValidTarget())
                found[living++] = collider;
        const Vec3 position = object().position();
        // With nobody alive around, it keeps its direction and looks again after about 2 units: 1
        // ahead, and 1 beyond.
        Vec3 to = position + object().forward();
        if (living > 0) {
            const IEnemyTarget& enemy = *GetEnemy(found[eng::sharedRandom().range(size_t(0), living)]);
            const float seconds = glm::distance(enemy.GetPosition(), position) / m_Setup.Speed;
            // Aims where the enemy will be on arrival: 10 units away at a speed of 5 is 2 seconds,
            // so the enemy's velocity counts twice.
            to = enemy.GetPosition() + enemy.GetVelocity() * seconds;
        }
        const Vec3 way = (to - position) * Vec3(1, 0, 1);
        object().setForward(way);
        m_TargetMoveDistance = glm::length(way) + BeyondIt;
    }

    void Strike() override
    {
        Found found;
        // New for each strike, so an enemy with several colliders is hit once now, and again at
        // the next pulse.
        StruckOnce struck;
        const int count = FindAround(m_HitRadius, EnemyHitLayerMask(), found);
        ForEachEnemy(found, count, struck, [this](IEnemyTarget& target, const eng::Collider& collider) {
            HitEnemy(target, collider.object().position(), Vec3(0));
        });
    }

    float m_TargetMoveDistance = 0; // until it looks for the next one
};

/// Sets off what its attack says as it begins: more of its kind.
class ProjectileSplittingTornado final : public ProjectileTornado {
    DESCRIBED(ProjectileSplittingTornado, ProjectileTornado)

    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override
    {
        ProjectileTornado::InitializeOnSpawn(attack, setup);
        attack.Tell(AttackMoment::Custom, {object().position(), object().forward()});
    }
};

} // namespace Corvane
