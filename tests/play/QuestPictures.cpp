#include "Pictures.h"
#include "battle/BattleMessages.h"
#include "castle/campaign/CastleService.h"
#include "engine/text/Texts.h"
#include "play/Player.h"
#include "quests/Deeds.h"
#include "quests/system/QuestSystemService.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

/// Somebody who has won four stages and played for a while today.
void Draw(const std::filesystem::path& file, eng::Int2 size, const char* language, const char* tab)
{
    Player player(Player::Phone{.Size = size});
    const auto settle = [&] {
        player.Wait(0.5);
        player.WaitUntil(
            [&] { return player.Service<ISceneryService>().IsTopSceneryReady(); }, "the scenery");
    };
    settle();
    eng::Texts::current().setLanguage(language);
    auto& castle = player.Service<CastleService>();
    for (size_t i = 0; i < 4; ++i)
        castle.UpdateStageData(castle.GetMainCastleId()->Stages[i], 1, 90, StageDifficulty::Common);
    player.Wait(5); // quests open once a second
    const auto tell = [](DeedKind kind, int count) { Messages::Publish(DEED_DONE, Deed{kind, {}, count}); };
    tell(DeedKind::BattleWon, 2);
    tell(DeedKind::CardChosen, 12);
    tell(DeedKind::EnemyDefeatedByHand, 30);
    auto& quests = player.Service<QuestSystemService>();
    QuestSystemVendorSettingId today;
    today.setText("Quests/Vendors/Today");
    QuestVendor& vendor = quests.GetVendor(today);
    for (const Quest* quest : vendor.GetQuests())
        vendor.ClaimReward(quest->Id());
    vendor.ClaimBigReward(0);
    tell(DeedKind::EnemyDefeated, 160);
    player.Tap("Quests");
    settle();
    player.Tap(tab);
    player.Wait(0.5);
    player.TakePicture(file);
}

const pictures::Register All{
    {"screen-quests-claimed", [](auto& file) { Draw(file, {1080, 1920}, "en", "Claim"); }},
    {"screen-quests-go",
        [](auto& file) {
            Player player;
            player.Wait(0.5);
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
            player.Tap("Quests");
            player.Wait(1);
            player.TakePicture(file);
        }},
    {"screen-quests", [](auto& file) { Draw(file, {1080, 1920}, "en", "Today"); }},
    {"screen-quests-week", [](auto& file) { Draw(file, {1536, 1920}, "de", "Week"); }},
    {"screen-quests-story", [](auto& file) { Draw(file, {1080, 2520}, "de", "Story"); }},
};

} // namespace
} // namespace Corvane
