#include "abilities/bonus/BonusAbilityRollData.h"
#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/CardOffer.h"
#include "abilities/bonus/ConditionBonusAbilityTier.h"
#include "abilities/bonus/ICardForecast.h"
#include "abilities/bonus/RollBehaviour.h"
#include "abilities/bonus/screens/SpawnedCardsWidget.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/attacks/AttackSequence.h"
#include "battle/agents/enemies/BaseEnemySetting.h"
#include "battle/agents/units/UnitBase.h"
#include "battle/run/StagePlayer.h"
#include "battle/run/spawning/EnemySpawnService.h"
#include "cards/CardData.h"
#include "cards/ICardService.h"
#include "cards/estimates/DamageASecond.h"
#include "cards/estimates/SideStrength.h"
#include "castle/campaign/CastleService.h"
#include "castle/wall/WallData.h"
#include "device/IDebugService.h"
#include "engine/app/App.h"
#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/ScrollView.h"
#include "inventory/IInventoryController.h"
#include "inventory/items/UnitInventory.h"
#include "shop/IPurchaseService.h"
#include "shop/ShopProductSettings.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenView.h"

namespace Corvane {
namespace {

float SecondsBetweenShots(const AgentService& agents)
{
    const auto seconds = Named<AttributeSettingId>("AttributeSystem/Attributes/Metal Cooldown");
    return static_cast<float>(
        agents.SpawnedUnits().front()->AttackActionAgent().GetAgentAttributePower(seconds));
}

double DamageOf(StagePlayer& player, const char* unit)
{
    return GetDamageASecond(player.Context(),
        *player.Service<ICardService>().GetCard(Named<UnitSettingId>(std::string("Items/Units/") + unit)));
}

double FigureIn(const std::string& text)
{
    return std::stod(text.substr(text.find_first_of("0123456789")));
}

TEST(Cards, BringHeroesAndMakeTheWeaponFaster)
{
    StagePlayer player;
    player.OfferFirst({"Archer", "Greased Winch"});
    player.Begin();
    player.WaitUntil([&] { return player.IsChoosing(); }, "the first choice");
    const int left = player.Run().GetEnemiesLeft();
    player.Wait(5);
    EXPECT_EQ(player.Run().GetEnemiesLeft(), left) << "the battle must stand";

    const auto& agents = player.InBattle<AgentService>();
    player.ChooseCard();
    player.WaitUntil([&] { return agents.IsUnitSpawned(Named<UnitSettingId>("Items/Units/Archer")); },
        "the archer on the wall");
    player.WaitUntil(
        [&] { return agents.SpawnedUnits().back()->AttackActionAgent().Attacks().GetCurrentTarget(); },
        "her first shot");
    const float before = SecondsBetweenShots(agents);
    player.WaitUntil([&] { return player.IsChoosing(); }, "the second choice");
    player.ChooseCard();
    player.Wait(1);
    EXPECT_NEAR(SecondsBetweenShots(agents), before * 0.82f, 1e-4f);
    ConditionBonusAbilityTier tier;
    tier.m_Unit = Named<ItemSettingsID>("Items/Units/Ballista");
    EXPECT_TRUE(tier.Holds(player.Context())) << "commands ask from outside of the battle";

    player.PlayToTheEnd();
    player.BackAtTheHub();
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

TEST(Cards, ComeWhenADeveloperTypesTheirName)
{
    StagePlayer player;
    player.Begin();
    player.Service<IDebugService>().ShowScreen();
    player.Wait(0.1);
    eng::Input::current().feedText("card Archer");
    player.Wait(0.1);
    eng::Input::current().feedKey(eng::Key::Enter, true);
    const auto& agents = player.InBattle<AgentService>();
    player.WaitUntil([&] { return agents.IsUnitSpawned(Named<UnitSettingId>("Items/Units/Archer")); },
        "the archer on the wall");
}

TEST(Cards, TellWhatTheyDoBeforeOneIsTaken)
{
    StagePlayer player;
    player.OfferFirst({"Archer"});
    player.Begin();
    player.WaitUntil([&] { return player.IsChoosing(); }, "the choice");
    player.Wait(1);
    const eng::Vec2 card = player.PixelOf("Offered card");
    player.Hold(player.PixelOf("Look at the field"));
    player.Wait(0.5);
    EXPECT_EQ(eng::Canvases::current().topmost(card).element->object().name(), "CardChoice")
        << "the cards are out of the way";
    player.LetGo();
    player.Wait(0.5);
    EXPECT_NE(eng::Canvases::current().topmost(card).element->object().name(), "CardChoice");
    player.Tap("Look at the field");
    player.Wait(2);
    EXPECT_EQ(eng::Canvases::current().topmost(card).element->object().name(), "CardChoice")
        << "a tap is enough, until the next one";
    player.Tap(card);
    player.Tap(card); // before it can be seen again
    player.Wait(0.04);
    player.Tap(card); // and when it has just come back
    player.Wait(0.5);
    EXPECT_FALSE(player.Sees("Details")) << "it has chosen nothing";
    player.Tap("Offered card");
    player.Wait(0.5);
    const auto& archer = *player.Service<ICardService>().GetCard(Named<UnitSettingId>("Items/Units/Archer"));
    const double damage = GetDamageASecond(player.Context(), archer);
    const std::string promise = player.InBattle<ICardForecast>().Describe(*CardNamed("Archer"));
    EXPECT_TRUE(player.Sees(promise));
    const double promised = std::stod(promise.substr(promise.find_first_of("0123456789")));
    EXPECT_GT(promised, 0.1 * damage);
    EXPECT_LT(promised, 0.5 * damage) << "so few enemies come here that she does 10 a second";
    player.Tap("Details");
    player.WaitUntil([&] { return player.Scenery() == "CardDetails"; }, "the card's details");
    player.Wait(1);
    EXPECT_FALSE(player.Sees(eng::format("{0:0.#} damage a second", damage)))
        << "it isn't what she does here";
    player.Tap("Close");
    player.WaitUntil([&] { return player.Scenery() == "CardChoice"; }, "the way back");
    player.Wait(0.5);
    player.Tap("Cards of this run"); // the row of what the run has taken
    player.WaitUntil([&] { return player.Scenery() == "CardsOfRun"; }, "all cards of the run");
    player.Wait(1);
    player.Tap("Close");
    player.WaitUntil([&] { return player.Scenery() == "CardChoice"; }, "the way back");
    player.Wait(0.5);
    player.Tap("Take");
    player.WaitUntil([&] { return !player.IsChoosing(); }, "the end of the choice");
    player.PlayToTheEnd();
    player.BackAtTheHub();
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

TEST(Cards, LeaveNothingToChanceWhileThePlayerIsAway)
{
    StagePlayer player;
    player.Service<CastleService>().SetDifficulty(StageDifficulty::Epic);
    player.OfferFirst({"Archer"});
    Change(player.Stage).RollBonusSetup.Type = RollRulesType::PresetCounts;
    Change(player.Stage).RollBonusSetup.m_Presets = {0}; // before anybody comes
    player.Begin();
    player.WaitUntil([&] { return player.IsChoosing(); }, "the choice");
    player.Wait(0.1);
    EXPECT_TRUE(player.Sees("Random card in 15 s"));
    player.Tap("Offered card"); // it is still turning
    player.Wait(0.6);
    EXPECT_TRUE(player.Sees("Details")) << "it is chosen";
    eng::App::current().setPaused(true);
    player.Wait(30);
    EXPECT_TRUE(player.IsChoosing());
    eng::App::current().setPaused(false);
    player.Wait(13);
    EXPECT_TRUE(player.IsChoosing());
    player.WaitUntil([&] { return !player.IsChoosing(); }, "the end of the time", 5);
    player.Wait(1);
    EXPECT_TRUE(player.InBattle<BonusAbilityService>().IsBonusAbilityActive(CardNamed("Archer")));
}

TEST(Cards, PromiseWhatComesOfThem)
{
    StagePlayer player;
    player.Context().UserData().Require<WallData>()->m_Levels.Wall = 4; // it shoots
    player.Stage = StageNamed("05 Scarecrow Row"); // has work for everybody
    player.SetStrength(10.6, 1.1);
    player.Begin();
    const auto& forecast = player.InBattle<ICardForecast>();
    EXPECT_EQ(forecast.Describe(*CardNamed("Mine")), "Mine: enough for common enemies without a shield")
        << "it could do ten times as much";
    EXPECT_EQ(forecast.Describe(*CardNamed("Dry Powder")), "The more the wall shoots, the more it helps");
    const std::string omens = forecast.Describe(*CardNamed("Bad Omens"));
    EXPECT_TRUE(omens.starts_with("Like about ")) << omens;
    EXPECT_GT(FigureIn(omens), 0);

    const std::string archer = forecast.Describe(*CardNamed("Archer"));
    EXPECT_TRUE(archer.starts_with("Archer: about ")) << archer;
    EXPECT_LE(FigureIn(archer), DamageOf(player, "Archer")) << "her last hit is more than an enemy has left";
    EXPECT_GT(FigureIn(archer), 0.7 * DamageOf(player, "Archer"));
    player.WaitUntil([&] { return player.IsChoosing(); }, "the first choice");
    EXPECT_EQ(forecast.Describe(*CardNamed("Archer")), archer) << "however many are still to come";

    const double bolts = FigureIn(forecast.Describe(*CardNamed("Heavy Bolts")));
    const double ballista = DamageOf(player, "Ballista");
    const auto take = [&](const char* card) {
        player.WaitFor(player.InBattle<BonusAbilityService>().TakeCard(CardNamed(card)));
    };
    take("Heavy Bolts");
    const double gain = DamageOf(player, "Ballista") - ballista;
    EXPECT_GT(bolts, gain) << "by the same measure, but with the player's aim";
    EXPECT_LT(bolts, 1.6 * gain);

    take("Frost Tips");
    const double once = DamageOf(player, "Ballista");
    take("Second Crank");
    EXPECT_NEAR(DamageOf(player, "Ballista"), 2 * once, 0.01)
        << "bolts burst once each, however many there are";

    const auto wallShots = [&] { return SideStrength::Measure(player.Context()).WallShots; };
    take("Dry Powder");
    const double before = wallShots();
    const double left = forecast.GetEffects(*CardNamed("Dry Powder")).front().V;
    take("Dry Powder");
    EXPECT_NEAR(left, wallShots() / before - 1, 0.005);
}

TEST(Cards, PromiseLittleOfWhoWillFindFewLeft)
{
    StagePlayer player;
    player.Stage = StageNamed("05 Scarecrow Row");
    for (EnemyWaveSetup& wave : Change(player.Stage->SpawnPreset).Waves)
        wave.SpawnTime *= 4;
    const auto& ballista
        = *player.Service<ICardService>().GetCard(Named<UnitSettingId>("Items/Units/Ballista"));
    for (int level = 2; DamageOf(player, "Ballista") < 1000; ++level) // more than comes
        const_cast<UnitInventoryItem&>(ballista).SetLevel(level);
    player.Begin();
    const auto& forecast = player.InBattle<ICardForecast>();
    for (const char* hero : {"Archer", "Mage"})
        EXPECT_LT(FigureIn(forecast.Describe(*CardNamed(hero))), 0.5 * DamageOf(player, hero));
    EXPECT_EQ(forecast.Describe(*CardNamed("Mine")), "Few enemies live long enough for traps here");
    player.Run().GetMatchData()->WasAlreadyFinished = true;
    for (const char* card : {"Mage", "War Song", "Bad Omens"})
        EXPECT_EQ(forecast.Describe(*CardNamed(card)), "Your side is already strong enough here");
}

TEST(Cards, PromiseLessOfBlastsWhereABossComesLast)
{
    StagePlayer player;
    player.Stage = StageNamed("05 Scarecrow Row");
    player.Begin();
    const auto promiseOf = [&](const char* hero) {
        return FigureIn(player.InBattle<ICardForecast>().Describe(*CardNamed(hero)));
    };
    const double mage = promiseOf("Mage"), archer = promiseOf("Archer");
    auto& spawner = player.InBattle<EnemySpawnService>();
    player.WaitFor(spawner.AddEnemyToExtraSpawn(
        {Named<EnemySettingId>("Enemies setting/Classes/Warlord"), {}, 0, spawner.GetMaxWaveNumber() - 1}));
    EXPECT_LT(promiseOf("Mage") / mage, 0.9) << "nobody stands near him";
    EXPECT_LT(promiseOf("Mage") / mage, promiseOf("Archer") / archer) << "who shoots at one anyway";
}

TEST(Cards, OfferNoMoreCriticalsThanThereAreHits)
{
    StagePlayer player;
    player.Begin();
    const auto horseshoe = CardNamed("Lucky Horseshoe");
    auto& cards = player.InBattle<BonusAbilityService>();
    const auto isOffered = [&] {
        const BonusAbilities offered = cards.GetRollBehaviour()->OfferableCards();
        return std::ranges::find(offered, horseshoe) != offered.end();
    };
    for (const char* card :
        {"Weak Spot", "Weak Spot"}) // 32% each, and the 7% that the ballista and its leader bring
        player.WaitFor(cards.TakeCard(CardNamed(card)));
    EXPECT_NEAR(player.InBattle<ICardForecast>().GetEffects(*horseshoe).front().V, 0.29, 1e-6);
    EXPECT_TRUE(isOffered());
    player.WaitFor(cards.TakeCard(horseshoe));
    EXPECT_FALSE(isOffered()) << "a run may take two, but each hit is critical now";
}

TEST(Cards, CanBeLookedAtAfterTheBattle)
{
    StagePlayer player;
    player.Begin();
    player.Context().UserData().Require<CardData>()->SetBonusAbilityUpgradeTier(CardNamed("Heavy Bolts"), 2);
    for (const char* card : {"War Song", "Heavy Bolts", "War Song"})
        player.WaitFor(player.InBattle<BonusAbilityService>().TakeCard(CardNamed(card)));
    player.Wait(1);
    player.Tap("Pause");
    player.Wait(1);
    player.Tap("Leave");
    player.ComeTo("Lose");
    player.Wait(4);
    player.Tap("Details");
    player.ComeTo("BattleDetails");
    player.Wait(0.5);
    EXPECT_TRUE(player.Sees("Everybody"));
    const std::string deed = "\nIn this battle: <b>about 0 more damage</b>";
    EXPECT_TRUE(player.Sees("Bolts do <b>+42%</b> damage" + deed)) << "though the song leaves less of that";
    player.Tap("Your side does <b>+38%</b> damage" + deed);
    player.ComeTo("CardDetails");
    player.Wait(0.5);
    EXPECT_TRUE(player.Sees("Taken: 2 of 2"));
    EXPECT_EQ(player.Errors, "");
}

TEST(Cards, OfTheLastRowCanBeReadOnceItIsUnfolded)
{
    StagePlayer player;
    player.PlayWithoutCards();
    player.Begin();
    for (const char* card : {"Archer", "Sharp Arrows", "Mage", "Priest", "Heavy Bolts", "Skewer", "War Song",
             "Blunt Blades", "Open Gate"})
        player.WaitFor(player.InBattle<BonusAbilityService>().TakeCard(CardNamed(card)));
    player.Wait(1);
    player.Tap("Pause");
    player.ComeTo("ExitGameplay");
    player.Tap("Details");
    player.ComeTo("BattleDetails");
    auto* list = player.Service<ISceneryService>().GetTopScreen()->object().below<eng::ScrollView>();
    list->setNormalisedPosition({0, 0});
    player.Wait(0.1);
    eng::Vec2 lowest(0, FLT_MAX);
    for (const auto& [button, place] : player.FreeButtons())
        if (button->object().name() == "More cards" && place.y < lowest.y)
            lowest = place;
    const float before = list->content()->size().y;
    player.Tap(lowest);
    player.Wait(0.5);
    EXPECT_GT(list->content()->size().y, before) << "it is unfolded";
    EXPECT_NEAR(list->normalisedPosition().y, 0, 0.01f);
    EXPECT_EQ(player.Errors, "");
}

TEST(Cards, OfTheRunShowItsHeroesBeforeAllTraps)
{
    StagePlayer player;
    player.PlayWithoutCards();
    player.Begin();
    for (const char* card : {"War Song", "Spikes", "Mine", "Snare", "Oil Pool", "Palisade", "Scarecrow",
             "Hungry Flower", "Archer"})
        player.WaitFor(player.InBattle<BonusAbilityService>().TakeCard(CardNamed(card)));
    player.Run().OpenSceneryInGameplay(Named<ScenerySettingId>("Sceneries/CardsOfRun"));
    player.ComeTo("CardsOfRun");
    std::vector<SpawnCardWidget*> places;
    player.Service<ISceneryService>().GetTopScreen()->object().below(places);
    std::string shown;
    for (const SpawnCardWidget* place : places)
        shown += place->GetCard()->GetName() + ", ";
    EXPECT_EQ(shown, "Archer, Mine, Snare, Oil Pool, Palisade, Scarecrow, Hungry Flower, ")
        << "the oldest ones have no place";
}

TEST(Cards, ShowAWallThatWasScratchedAsLessThanWhole)
{
    StagePlayer player;
    player.Begin();
    player.HurtWall(0.004f);
    player.WaitUntil([&] { return player.IsChoosing(); }, "the choice");
    player.Wait(1);
    EXPECT_TRUE(player.Sees("99%"));
}

TEST(Cards, CanBeChangedForAVideoOrGemsAndTakenTogether)
{
    StagePlayer player;
    player.Service<IPurchaseService>().SetProductPriceTier(
        Named<ShopProductSettingsId>("Shop/Products/New Cards"), 3, eng::DateTime::max());
    player.Begin();
    player.HurtWall(0.4); // all at once are an offer to who is in need
    auto& items = player.Service<IInventoryController>();
    const auto gems = Named<ItemSettingsID>("Items/Currencies/Gems");
    items.ClaimReward({{gems, 1000}});
    const int before = items.GetItemsCountByID(gems);
    player.WaitUntil([&] { return player.IsChoosing(); }, "the choice");
    player.Wait(1);
    const auto& cards = player.InBattle<BonusAbilityService>();
    const BonusAbilities first = cards.GetRoll()->RolledItems;
    player.Tap("New cards");
    player.WaitUntil([&] { return player.Sees("Thanks"); }, "the end of the video");
    player.Tap("Thanks");
    player.Wait(2);
    BonusAbilities seen = first;
    const auto countOldOnes = [&] {
        const BonusAbilities& now = cards.GetRoll()->RolledItems;
        const auto old = std::ranges::count_if(now,
            [&](const BonusAbilitySettingId& card) { return std::ranges::find(seen, card) != seen.end(); });
        seen.insert(seen.end(), now.begin(), now.end());
        return old;
    };
    EXPECT_EQ(countOldOnes(), 0);
    EXPECT_EQ(items.GetItemsCountByID(gems), before);
    const auto pay = [&](const char* price) {
        player.Tap(price);
        player.WaitUntil([&] { return player.Scenery() == "BuyProduct"; }, "the question");
        player.Wait(0.5);
        player.Tap("Pay");
        player.Wait(1);
    };
    pay("New cards");
    EXPECT_EQ(countOldOnes(), 0);
    EXPECT_EQ(items.GetItemsCountByID(gems), before - 10);
    for (int i = 0; i < 2; ++i) // for 20 and 40; that's all
        pay("New cards");
    EXPECT_FALSE(player.Sees("New cards"));
    EXPECT_EQ(player.Run().GetMatchData()->DicesUsed, 4);

    const size_t taken = cards.GetRolledBonusAbilities().size();
    pay("Take all");
    player.WaitUntil([&] { return !player.IsChoosing(); }, "the end of the choice");
    player.Wait(1);
    EXPECT_EQ(cards.GetRolledBonusAbilities().size(), taken + 3);
    EXPECT_EQ(items.GetItemsCountByID(gems), before - 130);
    player.PlayToTheEnd();
    player.BackAtTheHub();
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

TEST(Cards, LieFaceDownAfterABossOfTheLastWaveToo)
{
    StagePlayer player;
    Change(player.Stage->SpawnPreset).Waves.resize(1); // all have come when the first one falls
    Change(player.Stage).RollBonusSetup.UnusedCountFromEnd = 0;
    auto& grunt = Change(Named<EnemySettingId>("Enemies setting/Classes/Grunt"));
    grunt.Class = EnemyClass::Boss;
    player.Begin();
    player.WaitUntil([&] { return player.IsChoosing(); }, "the boss' cards");
    EXPECT_EQ(player.Scenery(), "BossCardChoice");
    grunt.Class = EnemyClass::Basic;
    const auto& cards = player.InBattle<BonusAbilityService>();
    EXPECT_EQ(cards.GetRoll()->RolledItems.size(), 5u);
    const size_t taken = cards.GetRolledBonusAbilities().size();
    player.ChooseCard();
    player.Wait(1);
    EXPECT_EQ(cards.GetRolledBonusAbilities().size(), taken + 1);
    player.PlayToTheEnd();
    player.BackAtTheHub();
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

TEST(Cards, NeverHoldUpTheBattleWhenSomethingFails)
{
    struct Case {
        const char* Why;
        std::function<void()> Break;
    };
    const Case cases[] = {
        {"the picked hero has no body",
            [] {
                Change(Named<UnitSettingId>("Items/Units/Archer")).VisualTemplate
                    = eng::AssetAddress("templates/nowhere");
            }},
        {"the choice has no screen",
            [] {
                Change(Named<BonusRollBehaviourSettingId>("Gameplay/BonusRollBehaviours/Waves")).RollSceneryId
                    = {};
            }},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        StagePlayer player;
        player.OfferFirst({"Archer"});
        c.Break();
        player.Begin();
        player.PlayToTheEnd();
        player.BackAtTheHub();
        EXPECT_NE(player.Errors, "");
    }
}

} // namespace
} // namespace Corvane
