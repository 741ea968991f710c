#include "Pictures.h"
#include "engine/app/Window.h"
#include "inventory/IInventoryController.h"
#include "play/Player.h"
#include "settings/items/GemSetting.h"
#include "settings/items/ItemSettingsCollection.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

/// The armoury of somebody who has won a lot, with the helmet chosen.
void DrawGear(const std::filesystem::path& file)
{
    Player player(Player::Phone{});
    eng::Window window(*player.Engine, {"", {1080, 1920}});
    auto& sceneries = player.Service<ISceneryService>();
    player.WaitUntil([&] { return sceneries.IsTopSceneryReady(); }, "the first scenery");
    const auto& items = *SettingsManager::Get<ItemSettingsCollection>();
    ItemList winnings{{items.HeadScrollID, 40}, {items.CoinID, 12000}};
    for (const GemSettingId& kind : SettingsManager::Get<GemSettingCollection>()->GetAllSettingIds())
        winnings.insert(winnings.end(), 9, {ItemSettingsID(kind.GetGuid()), 1, kind->m_RI.back().RId});
    player.Service<IInventoryController>().ClaimReward(winnings, SaveUser::Later);
    player.Tap("Armoury");
    player.WaitUntil([&] { return player.Scenery() == "Character"; }, "the armoury");
    player.Wait(0.5);
    for (const char* button : {"Set gems", "Head", "Upgrade", "Upgrade", "Upgrade"}) {
        player.Tap(button);
        player.Wait(0.5);
    }
    eng::Device::current().savePicture(file);
}

const pictures::Register All{{"armoury-gear", DrawGear}};

} // namespace
} // namespace Corvane
