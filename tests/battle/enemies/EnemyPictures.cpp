/*
 * Draws pictures of enemies in a running game and saves each to the file it is given. Each picture
 * starts its own range or player, brings in the enemies, lets an exact time pass so that movements
 * and effects are caught midway, and saves what the device shows. The melee, ranged and support
 * pictures share `Draw`; the others need a scenery, a leader or deaths by element and set
 * themselves up. The table at the end gives each function the name it is registered under.
 */
#include "Pictures.h"
#include "battle/BattleMessages.h"
#include "battle/TestRange.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/enemies/EnemyLeaderService.h"
#include "battle/agents/enemies/EnemySpawnPoint.h"
#include "battle/hud/StageInfoEnemyWidget.h"
#include "battle/run/StagePlayer.h"
#include "engine/app/Window.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

struct Place {
    const char* Kind;
    eng::Vec3 Position;
};

// Strikes every active enemy of its kind, not just one: 30 for "Shield Bearer" in the support
// picture goes to both of them.
struct Wound {
    const char* Kind;
    double Damage;
};

// Takes the short name that the lists use: "Grunt" becomes "Enemies setting/Classes/Grunt".
EnemySettingId KindOf(const char* name)
{
    return Named<EnemySettingId>("Enemies setting/Classes/" + std::string(name));
}

/// Several kinds at once: some seconds after they came, and a moment after these wounds.
void Draw(const std::filesystem::path& file, std::initializer_list<Place> places, double seconds,
    std::initializer_list<Wound> wounds = {})
{
    TestRange range;
    const eng::Window window(*range.Game.Engine, {"", eng::Camera::windowSize()});
    for (const Place& place : places)
        range.SpawnEnemy(place.Kind, place.Position);
    range.Advance(seconds);
    const auto health = Named<ResourceGroupId>("AttributeSystem/Common#Health");
    for (const Wound& wound : wounds)
        for (const eng::Handle<EnemyBase>& enemy : range.Service<AgentService>().ActiveEnemies())
            if (enemy->Id() == KindOf(wound.Kind))
                enemy->AttackActionAgent().DirectResourceEffect(health, -wound.Damage);
    // Long enough for the wounds to show, short enough to catch their effects. It adds to
    // `seconds`: the melee picture is taken at 1.72 s.
    range.Advance(0.12);
    eng::Device::current().savePicture(file);
}

// The positions are where the enemies start, not where the picture shows them, so a change of the
// time also moves those that walk. The keg's wound of 1e6 is meant to finish it just before the
// picture.
void DrawMelee(const std::filesystem::path& file)
{
    Draw(file,
        {{"Ram", {-6, 0, 38}}, {"Ram", {1, 0, 23}}, {"Powder Keg", {4, 0, 22}}, {"Grunt", {6, 0, 23}},
            {"Grunt", {3, 0, 25}}, {"Daredevil", {-2, 0, 21}}, {"Daredevil", {-7, 0, 15}},
            {"Jester", {-6, 0, 27}}, {"Jester", {-2, 0, 31}}, {"Gong Bearer", {5, 0, 35}},
            {"Shield Bearer", {2, 0, 36}}, {"Hive Egg", {5, 0, 10}}, {"Hiveling", {2, 0, 14}},
            {"Hiveling", {1, 0, 12}}},
        1.6, {{"Powder Keg", 1e6}});
}

void DrawRanged(const std::filesystem::path& file)
{
    Draw(file,
        {{"Catapult", {5, 0, 26.5f}}, {"Bone Thrower", {-5, 0, 28.5f}}, {"Shade Archer", {-2, 0, 18.2f}},
            {"Shade Archer", {1, 0, 22.6f}}, {"Archer", {-7.5f, 0, 23}}, {"Hive Walker", {4, 0, 20.8f}},
            {"Doom Orb", {0, 0, 34}}},
        2.25);
}

void DrawSupport(const std::filesystem::path& file)
{
    Draw(file,
        {{"Rift Dancer", {-3, 0, 26}}, {"Grunt", {-5, 0, 28}}, {"Grunt", {-1, 0, 29}}, {"Healer", {5, 0, 22}},
            {"Leech Doctor", {2, 0, 20}}, {"Gong Bearer", {5, 0, 33}}, {"Shield Bearer", {2, 0, 34}},
            {"Shield Bearer", {7, 0, 35}}, {"Hive Walker", {-6, 0, 36}}},
        5.03, {{"Shield Bearer", 30}, {"Gong Bearer", 1e6}, {"Leech Doctor", 40}});
}

