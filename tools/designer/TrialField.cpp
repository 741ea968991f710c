/*
 * Measures what a card is worth by fighting a battle of fixed length under repeatable conditions.
 * The constructor gives the player unlocked cards of one level, a set wall and some stages behind
 * him. Fight then equips a weapon, begins the battle, and pauses it while the wall is hurt, the
 * caller's Prepare runs and the crowd is placed. After that a steady aimer plays a fixed number of
 * frames, and Measure reads the figures before the field is closed. The shared random source is
 * seeded from the battle, so that fights with the same seed can be compared.
 */
#include "designer/TrialField.h"

#include "abilities/bonus/BonusAbilityService.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/units/UnitBase.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/run/BattleInformationService.h"
#include "battle/run/GameService.h"
#include "battle/run/MatchMakingService.h"
#include "cards/CardService.h"
#include "castle/campaign/CastleService.h"
#include "castle/wall/WallData.h"
#include "designer/Aimer.h"
#include "designer/GameData.h"
#include "designer/Means.h"
#include "engine/data/Random.h"
#include "engine/tasks/Time.h"
#include "inventory/items/UnitInventory.h"

namespace Corvane {

namespace {

constexpr int UnitLevel = 10; // opens all cards of a unit
constexpr int WallLevel = 4; // it has a weapon, and no shield yet
constexpr int BattleFrames = 20 * 30; // longer than any trap lives
constexpr double FieldLength = 50; // from the wall to where enemies come from
// Serves as a count and as an index: the constructor wins the stages at 0 to 5, and Fight plays
// the one at 6.
constexpr size_t Stage = 6; // of those that everybody reaches

} // namespace

TrialField::TrialField(uint32_t seed)
    : m_Field(seed)
{
    auto& cards = Service<CardService>();
    for (const UnitCardType kind : {UnitCardType::Weapon, UnitCardType::Hero, UnitCardType::Trap})
        for (const int uid : cards.GetCompleteCardList(kind, CardService::Unlocked::Any)) {
            // The service hands out its cards as const. They are changed directly here, so no
            // level has to be paid for.
            auto& card = const_cast<UnitInventoryItem&>(*cards.GetCard(uid));
            card.SetUnlocked(true);
            card.SetLevel(UnitLevel);
        }
    m_Field.Game.Context().UserData().Require<WallData>()->m_Levels.Wall = WallLevel;
    auto& castle = Service<CastleService>(); // some cards come later than the first battles
    for (const StageSettingId& stage : castle.GetMainCastleId()->Stages | std::views::take(Stage))
        castle.UpdateStageData(stage, 1, 60, StageDifficulty::Common);
}

TrialFigures TrialField::Fight(const Battle& battle)
{
    constexpr double PreparedAfter = 20; // seconds: whatever goes on by itself has then come equally far
    // Taken before the battle is begun, so the 20 seconds include its start. If everything took
    // longer than that, the wait ends at once.
    const double start = eng::sinceStart();
    Equip(battle.Weapon);
    eng::sharedRandom().seed(battle.Seed);
    const CastleSettingId castle = Service<CastleService>().GetMainCastleId();
    m_Field.Begin({.Castle = castle, .Stage = castle->Stages[Stage]});
    bool isPrepared = false;
    {
        // The pause lasts as long as this subscription, that is until the end of the block. Wall,
        // cards and crowd are thus in place before anybody moves.
        const eng::Subscription pause = Service<GameService>().PauseGame();
        HurtWall(battle.WallLost); // some cards are for that
        isPrepared = battle.Prepare();
        m_Field.Game.WaitUntil(
            [&] { return eng::sinceStart() > start + PreparedAfter; }, "the end of the preparation");
        // Prepare may have drawn numbers, and not equally many with and without a card. Seeding
        // again gives both fights the same draws from here on.
        eng::sharedRandom().seed(battle.Seed);
        SendCrowd();
    }
    // Read after HurtWall, so WallLost counts only what the battle itself takes.
    const int64_t wallBefore = Service<WallDefendedBase>().GetCurrentHealth();
    double siege = 0;
    Aimer player(Hand::Steady, Context(), battle.Seed);
    // If the preparation failed, no frame is played, but the figures are still taken and the field
    // is still closed.
    for (int frame = 0; frame < BattleFrames && isPrepared; ++frame) {
        player.OnFrame();
        m_Field.Game.Advance();
        // Adds up enemies times seconds: 3 enemies at the wall for 2 seconds make 6.
        siege += CountAtWall() * static_cast<double>(eng::frameTime());
    }
    TrialFigures figures = Measure(battle.Card, wallBefore);
    figures.Siege = siege;
    m_Field.End();
    return figures;
}

void TrialField::Equip(const UnitSettingId& weapon)
{
    auto& cards = Service<CardService>();
    cards.Equip(cards.GetCard(weapon)->ItemUID());
}

void TrialField::TakeCard(const BonusAbilitySettingId& card)
{
    WaitFor(Service<BonusAbilityService>().TakeCard(card));
}

/// All over the field, so that each weapon and trap finds somebody, and some reach the wall.
void TrialField::SendCrowd()
{
    struct Group {
        const char* Kind;
        int Count;
        float Nearest; // world units before the wall; the others stand behind
    };
    constexpr Group Groups[] = {{"Grunt", 5, 5}, {"Grunt", 14, 12}, {"Brute", 3, 15},
        {"Shield Bearer", 4, 20}, {"Archer", 3, 24}, {"Runner", 4, 30}};
    auto& agents = Service<AgentService>();
    for (const Group& group : Groups) {
        const auto kind = Named<EnemySettingId>(std::string("Enemies setting/Classes/") + group.Kind);
        // Spawning has to wait until the kind is allocated.
        m_Field.Game.WaitFor(agents.AllocateEnemy(kind));
        // Each group is spread evenly over a width of 14 around the middle, in up to four rows 2
        // units apart. The first 5 grunts stand at x = -5.6, -2.8, 0, 2.8 and 5.6, and at depths
        // 5, 7, 9, 11 and again 5.
        for (int i = 0; i < group.Count; ++i)
            agents.SpawnEnemy(kind,
                {-7 + 14 * (i + 0.5f) / static_cast<float>(group.Count), 0,
                    group.Nearest + 2 * static_cast<float>(i % 4)});
    }
}

/// Thick enough to stand until the end, but it has a hole.
void TrialField::HurtWall(double share)
{
    auto& wall = Service<WallDefendedBase>();
    const auto health = Named<AttributeSettingId>("AttributeSystem/Attributes/Max Health");
    // The new maximum and the reset come before the damage, so that the hole is a share of the
    // raised health. share is the part that is lost: 0.25 passes on 0.75.
    wall.AttackActionAgent().GetAttributeAgent().RegisterAttribute(*health, 20000);
    wall.AttackActionAgent().ResetAgent();
    m_Field.HurtWall(1 - share);
}

/// Without those who are held there: they strike nobody.
int TrialField::CountAtWall() const
{
    return static_cast<int>(std::ranges::count_if(
        Service<AgentService>().ActiveEnemies(), [](const eng::Handle<EnemyBase>& enemy) {
            // Handles can be empty and enemies can be dead or put back in the cache, so both are
            // ruled out before distance and speed are asked for.
            return enemy && !enemy->IsDeadOrInCache() && enemy->IsInDistanceToAttack()
                && enemy->MoveSpeedMultiplier() > 0;
        }));
}

TrialFigures TrialField::Measure(const BonusAbilitySetting* card, int64_t wallBefore) const
{
    TrialFigures figures{.Damage = DamageOfOwner(nullptr, Context()),
        .Own = DamageOfOwner(card, Context()),
        .WallHealth = Service<WallDefendedBase>().GetCurrentHealth(),
        .WallLost = wallBefore - Service<WallDefendedBase>().GetCurrentHealth(),
        .EnemyHealth = 0,
        .Kills = Service<BattleInformationService>().GetCombatTotals().EnemiesDefeated,
        .Way = 0,
        .Siege = 0};
    for (const eng::Handle<EnemyBase>& enemy : Service<AgentService>().ActiveEnemies())
        if (enemy && !enemy->IsDeadOrInCache()) {
            figures.EnemyHealth += enemy->GetCurrentHealth();
            // The way already covered, with the wall at z = 0: an enemy at z = 12 adds 38. Fallen
            // enemies add nothing, neither here nor to EnemyHealth.
            figures.Way += FieldLength - static_cast<double>(enemy->GetPosition().z);
        }
    // WallHealth also takes in the health of active units, while WallLost is about the wall alone,
    // so the one can't be worked out from the other.
    for (const eng::Handle<UnitBase>& unit : Service<AgentService>().SpawnedUnits())
        if (unit && unit->IsActive())
            figures.WallHealth += unit->GetCurrentHealth();
    return figures;
}

} // namespace Corvane
