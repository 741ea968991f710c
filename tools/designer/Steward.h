#pragma once

#include "castle/CastleIds.h"
#include "framework/IContext.h"

#include <functional>
#include <vector>

namespace Corvane {

class BonusAbilityAttributes;
struct InventoryItemCreateData;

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
    /// Each pays for one step of one thing, and answers whether that could be had.
    std::vector<std::function<bool()>> Upgrades() const;
    std::vector<int> Weapons() const; // uids of the player's, the oldest first
    void Spend() const; // until nothing can be paid any more

private:
    template <class T> T& Service() const { return m_Context.Service<T>(); }
    bool UpgradeBonus(const BonusAbilityAttributes& card) const;
    void Fuse(const InventoryItemCreateData& wanted) const;

    IContext& m_Context;
};

} // namespace Corvane
