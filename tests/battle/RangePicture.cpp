#include "Pictures.h"
#include "battle/TestRange.h"
#include "engine/app/Window.h"

namespace Corvane {
namespace {

void DrawFight(const std::filesystem::path& file)
{
    TestRange range;
    const eng::Window window(*range.Game.Engine, {"", eng::Camera::windowSize()});
    range.SpawnUnit("Ballista", {0, 4.2f, -0.5f});
    range.SpawnUnit("Archer", {-6, 4.2f, -0.5f});
    range.SpawnUnit("Mage", {6, 4.2f, -0.5f});
    const char* const Kinds[] = {"Grunt", "Runner", "Brute", "Flyer", "Shield Bearer"};
    for (int i = 0; i < 15; ++i)
        range.SpawnEnemy(Kinds[i % 5], {i * 37 % 17 - 8, 0, 14 + i * 2});
    range.SpawnEnemy("Warlord", {0, 0, 40});
    range.Advance(3.2);
    eng::Device::current().savePicture(file);
}

const pictures::Register All{{"battle-fight", DrawFight}};

} // namespace
} // namespace Corvane
