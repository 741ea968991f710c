#include "designer/CardTrial.h"

#include "abilities/bonus/BonusAbilityAttributes.h"
#include "abilities/bonus/BonusAbilityRollData.h"
#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/ICardChooser.h"
#include "abilities/bonus/RollBehaviour.h"
#include "cards/BaseUnitSetting.h"
#include "cards/estimates/CardDeeds.h"
#include "designer/CardPath.h"
#include "designer/GameData.h"
#include "engine/data/Random.h"
#include "settings/SettingsManager.h"

#include <algorithm>

namespace Corvane {

namespace {

/// As the game itself reckons what a card does; and who is there to hold enemies isn't measured by damage.
CardAim AimOf(IContext& field, const BonusAbilitySetting& card)
{
    const UnitSettingId unit = card.GetUnit();
    const bool holds = !unit.IsEmpty()
        && unit->m_CombatType == Named<ElementSettingId>("General/IconSettings/Combat Type/Hold");
    const auto* bonuses = eng::as<const BonusAbilityAttributes>(&card);
    if (!bonuses)
        return unit.IsEmpty() ? CardAim::WallHealth : holds ? CardAim::Siege : CardAim::AllDamage;
    const std::vector<CardDeed> deeds = FindCardDeeds(field, *bonuses);
    switch (deeds.empty() ? CardDeedKind::Since : deeds.front().Kind) {
    case CardDeedKind::Push:
    case CardDeedKind::Hold:
    case CardDeedKind::Delay:
        return CardAim::Siege;
    case CardDeedKind::Spare:
        return CardAim::WallLoss;
    case CardDeedKind::Weaken:
        return CardAim::EnemyHealth;
    case CardDeedKind::Since:
        return holds ? CardAim::Siege : CardAim::OwnDamage;
    default:
        return CardAim::OwnDamage;
    }
}

class Trials final : private ICardChooser {
public:
    explicit Trials(uint32_t seed)
        : m_Field(seed)
    {
        m_Field.Context().Services().Register(static_cast<ICardChooser&>(*this));
    }
    ~Trials() { m_Field.Context().Services().Unregister(static_cast<ICardChooser&>(*this)); }

    /// A card of a weapon that isn't there must change nothing, to the last bit, or the trials tell nothing.
    void CheckField(uint32_t seed)
    {
        const auto card = Named<BonusAbilitySettingId>("Items/BonusAbilityCollection/Heavy Bolts");
        const auto other = Named<BonusAbilitySettingId>("Items/BonusAbilityCollection/Steady Hand");
        CardTrial trial;
        if (!(Fight(card, {}, seed, trial) == Fight(card, other, seed, trial)))
            throw eng::Error(eng::ErrorKind::InvalidState, "the same battle ends in two ways");
    }

    CardTrial Try(int index, const BonusAbilitySettingId& card, uint32_t seed)
    {
        CardTrial trial{.Card = index};
        trial.Without = Fight(card, {}, seed, trial);
        if (trial.IsOffered)
            trial.With = Fight(card, card, seed, trial);
        return trial;
    }

private:
    void Choose(BonusAbilityRollData& roll) override { roll.SelectItems({}); }

    /// In which that card could be offered; another one is taken, or none.
    TrialFigures Fight(const BonusAbilitySettingId& card, const BonusAbilitySettingId& taken, uint32_t seed,
        CardTrial& trial)
    {
        const UnitSettingId unit = card->GetUnit();
        const bool isOfWeapon = unit.IsValid() && unit->m_CardType == UnitCardType::Weapon;
        return m_Field.Fight({.Weapon = isOfWeapon ? unit : Named<UnitSettingId>("Items/Units/Ballista"),
            .Seed = seed,
            .Card = &*card,
            .Prepare = [&] {
                trial.IsOffered = TakeCardsBefore(m_Field.Open(), card);
                if (!trial.IsOffered)
                    return false;
                trial.Aim = AimOf(m_Field.Context(), *card);
                if (!taken.IsEmpty())
                    m_Field.TakeCard(taken);
                return true;
            }});
    }

