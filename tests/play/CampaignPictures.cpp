#include "Pictures.h"
#include "castle/campaign/CampaignNews.h"
#include "castle/campaign/StageRewards.h"
#include "castle/campaign/StoryActs.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "play/Player.h"
#include "settings/SettingsManager.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

/// A player who has won so many stages, somewhere in the campaign.
struct Campaign : Player {
    explicit Campaign(int won)
    {
        Settle();
        for (int i = 0; i < won; ++i)
            Win(i, i == 2 ? 0.7f : 1, i + 1 < won);
        Service<IInventoryController>().ClaimReward(
            {{SettingsManager::Get<ItemSettingsCollection>()->ExperienceID, 40}});
    }

    CastleService& Castle() const { return Service<CastleService>(); }
    StageSettingId Stage(int index) const
    {
        return Castle().GetMainCastleId()->Stages[static_cast<size_t>(index)];
    }
    void Win(int index, float wall, bool opensChests) const
    {
        Castle().UpdateStageData(Stage(index), wall, 90, StageDifficulty::Common);
        for (const StageClearRewardType chest : CommonChests)
            if (opensChests)
                Service<StageRewards>().MarkCollected(Stage(index), chest);
    }
    void Settle(double wait = 0.5)
    {
        Wait(0.1);
        auto& sceneries = Service<ISceneryService>();
        WaitUntil([&] { return sceneries.IsTopSceneryReady(); }, "the scenery");
        Wait(wait);
    }
    void ComeBack(double wait) // to the hub, which then shows what is new
    {
        Tap("Options");
        Settle();
        Tap("Close");
        Settle(wait);
    }
};

void Draw(const std::filesystem::path& file, void (*play)(Campaign& campaign), int won = 6)
{
    Campaign campaign(won);
    play(campaign);
    campaign.TakePicture(file);
}

void OpenMap(Campaign& campaign)
{
    campaign.ComeBack(2);
    if (campaign.Scenery() == "ActUnlocked") {
        campaign.Tap("Go there");
        campaign.Settle(1);
        campaign.Tap("Open act");
        campaign.Settle();
    }
    campaign.Tap("Map");
    campaign.Settle(1);
}

void OpenWonStage(Campaign& campaign)
{
    OpenMap(campaign);
    campaign.Tap("6");
    campaign.Settle(1);
}

/// The first stage of an act, from where players also see the land before it.
void GoToBorder(Campaign& campaign, const char* stage)
{
    OpenMap(campaign);
    campaign.Tap(stage);
    campaign.Settle(1);
}

void ComeBackToWonStage(Campaign& campaign)
{
    OpenWonStage(campaign);
    campaign.Tap("Back");
    campaign.Settle(1);
}

void RaidNewest(Campaign& campaign)
{
    campaign.Win(2, 1, true);
    OpenMap(campaign);
    campaign.Tap("Buy raid");
    campaign.ComeTo("Reward");
    campaign.Settle(4);
}

void ShowChests(Campaign& campaign)
{
    campaign.Service<StageRewards>().CollectAllStageReward(campaign.Stage(5));
    campaign.ComeTo("Reward");
    campaign.Settle(2);
}

void SeeBestPrize(Campaign& campaign)
{
    ShowChests(campaign);
    campaign.Tap("Go on");
    campaign.Wait(2.75); // three lids, then it has risen
}

void OpenChests(Campaign& campaign)
{
    SeeBestPrize(campaign);
    campaign.Settle(5);
}

void AskAboutRaid(Campaign& campaign)
{
    OpenMap(campaign);
    campaign.Tap("Raid > Stage");
    campaign.ComeTo("Tooltip");
    campaign.Settle();
}

