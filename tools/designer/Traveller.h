#pragma once

#include "abilities/bonus/BonusAbilityRollData.h"
#include "abilities/bonus/ICardChooser.h"
#include "designer/Aimer.h"
#include "designer/OpenField.h"
#include "designer/Steward.h"

#include <optional>
#include <utility>

namespace Corvane {

struct BattleCombatTotals;
struct MatchData;

/// The players whom reports compare, with what they do.
inline constexpr std::pair<Hand, const char*> Skills[]
    = {{Hand::Still, "let the crew aim"}, {Hand::Clumsy, "aim badly"}, {Hand::Steady, "aim well"}};
/// Who plays in a report's job of that number: they take turns.
inline Hand HandOf(int job)
{
    return Skills[static_cast<size_t>(job) % std::size(Skills)].first;
}

/// Somebody who has come so far in the campaign, and fights elsewhere. He takes the rarest cards.
class Traveller final : public ICardChooser {
public:
    Traveller(Hand hand, uint32_t seed, const HeadlessGame::Phone& phone = OpenField::SlowPhone);
    ~Traveller() override;
    template <class T> T& Service() const { return m_Field.Service<T>(); }

    /// Wins that many stages of the campaign without fighting, and spends what they bring.
    void Grow(int stages);
    int StagesBehind() const { return m_StagesBehind; }
    int64_t Power() const;
    /// From now on he pays for that before anything else, whatever the game advises, and takes its cards.
    void Favour(Means means) { m_Favoured = means; }
    Means Favoured() const { return m_Favoured.value_or(Means::All); }

    struct Battle {
        bool Win;
        bool BroughtWeapon; // else it was drawn
        float Waves, Enemies; // the shares that had come, and had fallen
        float Wall; // the share of its health that is left
        int Seconds; // at the speed that players see
        DamageBySource Damage;
    };
    /// What somebody else does in a battle; whatever is missing the traveller does as always.
    struct Guide {
        std::function<void()> OnFrame{}; // also before anybody moves
        std::function<BonusAbilities(const BonusAbilityRollData&)> Choose{};
    };
    Battle Fight(const MatchRequest& request) { return Fight(request, Guide()); } // without its price
    Battle Fight(const MatchRequest& request, Guide guide);
    OpenField& Field() { return m_Field; }
    const OpenField& Field() const { return m_Field; }
    void UseRewards() const;
    /// Takes all rewards, and does what the game advises for such battles; answers how much that was.
    int FollowAdvice(bool bringsWeapon = true) const;
    bool Buy(const char* product); // by its path; false: it can't be had or paid for now
    void OpenChestsOf(const StageSettingId& stage) const { m_Steward.OpenChestsOf(stage); }
    void Rest() { m_Field.Game.Wait(2.2); } // services look about once a second whether something begins

private:
    int FavourOf(const BonusAbilitySetting& card) const;
    void Choose(BonusAbilityRollData& roll) override;
    void OnCompleted(const MatchData& match, bool win, const BattleCombatTotals& totals);

    OpenField m_Field;
    Aimer m_Aimer;
    const Steward m_Steward;
    int m_StagesBehind = 0;
    std::optional<Means> m_Favoured;
    Guide m_Guide;
    std::optional<Battle> m_Result; // of the last battle; none while it goes on
};

} // namespace Corvane
