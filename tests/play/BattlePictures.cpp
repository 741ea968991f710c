/*
 * Plays battles up to a chosen moment and takes a picture of each. The table at the end pairs the
 * name of a picture with a call that describes the battle as a Shot and hands over a function that
 * plays it. Draw turns the Shot into settings and belongings, begins the battle, lets the function
 * play and then takes the picture. The play functions build on each other: they keep the battle
 * going with repeated checks until a time, a wave or a result is reached, then tap their way to
 * the screen wanted.
 */
#include "Pictures.h"
#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/CardOffer.h"
#include "battle/TimberWall.h"
#include "battle/agents/enemies/BaseEnemySetting.h"
#include "battle/agents/units/WeaponUnit.h"
#include "cards/CardService.h"
#include "cards/CharacterService.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageSetting.h"
#include "castle/wall/WallSkinSetting.h"
#include "engine/app/Window.h"
#include "inventory/items/TokenSettings.h"

namespace Corvane {
namespace {

// The table names only the fields that differ from these defaults, so {} is a plain battle in the
// first stage. Designated initializers must follow the order of declaration, so moving a field
// here can break entries there.
struct Shot {
    const char* Stage = "01 Wheat Fields";
    bool OnlyBoss = false; // with his wave
    bool HasShield = false;
    const char* Character = nullptr; // who leads; none: the commander
    int Quality = 2; // 0: as weak devices draw it
    bool HasTimberWall = false; // with snares
    bool IsLate = false; // in the game: with a wall that shoots, and everybody else who can be had
    int Won = 0; // stages
    bool IsHard = false;
};
// Draw compares the pointer, not the text, so a shot gets the extra heroes and health by naming
// this constant.
constexpr const char* Mixed = "05 Scarecrow Row"; // many kinds of enemies
constexpr const char* Hard = "04 Haystack Hill"; // for a player who has built nothing

void BuildUp(StagePlayer& player)
{
    auto& inventory = player.Service<IInventoryController>();
    const char* const Units[] = {"Burning Glass", "Lumberjack", "Kite Flyer", "Oil Pool", "Stone Sling"};
    for (const char* unit : Units)
        inventory.ClaimReward(
            {{ItemSettingsID(Named<UnitSettingId>("Items/Units/" + std::string(unit)).GetGuid()), 1}});
    player.OfferFirst({"Lumberjack", "Kite Flyer", "Oil Pool", "Archer", "Mage", "Spikes"});
    inventory.ClaimReward({{Named<ItemSettingsID>("Items/Currencies/Coins"), 100'000},
        {Named<ItemSettingsID>("Items/Currencies/Gems"), 10'000}});
    auto& wall = player.Service<WallSkinService>();
    constexpr int WithAllWeapons = 6;
    // Ends at level 6, or sooner if an upgrade is refused, so it cannot run for ever.
    while (wall.GetWallLevel() < WithAllWeapons && wall.UpgradeWall()) { }
}

bool BringsBoss(const EnemyWaveSetup& wave)
{
    bool found = false;
    for (const EnemyWaveBlockParallel& root : wave.Blocks)
        root.ForEachBlock([&](const EnemyWaveBlock& block) {
            // The callback cannot stop the walk, so the results are gathered with |= and a later
            // block without a boss does not undo an earlier find. A wave without enemies gives
            // false.
            for (const EnemyWaveBlockEnemyEntry& entry : block.Enemies)
                found |= entry.Type->Class == EnemyClass::Boss;
        });
    return found;
}

/// Plays until the moment that the picture is to show.
void Draw(const std::filesystem::path& file, const Shot& shot, void (*play)(StagePlayer& player))
{
    StagePlayer player;
    if (shot.Won > 0)
        player.HasWon(shot.Won);
    player.Stage = StageNamed(shot.Stage);
    if (shot.Stage == Mixed)
        player.OfferFirst({"Archer", "Mage", "Priest"});
    // The wall is made stronger through its skin. Attributes are appended and replace nothing, so
    // a shot that is both Mixed and IsLate would carry two entries for Max Health, 3000 and 20000.
    auto& attributes
        = Change(Named<WallSkinSettingsId>("Castle Wall/Wall/Wall Skins/Stone")).AttributeData.Attributes;
    const auto addAttribute = [&](const char* name, double value) {
        attributes.push_back({Named<AttributeSettingId>(name), value});
    };
    if (shot.HasShield)
        addAttribute("AttributeSystem/Attributes/Max Shield", 75);
    if (shot.Stage == Mixed) // whoever gets there has built
        addAttribute("AttributeSystem/Attributes/Max Health", 3000);
    if (shot.OnlyBoss) {
        // Throws out the waves without a boss and lets the first one left come at 1, instead of at
        // its place late in the stage. The stage must have such a wave, as front() needs one.
        auto& waves = Change(player.Stage->SpawnPreset).Waves;
        std::erase_if(waves, std::not_fn(BringsBoss));
        waves.front().SpawnTime = 1;
    }
    if (shot.Character) {
        const auto leader
            = Named<CharacterSettingId>(std::string("Items/CharacterCollection/") + shot.Character);
        player.Service<IInventoryController>().ClaimReward({{ItemSettingsID(leader.GetGuid())}});
        player.Service<CharacterService>().EquipCharacter(leader);
    }
    if (shot.IsLate) {
        BuildUp(player);
        addAttribute("AttributeSystem/Attributes/Max Health", 20'000);
    }
    if (shot.HasTimberWall)
        DefendWithTimber(player);
    if (shot.IsHard) {
        player.Service<CastleService>().SetDifficulty(StageDifficulty::Epic);
        Change(player.Stage).RollBonusSetup.Type = RollRulesType::PresetCounts;
        Change(player.Stage).RollBonusSetup.m_Presets = {0}; // cards come before anybody else
    }
    // Stage, waves, wall and leader are all settled by now, so the battle begins with them.
    player.Begin();
    play(player);
    // Set after playing, so it decides how the picture is drawn and not which moment is reached.
    // Each call sets it, so a weak picture does not make the following ones weak.
    eng::Window::setQuality(shot.Quality);
    player.TakePicture(file);
}

void PlayFor(StagePlayer& player, double seconds)
{
    // Counts in game time: begun at 10, a call for 44 seconds ends at the first check at or after
    // 54. Screens are answered and the weapon is aimed at each check, so the battle does not wait
    // for a player.
    const double end = eng::gameTime() + seconds;
    player.WaitUntil(
        [&] {
            player.AnswerScreens();
            player.Aim();
            return eng::gameTime() >= end;
        },
        "the moment", 600);
}

void Fight(StagePlayer& player)
{
    // Several pictures of the fight, the damage and the cards start from this moment, so another
    // number moves them all.
    PlayFor(player, 44);
}

void FightLong(StagePlayer& player)
{
    PlayFor(player, 66);
}

void AimByFinger(StagePlayer& player)
{
    PlayFor(player, 9);
    player.Hold({760, 1180});
    player.Wait(0.4);
}

void Evening(StagePlayer& player)
{
    player.WaitUntil(
        [&] {
            player.AnswerScreens();
            player.Aim();
            // Asks for exactly the third wave, so a check has to fall within it. The 8 seconds
            // after it give its enemies time to come.
            return player.Run().GetWaveNumber() == 3;
        },
        "a late wave", 600);
    PlayFor(player, 8);
}

/// Nobody who just began would live long enough to see him.
void DrawBoss(const std::filesystem::path& file, double seconds)
{
    // Draw takes a plain function pointer, and a lambda that captures does not turn into one. A
    // static can be read without a capture, so the seconds travel this way and must be set before
    // Draw is called.
    static double s_Seconds;
    s_Seconds = seconds;
    Draw(file, {.Stage = "10 Raiders Camp", .OnlyBoss = true},
        [](StagePlayer& player) { PlayFor(player, s_Seconds); });
}

void Hurt(StagePlayer& player)
{
    player.WaitUntil(
        [&] {
            player.AnswerScreens();
            // Aim is not called here: the weapon is turned back to the same 70 at each check,
            // until the wall falls below 0.6. There may be no weapon yet, hence the test.
            if (player.Weapon())
                player.Weapon()->AimManually(70);
            return player.WallHealth() < 0.6f;
        },
        "a hurt wall", 600);
}

void Result(StagePlayer& player, bool win)
{
    // Waits for one result only; the other one does not end the wait, so the stage must suit it.
    // To lose, the weapon is held at 70. To win, it is left alone and only the cards are chosen.
    player.WaitUntil(
        [&] {
            if (player.Scenery() == "CardChoice")
                player.ChooseCard();
            if (!win && player.Weapon())
                player.Weapon()->AimManually(70);
            return player.Scenery() == (win ? "Win" : "Lose");
        },
        "the result", 600);
    player.Wait(4);
}
void Win(StagePlayer& player)
{
    Result(player, true);
}
void DoubleLoot(StagePlayer& player)
{
    Win(player);
    player.Tap("Offer");
    player.Wait(0.6);
    player.Tap("Pay");
    player.Wait(6);
}
void Lose(StagePlayer& player)
{
    Result(player, false);
}

/// By somebody who aimed well, and has spent his coins.
void LoseWithAGoodAim(StagePlayer& player)
{
    // Unlike Lose, this aims at each check, so the defeat has to come from the stage and not from
    // a weapon held still.
    player.WaitUntil(
        [&] {
            if (player.IsChoosing())
                player.ChooseCard();
            player.Aim();
            return player.Scenery() == "Lose";
        },
        "the defeat", 600);
    player.Wait(4);
}

void AskWhoCame(StagePlayer& player)
{
    Lose(player);
    player.Tap("Stage info");
    player.Wait(1);
}

/// By somebody who took no heroes, and has a better weapon at home.
void LoseWithTheWrongWeapon(StagePlayer& player)
{
    // Each card is waited for before the next is taken, and all this happens before Lose, so the
    // result screen finds the cards and the unlocked weapon in place.
    for (const char* card : {"Skewer", "Heavy Bolts"})
        player.WaitFor(player.InBattle<BonusAbilityService>().TakeCard(CardNamed(card)));
    // The cast is dereferenced at once, so the named token must really be a
    // UnitCardUnlockTokenSetting.
    player.Service<CardService>().UseUnlockToken(
        *dynamic_cast<const UnitCardUnlockTokenSetting*>(
            Named<ItemSettingsID>("Items/Tokens/Bombard Token").GetSettings()),
        1);
    Lose(player);
}

void GoAndImprove(StagePlayer& player)
{
    Lose(player);
    player.Tap("Improve");
    player.Wait(4);
}

void Pause(StagePlayer& player)
{
    PlayFor(player, 12);
    player.Tap("Pause");
    player.Wait(0.6);
}

void WantMoreSpeed(StagePlayer& player)
{
    PlayFor(player, 5);
    for (int tap = 0; tap < 2; ++tap) {
        player.Tap("Speed");
        player.Wait(0.6);
    }
}

void Choose(StagePlayer& player)
{
    // Does not answer screens as PlayFor does, or the choice would be gone before the picture. The
    // tap is meant to show one card touched.
    player.WaitUntil([&] { return player.IsChoosing(); }, "the first cards");
    player.Wait(1.5);
    player.Tap("Offered card");
    player.Wait(0.5);
}

/// With the range of the hero whom the player touches.
void TouchHero(StagePlayer& player)
{
    Fight(player);
    player.Tap("Place");
    player.Wait(0.4);
}

void LookAtDamage(StagePlayer& player)
{
    Fight(player);
    player.Tap("Pause");
    player.Wait(0.6);
    player.Tap("Details");
    player.Wait(0.6);
}

/// After a battle with many cards: most have made one fighter better, others all of them.
void LookAtDamageWithCards(StagePlayer& player)
{
    const char* const Cards[] = {"Archer", "Mage", "Priest", "Heavy Bolts", "Split Bolt", "Skewer",
        "Fire Tips", "Frost Tips", "Ricochet", "Siege Bolts", "Greased Winch", "Second Crank", "Twin Bolt",
        "Sharp Arrows", "Wide Blaze", "Wildfire", "Hot Temper", "War Song", "War Song", "Drums", "Last Stand",
        "Bad Omens", "Blunt Blades", "Masons", "Thorn Hedge"};
    // War Song stands in the list twice and is taken twice, so the damage screen also meets a
    // repeated card.
    for (const char* card : Cards)
        player.WaitFor(player.InBattle<BonusAbilityService>().TakeCard(CardNamed(card)));
    Win(player);
    player.Tap("Details");
    player.Wait(0.6);
}

void LookAtUnitCards(StagePlayer& player)
{
    Fight(player);
    player.Tap("Pause");
    player.Wait(0.6);
    player.Tap("Cards");
    player.Wait(0.6);
    player.Tap("Unit");
    player.Wait(0.3);
}

void Leave(StagePlayer& player)
{
    Pause(player);
    player.Tap("Leave");
    player.Wait(4);
}

// Entries may share a play function and differ in the Shot alone, as play-fight and
// play-fight-weak do, or share the battle and differ in time, as the boss does after 5 and 16
// seconds. Functions written in place must capture nothing but may take auto&, since Draw fixes
// the type.
const pictures::Moments All{
    {"play-start", [](auto& file) { Draw(file, {}, [](StagePlayer& player) { player.Wait(1.2); }); }},
    {"play-new-enemy", [](auto& file) { Draw(file, {}, [](StagePlayer& player) { player.Wait(5); }); }},
    {"play-fight", [](auto& file) { Draw(file, {.Stage = Mixed}, Fight); }},
    {"play-fight-weak", [](auto& file) { Draw(file, {.Stage = Mixed, .Quality = 0}, Fight); }},
    {"play-aim", [](auto& file) { Draw(file, {.Stage = Mixed}, AimByFinger); }},
    {"play-evening", [](auto& file) { Draw(file, {.Stage = Mixed}, Evening); }},
    {"play-hurt", [](auto& file) { Draw(file, {.Stage = Mixed}, Hurt); }},
    {"play-shield",
        [](auto& file) { Draw(file, {.HasShield = true}, [](auto& player) { player.Wait(2); }); }},
    {"play-knight",
        [](auto& file) { Draw(file, {.Character = "Knight"}, [](auto& player) { player.Wait(1.2); }); }},
    {"play-sister",
        [](auto& file) { Draw(file, {.Character = "Sister"}, [](auto& player) { player.Wait(1.2); }); }},
    {"play-snares",
        [](auto& file) { Draw(file, {.HasTimberWall = true}, [](auto& player) { player.Wait(3); }); }},
    {"play-win-timber", [](auto& file) { Draw(file, {.HasTimberWall = true}, Win); }},
    {"play-boss-warning", [](auto& file) { DrawBoss(file, 5); }},
    {"play-boss", [](auto& file) { DrawBoss(file, 16); }},
    {"play-late", [](auto& file) { Draw(file, {.Stage = "16 Charcoal Fires", .IsLate = true}, FightLong); }},
    {"play-touch", [](auto& file) { Draw(file, {.Stage = Mixed}, TouchHero); }},
    {"play-damage", [](auto& file) { Draw(file, {.Stage = Mixed}, LookAtDamage); }},
    {"play-damage-cards", [](auto& file) { Draw(file, {.Stage = Mixed}, LookAtDamageWithCards); }},
    {"play-unit-cards", [](auto& file) { Draw(file, {.Stage = Mixed}, LookAtUnitCards); }},
    {"play-faster", [](auto& file) { Draw(file, {.Stage = "11 Forest Gate", .Won = 11}, WantMoreSpeed); }},
    {"play-pause", [](auto& file) { Draw(file, {}, Pause); }},
    {"play-pause-crowd", [](auto& file) { Draw(file, {.Stage = "12 Mushroom Wood"}, Pause); }},
    {"play-cards-crowd",
        [](auto& file) { Draw(file, {.Stage = "25 Fallen Temple", .IsLate = true}, Choose); }},
    {"play-cards-clock", [](auto& file) { Draw(file, {.IsHard = true}, Choose); }},
    {"play-win", [](auto& file) { Draw(file, {}, Win); }},
    {"play-win-scratched",
        [](auto& file) {
            Draw(file, {}, [](StagePlayer& player) {
                // Comes before Win, so that the battle is won with a wall already damaged.
                player.HurtWall(0.1);
                Win(player);
            });
        }},
    {"play-win-double", [](auto& file) { Draw(file, {}, DoubleLoot); }},
    {"play-lose", [](auto& file) { Draw(file, {.Stage = Hard}, Lose); }},
    {"play-lose-weapon", [](auto& file) { Draw(file, {.Stage = Hard}, LoseWithTheWrongWeapon); }},
    {"play-lose-enemy", [](auto& file) { Draw(file, {.Stage = "12 Mushroom Wood"}, LoseWithAGoodAim); }},
    {"play-lose-boss", [](auto& file) { Draw(file, {.Stage = "10 Raiders Camp", .OnlyBoss = true}, Lose); }},
    {"play-lose-info", [](auto& file) { Draw(file, {.Stage = Hard}, AskWhoCame); }},
    {"play-lose-improve", [](auto& file) { Draw(file, {.Stage = Hard}, GoAndImprove); }},
    {"play-left", [](auto& file) { Draw(file, {}, Leave); }},
};

} // namespace
} // namespace Corvane