const pictures::Moments All{
    {"campaign-map-raid", [](const auto& file) { Draw(file, AskAboutRaid); }},
    {"campaign-map-replay", [](const auto& file) { Draw(file, OpenWonStage); }},
    {"campaign-replay", [](const auto& file) { Draw(file, ComeBackToWonStage); }},
    {"campaign-loot", [](const auto& file) { Draw(file, RaidNewest, 25); }},
    {"campaign-map", [](const auto& file) { Draw(file, OpenMap); }},
    {"campaign-map-first", [](const auto& file) { Draw(file, OpenMap, 1); }},
    {"campaign-map-acts",
        [](const auto& file) {
            Draw(
                file,
                [](auto& player) {
                    OpenMap(player);
                    player.Tap("Fold");
                    player.Settle();
                },
                14);
        }},
    {"campaign-map-woods", [](const auto& file) { Draw(file, OpenMap, 14); }},
    {"campaign-map-border-woods",
        [](const auto& file) { Draw(file, [](auto& player) { GoToBorder(player, "11"); }, 14); }},
    {"campaign-map-border-heights",
        [](const auto& file) { Draw(file, [](auto& player) { GoToBorder(player, "21"); }, 25); }},
    {"campaign-map-heights", [](const auto& file) { Draw(file, OpenMap, 25); }},
    {"campaign-won", [](const auto& file) { Draw(file, [](auto& player) { player.ComeBack(0.1); }); }},
    {"campaign-next", [](const auto& file) { Draw(file, [](auto& player) { player.ComeBack(2); }); }},
    {"campaign-raid",
        [](const auto& file) {
            Draw(file, [](auto& player) {
                OpenMap(player);
                for (int raid = 0; raid < 3; ++raid) {
                    player.Tap("Buy raid");
                    player.ComeTo("Reward");
                    player.Tap("Reward");
                    player.Settle(1);
                    player.Tap("Reward");
                    player.Settle(1);
                }
            });
        }},
    {"campaign-hard",
        [](const auto& file) {
            Draw(file, [](auto& player) {
                player.Win(29, 1, true);
                player.ComeBack(2);
                if (player.Scenery() == "ActUnlocked") { // there are more than thirty stages by now
                    player.Tap("Later");
                    player.Settle();
                }
                player.Tap("Map");
                player.Settle();
                player.Tap("Hard");
                player.Wait(0.5);
                player.Tap("Back");
                player.Settle(1);
            });
        }},
    {"campaign-over",
        [](const auto& file) {
            Draw(
                file,
                [](auto& player) {
                    for (int i = 0; i < 30; ++i)
                        player.Castle().UpdateStageData(player.Stage(i), 1, 60, StageDifficulty::Epic);
                    player.Castle().SetDifficulty(StageDifficulty::Epic);
                    player.Tap("Armoury");
                    player.Settle();
                    player.Tap("Tabs > Home");
                    player.ComeTo("ActUnlocked");
                    player.Tap("Later");
                    player.Settle(2);
                },
                30);
        }},
    {"campaign-to-hard",
        [](const auto& file) {
            Draw(
                file,
                [](auto& player) {
                    player.ComeBack(2);
                    player.Tap("Later");
                    player.Settle(1);
                },
                30);
        }},
    {"campaign-hard-map",
        [](const auto& file) {
            Draw(file, [](auto& player) {
                player.Castle().UpdateStageData(player.Stage(0), 1, 60, StageDifficulty::Epic);
                player.Tap("Map");
                player.Settle();
                player.Tap("Hard");
                player.Wait(1);
            });
        }},
    {"campaign-waiting",
        [](const auto& file) {
            Draw(file, [](auto& player) {
                player.ComeBack(2);
                player.Tap("Waiting chest");
                player.Settle(1);
            });
        }},
    {"campaign-world",
        [](const auto& file) {
            Draw(file, [](auto& player) {
                player.Tap("Map");
                player.Settle();
                player.Tap("World");
                player.Settle(1);
            });
        }},
    {"campaign-world-castle",
        [](const auto& file) {
            Draw(file, [](auto& player) {
                player.Tap("Map");
                player.Settle();
                player.Tap("World");
                player.Settle();
                player.Tap("Bubble");
                player.Settle(1);
            });
        }},
    {"campaign-stage",
        [](const auto& file) {
            Draw(file, [](auto& player) {
                player.Castle().ShowStageInfo(player.Stage(6));
                player.Settle();
            });
        }},
    {"campaign-stage-crowd",
        [](const auto& file) {
            Draw(file, [](auto& player) {
                player.Castle().ShowStageInfo(player.Stage(28));
                player.Settle();
            });
        }},
    {"campaign-stage-hard",
        [](const auto& file) {
            Draw(file, [](auto& player) {
                player.Castle().SetDifficulty(StageDifficulty::Epic);
                player.Castle().ShowStageInfo(player.Stage(2));
                player.Settle();
            });
        }},
    {"campaign-story",
        [](const auto& file) {
            Draw(file, [](auto& player) {
                const auto& acts = player.template Service<StoryActs>();
                acts.OpenStoryActBook(acts.GetActs(StageDifficulty::Common).front());
                player.Settle();
                player.Wait(4); // until the story is written
            });
        }},
    {"campaign-act",
        [](const auto& file) {
            Draw(file, [](auto& player) {
                eng::detach(player.template Service<CampaignNews>().ShowAct());
                player.Settle();
            });
        }},
    {"campaign-tips",
        [](const auto& file) {
            Draw(
                file,
                [](auto& player) {
                    player.Tap("Map");
                    player.Settle();
                    player.Tap("Back");
                    player.Settle(1);
                    player.Tap("Tips");
                    player.Settle(0.4);
                },
                1);
        }},
    {"campaign-chest-closed", [](const auto& file) { Draw(file, ShowChests); }},
    {"campaign-chest-best", [](const auto& file) { Draw(file, SeeBestPrize); }},
    {"campaign-chest", [](const auto& file) { Draw(file, OpenChests); }},
};

} // namespace
} // namespace Corvane
