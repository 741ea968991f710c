/*
 * Stages battles on the test range and takes a picture of each at a chosen moment. Draw makes the
 * range with a Ballista, calls the given function to add the rest and advance the time, and then
 * takes the picture. The table at the end ties a name to each scene.
 */
#include "Pictures.h"
#include "battle/TestRange.h"
#include "engine/input/Input.h"

namespace Corvane {
namespace {

void Draw(const std::filesystem::path& file, void (*play)(TestRange& range))
{
    TestRange range;
    range.SpawnUnit("Ballista", {0, 4.2f, -0.5f});
    play(range);
    range.Game.TakePicture(file);
}

void DrawFight(const std::filesystem::path& file)
{
    // The lambda can't capture anything, since Draw takes a plain function pointer.
    Draw(file, [](TestRange& range) {
        range.SpawnUnit("Archer", {-6, 4.2f, -0.5f});
        range.SpawnUnit("Mage", {6, 4.2f, -0.5f});
        const char* const Kinds[] = {"Grunt", "Runner", "Brute", "Flyer", "Shield Bearer"};
        for (int i = 0; i < 15; ++i)
            range.SpawnEnemy(Kinds[i % 5], {i * 37 % 17 - 8, 0, 14 + i * 2});
        range.SpawnEnemy("Warlord", {0, 0, 40});
        range.Advance(3.2);
    });
}

void DrawSiege(const std::filesystem::path& file)
{
    Draw(file, [](TestRange& range) {
        for (int i = 0; i < 4; ++i)
            range.SpawnEnemy("Archer", {-6 + i * 4, 0, 20});
        range.SpawnEnemy("Healer", {-2, 0, 16});
        range.SpawnEnemy("Brute", {3, 0, 8});
        range.SpawnEnemy("Brute", {-4, 0, 8});
        range.Advance(5.3);
        // The pointer stays down while the picture is taken.
        eng::Input::current().feed({eng::PointerEvent::Phase::Down, 1, {780, 1200}, {}, 0});
        range.Advance(0.1);
    });
}

const pictures::Register All{{"battle-fight", DrawFight}, {"battle-siege", DrawSiege}};

} // namespace
} // namespace Corvane
