/*
 * Runs the game in a victim that is killed over and over on one folder, and compares the wins each
 * start finds with those it was last told of. The victim tells a number only after the frame that
 * saves it.
 */
#include "userdata/KilledGame.h"

#include "harness/Victim.h"
#include "userdata/CommonData.h"
#include "userdata/PlayerFixture.h"

#include <gtest/gtest.h>

#include <chrono>
#include <random>

namespace Corvane {
namespace {

/// The game, winning and saving without end. It tells how many wins it found, and each one it has saved.
void PlayUntilKilled(const std::string& folder, const harness::Victim::Tell& tell)
{
    Session session(folder);
    session.Load();
    auto& common = session.Data<CommonData>();
    tell(std::to_string(common.GetMatchCount()));
    for (;;) {
        common.MatchFinished(true);
        session.user.SaveNow();
        session.engine.advance(0.02);
        tell(std::to_string(common.GetMatchCount()));
    }
}

} // namespace

void KillGameWhileItSaves(int kills, uint32_t seed)
{
    using Clock = std::chrono::steady_clock;
    const TemporaryFolder folder;
    std::mt19937 random(seed);
    std::chrono::duration<double> saving(0.002); // how long a save takes here
    int saved = 0;
    for (int i = 0; i < kills; ++i) {
        harness::Victim game(
            [&](const harness::Victim::Tell& tell) { PlayUntilKilled(folder.Path(), tell); });
        const std::optional<std::string> told = game.next();
        ASSERT_TRUE(told) << "the game didn't start";
        const int found = std::stoi(*told);
        ASSERT_GE(found, saved) << "a saved win is lost after " << i << " kills";
        // One more is allowed: the kill may come after the save is on the disk and before it is
        // told.
        ASSERT_LE(found, saved + 1);
        saved = found;
        if (i % 2 == 0) {
            const auto before = Clock::now();
            saved = std::stoi(game.next().value());
            saving = Clock::now() - before;
        }
        // Up to one and a half times a save's length, so kills fall before, within and after it.
        game.killAfter(saving.count() * std::uniform_real_distribution(0.0, 1.5)(random),
            [&](const std::string& wins) { saved = std::stoi(wins); });
    }
    // Each even round waits for one more saved win, so 20 kills give at least 10.
    EXPECT_GE(saved, kills / 2);
    EXPECT_TRUE(eng::Folder(folder.Path()).list("damaged/*").empty());
}

} // namespace Corvane
