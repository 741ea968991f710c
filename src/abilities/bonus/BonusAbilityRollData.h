#pragma once

#include "abilities/bonus/BonusAbilitySetting.h"
#include "shop/ShopIds.h"

namespace Corvane {

/// One choice of cards, shared by the run that offers it and the screen that shows it: the screen writes what
/// the player decides, and may close only after that.
class BonusAbilityRollData final : public Locatable,
                                   public std::enable_shared_from_this<BonusAbilityRollData> {
public:
    BonusAbilities RolledItems; // as they are shown
    BonusAbilities Refused; // by who paid for others: they come again when no others are left
    int Number = 1, Count = 1; // which choice of the run it is, of how many
    int Picks = 1; // how many cards the player takes
    std::string Place; // of the run; may be empty, as the elements
    std::vector<ElementSettingId> Elements; // whose fighters may come
    float AutoSelectTime = 0; // real seconds until chance decides; 0: never
    // What the player may buy now; an empty one isn't for sale.
    std::vector<ShopProductSettingsId> ReRollProducts; // other cards: the first payable one, or the last
    ShopProductSettingsId TakeAllProduct, SecondCardProduct;
    ShopProductSettingsId ExclusiveCardProduct; // pays for choosing one; empty: it's free

    void SelectItems(BonusAbilities cards) // to be taken in that order
    {
        m_Selected = std::move(cards);
        m_State = State::Decided;
    }
    /// In the step that takes its price. Those cards stay where they are.
    void SetRollAgain(BonusAbilities kept = {})
    {
        Refused.insert(Refused.end(), RolledItems.begin(), RolledItems.end());
        m_Kept = std::move(kept);
        m_State = State::RollAgain;
    }
    void SetRolledItems(BonusAbilities cards)
    {
        RolledItems = std::move(cards);
        m_State = State::Open;
    }

    bool WantsNewCards() const { return m_State == State::RollAgain; }
    bool IsDecided() const { return m_State == State::Decided; }
    const BonusAbilities& Selected() const { return m_Selected; }
    bool IsKept(const BonusAbilitySettingId& card) const
    {
        return std::ranges::find(m_Kept, card) != m_Kept.end();
    }

private:
    enum class State { Open, RollAgain, Decided };
    State m_State = State::Open;
    BonusAbilities m_Selected, m_Kept;
};

} // namespace Corvane
