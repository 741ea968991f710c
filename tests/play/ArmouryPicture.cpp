#include "Pictures.h"
#include "engine/app/Window.h"
#include "inventory/IInventoryController.h"
#include "play/Player.h"
#include "settings/items/GemSetting.h"
#include "settings/items/ItemSettingsCollection.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

/// Somebody at the hub, with a phone that is drawn.
struct SeenPlayer : Player {
    SeenPlayer()
        : Player(Phone{})
    {
        ComeTo("Hub");
    }
    void ComeTo(const char* scenery)
    {
        WaitUntil(
            [&] { return Scenery() == scenery && Service<ISceneryService>().IsTopSceneryReady(); }, scenery);
        Wait(0.5);
    }
    eng::Window Window{*Engine, {"", {1080, 1920}}};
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
    eng::Device::current().savePicture(file);
}

/// The armoury of somebody who has won a lot, with the helmet chosen.
void DrawGear(const std::filesystem::path& file)
{
    SeenPlayer player;
    const auto& items = *SettingsManager::Get<ItemSettingsCollection>();
    ItemList winnings{{items.HeadScrollID, 40}, {items.CoinID, 12000}};
    for (const GemSettingId& kind : SettingsManager::Get<GemSettingCollection>()->GetAllSettingIds())
        winnings.insert(winnings.end(), 9, {ItemSettingsID(kind.GetGuid()), 1, kind->m_RI.back().RId});
    player.Service<IInventoryController>().ClaimReward(winnings, SaveUser::Later);
    player.Tap("Armoury");
    player.ComeTo("Character");
    for (const char* button : {"Set gems", "Head", "Upgrade", "Upgrade", "Upgrade"}) {
        player.Tap(button);
        player.Wait(0.5);
    }
    eng::Device::current().savePicture(file);
}

void DrawMeltedGems(const std::filesystem::path& file)
{
    SeenPlayer player;
    ItemList winnings;
    for (const GemSettingId& kind : SettingsManager::Get<GemSettingCollection>()->GetAllSettingIds())
        winnings.insert(winnings.end(), 19, {ItemSettingsID(kind.GetGuid()), 1, kind->m_RI.front().RId});
    player.Service<IInventoryController>().ClaimReward(winnings, SaveUser::Later);
    player.Tap("Armoury");
    player.ComeTo("Character");
    player.Tap("Set gems");
    player.Wait(0.5);
    player.Tap("Set gems");
    player.ComeTo("Confirm");
    player.Tap("Yes");
    player.ComeTo("Goods");
    eng::Device::current().savePicture(file);
}

const pictures::Register All{
    {"armoury-gear", DrawGear}, {"level-up", DrawLevelUp}, {"melted-gems", DrawMeltedGems}};

} // namespace
} // namespace Corvane
