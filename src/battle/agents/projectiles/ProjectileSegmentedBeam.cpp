/*
 * Traces a beam from edge to edge, draws one emitter for each stretch and strikes along the same
 * stretches whenever the pulse clock says so. The path is laid on spawn and again on each move,
 * and strikes sweep whatever was laid last. A strike notes where its power ran out, but the
 * emitters learn of it only when the path is next laid.
 */
#include "battle/agents/projectiles/ProjectileBase.h"
#include "battle/agents/projectiles/PulseClock.h"
#include "battle/effects/BeamEmitter.h"
#include "engine/base/Log.h"

namespace Corvane {

using eng::Vec3;

/// A beam that the edges of the field reflect, as many stretches as it has bounces. It shares its power out:
/// the first whom it meets get more, the last less, and beyond those whom it can pierce it's weak.
class ProjectileSegmentedBeam final : public ProjectileBase {
    DESCRIBED(ProjectileSegmentedBeam, ProjectileBase)
    FIELD(std::vector<eng::Handle<BeamEmitter>>, m_BeamEmitters); // one for each stretch

    struct Segment {
        Vec3 Start, End;
    };
    struct Place {
        size_t Segment;
        float Distance; // on it
    };

    void InitializeOnSpawn(AttackActionInfo& attack, const ProjectileSetup& setup) override
    {
        ProjectileBase::InitializeOnSpawn(attack, setup);
        // A bounce of 0 or 1 gives one stretch, 3 gives three.
        const auto wanted = static_cast<size_t>(std::max(setup.Bounce, 1));
        if (wanted > m_BeamEmitters.size())
            eng::logError("A beam has no visual for its last stretches", this);
        // Never more stretches than emitters, because FindSegmentsPath uses the same index for
        // both.
        m_Segments.resize(std::min(wanted, m_BeamEmitters.size()));
        m_Pulses.Begin(setup.HitCount, setup.HitInterval);
        // Cleared before the path is laid, or a reused beam would first be drawn with the weak
        // part of its last flight.
        m_WeakFrom.reset();
        FindSegmentsPath();
        for (size_t i = 0; i < m_BeamEmitters.size(); ++i) {
            m_BeamEmitters[i]->SetEnable(i < m_Segments.size());
            m_BeamEmitters[i]->SetBeam(setup.Size);
            m_BeamEmitters[i]->PlayBeam();
        }
    }

    void DeSpawn() override
    {
        for (const eng::Handle<BeamEmitter>& emitter : m_BeamEmitters)
            emitter->SetEnable(false);
    }

    void FindSegmentsPath()
    {
        constexpr float Reach = 100, BeforeTheEdge = 0.1f; // world units
        eng::Ray ray{m_Setup.Position, object().forward()};
        for (Segment& segment : m_Segments) {
            const Edge edge = RequireEdge(ray, Reach);
            // It stops a little short of the edge, so that the next ray, which starts at this end,
            // doesn't begin on the wall that it has just met.
            segment = {ray.origin, edge.Point - ray.direction * BeforeTheEdge};
            ray = {segment.End, edge.Onward};
        }
        for (size_t i = 0; i < m_Segments.size(); ++i) {
            // The muzzle only shifts what is drawn of the first stretch; the stored segment, which
            // Strike sweeps, stays as it is.
            const Vec3 muzzle = i == 0 ? m_Setup.Glide.Start : Vec3(0);
            m_BeamEmitters[i]->SetBeam(m_Segments[i].Start + muzzle, m_Segments[i].End);
            // If it grew weak on stretch 1 at distance 4, stretch 0 is drawn strong, stretch 1
            // weak from 4 on, and stretch 2 weak from 0.
            m_BeamEmitters[i]->SetWeakFrom(!m_WeakFrom || i < m_WeakFrom->Segment ? std::nullopt
                    : i == m_WeakFrom->Segment ? std::optional(m_WeakFrom->Distance)
                                               : std::optional(0.f));
        }
    }

    void MoveProjectile(Vec3, Vec3, float) override { FindSegmentsPath(); } // walls may have moved

    void TargetCollisionDetection(Vec3, Vec3, float time) override
    {
        const PulseClock::State state = m_Pulses.Advance(time, [this] { Strike(); });
        if (state == PulseClock::State::GoesOn)
            return;
        const Vec3 end = m_Segments.back().End;
        EndOfLife(
            state == PulseClock::State::OverWithStrike ? EndEffect::Shown : EndEffect::Hidden, end, 0, end);
    }
    void HitTarget(std::span<const eng::Hit>, Vec3) override { }

    void Strike()
    {
        constexpr float Weak = 0.1f; // of its damage
        const int power = std::max(m_Setup.Penetration, 1);
        // With a power of 3 the shares are 4/3, 1, 2/3 and 1/3, and a tenth for everybody after.
        // This goes by the order of the hits, so they must come nearest first.
        int left = power + 1;
        m_WeakFrom.reset();
        for (size_t i = 0; i < m_Segments.size(); ++i) {
            const auto& [start, end] = m_Segments[i];
            const Vec3 direction = eng::normalise(end - start);
            std::array<eng::Hit, 64> hits;
            const int found = Sweep(start, direction, glm::distance(start, end), hits);
            StruckOnce struck; // where two stretches cross it strikes twice
            for (const eng::Hit& hit : std::span(hits).first(static_cast<size_t>(found))) {
                IEnemyTarget* target = GetEnemy(hit.collider);
                if (!target || !target->IsValidTarget() || !struck.Add(target->GetSpawnIndex()))
                    continue;
                const float share = left > 0 ? static_cast<float>(left) / static_cast<float>(power) : Weak;
                // Only a hit that succeeds uses up power. The count passes 0 once and then goes on
                // below it, so the place is noted a single time in each strike.
                if (HitEnemy(*target, hit.point, direction, share) && --left == 0)
                    m_WeakFrom = Place{i, hit.distance};
            }
        }
    }

    std::vector<Segment> m_Segments;
    PulseClock m_Pulses;
    std::optional<Place> m_WeakFrom; // after the last strike; none: it was strong to its end
};

} // namespace Corvane
