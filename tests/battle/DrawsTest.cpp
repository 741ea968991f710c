/*
 * Counts the draw calls of a frame by swapping epoxy's function pointers for counting ones, and
 * checks that the count depends on the kinds of enemies rather than on how many there are. The
 * test spawns 8 enemies, counts, spawns 92 more of the same kinds and counts again.
 */
#include "battle/TestRange.h"
#include "engine/app/Window.h"
#include "engine/objects/Callback.h"

#include <epoxy/gl.h>

namespace Corvane {
namespace {

/// How many draws the next frame sends to the graphics card. One must have been drawn before: only then are
/// the card's functions known.
int DrawsOfFrame(TestRange& range)
{
    // Static, because the replacements must be plain functions without captures. The real pointers
    // are taken once, on the first call, so a later call can't take a counting one for real.
    static int s_Draws;
    static const auto s_DrawOne = epoxy_glDrawElements;
    static const auto s_DrawMany = epoxy_glDrawElementsInstanced;
    s_Draws = 0;
    const eng::Subscription asItWas([] {
        epoxy_glDrawElements = s_DrawOne;
        epoxy_glDrawElementsInstanced = s_DrawMany;
    });
    epoxy_glDrawElements = [](GLenum mode, GLsizei count, GLenum type, const void* indices) {
        ++s_Draws;
        s_DrawOne(mode, count, type, indices);
    };
    epoxy_glDrawElementsInstanced
        = [](GLenum mode, GLsizei count, GLenum type, const void* indices, GLsizei bodies) {
              ++s_Draws;
              s_DrawMany(mode, count, type, indices, bodies);
          };
    range.Advance(0.02);
    return s_Draws;
}

TEST(BattleDraws, GrowWithTheKindsOfEnemiesNotWithTheirNumber)
{
    const char* const Kinds[]
        = {"Grunt", "Runner", "Archer", "Brute", "Healer", "Shield Bearer", "Jester", "Flyer"};
    TestRange range;
    const auto spawn = [&](int count) {
        // x stays between -8 and 8: i = 1 gives 37 % 17 - 8 = -5.
        for (int i = 0; i < count; ++i)
            range.SpawnEnemy(Kinds[i % 8], {i * 37 % 17 - 8, 0, 12 + i % 20});
        range.Advance(1); // until the dust has settled
    };
    const auto count = [&] {
        const eng::Window window(*range.Game.Engine, {"", {90, 160}});
        range.Advance(0.02);
        return DrawsOfFrame(range);
    };
    spawn(8);
    const int few = count();
    spawn(92);
    EXPECT_LE(count(), few);
    EXPECT_LT(few, 80);
}

} // namespace
} // namespace Corvane
