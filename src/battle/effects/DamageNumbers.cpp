/*
 * Gathers hits for a moment, then shows each sum or word once as a fly-over. Add and AddWord fill
 * m_Numbers, where new entries are dropped once it holds Most; OnUpdate ages them, places and
 * shows those that have gathered long enough, and removes them after Seen. Shown entries stay in
 * the list so that later ones can avoid them.
 */
#include "battle/effects/DamageNumbers.h"

#include "framework/IContext.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"
#include "ui/flyovers/FlyOverSetting.h"
#include "ui/flyovers/IFlyOverManager.h"

namespace Corvane {

using eng::Vec3;

namespace {

constexpr float Gathering = 0.04f, Seen = 0.6f; // seconds
constexpr float Width = 2.4f, Height = 1; // of a number, in units of the field
constexpr float Letter = 0.55f; // width of one in a word; wide ones of other scripts have several bytes

/// How far up the screen something stands, as the battle's camera looks down.
float ScreenHeight(Vec3 place)
{
    return 0.74f * place.y + 0.67f * place.z;
}

} // namespace

void DamageNumbers::Initialize(IContext& context)
{
    m_Context = &context;
    // Add and AddWord stop at Most, so the list needs no more memory after this.
    m_Numbers.reserve(Most);
}

void DamageNumbers::Add(
    int spawnIndex, Vec3 position, int64_t damage, bool isCritical, const FlyOverSettingId& kind)
{
    for (Number& number : m_Numbers) {
        // Words carry a damage of 0, so without the first test a hit would vanish into one. Hits
        // of 30 and 25 become 55, but -10 gets a number of its own.
        const bool isAlike = number.Word.empty() && (number.Damage < 0) == (damage < 0); // no healing
        if (number.SpawnIndex != spawnIndex || number.IsShown || !isAlike)
            continue;
        // Position, kind and age stay those of the first hit, so steady hits can't put off the
        // moment when the number is shown.
        number.Damage += damage;
        number.IsCritical |= isCritical;
        return;
    }
    if (m_Numbers.size() < Most)
        m_Numbers.push_back({spawnIndex, position, damage, isCritical, kind});
}

void DamageNumbers::AddWord(
    int spawnIndex, Vec3 position, const FlyOverSettingId& kind, const std::string& word)
{
    // One entry for the same index is enough to drop the word, even a number that still gathers.
    const bool isBusy = std::ranges::find(m_Numbers, spawnIndex, &Number::SpawnIndex) != m_Numbers.end();
    if (!isBusy && m_Numbers.size() < Most)
        m_Numbers.push_back({spawnIndex, position, 0, false, kind, word});
}

void DamageNumbers::OnUpdate(float time)
{
    std::erase_if(m_Numbers, [&](Number& number) {
        number.Age += time;
        if (!number.IsShown && number.Age >= Gathering) {
            MoveFromOthers(number);
            // Set after the move, because touches passes over what isn't shown yet; otherwise the
            // number would collide with itself and climb until the tries run out.
            number.IsShown = true;
            Show(number);
        }
        return number.Age >= Gathering + Seen;
    });
}

float DamageNumbers::WidthOf(const Number& number)
{
    // A word of 6 bytes counts as 3.3 wide, one of 4 bytes as 2.4 instead of 2.2.
    return std::max(Width, Letter * static_cast<float>(number.Word.size()));
}

/// Side by side, "25" and "24" would read as 2524: the later one stands higher.
void DamageNumbers::MoveFromOthers(Number& number) const
{
    const auto touches = [&](const Number& other) {
        // Position stays where the number began, so its climb is worked out from its age: 1.2 over
        // the time it is seen, 0.6 after 0.3 s.
        const float risen = 1.2f * (other.Age - Gathering) / Seen;
        const float width = (WidthOf(number) + WidthOf(other)) / 2;
        return other.IsShown && std::abs(other.Position.x - number.Position.x) < width
            && std::abs(ScreenHeight(other.Position) + risen - ScreenHeight(number.Position)) < Height;
    };
    // A step of 0.5 lifts it by 0.37 on the screen, so three steps clear another that has just
    // begun at the same place. After 12 steps it stays where it is, even if it still touches one.
    for (size_t tries = 0; tries < Most && std::ranges::any_of(m_Numbers, touches); ++tries)
        number.Position.y += Height / 2;
}

void DamageNumbers::Show(const Number& number)
{
    // Looked up when the first number is shown, and again each time as long as EnemyHit is empty.
    if (m_EnemyHit.IsEmpty()) { // the interface of the scene comes after this
        m_FlyOverManager = m_Context->Services().Get<IFlyOverManager>();
        m_EnemyHit = m_Context->Settings().Require<FlyOverSettingCollection>()->EnemyHit;
    }
    const FlyOverSettingId& kind = number.Kind.IsEmpty() ? m_EnemyHit : number.Kind;
    if (m_FlyOverManager && !kind.IsEmpty())
        eng::detach(m_FlyOverManager->ShowInUI(kind,
            number.Word.empty() ? FlyOverDamageFormatter::Format(std::abs(number.Damage)) : number.Word,
            number.Position, number.IsCritical ? FlyOverLook::Critical : FlyOverLook::Normal));
}

} // namespace Corvane
