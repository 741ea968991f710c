/*
 * Fires shots from the game's own settings on the test range and checks what they do. Shoot
 * readies an attack, sends out one enemy, fires at it and returns the health it has lost, so that
 * tests can compare figures. The wall and its attributes last for a whole test, so what is
 * registered there affects the later shots.
 */
#include "abilities/bonus/BonusAbilitySetting.h"
#include "battle/TestRange.h"
#include "battle/agents/attacks/AttackSequence.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/projectiles/ProjectileManager.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/effects/ParticleManager.h"
#include "cards/BaseUnitSetting.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

/// What shots do as designers have made them, to somebody who is alone and bears a lot.
struct ShotData : testing::Test {
    /// He is shot at after he has walked for so long. Answers what he has lost once the shot is over.
    int64_t Shoot(const char* shot, const char* enemy, eng::Vec3 from, double secondsOnHisWay)
    {
        const auto attack = Named<AttackActionSettingId>("Gameplay/Attack Actions/" + std::string(shot));
        auto& projectiles = Range.Service<ProjectileManager>();
        // The wall must know the attack, and its projectiles and particles must be loaded, before
        // the attack can start.
        Wall.InitAdditionalAttack(attack);
        Range.Game.WaitFor(projectiles.AllocateProjectile(attack));
        Range.Game.WaitFor(Range.Service<ParticleManager>().AllocateAttack(attack));

        Range.SpawnEnemy(enemy, from);
        // The enemy just spawned is the last one in the list.
        EnemyBase& target = *Range.Service<AgentService>().ActiveEnemies().back();
        AttributeAgent& attributes = target.AttackActionAgent().GetAttributeAgent();
        attributes.RegisterAttribute(*Attribute("Max Health"), 1000);
        // Fills the health up to the raised maximum, so that the loss below counts from full
        // health.
        attributes.Reset();
        Range.Advance(secondsOnHisWay);

        AttackData data;
        data.WantedTargetingPosition = data.FirePosition = {2.9f, 4.2f, -0.3f}; // as the wall's own weapons
        EXPECT_TRUE(Wall.Attacks().Attack(attack, data, m_Nobody));
        // Waits until no projectile is left, for 10 s at most.
        for (int second = 0; second < 10 && projectiles.Count() > 0; ++second)
            Range.Advance(1);
        const int64_t lost = target.GetMaxHealth() - target.GetCurrentHealth();
        // Takes the target off the field before the next call in the same test.
        target.Despawn();
        return lost;
    }
    static AttributeSettingId Attribute(const std::string& name)
    {
        return Named<AttributeSettingId>("AttributeSystem/Attributes/" + name);
    }

    TestRange Range;
    // Range must be declared before this, as the initialiser uses it.
    GameAttackActionAgent& Wall = Range.Service<WallDefendedBase>().AttackActionAgent();

private:
    EmptyAttackUnit m_Nobody;
};

TEST_F(ShotData, MortarsMeetThoseWhoRun)
{
    for (const float x : {-6.f, 0.f, 6.f})
        EXPECT_GT(Shoot("Mortar Stone", "Runner", {x, 0, 34}, 0.1), 10)
            << "the burst alone does less, at " << x;
}

TEST_F(ShotData, RestlessGhostsHurtWhomTheyCircle)
{
    constexpr double UntilHeStands = 3;
    const int64_t hunted = Shoot("Lantern Ghost", "Hiveling", {0, 0, 12}, UntilHeStands);
    // Stays on the wall from here on, so the shot without it has to come first.
    Wall.GetAttributeAgent().RegisterAttribute(*Attribute("Restless Ghosts"), 1);
    const int64_t circled = Shoot("Lantern Ghost", "Hiveling", {0, 0, 12}, UntilHeStands);
    EXPECT_GT(circled, hunted + 20) << "nobody is slimmer, and two more touches do 35";
}

TEST_F(ShotData, RepeatedShotsFlyOneAfterTheOther)
{
    int found = 0;
    for (const BonusAbilitySettingId& card :
        SettingsManager::Get<BonusAbilitySettingCollection>()->GetAllSettingIds()) {
        const ItemAttributes bonuses = card->GetShownAttributes(0);
        if (std::ranges::find(bonuses, Attribute("More Volleys"), &ItemAttribute::Sid) == bonuses.end())
            continue;
        ++found;
        const AttackActionSettingId& attack = card->GetUnit()->AttackActionId;
        Wall.InitAdditionalAttack(attack);
        EXPECT_GT(Wall.GetFigures(attack).FireAgainInterval, 0.1f)
            << card->GetName() << ": the second one would fly within the first";
    }
    // Without a matching card the loop would check nothing and still pass.
    EXPECT_GT(found, 0);
}

} // namespace
} // namespace Corvane