    TrialField m_Field;
};

/// Chance takes some cards; then the same battle is fought with each card of the next choice.
class Offers final : private ICardChooser {
public:
    explicit Offers(uint32_t seed)
        : m_Field(seed)
        , m_Cards(SettingsManager::Get<BonusAbilitySettingCollection>()->GetAllSettingIds())
    {
        m_Field.Context().Services().Register(static_cast<ICardChooser&>(*this));
        for (const UnitSettingId& unit : SettingsManager::Get<UnitsSettingCollection>()->GetAllSettingIds())
            if (unit->CanEquip())
                m_Weapons.push_back(unit);
    }
    ~Offers() { m_Field.Context().Services().Unregister(static_cast<ICardChooser&>(*this)); }

    OfferTrial Try(uint32_t seed)
    {
        eng::Generator random(seed);
        const UnitSettingId weapon = m_Weapons[random.range(size_t(0), m_Weapons.size())];
        const int before = random.range(0, 8);
        const double wallLost = random.share() * 0.8;
        OfferTrial trial{{-1, -1, -1}, -1};
        double best = 0;
        for (size_t place = 0; place < std::size(trial.Cards); ++place) {
            m_Place = place;
            m_Offer.clear();
            const TrialFigures figures = m_Field.Fight(
                {.Weapon = weapon, .Seed = seed, .WallLost = wallLost, .Prepare = [this, before] {
                     return TakeCards(before);
                 }});
            if (place >= m_Offer.size())
                break;
            trial.Cards[place]
                = static_cast<int>(std::ranges::find(m_Cards, m_Offer[place]) - m_Cards.begin());
            if (const double worth = Worth(figures); trial.Best < 0 || worth > best) {
                best = worth;
                trial.Best = trial.Cards[place];
            }
        }
        return trial;
    }

private:
    /// Whoever has fallen or is far away does no harm, and a wall that is whole bears more.
    static double Worth(const TrialFigures& figures)
    {
        constexpr double ThickWall = 20000, AllTheWay = 1500, StrongCrowd = 10000;
        return static_cast<double>(figures.WallHealth) / ThickWall - figures.Way / AllTheWay
            - static_cast<double>(figures.EnemyHealth) / StrongCrowd;
    }

    bool TakeCards(int before)
    {
        auto& cards = m_Field.Service<BonusAbilityService>();
        for (m_Left = before; m_Left >= 0; --m_Left) {
            cards.EnemyDied(cards.GetTargetRollCurrencyCount());
            if (!cards.ShouldSwitchToRollState())
                return false;
            m_Field.WaitFor(cards.RollBonuses());
        }
        return true;
    }
    void Choose(BonusAbilityRollData& roll) override
    {
        const BonusAbilities& cards = roll.RolledItems;
        if (m_Left == 0)
            m_Offer = cards;
        const size_t place = m_Left > 0 ? eng::sharedRandom().range(size_t(0), cards.size())
                                        : std::min(m_Place, cards.size() - 1);
        roll.SelectItems({cards[place]});
    }

    TrialField m_Field;
    const BonusAbilities m_Cards;
    std::vector<UnitSettingId> m_Weapons;
    size_t m_Place = 0; // of the card that is tried
    int m_Left = 0; // choices before that
    BonusAbilities m_Offer;
};

} // namespace

std::vector<CardTrial> TryCards(TrialShare share, uint32_t seed)
{
    constexpr int MostUntilOneShows = 3; // some cards need a certain chance
    Trials trials(seed);
    trials.CheckField(seed);
    const int battles = share.Battles > 0 ? share.Battles : MostUntilOneShows;
    std::vector<CardTrial> results;
    int index = 0;
    for (const BonusAbilitySettingId& card :
        SettingsManager::Get<BonusAbilitySettingCollection>()->GetAllSettingIds()) {
        if (card->ItemEnabled && index % share.Of == share.Rest)
            for (int battle = 0; battle < battles; ++battle) {
                const CardTrial trial = trials.Try(index, card, seed + static_cast<uint32_t>(battle));
                if (share.Battles == 0 && battle > 0)
                    results.pop_back();
                results.push_back(trial);
                if (!trial.IsOffered || (share.Battles == 0 && trial.ChangesSomething()))
                    break;
            }
        ++index;
    }
    return results;
}

std::vector<OfferTrial> TryOffers(int count, uint32_t seed)
{
    Offers offers(seed);
    std::vector<OfferTrial> trials;
    for (int i = 0; i < count; ++i)
        trials.push_back(offers.Try(seed * 1000 + static_cast<uint32_t>(i)));
    return trials;
}

} // namespace Corvane
