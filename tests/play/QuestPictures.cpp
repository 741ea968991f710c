#include "Pictures.h"
#include "battle/BattleMessages.h"
#include "battle/agents/enemies/BaseEnemySetting.h"
#include "castle/campaign/CastleService.h"
#include "engine/text/Texts.h"
#include "inventory/IInventoryController.h"
#include "offers/special/SpecialOfferService.h"
#include "play/Player.h"
#include "quests/Deeds.h"
#include "quests/profile/IUserProfileService.h"
#include "quests/system/QuestSystemService.h"
#include "settings/SettingsManager.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

/// Somebody who has won four stages and played for a while today.
void Draw(const std::filesystem::path& file, const char* tab)
{
    Player player;
    const auto settle = [&] {
        player.Wait(0.5);
        player.WaitUntil(
            [&] { return player.Service<ISceneryService>().IsTopSceneryReady(); }, "the scenery");
    };
    settle();
    player.HasWon(4);
    player.Wait(2); // quests open once a second
    const auto tell = [](DeedKind kind, int count) { Messages::Publish(DEED_DONE, Deed{kind, {}, count}); };
    tell(DeedKind::BattleWon, 2);
    tell(DeedKind::CardChosen, 12);
    tell(DeedKind::EnemyDefeatedByHand, 30);
    auto& quests = player.Service<QuestSystemService>();
    const auto today = Named<QuestSystemVendorSettingId>("Quests/Vendors/Today");
    QuestVendor& vendor = quests.GetVendor(today);
    for (const Quest* quest : vendor.GetQuests())
        vendor.ClaimReward(quest->SettingsId());
    vendor.ClaimBigReward(0);
    tell(DeedKind::EnemyDefeated, 160);
    player.Tap("Quests");
    settle();
    player.Tap(tab);
    player.Wait(0.5);
    player.TakePicture(file);
}

void DrawBestiary(const std::filesystem::path& file)
{
    Player player;
    player.Wait(0.5);
    int kills = 9;
    for (const EnemySettingId& enemy : SettingsManager::Get<EnemySettingCollection>()->GetAllSettingIds())
        if (enemy->BestiaryClass == EnemyBestiaryClass::Basic && enemy->Race != EnemyRace::Undead)
            for (int i = (kills += 5); i > 0; --i)
                Messages::Publish(BattleMessages::ENEMY_KILLED, enemy, 0, false);
    player.HasWon(6);
    player.Tap("Bestiary");
    player.Wait(1);
    player.TakePicture(file);
}

void DrawEnemy(const std::filesystem::path& file)
{
    Player player;
    player.Wait(0.5);
    for (int i = 0; i < 109; ++i)
        Messages::Publish(
            BattleMessages::ENEMY_KILLED, Named<EnemySettingId>("Enemies setting/Classes/Grunt"), 0, false);
    player.HasWon(6);
    for (const char* button : {"Bestiary", "Grunt", "Claim"}) {
        player.Tap(button);
        player.Wait(1);
    }
    player.TakePicture(file);
}

void DrawAwards(const std::filesystem::path& file)
{
    Player player;
    player.Wait(0.5);
    for (const auto& [kind, count] :
        {std::pair(DeedKind::BattleWon, 37), std::pair(DeedKind::EnemyDefeated, 1900),
            std::pair(DeedKind::WaveSurvived, 210), std::pair(DeedKind::GearUpgraded, 6)})
        Messages::Publish(DEED_DONE, Deed{kind, {}, count});
    player.HasWon(6);
    player.Tap("Awards");
    player.Wait(1);
    player.Tap(eng::translate("QUESTS_CLAIM"));
    player.Wait(0.6);
    player.TakePicture(file);
}

void DrawProfile(const std::filesystem::path& file, const char* tab, const char* chosen)
{
    Player player;
    player.Wait(0.5);
    player.HasWon(5);
    for (const char* look :
        {"Avatar Frames/Wood", "Avatar Frames/Laurel", "Name Frames/Leaf", "Player Icons/Archer"})
        player.Service<IInventoryController>().ClaimReward(
            {{Named<ItemSettingsID>("Items/" + std::string(look))}});
    player.Service<SpecialOfferService>().StartNewOfferNow(
        Named<SpecialOfferSettingID>("SpecialOffer/Market Day"));
    player.Tap("Portrait");
    player.Wait(1);
    player.Tap(tab);
    player.Wait(0.5);
    player.Tap(chosen);
    player.Wait(0.5);
    player.TakePicture(file);
}

/// The longest that may be typed.
void DrawLongName(const std::filesystem::path& file, bool isTyping)
{
    Player player;
    player.Service<IUserProfileService>().SetPlayerName("Graf Maximilian");
    player.Wait(0.5);
    player.Tap("Portrait");
    player.Wait(1);
    if (isTyping)
        player.Tap("Edit");
    player.Wait(0.5);
    player.TakePicture(file);
}

void DrawLevels(const std::filesystem::path& file)
{
    Player player;
    player.Wait(0.5);
    player.Tap("Experience");
    player.Wait(1);
    player.TakePicture(file);
}

const pictures::Moments All{
    {"screen-levels", DrawLevels},
    {"screen-profile", [](auto& file) { DrawProfile(file, "Frames", "Laurel"); }},
    {"screen-profile-lent", [](auto& file) { DrawProfile(file, "Frames", "Herald"); }},
    {"screen-profile-ribbons", [](auto& file) { DrawProfile(file, "Ribbons", "Leaf"); }},
    {"screen-profile-pictures", [](auto& file) { DrawProfile(file, "Pictures", "Mage"); }},
    {"screen-profile-name", [](auto& file) { DrawLongName(file, false); }},
    {"screen-profile-typing", [](auto& file) { DrawLongName(file, true); }},
    {"screen-awards", DrawAwards},
    {"screen-bestiary", DrawBestiary},
    {"screen-enemy", DrawEnemy},
    {"screen-quests-claimed", [](auto& file) { Draw(file, "Claim"); }},
    {"screen-quests-go",
        [](auto& file) {
            Player player;
            player.Wait(0.5);
            player.HasWon(3);
            player.Tap("Quests");
            player.Wait(1);
            player.Tap("Go");
            player.Wait(1);
            player.TakePicture(file);
        }},
    {"screen-quests-new",
        [](auto& file) {
            Player player;
            player.Wait(0.5);
            player.HasWon(3);
            player.Tap("Quests");
            player.Wait(1);
            player.TakePicture(file);
        }},
    {"screen-quests", [](auto& file) { Draw(file, "Today"); }},
    {"screen-quests-week", [](auto& file) { Draw(file, "Week"); }},
    {"screen-quests-story", [](auto& file) { Draw(file, "Story"); }},
};

} // namespace
} // namespace Corvane
