#include "Pictures.h"
#include "castle/buildings/ResourcesVendorSetting.h"
#include "castle/campaign/CastleService.h"
#include "castle/wall/CastleSkinOffers.h"
#include "castle/wall/CastleSkinService.h"
#include "castle/wall/WallSkinService.h"
#include "designer/GameData.h"
#include "inventory/IInventoryController.h"
#include "play/Player.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

/// Somebody who has raised the wall to level 10 and has a lot left, on the way through the castle's pages.
struct Builder : Player {
    Builder()
    {
        ComeTo("Hub");
        const auto coins = Named<ItemSettingsID>("Items/Currencies/Coins"),
                   gems = Named<ItemSettingsID>("Items/Currencies/Gems");
        Service<IInventoryController>().ClaimReward({{coins, 20000}, {gems, 900}});
        while (Service<WallSkinService>().GetWallLevel() < 10)
            Service<WallSkinService>().UpgradeWall();
    }
    void Open(const char* button, const char* scenery)
    {
        Tap(button);
        ComeTo(scenery);
    }
};

void DrawAfter(const std::vector<const char*>& taps, const std::filesystem::path& file)
{
    Builder player;
    for (const char* tap : taps) {
        player.Tap(tap);
        player.Wait(1.5);
    }
    player.TakePicture(file);
}

/// The hub, and then a battle, with another castle and another wall.
void DrawNewLook(const std::filesystem::path& file)
{
    Builder player;
    const auto deed = Named<ItemSettingsID>("Items/Currencies/Lake Palace Deed");
    player.Service<IInventoryController>().ClaimReward({{deed, 1}});
    auto& castle = player.Service<CastleSkinService>();
    castle.SetEquipped(player.Service<CastleSkinOffers>().GetSkins()[1]);
    auto& wall = player.Service<WallSkinService>();
    for (const size_t skin : {1, 2}) {
        player.Service<IInventoryController>().ClaimReward({wall.GetWallSkins()[skin]->m_PurchasePrice});
        wall.BuySkin(wall.GetWallSkins()[skin]);
    }
    wall.SetEquipped(wall.GetWallSkins()[2]);
    player.Wait(1);
    player.TakePicture(file);
    player.Open("Battle", "Battle");
    player.Wait(6);
    player.TakePicture(file.parent_path() / (file.stem().string() + "-battle.png"));
}

void DrawMine(const std::filesystem::path& file)
{
    Builder player;
    auto& castle = player.Service<CastleService>();
    const auto picture = [&](const char* what) {
        player.TakePicture(file.parent_path() / (file.stem().string() + what + ".png"));
    };
    for (size_t stage = 0; stage < 9; ++stage) {
        const StageSettingId& id = castle.GetMainCastleId()->Stages[stage];
        castle.UpdateStageData(id, 1, 60, StageDifficulty::Common);
    }
    player.Wait(3);
    picture("-site");
    player.Open("Mine", "BuildMine");
    picture("-build");
    player.Open("Build", "Hub");
    picture("-works");
    auto& clock = player.Service<ITimeService>();
    clock.SetServerTimeUtc(clock.UtcNow() + eng::TimeSpan::ofHours(1.2));
    player.Wait(3);
    picture("-hub");
    player.Open("Mine", "Mine");
    player.TakePicture(file);
    player.Tap("Collect");
    player.Wait(0.5);
    picture("-collected");
    player.Tap("Upgrade");
    player.Wait(1);
    picture("-upgrade");
}

void DrawTavern(const std::filesystem::path& file)
{
    Builder player;
    auto& castle = player.Service<CastleService>();
    for (size_t stage = 0; stage < 17; ++stage) {
        const StageSettingId& id = castle.GetMainCastleId()->Stages[stage];
        castle.UpdateStageData(id, 1, 60, StageDifficulty::Common);
    }
    auto& clock = player.Service<ITimeService>();
    player.Wait(3);
    player.Open("Tavern", "BuildMine");
    player.Open("Build", "Hub");
    player.ComeTo("ActUnlocked");
    player.Tap("Later");
    player.Wait(1);
    player.TakePicture(file.parent_path() / (file.stem().string() + "-works.png"));
    clock.SetServerTimeUtc(clock.UtcNow() + eng::TimeSpan::ofHours(0.4));
    player.Wait(3);
    player.TakePicture(file.parent_path() / (file.stem().string() + "-hub.png"));
    player.Open("Tavern", "Tavern");
    player.Wait(1);
    player.TakePicture(file);
    player.Open("Upgrade", "BuildingUpgrade");
    player.Wait(1);
    player.TakePicture(file.parent_path() / (file.stem().string() + "-upgrade.png"));
    player.Open("Close", "Tavern");
    player.Open("Back", "Hub");
    Change(Named<ResourcesVendorSettingId>("ResourcesVendor/Vendors/Tavern")).m_UpgradeData.resize(1);
    player.Open("Tavern", "Tavern");
    player.Wait(1);
    player.TakePicture(file.parent_path() / (file.stem().string() + "-highest.png"));
}

/// Nothing is left to raise, and the stores are full.
void DrawHighest(const std::filesystem::path& file)
{
    Builder player;
    auto& castle = player.Service<CastleSkinService>();
    const auto coins = Named<ItemSettingsID>("Items/Currencies/Coins");
    player.Service<IInventoryController>().ClaimReward({{coins, 100000}});
    while (!castle.MaxLevelReached())
        castle.UpgradeCastle();
    castle.Income().FinishIdleReward();
    player.Wait(2);
    player.TakePicture(file.parent_path() / (file.stem().string() + "-hub.png"));
    player.Open("Castle", "Castle");
    player.TakePicture(file);
}

const pictures::Moments All{
    {"castle-highest", DrawHighest},
    {"castle-wall", [](const auto& file) { DrawAfter({"Castle", "Wall"}, file); }},
    {"castle-wall-skill", [](const auto& file) { DrawAfter({"Castle", "Wall", "Skill", "Learn"}, file); }},
    {"castle-walls",
        [](const auto& file) { DrawAfter({"Castle", "Wall", "Walls", "Buy", "Yes", "Use"}, file); }},
    {"castle-wall-info", [](const auto& file) { DrawAfter({"Castle", "Wall", "Walls", "Skills"}, file); }},
    {"castle-wall-grown",
        [](const auto& file) { DrawAfter({"Castle", "Wall", "Walls", "Buy", "Yes", "Use", "Back"}, file); }},
    {"castle-skins", [](const auto& file) { DrawAfter({"Castle", "Castles", "Buy", "Pay", "Use"}, file); }},
    {"castle-skin-price", [](const auto& file) { DrawAfter({"Castle", "Castles", "250"}, file); }},
    {"castle-tried",
        [](const auto& file) {
            Builder player;
            player.Open("Castle", "Castle");
            player.Open("Castles", "CastleSkins");
            player.Wait(0.5);
            player.Tap({540, 620}); // the second one
            player.Wait(1.2);
            player.TakePicture(file);
        }},
    {"castle-new-look", DrawNewLook},
    {"castle-mine", DrawMine},
    {"castle-tavern", DrawTavern},
};

} // namespace
} // namespace Corvane
