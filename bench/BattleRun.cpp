#include "Measure.h"
#include "abilities/bonus/BonusAbilityRollData.h"
#include "abilities/bonus/ICardChooser.h"
#include "battle/run/GameplayBehaviourSetting.h"
#include "battle/run/MatchMakingService.h"
#include "castle/campaign/CastleSetting.h"
#include "engine/app/Engine.h"
#include "game/Game.h"
#include "settings/SettingsManager.h"
#include "ui/sceneries/ISceneryService.h"

#include <chrono>
#include <filesystem>

namespace Corvane {
namespace {

struct FirstCard final : ICardChooser {
    void Choose(BonusAbilityRollData& roll) override { roll.SelectItems({roll.RolledItems.front()}); }
};

/// Three minutes on the wall of the last stage, at 50 frames a second and without drawing.
double RunSeconds()
{
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "bastionfall-run";
    std::filesystem::remove_all(folder);
    FirstCard chooser;
    eng::Engine engine{{.files = {.dataFolder = folder}}};
    IContext& context = eng::create("Game").add<Game>().GetContext();
    context.Services().Register(chooser);
    const auto& sceneries = *context.Services().Require<ISceneryService>();
    while (!sceneries.IsTopSceneryReady())
        engine.advance(0.02);
    const CastleSettingId castle = SettingsManager::Get<CastleSettingCollection>()->MainCastleId;
    auto& behaviour = const_cast<GameplayBehaviourSetting&>(*castle->GameplayBehaviourId.operator->());
    behaviour.WinSceneryId = behaviour.LoseSceneryId = {}; // nobody is there to leave them
    auto& matches = *context.Services().Require<MatchMakingService>();

    const auto start = std::chrono::steady_clock::now();
    eng::Task<bool> run;
    for (int frame = 0; frame < 3 * 60 * 50; ++frame) {
        if (!run.pending())
            run = matches.PlayInstant({.Castle = castle, .Stage = castle->Stages.back()});
        engine.advance(0.02);
    }
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

const bench::Register All{{"battle_run_s", "s", RunSeconds}};

} // namespace
} // namespace Corvane
