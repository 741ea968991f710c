#include "Pictures.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageRewards.h"
#include "castle/campaign/StoryActs.h"
#include "engine/app/Window.h"
#include "engine/text/Texts.h"
#include "play/Player.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

/// A player who has won so many stages, somewhere in the campaign.
struct Picture {
    eng::Int2 Size{1080, 1920};
    const char* Language = "en";
    int Won = 6;
    const char* Tap = nullptr; // what is tapped on the hub
    void (*Open)(CastleService& castle, const StageSettingId& newest) = nullptr;
    double Wait = 1;
};

void Draw(const std::filesystem::path& file, const Picture& picture)
{
    Player player(Player::Phone{.Size = picture.Size});
    eng::Window window(*player.Engine, {"", picture.Size});
    auto& sceneries = player.Service<ISceneryService>();
    auto& castle = player.Service<CastleService>();
    player.WaitUntil([&] { return sceneries.IsTopSceneryReady(); }, "the hub");
    eng::Texts::current().setLanguage(picture.Language);
    const std::vector<StageSettingId>& stages = castle.GetMainCastleId()->Stages;
    for (int i = 0; i < picture.Won; ++i) {
        const StageSettingId& stage = stages[static_cast<size_t>(i)];
        castle.UpdateStageData(stage, i == 2 ? 0.7f : 1, 90, StageDifficulty::Common);
        if (i + 1 < picture.Won)
            for (const StageClearRewardType chest : CommonChests)
                castle.Rewards().MarkCollected(stage, chest);
    }
    if (picture.Tap)
        player.Tap(picture.Tap);
    if (picture.Tap) { // the map: on to the newest stage
        player.WaitUntil(
            [&] { return player.Scenery() == "Map" && sceneries.IsTopSceneryReady(); }, "the map");
        player.Wait(0.5);
        player.Tap("To the newest");
    }
    if (picture.Open)
        picture.Open(castle, stages[static_cast<size_t>(picture.Won)]);
    player.Wait(0.1);
    player.WaitUntil([&] { return sceneries.IsTopSceneryReady(); }, "the scenery");
    player.Wait(picture.Wait);
    eng::Device::current().savePicture(file);
}

void OpenInfo(CastleService& castle, const StageSettingId& newest)
{
    castle.ShowStageInfo(newest);
}
void OpenStory(CastleService& castle, const StageSettingId& newest)
{
    castle.Acts().OpenStoryActBook(castle.Acts().GetActFromStage(newest));
}
void OpenAct(CastleService& castle, const StageSettingId&)
{
    eng::detach(castle.Acts().ScrollToNewlyUnlockedAct());
}
void OpenChests(CastleService& castle, const StageSettingId& newest)
{
    castle.Rewards().CollectAllStageReward(castle.GetPreviousStage(newest));
}

const pictures::Register All{
    {"campaign-map", [](const auto& file) { Draw(file, {.Tap = "Map"}); }},
    {"campaign-map-slim", [](const auto& file) { Draw(file, {{1080, 2520}, "de", 1, "Map"}); }},
    {"campaign-map-tablet", [](const auto& file) { Draw(file, {{1536, 1920}, "de", 9, "Map"}); }},
    {"campaign-stage", [](const auto& file) { Draw(file, {.Open = OpenInfo}); }},
    {"campaign-story", [](const auto& file) { Draw(file, {.Open = OpenStory}); }},
    {"campaign-act", [](const auto& file) { Draw(file, {.Open = OpenAct}); }},
    {"campaign-chest", [](const auto& file) { Draw(file, {.Open = OpenChests, .Wait = 2}); }},
};

} // namespace
} // namespace Corvane
