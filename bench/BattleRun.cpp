/*
 * Times 9000 frames of a headless battle. No scenery follows a win or a loss, card rolls are
 * answered at once and a new run starts when the last has ended, so the frames stay filled with
 * fighting.
 */
#include "Measure.h"
#include "abilities/bonus/BonusAbilityRollData.h"
#include "abilities/bonus/ICardChooser.h"
#include "battle/run/GameplayBehaviourSetting.h"
#include "battle/run/MatchMakingService.h"
#include "castle/campaign/CastleSetting.h"
#include "designer/GameData.h"
#include "designer/HeadlessGame.h"
#include "settings/SettingsManager.h"

namespace Corvane {
namespace {

struct FirstCard final : ICardChooser {
    // Needs at least one rolled item, as front has no answer for an empty list.
    void Choose(BonusAbilityRollData& roll) override { roll.SelectItems({roll.RolledItems.front()}); }
};

/// Three minutes on the wall of the last stage, at 50 frames a second and without drawing.
double RunSeconds()
{
    // Declared before the game, so it is still there while the game's services are destroyed.
    FirstCard chooser;
    HeadlessGame game({});
    game.Context().Services().Register(chooser);
    game.WaitForFirstScenery();
    const CastleSettingId castle = SettingsManager::Get<CastleSettingCollection>()->MainCastleId;
    GameplayBehaviourSetting& behaviour = Change(castle->GameplayBehaviourId);
    behaviour.WinSceneryId = behaviour.LoseSceneryId = {}; // nobody is there to leave them
    auto& matches = game.Service<MatchMakingService>();

    // A task without a run isn't pending, so the first frame starts one. It lives outside the
    // lambda, which keeps its end out of the time.
    eng::Task<MatchStart> run;
    return bench::timeOf([&] {
        for (int frame = 0; frame < 3 * 60 * 50; ++frame) {
            if (!run.pending())
                run = matches.PlayInstant({.Castle = castle, .Stage = castle->Stages.back()});
            game.Advance();
        }
    });
}

const bench::Register All{{"battle_run_s", "s", RunSeconds}};

} // namespace
} // namespace Corvane
