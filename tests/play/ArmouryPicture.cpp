#include "Pictures.h"
#include "cards/gems/GemSetting.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "play/Player.h"

namespace Corvane {
namespace {

/// Somebody at the hub.
struct SeenPlayer : Player {
    SeenPlayer() { ComeTo("Hub"); }
};

void DrawLevelUp(const std::filesystem::path& file)
{
    SeenPlayer player;
    const auto& items = *SettingsManager::Get<ItemSettingsCollection>();
    player.Service<IInventoryController>().ClaimReward({{items.ExperienceID, 60}});
    player.Tap("Options");
    player.ComeTo("Options");
    player.Tap("Close");
    player.ComeTo("LevelUp");
    player.TakePicture(file);
}

/// The armoury of somebody who has won a lot; a few taps lead on from there.
void DrawArmoury(const std::filesystem::path& file, std::initializer_list<const char*> taps)
{
    SeenPlayer player;
    const auto& items = *SettingsManager::Get<ItemSettingsCollection>();
    ItemList winnings{
        {items.HeadScrollID, 40}, {items.RingScrollID, 7}, {items.CoinID, 12000}, {items.ExperienceID, 3000}};
    for (const GemSettingId& kind : SettingsManager::Get<GemSettingCollection>()->GetAllSettingIds())
        for (size_t i = 0; i < 13; ++i)
            winnings.push_back({ItemSettingsID(kind.GetGuid()), 1, kind->m_RI[i * i / 36].RId});
    player.Service<IInventoryController>().ClaimReward(winnings);
    player.Tap("Armoury");
    player.ComeTo("Character");
    for (const char* button : taps) {
        player.Tap(button);
        player.Wait(0.6);
    }
    player.Wait(1); // the jeweller looks after his crystal once a second
    player.TakePicture(file);
}

/// The first jewel, soon after the start.
void DrawFirstJewel(const std::filesystem::path& file)
{
    SeenPlayer player;
    player.Service<IInventoryController>().ClaimReward({{Named<ItemSettingsID>("Items/Gems/Emerald"), 1,
        Named<RaritySettingId>("Gameplay/Rarities/Common")}});
    player.Tap("Armoury");
    player.ComeTo("Character");
    player.Wait(1);
    player.TakePicture(file);
}

void DrawNewGem(const std::filesystem::path& file)
{
    SeenPlayer player;
    player.Service<IInventoryController>().ClaimReward(
        {{SettingsManager::Get<ItemSettingsCollection>()->ExperienceID, 3000}});
    player.Tap("Armoury");
    player.ComeTo("Character");
    player.Tap("Jeweller");
    player.WaitUntil([&] { return player.Sees("Take"); }, "the jeweller's crystal");
    player.Tap("Take");
    player.ComeTo("GemReward");
    player.Wait(0.5);
    player.TakePicture(file);
}

const pictures::Moments All{
    {"armoury-first", DrawFirstJewel},
    {"armoury-gems", [](const auto& file) { DrawArmoury(file, {"Equip best"}); }},
    {"armoury-sets", [](const auto& file) { DrawArmoury(file, {"Set F"}); }},
    {"armoury-overview", [](const auto& file) { DrawArmoury(file, {"Equip best", "Effects"}); }},
    {"armoury-question", [](const auto& file) { DrawArmoury(file, {"Equip best", "Upgrade"}); }},
    {"armoury-bag", [](const auto& file) { DrawArmoury(file, {"Inventory"}); }},
    {"armoury-characters", [](const auto& file) { DrawArmoury(file, {"Characters", "Next"}); }},
    {"armoury-gear", [](const auto& file) { DrawArmoury(file, {"Equip best", "Head", "Gem", "Upgrade"}); }},
    {"armoury-gear-lacking", [](const auto& file) { DrawArmoury(file, {"Equip best", "Boots", "Gem"}); }},
    {"armoury-gear-empty", [](const auto& file) { DrawArmoury(file, {"Head", "Gem"}); }},
    {"armoury-refining", [](const auto& file) { DrawArmoury(file, {"Gem", "Refine"}); }},
    {"armoury-melting", [](const auto& file) { DrawArmoury(file, {"Melt"}); }},
    {"armoury-melted", [](const auto& file) { DrawArmoury(file, {"Melt", "Melt all"}); }},
    {"armoury-jeweler",
        [](const auto& file) {
            DrawArmoury(file, {"Jeweller", "Gem", "Add", "Gem", "Add", "Gem", "Add", "Gem", "Take", "Close"});
        }},
    {"armoury-new-gem", DrawNewGem},
    {"armoury-jeweler-empty", [](const auto& file) { DrawArmoury(file, {"Jeweller"}); }},
    {"level-up", DrawLevelUp},
};

} // namespace
} // namespace Corvane
