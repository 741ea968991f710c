#pragma once

#include "abilities/bonus/BonusAbilitySetting.h"
#include "core/Lifecycle.h"

#include <unordered_map>

namespace Corvane {

enum class CardUnlockType {
    None,
    Chain, // one card opens the next
    Combo, // several cards, or a hero of another card, open it together
};

/// Which cards belong to a unit, and which open each other. It reads that from the cards' conditions, for
/// screens that tell it to the player.
class HeroCardLookupService final : public IStarteableWithContext {
public:
    void OnStart(IContext& context) override;

    using Cards = std::vector<const BonusAbilitySetting*>; // in the order of the settings
    Cards GetCardsForHero(const eng::Guid& unit) const;
    CardUnlockType GetUnlockType(const BonusAbilitySetting& card) const;
    const Cards& GetCardsBefore(const BonusAbilitySetting& card) const { return NodeOf(card).Parents; }
    /// One of several cards that each open it; else it must come first.
    bool IsAlternative(const BonusAbilitySetting& card, const BonusAbilitySetting& before) const;
    const Cards& GetCardsAfter(const BonusAbilitySetting& card) const { return NodeOf(card).Children; }

private:
    struct Node {
        Cards Parents, Children; // that its condition asks for, and those that ask for it
        Cards Needed; // parents that no other can stand in for
        bool HasForeignSpawn = false; // it needs a hero of whom it isn't
    };
    const Node& NodeOf(const BonusAbilitySetting& card) const;
    enum class Link { Needed, Alternative };
    void ReadParents(const BonusAbilitySetting& card, const Condition* condition, Link link);
    const BonusAbilitySetting* FindSpawnCard(const UnitSettingId& unit) const; // that brings it; or none
    void AddParent(const BonusAbilitySetting& card, const BonusAbilitySetting& parent, Link link);

    const BonusAbilitySettingCollection* m_SettingCollection = nullptr;
    std::unordered_map<eng::Guid, Node> m_UnlockNodes; // by card
};

} // namespace Corvane
