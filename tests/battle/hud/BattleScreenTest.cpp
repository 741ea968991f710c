/*
 * Plays whole battles through a StagePlayer and checks when the battle screen shows a thing and
 * when it holds it back: the boss warning, the wave bar and the panel of a hurt boss. Each test
 * raises its event on one of the battle's own services, lets game time pass, and then reads what
 * is on the screen. FindBossWarning hands two of them the group whose alpha they follow.
 */
#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/CardOffer.h"
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/run/StagePlayer.h"
#include "battle/run/spawning/EnemySpawnService.h"
#include "core/ui/AnimationHandler.h"
#include "engine/data/Preferences.h"
#include "engine/ui/Group.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenView.h"

namespace Corvane {
namespace {

// Searches below the topmost screen, so the battle has to be on top when this is called. The
// reference points into that screen: the first test keeps it while another scenery is open and
// reads it again after the return.
const eng::Group& FindBossWarning(const StagePlayer& player)
{
    std::vector<AnimationHandler*> announcements;
    player.Service<ISceneryService>().GetTopScreen()->object().below(announcements);
    return *(*std::ranges::find(announcements, "Boss warning", [](const AnimationHandler* one) {
        return one->object().name();
    }))->get<eng::Group>();
}

TEST(BattleScreen, IntroducesNothingTwiceToWhoComesBackFromAnotherPage)
{
    StagePlayer player;
    player.PlayWithoutCards();
    player.Begin();
    // The key ends in the GUID of the archer, so the count belongs to this unit alone.
    const std::string ranges
        = "UnitRangeAutoShowCounter_" + Named<UnitSettingId>("Items/Units/Archer").GetGuid().toText();
    player.WaitFor(player.InBattle<BonusAbilityService>().TakeCard(CardNamed("Archer")));
    // Telling the event by hand brings the warning without a boss on the field.
    player.InBattle<EnemySpawnService>().BossAnnounced.tell();
    player.Wait(0.6);
    EXPECT_EQ(eng::Preferences::current().integer(ranges), 1);
    const eng::Group& warning = FindBossWarning(player);
    EXPECT_GT(warning.alpha(), 0.9f);

    player.Run().OpenSceneryInGameplay(Named<ScenerySettingId>("Sceneries/Vip"));
    player.ComeTo("Vip");
    player.PressBack();
    player.ComeTo("Battle");
    EXPECT_EQ(warning.alpha(), 0) << "it doesn't stay in the way";
    EXPECT_EQ(eng::Preferences::current().integer(ranges), 1) << "the archer has stood there all the time";
    EXPECT_EQ(player.Errors, "");
}

TEST(BattleScreen, AnnouncesABossAfterTheCardsThatAreDue)
{
    StagePlayer player;
    player.Begin();
    player.Wait(1);
    const eng::Group& warning = FindBossWarning(player);
    auto& cards = player.InBattle<BonusAbilityService>();
    // The whole target count in one call makes a choice of cards due. It has to come before the
    // boss is announced, since the test is about which of the two waits.
    cards.EnemyDied(cards.GetTargetRollCurrencyCount());
    player.InBattle<EnemySpawnService>().BossAnnounced.tell();
    // Keeps the highest alpha of all polls, so a warning that came and went before the cards would
    // be noticed, too.
    float seen = 0;
    player.WaitUntil(
        [&] {
            seen = std::max(seen, warning.alpha());
            return player.IsChoosing();
        },
        "the cards");
    EXPECT_EQ(seen, 0) << "it would lie across whoever falls";
    player.ChooseCard();
    player.WaitUntil([&] { return warning.alpha() > 0.9f; }, "the warning");
}

TEST(BattleScreen, ShowsTheWavesUntilItShowsHowABossFares)
{
    StagePlayer player;
    player.Begin();
    player.Wait(1);
    auto& agents = player.InBattle<AgentService>();
    const auto king = Named<EnemySettingId>("Enemies setting/Classes/Winter King");
    player.WaitFor(agents.AllocateEnemy(king));
    EnemyBase& boss = *agents.SpawnEnemy(king, {0, 0, 47});
    player.Wait(0.5);
    EXPECT_TRUE(player.Sees("Waves > Bar")) << "his own would hide him";
    EXPECT_FALSE(player.Sees("Panel > Times"));
    // One point of health is enough: the first loss swaps the wave bar for the panel, while a boss
    // who merely stands there leaves the bar alone.
    boss.AttackActionAgent().DirectResourceEffect(
        SettingsManager::Get<GameplayCommonSetting>()->HealthResourceGroupId, -1);
    player.Wait(0.5);
    EXPECT_FALSE(player.Sees("Waves > Bar"));
    EXPECT_TRUE(player.Sees("Panel > Times")) << "whoever hits him wants to know what it took";
}

} // namespace
} // namespace Corvane
