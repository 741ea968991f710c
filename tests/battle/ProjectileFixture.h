/*
 * Sets up a battle in which single shots hit dummies and the damage is read off their health. A
 * test makes its shots with AddShot, spawns the dummies with Place, fires with Shoot, lets time
 * pass with Advance and then compares DamageOfEach or HitsOfEach. Shots have to be made before
 * Place, which runs the first frames.
 */
#pragma once

#include "battle/BattleFixture.h"
#include "battle/agents/attacks/AttackSequence.h"

namespace Corvane {

/// Shots of the wall, at enemies who stand still and bear 1000 damage.
struct ProjectileFixture : BattleFixture {
    ProjectileFixture()
    {
        // The attributes declared below exist by the time this body runs. Here the battle learns
        // which of them stands for which figure.
        AttackActionSetupAttributes& figures = Common.ActionAttributes;
        figures.PenetrationAttributeId = Pierce;
        figures.BounceAttributeId = Bounce;
        figures.HitCountAttributeId = Hits;
        figures.HitIntervalAttributeId = HitInterval;
        Dummy.AttributeData.Attributes[1].V = 0; // its speed
        Dummy.AllocateCount = 8;
    }

    ProjectileAttackActionSetting& AddShot(std::initializer_list<ItemAttribute> figures)
    {
        ProjectileAttackActionSetting& attack
            = AddAttack(("Shot " + std::to_string(++m_Attacks)).c_str(), 10);
        // Appended behind the figures from AddAttack, so that those keep their places: Shoot
        // overwrites number 3, the speed.
        attack.m_Attributes.insert(attack.m_Attributes.end(), figures);
        return attack;
    }
    /// From the middle of the wall, forward or to a target.
    void Shoot(ProjectileAttackActionSetting& attack, float speed, int protectedEnemy = 0,
        std::optional<eng::Vec3> target = {})
    {
        constexpr eng::Vec3 From(0, 1, 0);
        attack.m_Attributes[3] = Of(ShotSpeed, static_cast<double>(speed));
        // The projectile has to be in its pool before the launch.
        Game.Run(Service<ProjectileManager>().AllocateProjectile(attack));
        GameAttackActionAgent& agent = Wall().AttackActionAgent();
        agent.InitAdditionalAttack(attack);
        AttackData data;
        data.ProtectedSpawnIndex = protectedEnemy;
        // Without a target the shot aims 1 unit ahead, at (0, 1, 1), and the empty target is
        // passed on as it is.
        const eng::Vec3 to = target.value_or(From + eng::Vec3(0, 0, 1));
        agent.Attacks().Launch(attack, data, {From, to - From, target, to});
    }

    std::vector<int> Place(std::initializer_list<float> distances)
    {
        for (const float z : distances)
            Dummies.push_back(&Spawn(Dummy, {0, 0, z}));
        Advance(0.1); // from then on they can be hit
        std::vector<int> indexes;
        // Covers all dummies so far, not just the new ones.
        for (const EnemyBase* dummy : Dummies)
            indexes.push_back(dummy->GetSpawnIndex());
        return indexes;
    }
    std::vector<int> DamageOfEach() const
    {
        std::vector<int> damage;
        for (const EnemyBase* dummy : Dummies)
            damage.push_back(static_cast<int>(1000 - dummy->GetCurrentHealth()));
        return damage;
    }
    std::vector<int> HitsOfEach() const
    {
        std::vector<int> hits = DamageOfEach();
        // Shots from AddShot do 10 a hit, so 30 damage count as 3 hits.
        for (int& hit : hits)
            hit /= 10;
        return hits;
    }
    static void AddEdge(eng::Vec3 position, eng::Vec3 size)
    {
        eng::Object& edge = eng::create("Edge");
        edge.setLayer(static_cast<int>(BattleLayer::Environment));
        edge.setPosition(position);
        edge.add<eng::BoxCollider>().size = size;
    }

    SetupAttributeSettings& Pierce = Game.Add<SetupAttributeSettings>("Pierce");
    SetupAttributeSettings& Bounce = Game.Add<SetupAttributeSettings>("Bounce");
    SetupAttributeSettings& Hits = Game.Add<SetupAttributeSettings>("Hits");
    SetupAttributeSettings& HitInterval = Game.Add<SetupAttributeSettings>("Hit Interval");
    BaseEnemySetting& Dummy = AddEnemy("Dummy", 1000);
    std::vector<EnemyBase*> Dummies;

private:
    int m_Attacks = 0;
};

} // namespace Corvane
