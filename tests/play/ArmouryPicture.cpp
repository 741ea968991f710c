#include "Pictures.h"
#include "engine/text/Texts.h"
#include "inventory/IInventoryController.h"
#include "play/Player.h"
#include "settings/items/GemSetting.h"
#include "settings/items/ItemSettingsCollection.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

/// Somebody at the hub.
struct SeenPlayer : Player {
    explicit SeenPlayer(eng::Int2 size = {1080, 1920})
        : Player(Phone{.Size = size})
    {
        ComeTo("Hub");
    }
    void ComeTo(const char* scenery)
    {
        WaitUntil(
            [&] { return Scenery() == scenery && Service<ISceneryService>().IsTopSceneryReady(); }, scenery);
        Wait(0.5);
    }
};

void DrawLevelUp(const std::filesystem::path& file)
{
    SeenPlayer player;
    const auto& items = *SettingsManager::Get<ItemSettingsCollection>();
    player.Service<IInventoryController>().ClaimReward({{items.ExperienceID, 60}}, SaveUser::Later);
    player.Tap("Options");
    player.ComeTo("Options");
    player.Tap("Close");
    player.ComeTo("LevelUp");
    player.TakePicture(file);
}

/// The armoury of somebody who has won a lot; a few taps lead on from there.
void DrawArmoury(const std::filesystem::path& file, int gemsOfEachKind, int rarity,
    std::initializer_list<const char*> taps, eng::Int2 size = {1080, 1920}, const char* language = "en")
{
    SeenPlayer player(size);
    eng::Texts::current().setLanguage(language);
    const auto& items = *SettingsManager::Get<ItemSettingsCollection>();
    ItemList winnings{{items.HeadScrollID, 40}, {items.CoinID, 12000}};
    for (const GemSettingId& kind : SettingsManager::Get<GemSettingCollection>()->GetAllSettingIds())
        for (int i = 0; i < gemsOfEachKind; ++i)
            winnings.push_back({ItemSettingsID(kind.GetGuid()), 1,
                kind->m_RI[static_cast<size_t>(rarity + i) % kind->m_RI.size()].RId});
    player.Service<IInventoryController>().ClaimReward(winnings, SaveUser::Later);
    player.Tap("Armoury");
    player.ComeTo("Character");
    for (const char* button : taps) {
        player.Tap(button);
        player.Wait(0.6);
    }
    player.TakePicture(file);
}

void DrawNewGear(const std::filesystem::path& file)
{
    DrawArmoury(file, 0, 0, {"Head"});
}
void DrawGear(const std::filesystem::path& file)
{
    DrawArmoury(file, 7, 0, {"Set gems", "Head", "Gem", "Upgrade"});
}
void DrawGearSlim(const std::filesystem::path& file)
{
    DrawArmoury(file, 7, 0, {"Set gems", "Head", "Gem"}, {1080, 2520}, "de");
}
void DrawGearTablet(const std::filesystem::path& file)
{
    DrawArmoury(file, 7, 0, {"Set gems", "Head", "Gem"}, {1536, 1920}, "de");
}
void DrawCombine(const std::filesystem::path& file)
{
    DrawArmoury(file, 19, 0, {"Set gems", "Set gems"});
}
void DrawCombined(const std::filesystem::path& file)
{
    DrawArmoury(file, 19, 0, {"Set gems", "Set gems", "Melt"});
}

const pictures::Register All{{"armoury-gear", DrawGear}, {"armoury-gear-new", DrawNewGear},
    {"armoury-gear-slim", DrawGearSlim}, {"armoury-gear-tablet", DrawGearTablet},
    {"armoury-combine", DrawCombine}, {"armoury-combined", DrawCombined}, {"level-up", DrawLevelUp}};

} // namespace
} // namespace Corvane
