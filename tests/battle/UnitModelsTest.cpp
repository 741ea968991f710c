#include "battle/TestRange.h"
#include "battle/agents/enemies/BaseEnemySetting.h"
#include "cards/BaseUnitSetting.h"
#include "settings/SettingsManager.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

TEST(UnitModels, HaveTheMovementsThatTheirAnimatorsShow)
{
    TestRange range;
    const auto spawnAll = [&](const BaseSettingsCollection& kinds, auto spawn) {
        ASSERT_GT(kinds.GetChildCount(), 0u);
        for (size_t i = 0; i < kinds.GetChildCount(); ++i)
            (range.*spawn)(kinds.GetChild(i).GetName().c_str(), {static_cast<float>(i) - 10, 0, 25});
    };
    spawnAll(*SettingsManager::Get<UnitsSettingCollection>(), &TestRange::SpawnUnit);
    spawnAll(*SettingsManager::Get<EnemySettingCollection>(), &TestRange::SpawnEnemy);
    range.Advance(0.1);
    EXPECT_EQ(range.Game.Errors, "");
}

} // namespace
} // namespace Corvane
