#include "events/dungeon/DungeonEventSetting.h"
#include "events/dungeon/DungeonEventUserData.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

DungeonEventUserData AtFloorIndex(int floor)
{
    DungeonEventUserData data;
    while (data.GetFloorIndex() < floor)
        data.WinFloor();
    return data;
}

TEST(DungeonData, FallsBackToTheLastTenthFloorWithEachOpening)
{
    struct Case {
        int Before, After; // indices
    };
    for (const Case& c : {Case{0, 0}, {8, 0}, {9, 9}, {10, 9}, {18, 9}, {19, 19}, {25, 19}}) {
        SCOPED_TRACE(c.Before);
        DungeonEventUserData data = AtFloorIndex(c.Before);
        data.SetPower(1, 3);
        data.BeginSeason();
        EXPECT_EQ(data.GetFloorIndex(), c.After);
        EXPECT_EQ(data.GetHighestWinFloorIndex(), c.Before - 1) << "the record stays";
        EXPECT_FALSE(data.HasPower(1));
    }
}

TEST(DungeonData, PaysEachNewFloorOnce)
{
    DungeonEventUserData data = AtFloorIndex(3);
    EXPECT_EQ(data.TakeNewFloors(), 3);
    EXPECT_EQ(data.TakeNewFloors(), 0);
    data.LoseFloor();
    data.WinFloor(); // won before
    EXPECT_EQ(data.TakeNewFloors(), 0);
    data.WinFloor();
    EXPECT_EQ(data.TakeNewFloors(), 1);
}

TEST(DungeonData, FillsTicketsUpOnceADay)
{
    const eng::DateTime noon(2027, 1, 7, 12), evening(2027, 1, 7, 23), night(2027, 1, 8, 0);
    struct Case {
        const char* Why;
        eng::DateTime Now;
        int Held, PerDay, Given;
    };
    const Case day[] = {
        {"a new player", noon, 0, 5, 5},
        {"spent since then", evening, 0, 5, 0},
        {"a pass was bought", evening, 0, 6, 1},
        {"it has ended", evening, 0, 5, 0},
        {"and is bought again", evening, 0, 6, 0},
        {"the next day", night, 2, 6, 4},
        {"the evening again, for who travels west", evening, 2, 6, 0},
        {"a week later, with a gift", {2027, 1, 15, 9}, 9, 5, 0},
    };
    DungeonEventUserData data;
    for (const Case& c : day) {
        SCOPED_TRACE(c.Why);
        EXPECT_EQ(data.Refill(c.Now, c.Held, c.PerDay), c.Given);
    }
    EXPECT_TRUE(data.GetNextReset() == eng::DateTime(2027, 1, 16));
}

TEST(DungeonData, BossesTakeTurns)
{
    DungeonEventSetting dungeon;
    EXPECT_TRUE(dungeon.GetBoss(2).IsEmpty());
    for (int i = 0; i < 3; ++i)
        dungeon.m_BossList.emplace_back(eng::Guid::random());
    EXPECT_EQ(dungeon.GetBoss(2), dungeon.m_BossList[1]);
    EXPECT_EQ(dungeon.GetBoss(5), dungeon.m_BossList[2]);
    EXPECT_EQ(dungeon.GetBoss(8), dungeon.m_BossList[0]);
    dungeon.m_BossSpawnOnFloor = 0;
    EXPECT_EQ(dungeon.GetBoss(8), dungeon.m_BossList[0]);
}

} // namespace
} // namespace Corvane
