/*
 * Draws pictures of the card screens, each from a fresh player or range, so that no picture
 * depends on another. Choices over the hub go through Draw, and those in a battle through
 * DrawInBattle or DrawDetailsOf, which begin the battle and wait for its choice first. Taps then
 * bring the screen into the wanted state before the picture is taken. The table at the end gives
 * each drawing its name.
 */
#include "Pictures.h"
#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/CardOffer.h"
#include "battle/TestRange.h"
#include "battle/agents/attacks/AttackActionSetting.h"
#include "battle/run/StagePlayer.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

/// A choice as a run shows it, over the hub.
void Draw(const std::filesystem::path& file, const char* scenery, const std::vector<const char*>& cards,
    const std::vector<const char*>& taps)
{
    Player player;
    // This offer is a temporary and gone after this line, so the taps below can work only with
    // what the scenery has been given.
    CardOffer(player, cards).Show(scenery);
    for (const char* tap : taps) {
        player.Tap(tap);
        player.Wait(0.5);
    }
    player.TakePicture(file);
}

void DrawChoice(const std::filesystem::path& file)
{
    Draw(file, "CardChoice", {"Archer", "Split Bolt", "Wide Blaze"}, {"Split Bolt"});
}
void DrawOtherChoice(const std::filesystem::path& file)
{
    Draw(file, "CardChoice", {"Heavy Bolts", "Masons", "Second Crank"}, {});
}
void DrawCommonChoice(const std::filesystem::path& file)
{
    Draw(file, "CardChoice", {"Bad Omens", "War Song", "Sunrise"}, {});
}
void DrawBossChoice(const std::filesystem::path& file)
{
    Draw(file, "BossCardChoice", {"Mage", "Twin Bolt", "Last Stand", "Eagle Eye", "New Stones"}, {});
}
void DrawTurnedChoice(const std::filesystem::path& file)
{
    Draw(file, "BossCardChoice", {"Mage", "Twin Bolt", "Last Stand", "Eagle Eye", "New Stones"},
        {"Offered card"});
}
void DrawTreasure(const std::filesystem::path& file)
{
    Draw(file, "CardChoice", {"Burning Arrows", "Dragon Bolt", "Royal Volley"}, {"Royal Volley"});
}

// Takes the cards in the order of the list, each one finished before the next, and returns when
// the battle offers its own choice. A name that is listed twice is taken twice.
void BeginWith(StagePlayer& player, const std::vector<const char*>& cards)
{
    player.Begin();
    for (const char* card : cards)
        player.WaitFor(player.InBattle<BonusAbilityService>().TakeCard(CardNamed(card)));
    player.WaitUntil([&] { return player.IsChoosing(); }, "the choice");
}

/// In a battle that has taken some cards already.
void DrawInBattle(const std::filesystem::path& file, const std::vector<const char*>& taps)
{
    StagePlayer player;
    // Heavy Bolts and War Song come twice, so the pictures also have cards that were taken more
    // than once.
    BeginWith(player,
        {"Archer", "Heavy Bolts", "War Song", "Sharp Arrows", "Heavy Bolts", "Masons", "Mage", "War Song",
            "Skewer", "Fire Tips", "Frost Tips"});
    player.Wait(1);
    for (const char* tap : taps) {
        player.Tap(tap);
        player.Wait(0.7);
    }
    player.TakePicture(file);
}

void DrawRun(const std::filesystem::path& file)
{
    DrawInBattle(file, {"Offered card"});
}
void DrawNext(const std::filesystem::path& file)
{
    DrawInBattle(file, {});
}
void DrawDetails(const std::filesystem::path& file)
{
    DrawInBattle(file, {"Offered card", "Details"});
}
void DrawDetailsOf(const std::filesystem::path& file, const char* card)
{
    StagePlayer player;
    // Has to come before BeginWith, which starts the battle and waits until its choice is there.
    player.OfferFirst({card});
    BeginWith(player, {});
    player.Wait(1);
    for (const char* tap : {"Offered card", "Details"}) {
        player.Tap(tap);
        player.Wait(0.7);
    }
    player.TakePicture(file);
}
void DrawAllOfRun(const std::filesystem::path& file)
{
    DrawInBattle(file, {"Cards of this run"});
}

/// What some of them do on the field: bolts that burn, freeze and burst.
void DrawEffects(const std::filesystem::path& file)
{
    TestRange range;
    // Changes the setting itself, before the ballista is spawned: both sub attacks lose their
    // conditions and the first buff applies with a chance of 0.7, so no cards have to be taken for
    // the effects. The setting needs at least one buff for front().
    auto& setting = Change(Named<AttackActionSettingId>("Gameplay/Attack Actions/Ballista Bolt"));
    setting.EndSubAttack.ActivateCondition.reset();
    setting.KillSubAttack.ActivateCondition.reset();
    setting.m_Buffs.front().ApplyChance.V = 0.7;
    range.SpawnUnit("Ballista", {0, 4.2f, -0.5f});
    // Spreads twelve enemies without chance, so the picture has the same places each time. The
    // sideways places run from -6 to 6 without repeating, beginning with -6, 5, 3 and 1, and each
    // enemy stands 2 further away than the one before, from 9 to 31. Every third one is a Brute.
    for (int i = 0; i < 12; ++i)
        range.SpawnEnemy(i % 3 == 0 ? "Brute" : "Grunt", {i * 37 % 13 - 6, 0, 9 + i * 2});
    range.Advance(4);
    range.Game.TakePicture(file);
}

const pictures::Moments All{{"cards", DrawChoice}, {"cards-castle", DrawOtherChoice},
    {"cards-common", DrawCommonChoice}, {"cards-boss", DrawBossChoice},
    {"cards-boss-turned", DrawTurnedChoice}, {"cards-treasure", DrawTreasure}, {"cards-battle", DrawRun},
    {"cards-next", DrawNext}, {"cards-details", DrawDetails},
    {"cards-trap", [](auto& file) { DrawDetailsOf(file, "Mine"); }},
    {"cards-keyword", [](auto& file) { DrawDetailsOf(file, "Fire Tips"); }},
    {"cards-less", [](auto& file) { DrawDetailsOf(file, "War Song"); }}, {"cards-of-run", DrawAllOfRun},
    {"cards-effects", DrawEffects}};

} // namespace
} // namespace Corvane
