/*
 * Measures the campaign map with 400 stages: how long it takes to open from the hub, and what a
 * frame costs while its list scrolls from end to end. growCampaign stretches the loaded settings
 * and the player's data first, as the map has to find both in place when it opens. measureMap then
 * does the whole course, and the two registered numbers each run it anew and take one field.
 */
#include "Measure.h"
#include "castle/campaign/CastleService.h"
#include "castle/hub/StoryActScrollView.h"
#include "designer/GameData.h"
#include "designer/HeadlessGame.h"
#include "engine/objects/Scene.h"
#include "settings/SettingsManager.h"
#include "ui/sceneries/ISceneryService.h"

namespace {

using namespace Corvane;

constexpr int StageCount = 400;

/// The campaign as it may be one day: all of its stages in one open act, half of them won.
void growCampaign(const IContext& game)
{
    CastleSetting& castle = Change(game.Settings().Require<CastleSettingCollection>()->MainCastleId);
    auto& act
        = const_cast<StoryActSetting&>(SettingsManager::Get<StoryActSettingCollection>()->operator[](0));
    // The last stage before any is added; all new ones get its name of place, spawns and rewards.
    // The castle needs at least one stage for this.
    const StageSetting& pattern = *castle.Stages.back().GetSettings();
    while (static_cast<int>(castle.Stages.size()) < StageCount) {
        auto& stage = SettingsManager::Add<StageSetting>("Stage " + std::to_string(castle.Stages.size() + 1));
        stage.LocationName = pattern.LocationName;
        stage.SpawnPreset = pattern.SpawnPreset;
        stage.ClearRewards = pattern.ClearRewards;
        castle.Stages.emplace_back(stage);
    }
    // Only after the loop, so that the act gets the new stages too. The player's data is loaded
    // after that for the same reason, before the first 200 stages are marked.
    act.Stages = castle.Stages;
    game.UserData().Require<StageDataV2>()->LoadData({castle});
    auto& campaign = game.Service<CastleService>();
    for (int i = 0; i < StageCount / 2; ++i)
        campaign.UpdateStageData(castle.Stages[static_cast<size_t>(i)], 1, 60, StageDifficulty::Common);
}

struct MapTimes {
    double OpenMilliseconds = 0; // from the hub, for the first time
    double ScrollMicroseconds = 0; // a frame on the way from the first stage to the last, without drawing
};

MapTimes measureMap()
{
    MapTimes times;
    HeadlessGame game({.Frame = 1 / 60.});
    game.WaitForFirstScenery();
    growCampaign(game.Context());
    const auto map = Named<ScenerySettingId>("Sceneries/Map");
    times.OpenMilliseconds = bench::timeOf<std::milli>(
        [&] { game.WaitFor(game.Service<ISceneryService>().Show(map).WaitForShow()); });

    StoryActScrollView* list = nullptr;
    // Looks through the roots until one has the list below it; later roots are passed over.
    for (const eng::Object* root : eng::Scenes::current().active().roots())
        if (!list)
            list = root->below<StoryActScrollView>();
    // Without this check a map that shows fewer stages would just seem fast.
    if (!list || list->count() < StageCount) // the other acts have a place each
        throw eng::Error(eng::ErrorKind::InvalidState, "the map doesn't show all stages");
    // The jump gets a frame of its own before the clock starts, so the time holds nothing but the
    // way to index 399.
    list->jump(0);
    game.Advance();
    list->scrollTo(StageCount - 1, 10);
    int frames = 0;
    const double scrolling = bench::timeOf<std::micro>([&] {
        for (; list->isMoving(); ++frames)
            game.Advance();
    });
    // The number of frames isn't fixed: it is however many the list took to come to rest.
    times.ScrollMicroseconds = scrolling / frames;
    return times;
}

const bench::Register All{{"map_open_ms", "ms", [] { return measureMap().OpenMilliseconds; }},
    {"map_scroll_us", "us", [] { return measureMap().ScrollMicroseconds; }}};

} // namespace
