#pragma once

#include "abilities/bonus/ICardChooser.h"
#include "cards/CardIds.h"
#include "designer/OpenField.h"

#include <functional>

namespace Corvane {

class BonusAbilitySetting;

/// What a short battle came to.
struct TrialFigures {
    int64_t Damage; // by the player's side
    int64_t Own; // of that, by whom the card helps
    int64_t WallHealth; // with the traps before it
    int64_t WallLost; // of the wall alone, since the enemies came; below 0: it was mended
    int64_t EnemyHealth; // of all who are left
    int Kills;
    double Way; // that those who are left have come, all together
    double Siege; // seconds that they could strike the wall, all together
    bool operator==(const TrialFigures&) const = default;
};

/// A battlefield on which the same crowd can be fought again and again: heroes, weapons and traps stand at a
/// high level, and whatever isn't changed ends the same way to the last bit.
class TrialField {
public:
    explicit TrialField(uint32_t seed);
    template <class T> T& Service() const { return m_Field.Service<T>(); }
    IContext& Context() const { return m_Field.Context(); }
    OpenField& Open() { return m_Field; }

    struct Battle {
        UnitSettingId Weapon;
        uint32_t Seed;
        double WallLost = 0.7; // share of its health
        const BonusAbilitySetting* Card = nullptr; // whose own damage counts; none: everybody's
        std::function<bool()> Prepare; // takes cards, while nobody moves; false: there is no battle
    };
    TrialFigures Fight(const Battle& battle);
    void TakeCard(const BonusAbilitySettingId& card);
    template <class T> T WaitFor(const eng::Task<T>& task) { return m_Field.Game.WaitFor(task); }

private:
    void Equip(const UnitSettingId& weapon);
    void HurtWall(double share);
    void SendCrowd();
    int CountAtWall() const;
    TrialFigures Measure(const BonusAbilitySetting* card, int64_t wallBefore) const;

    OpenField m_Field;
};

} // namespace Corvane
