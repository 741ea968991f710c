/*
 * Takes series of pictures of units at work on the test range. Draw owns the range: it calls the
 * given function once to place units and enemies, then advances to one moment after another and
 * takes a picture at each. The functions below differ in what they place and in what they do to it
 * beforehand, such as changing an attack's figures, putting a finger on the screen or damaging the
 * wall. The table at the end registers them by name.
 */
#include "Pictures.h"
#include "battle/TestRange.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "engine/input/Input.h"

namespace Corvane {
namespace {

using eng::Vec3;

/// Plays on the test range up to each of these moments, and draws them all: NAME.png, NAME-2.png...
template <class Prepare>
void Draw(const std::filesystem::path& file, std::initializer_list<double> moments, Prepare&& prepare)
{
    TestRange range;
    // Time that passes in here isn't counted: the moments start when it returns.
    prepare(range);
    double now = 0;
    int number = 0;
    for (const double moment : moments) {
        // Moments count from the start and must rise. The exchange hands back the previous one, so
        // {0.36, 1.32, 1.9} advances by 0.36, 0.96 and 0.58 seconds. A moment earlier than the
        // last would advance nothing and repeat the picture.
        range.Advance(moment - std::exchange(now, moment));
        const std::string end = ++number == 1 ? ".png" : "-" + std::to_string(number) + ".png";
        range.Game.TakePicture(file.parent_path() / (file.stem().string() + end));
    }
}

// The x values step by 3 within -8 to 8, because 37 % 17 is 3, and don't repeat before the 18th
// enemy. With 16 of them z runs from 17 to 39.5.
void AddCrowd(TestRange& range, int count = 16)
{
    const char* const Kinds[] = {"Brute", "Grunt", "Brute", "Shield Bearer"};
    for (int i = 0; i < count; ++i)
        range.SpawnEnemy(Kinds[i % 4], {i * 37 % 17 - 8, 0, 17 + i * 1.5f});
}

/// So that one picture shows what cards do to an attack.
void Change(const char* attack, std::initializer_list<std::pair<const char*, double>> figures)
{
    auto& attributes = Change(Named<AttackActionSettingId>(attack)).m_Attributes;
    for (const auto& [name, value] : figures) {
        const auto attribute = Named<AttributeSettingId>(name);
        // Overwrites an attribute that the attack has and appends one that it lacks, so it never
        // ends up with two of the same id through this.
        auto found = std::ranges::find(attributes, attribute, &ItemAttribute::Sid);
        if (found == attributes.end())
            found = attributes.insert(found, ItemAttribute());
        found->Sid = attribute;
        found->V = value;
    }
}

void DrawHeroes(const std::filesystem::path& file)
{
    Draw(file, {0.36, 1.32, 1.9}, [](TestRange& range) {
        const char* const Names[]
            = {"Archer", "Mage", "Priest", "Lumberjack", "Mirror Maid", "Lens Grinder", "Kite Flyer"};
        for (int i = 0; i < 7; ++i)
            range.SpawnUnit(Names[i], {-8 + static_cast<float>(i) * 2.65f, 4.2f, -0.5f});
        AddCrowd(range);
    });
}

void DrawWeapons(const std::filesystem::path& file)
{
    Draw(file, {0.7, 1.3}, [](TestRange& range) {
        range.SpawnUnit("Twin Cannon", {-3, 4.2f, -0.5f});
        range.SpawnUnit("Hand Bows", {5, 4.2f, -0.5f});
        AddCrowd(range);
    });
}

void DrawTraps(const std::filesystem::path& file)
{
    Draw(file, {0.1, 1.3, 2.1, 3.5}, [](TestRange& range) {
        const char* const Names[] = {"Spikes", "Mine", "Palisade"};
        for (int i = 0; i < 6; ++i)
            range.SpawnUnit(
                Names[i % 3], {-7.2f + static_cast<float>(i) * 2.9f, 0, i % 3 == 2 ? 11.6f : 9.3f});
        const char* const Kinds[] = {"Grunt", "Runner", "Grunt", "Shield Bearer", "Flyer"};
        for (int i = 0; i < 20; ++i)
            range.SpawnEnemy(Kinds[i % 5], {i * 37 % 17 - 8, 0, 13 + i / 2});
    });
}

void DrawVolleys(const std::filesystem::path& file)
{
    Draw(file, {0.42, 0.6, 0.9}, [](TestRange& range) {
        // The figures are changed before the ballista is spawned, so that it starts with them.
        Change("Gameplay/Attack Actions/Ballista Bolt",
            {{"AttributeSystem/Attributes/Shots", 5}, {"AttributeSystem/Attributes/Bounce", 2},
                {"AttributeSystem/Attributes/Pierce", 3}});
        range.SpawnUnit("Ballista", {0, 4.2f, -0.5f});
        AddCrowd(range);
    });
}

void DrawDeaths(const std::filesystem::path& file)
{
    Draw(file, {0.75, 0.95, 1.15}, [](TestRange& range) {
        Change("Gameplay/Attack Actions/Ballista Bolt",
            {{"AttributeSystem/Attributes/Shots", 7}, {"AttributeSystem/Attributes/Pierce", 9},
                {"AttributeSystem/Attributes/Metal Damage", 900}});
        range.SpawnUnit("Ballista", {0, 4.2f, -0.5f});
        const char* const Kinds[] = {"Grunt", "Runner", "Archer", "Brute", "Healer"};
        // 5 and 13 share no divisor, so the 12 enemies get different x values between -6 and 6,
        // one for each depth from 12 to 23.
        for (int i = 0; i < 12; ++i)
            range.SpawnEnemy(Kinds[i % 5], {i * 5 % 13 - 6, 0, 12 + i});
    });
}

void DrawAiming(const std::filesystem::path& file)
{
    Draw(file, {0.8}, [](TestRange& range) {
        range.SpawnUnit("Ballista", {0, 4.2f, -0.5f});
        AddCrowd(range);
        // Gives the ballista half a second to get going before the finger comes down. No Up
        // follows, so the finger is still held in the picture 0.8 seconds later.
        range.Advance(0.5);
        eng::Input::current().feed({eng::PointerEvent::Phase::Down, 1, {720, 1250}, {}, 0});
    });
}

void DrawRuin(const std::filesystem::path& file)
{
    Draw(file, {0.12, 1.5}, [](TestRange& range) {
        range.SpawnUnit("Ballista", {0, 4.2f, -0.5f});
        range.SpawnUnit("Archer", {-6.2f, 4.2f, -0.5f});
        range.SpawnUnit("Mage", {4.8f, 4.2f, -0.5f});
        auto& wall = range.Service<WallDefendedBase>();
        // Takes 800 of the 1000 health that the range gives the wall, leaving 200.
        wall.AttackActionAgent().DirectResourceEffect(
            Named<ResourceGroupId>("AttributeSystem/Common#Health"), -800);
    });
}

const pictures::Register All{{"range-heroes", DrawHeroes}, {"range-weapons", DrawWeapons},
    {"range-traps", DrawTraps}, {"range-volleys", DrawVolleys}, {"range-deaths", DrawDeaths},
    {"range-aiming", DrawAiming}, {"range-ruin", DrawRuin}};

} // namespace
} // namespace Corvane