void DrawInfo(const std::filesystem::path& file)
{
    Player player;
    const eng::Window window(*player.Engine, {"", eng::Camera::windowSize()});
    auto& sceneries = player.Service<ISceneryService>();
    player.WaitUntil([&] { return sceneries.IsTopSceneryReady(); }, "the first scenery");
    // Published before the scenery opens, so that a count kept from these messages already stands
    // at 7 when it is shown.
    for (int i = 0; i < 7; ++i)
        Messages::Publish(BattleMessages::ENEMY_KILLED, KindOf("Rift Dancer"), 0, false);
    const auto info = Named<ScenerySettingId>("Sceneries/EnemyInfo");
    const auto enemy = KindOf("Rift Dancer");
    player.WaitFor(sceneries.Show(info, EnemyInfoData(enemy)).WaitForShow());
    player.Wait(0.5);
    eng::Device::current().savePicture(file);
}

/// Its leader threatens while the marks of the next ones rise.
void DrawLeader(const std::filesystem::path& file)
{
    StagePlayer player;
    player.Begin();
    player.Wait(4);
    auto& agents = player.InBattle<AgentService>();
    // The template of the marks has to be loaded before the first mark is shown.
    player.WaitFor(agents.PrepareForSpawn({}, {eng::AssetAddress("templates/enemies/SpawnMark")}));
    // Detached, so that the three marks rise together while the leader reacts; waiting for each
    // would show them one after the other.
    for (const float x : {-5.f, 0.f, 5.f})
        eng::detach(agents.ShowEnemySpawnPoint({x, 0, 26}, 1).PlayShowAnimation());
    player.InBattle<EnemyLeaderService>().Emit(
        SettingsManager::Get<EnemyLeaderReactionSettingCollection>()->BossEnemyLeaderReaction);
    player.Wait(0.7);
    // Opened only now, so the time before runs without a window; the short wait after it leaves
    // room for a frame to be drawn.
    const eng::Window window(*player.Engine, {"", eng::Camera::windowSize()});
    player.Wait(0.04);
    eng::Device::current().savePicture(file);
}

/// Each by another element.
void DrawDeaths(const std::filesystem::path& file)
{
    TestRange range;
    const eng::Window window(*range.Game.Engine, {"", eng::Camera::windowSize()});
    constexpr const char* Elements[] = {"Metal", "Fire", "Ice", "Light", "Nature", "Dark"};
    // Two rows of three: x is -6, 0 or 6, and z is 16 or 24. The fifth, "Nature", stands at x 0, z
    // 24.
    for (size_t i = 0; i < std::size(Elements); ++i)
        range.SpawnEnemy(
            "Brute", {-6 + 6 * static_cast<float>(i % 3), 0, 16 + 8 * static_cast<float>(i / 3)});
    range.Advance(0.3);
    const auto health = Named<ResourceGroupId>("AttributeSystem/Common#Health");
    for (size_t i = 0; i < std::size(Elements); ++i) {
        const std::string name = "AttributeSystem/Attributes/" + std::string(Elements[i]) + " Damage";
        // `DirectResourceEffect` takes only a resource and an amount, so the damage is filled in
        // by hand here to carry the element's attribute. A loss is negative, as it is there.
        ResourceDamage damage;
        damage.Attribute
            = eng::as<const ResourceAttributeSettings>(Named<AttributeSettingId>(name).GetSettings());
        damage.TargetResource = health;
        damage.DamageMultiplier = -1;
        damage.FinalDamage = -1e6;
        // Relies on the list keeping the order of arrival and still holding all six while they are
        // struck; no time passes inside this loop.
        EnemyBase& enemy = *range.Service<AgentService>().ActiveEnemies()[i];
        enemy.AttackActionAgent().GetAttributeAgent().ApplyResourceEffect(damage);
    }
    // Catches the deaths midway: a longer wait would show less of them.
    range.Advance(0.36);
    eng::Device::current().savePicture(file);
}

// Built when the program starts, which only registers the names; a picture is drawn when its
// function is called.
const pictures::Register All{{"enemies-melee", DrawMelee}, {"enemies-ranged", DrawRanged},
    {"enemies-support", DrawSupport}, {"enemies-info", DrawInfo}, {"enemies-leader", DrawLeader},
    {"enemies-deaths", DrawDeaths}};

} // namespace
} // namespace Corvane
