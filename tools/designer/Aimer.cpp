#include "designer/Aimer.h"

#include "battle/agents/AgentService.h"
#include "battle/agents/attacks/VolleyGeometry.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/units/WeaponUnit.h"
#include "battle/run/spawning/UnitSpawnService.h"
#include "engine/tasks/Time.h"

namespace Corvane {

using eng::Vec3;

namespace {

float YawOf(Vec3 way)
{
    return eng::toDegrees(std::atan2(way.x, way.z));
}

Vec3 PlaceOfHit(const WeaponUnit& weapon, const EnemyBase& enemy)
{
    return VolleyGeometry::PredictedTargetHitPosition(
        weapon.GetFirePosition(), enemy.GetPosition(), enemy.GetVelocity(), weapon.Figures().Speed);
}

} // namespace

Aimer::Aimer(Hand hand, IContext& field, uint32_t seed)
    : m_Hand(hand)
    , m_Field(field)
    , m_Random(seed)
{
}

void Aimer::OnFrame()
{
    auto* weapon = dynamic_cast<WeaponUnit*>(m_Field.Service<UnitSpawnService>().GetMainWeapon());
    if (m_Hand == Hand::Still || !weapon || !weapon->IsActive() || eng::frameTime() <= 0)
        return;
    m_TimeLeft -= eng::frameTime();
    if (m_TimeLeft <= 0)
        LookAgain(*weapon);
    if (m_IsDown)
        weapon->AimManually(m_Yaw, m_Distance);
}

std::vector<const EnemyBase*> Aimer::InReach(const WeaponUnit& weapon) const
{
    std::vector<const EnemyBase*> enemies;
    for (const eng::Handle<EnemyBase>& enemy : m_Field.Service<AgentService>().ActiveEnemies())
        if (enemy && !enemy->IsDeadOrInCache()
            && glm::distance(enemy->GetPosition(), weapon.GetPosition()) < weapon.Figures().AttackRadiusMax)
            enemies.push_back(enemy.get());
    return enemies;
}

void Aimer::LookAgain(const WeaponUnit& weapon)
{
    const std::vector<const EnemyBase*> enemies = InReach(weapon);
    const bool isClumsy = m_Hand == Hand::Clumsy;
    m_TimeLeft = isClumsy ? m_Random.range(0.5f, 1.f) : 0.25f;
    m_IsDown = !enemies.empty() && !(isClumsy && m_Random.share() < 0.2); // he looks where to go next
    if (!m_IsDown)
        return;
    const Vec3 from = weapon.GetFirePosition();
    if (isClumsy) { // at the nearest, where it is now, and beside it
        const auto nearest
            = std::ranges::min(enemies, {}, [](const EnemyBase* e) { return e->GetPosition().z; });
        const Vec3 way = nearest->GetPosition() + Vec3(m_Random.range(-2.f, 2.f), 0, 0) - from;
        m_Yaw = YawOf(way);
        m_Distance = glm::length(way);
        return;
    }
    // Where most stand behind each other; the nearer ones count more.
    float best = 0;
    for (const EnemyBase* enemy : enemies) {
        const Vec3 place = PlaceOfHit(weapon, *enemy) - from;
        const float yaw = YawOf(place);
        const float angle = eng::toRadians(yaw);
        float worth = 0;
        int hits = 0;
        for (const EnemyBase* other : enemies) {
            const Vec3 way = PlaceOfHit(weapon, *other) - from;
            const float aside = std::abs(way.x * std::cos(angle) - way.z * std::sin(angle));
            if (aside < 0.7f && hits++ <= weapon.Figures().Penetration)
                worth += 1 + 20 / (5 + way.z);
        }
        if (worth > best) {
            best = worth;
            m_Yaw = yaw + m_Random.range(-1.f, 1.f);
            m_Distance = glm::length(place);
        }
    }
}

} // namespace Corvane
