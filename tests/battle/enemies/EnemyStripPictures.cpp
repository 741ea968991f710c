/*
 * Films enemies in a test range and saves each film as a sheet of pictures, Columns frames to a
 * row. DrawBosses and DrawPage pick kinds from the settings and hand them to DrawEnemies, which
 * films them one at a time. DrawOrb and DrawDeaths play scenes of their own. The table at the end
 * ties a name to each drawing, which gets the path of the sheet to write.
 */
#include "Pictures.h"
#include "battle/RangeFilm.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "settings/SettingsManager.h"

namespace Corvane {
namespace {

using eng::Int2;
using eng::Vec3;

constexpr int Columns = RangeFilm::Columns;

// The amount is a loss: it is negated here, so callers pass 1 for a scratch and 1e6 for a blow
// meant to kill. An empty handle is passed over.
void Hurt(const eng::Handle<EnemyBase>& enemy, double damage)
{
    if (enemy)
        enemy->AttackActionAgent().DirectResourceEffect(
            Named<ResourceGroupId>("AttributeSystem/Common#Health"), -damage);
}

/// How each of them strikes, then how he is hit and falls.
void DrawEnemies(const std::filesystem::path& file, RangeFilm& film, std::span<const EnemySettingId> kinds,
    int timesLarger)
{
    const auto advance = [&](double seconds) { film.Range.Advance(seconds); };
    for (const EnemySettingId& kind : kinds) {
        constexpr float Wall = 7;
        // It starts 1.5 units short of its attack distance, so the walk is brief. With a distance
        // of 10 that is z = 7 + 10 + 1.5 = 18.5.
        film.Range.SpawnEnemy(kind->GetName().c_str(), {0, 0, Wall + kind->DistanceToAttack + 1.5f});
        const eng::Handle<EnemyBase> enemy = film.Range.Service<AgentService>().ActiveEnemies().front();
        advance(static_cast<double>(kind->SpawnDelay) + 1);
        film.LookAt(enemy->GetPosition() + Vec3(0, 2 * timesLarger, 0), Int2(120 * timesLarger));
        film.Row(0.1 * timesLarger); // bosses take their time
        const double step = 0.04 * timesLarger;
        Hurt(enemy, 1);
        // Four frames for the wound and Columns - 4 for the fall make up one full row together.
        film.Album.Film(4 * step, step, advance);
        Hurt(enemy, 1e6);
        film.Album.Film((Columns - 4) * step, step, advance);
        advance(2);
        // The next round takes front() for its new enemy, so nobody may be left over from this
        // one.
        film.Range.Service<AgentService>().ResetEnemiesOnly();
    }
    film.Album.SaveSheet(file, Columns);
}

bool IsBoss(const EnemySettingId& kind)
{
    return kind->Class == EnemyClass::Boss;
}

void DrawBosses(const std::filesystem::path& file)
{
    constexpr int TimesLarger = 2;
    RangeFilm film(TimesLarger);
    auto kinds = SettingsManager::Get<EnemySettingCollection>()->GetAllSettingIds();
    std::erase_if(kinds, std::not_fn(IsBoss));
    DrawEnemies(file, film, kinds, TimesLarger);
}

/// A quarter of all others, also of those who are new.
void DrawPage(const std::filesystem::path& file, size_t page)
{
    constexpr size_t Pages = 4;
    RangeFilm film(1);
    auto kinds = SettingsManager::Get<EnemySettingCollection>()->GetAllSettingIds();
    std::erase_if(kinds, IsBoss);
    // Multiplying before dividing lets the pages meet without gap or overlap. Ten kinds give 0-2,
    // 2-5, 5-7 and 7-10, with the end excluded.
    const size_t first = kinds.size() * page / Pages, next = kinds.size() * (page + 1) / Pages;
    DrawEnemies(file, film, std::span(kinds).subspan(first, next - first), 1);
}

/// It charges and fires, and bursts with the last of those who feed it.
void DrawOrb(const std::filesystem::path& file)
{
    RangeFilm film(2);
    film.Range.SpawnEnemy("Doom Orb", {0, 0, 21});
    film.Range.Advance(1);
    film.LookAt({0, 0, 16}, {240, 440});
    film.Row(0.35);
    film.Row(0.1);
    for (const eng::Handle<EnemyBase>& enemy : film.Range.Service<AgentService>().ActiveEnemies())
        Hurt(enemy, 1e6);
    film.Row(0.05);
    film.Album.SaveSheet(file, Columns);
}

/// Each by another element.
void DrawDeaths(const std::filesystem::path& file)
{
    RangeFilm film(1);
    constexpr const char* Elements[] = {"Metal", "Fire", "Ice", "Light", "Nature", "Dark"};
    for (const char* element : Elements) {
        film.Range.SpawnEnemy("Grunt", {0, 0, 16});
        film.Range.Advance(0.3);
        film.LookAt({0, 2, 16}, Int2(120));
        const std::string name = "AttributeSystem/Attributes/" + std::string(element) + " Damage";
        ResourceDamage damage;
        damage.Attribute
            = eng::as<const ResourceAttributeSettings>(Named<AttributeSettingId>(name).GetSettings());
        damage.TargetResource = Named<ResourceGroupId>("AttributeSystem/Common#Health");
        damage.DamageMultiplier = -1;
        damage.FinalDamage = -1e6;
        // Nothing is reset in this loop: front() is the new grunt because the last one has had its
        // row and a further second to leave the list.
        EnemyBase& enemy = *film.Range.Service<AgentService>().ActiveEnemies().front();
        enemy.AttackActionAgent().GetAttributeAgent().ApplyResourceEffect(damage);
        film.Row(0.04);
        film.Range.Advance(1);
    }
    film.Album.SaveSheet(file, Columns);
}

// Names count pages from 1 and DrawPage from 0. The number of page entries must match Pages, or
// some kinds are never drawn.
const pictures::Register All{{"strip-deaths", DrawDeaths}, {"strip-bosses", DrawBosses},
    {"strip-orb", DrawOrb}, {"strip-enemies-1", [](auto& file) { DrawPage(file, 0); }},
    {"strip-enemies-2", [](auto& file) { DrawPage(file, 1); }},
    {"strip-enemies-3", [](auto& file) { DrawPage(file, 2); }},
    {"strip-enemies-4", [](auto& file) { DrawPage(file, 3); }}};

} // namespace
} // namespace Corvane
