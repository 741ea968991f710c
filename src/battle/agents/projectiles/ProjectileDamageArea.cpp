/*
 * Runs an area attack through its phases: it rises, strikes in pulses, then vanishes.
 * TargetCollisionDetection drives the phases and asks IsRising when to leave the first one. The
 * pulse clock calls Strike, which searches the box and hits the enemies found there. The search
 * replaces the base's sweep, so HitTarget has nothing to do.
 */
#include "battle/agents/projectiles/ProjectileBase.h"
#include "battle/agents/projectiles/PulseClock.h"
#include "core/ui/AnimationHandler.h"

namespace Corvane {

using eng::Vec3;

/// A box on the field that strikes all in it, in pulses. It may need a moment to rise and to vanish, and
/// drifts forward if it has a speed.
class ProjectileDamageArea final : public ProjectileBase {
    DESCRIBED(ProjectileDamageArea, ProjectileBase)
    FIELD(eng::Handle<AnimationHandler>, m_Animation); // may be none, as both clips
    FIELD(eng::AssetRef<eng::Clip>, m_StartAnimClip);
    FIELD(bool, m_WaitForStartClipToFinish) = false; // before it strikes
    FIELD(float, m_WaitFormStart) = 0; // otherwise, seconds before it strikes
    FIELD(eng::AssetRef<eng::Clip>, m_EndAnimClip);
    FIELD(Vec3, m_BoxSize) { 1 };

    enum class Phase { Rises, Strikes, Vanishes };

    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override
    {
        ProjectileBase::InitializeOnSpawn(attack, setup);
        m_Pulses.Begin(setup.HitCount, setup.HitInterval);
        m_Phase = Phase::Rises;
        if (m_Animation && m_StartAnimClip)
            m_Animation->PlayAnimation(m_StartAnimClip);
    }

    bool IsRising() const
    {
        // Without an animation or a start clip there is no rising at all, and the wait in seconds
        // is ignored as well.
        return m_Animation && m_StartAnimClip
            && (m_WaitForStartClipToFinish ? m_Animation->IsPlaying() : m_LifeTime < m_WaitFormStart);
    }

    void MoveProjectile(Vec3 oldPosition, Vec3 oldForward, float time) override
    {
        constexpr float Standing = 0.01f; // units a second
        if (m_Setup.Speed > Standing)
            object().setPosition(oldPosition + oldForward * (m_Setup.Speed * time));
    }

    void TargetCollisionDetection(Vec3, Vec3, float time) override
    {
        // These checks aren't exclusive, so one frame can pass through several phases. The pulse
        // clock gets no time while the area rises, so a long start clip costs no pulses.
        if (m_Phase == Phase::Rises && !IsRising())
            m_Phase = Phase::Strikes;
        if (m_Phase == Phase::Strikes
            && m_Pulses.Advance(time, [this] { Strike(); }) != PulseClock::State::GoesOn) {
            m_Phase = Phase::Vanishes;
            if (m_Animation && m_EndAnimClip)
                m_Animation->PlayAnimation(m_EndAnimClip);
        }
        // Without an end clip this holds in the same frame in which the pulses are over; otherwise
        // it waits until the clip has played.
        if (m_Phase == Phase::Vanishes && !(m_Animation && m_EndAnimClip && m_Animation->IsPlaying()))
            EndOfLife(EndEffect::Hidden, m_Setup.Position);
    }
    void HitTarget(std::span<const eng::Hit>, Vec3) override { }

    void Strike()
    {
        Found found;
        // Made anew for each pulse: an enemy with several colliders is struck once per pulse, yet
        // stays open to the next one.
        StruckOnce struck;
        // The box is given by its half extents: a size of 4 reaches 2 to each side of the middle.
        const int count = eng::Colliders::current().overlapBox(
            {object().position(), m_BoxSize * 0.5f}, EnemyHitLayerMask(), found);
        ForEachEnemy(found, count, struck, [this](IEnemyTarget& target, const eng::Collider& collider) {
            HitEnemy(target, collider.object().position(), {0, 0, 1});
        });
    }

    PulseClock m_Pulses;
    Phase m_Phase = Phase::Rises;
};

} // namespace Corvane
