#pragma once

#include "cards/BaseUnitSetting.h"
#include "castle/CastleIds.h"
#include "designer/Means.h"
#include "framework/IContext.h"

#include <functional>
#include <vector>

namespace Corvane {

class BonusAbilityAttributes;
struct InventoryItemCreateData;
struct UpgradeAdvice;

/// Looks after what a player without hands has won: takes all rewards that wait, and pays for whatever makes
/// the player stronger.
class Steward {
public:
    explicit Steward(IContext& context)
        : m_Context(context)
    {
    }

    void OpenChestsOf(const StageSettingId& stage) const;
    void OpenChests() const; // in the inventory
    void ClaimQuests() const;
    void RiseInLevel() const;
    /// Each pays for one step of one thing, and answers whether that could be had. Only those of one means,
    /// or all that there are; of weapons the one in hand.
    using Purchase = std::function<bool()>;
    std::vector<Purchase> Upgrades(Means of = Means::All) const;
    std::vector<int> Weapons() const; // uids of the player's, the oldest first
    void TakeBetterWeapon() const; // if the game says that there is one
    /// Until nothing can be paid any more; whatever that means needs comes first. Answers how much he bought.
    int Spend(Means first = Means::All) const;
    /// As somebody who does what the game tells him to: the castle as its goals ask for it, then what the
    /// advice after a defeat names, while it can be paid, and boosts for all dust. Answers how much he
    /// bought.
    int FollowAdvice(bool bringsWeapon) const;

private:
    template <class T> T& Service() const { return m_Context.Service<T>(); }
    void AddCards(UnitCardType kind, std::vector<Purchase>& all) const;
    void AddWall(std::vector<Purchase>& all) const;
    void AddWhatHelpsAll(std::vector<Purchase>& all) const;
    bool Follow(const UpgradeAdvice& advice) const;
    bool UpgradeBonus(const BonusAbilityAttributes& card) const;
    void Fuse(const InventoryItemCreateData& wanted) const;

    IContext& m_Context;
};

} // namespace Corvane
