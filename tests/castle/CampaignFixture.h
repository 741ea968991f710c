#pragma once

#include "Reports.h"
#include "TestGame.h"
#include "castle/campaign/CastleService.h"

namespace Corvane {

/// A new player before a main castle of four stages, the first of which is open.
struct CampaignFixture : testing::Test {
    TestGame Game;
    Reports Told;
    CastleSettingCollection& Castles = Game.Settings<CastleSettingCollection>();
    CastleSetting& Main = Game.Add<CastleSetting>("Main", Castles);
    std::array<StageSetting*, 4> Stages{};

    CampaignFixture()
    {
        Castles.MainCastleId = Main;
        Main.IsUnlockedByDefault = true;
        for (size_t i = 0; i < Stages.size(); ++i) {
            Stages[i] = &Game.Add<StageSetting>("Stage " + std::to_string(i + 1));
            Main.Stages.push_back(*Stages[i]);
        }
        Stages[0]->IsUnlockedByDefault = Stages[0]->EpicDifficultyRule.IsFirstStage = true;
    }

    CastleService& Castle() { return Game.Service<CastleService>(); }
    StageSettingId Stage(int number) const { return *Stages[static_cast<size_t>(number - 1)]; }
    void Play(int stage, float health, StageDifficulty difficulty = StageDifficulty::Common)
    {
        Castle().UpdateStageData(Stage(stage), health, 60, difficulty);
    }
    /// "11--": the first two stages are open.
    std::string Open(StageDifficulty difficulty)
    {
        std::string open;
        for (const StageSettingId& stage : Main.Stages)
            open += Castle().IsStageUnlocked(stage, difficulty) ? '1' : '-';
        return open;
    }
};

} // namespace Corvane
