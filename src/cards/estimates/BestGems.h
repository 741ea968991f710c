#pragma once

#include "cards/GemMove.h"
#include "framework/UsesContext.h"

#include <optional>
#include <vector>

namespace Corvane {

class GemInventoryItem;
class WhatIf;

/// Knows which jewels would help in which sockets: those that are rarer, unless what they replace does more
/// for the player.
class BestGems final : public virtual Locatable, public UsesContext {
public:
    /// Where it would help: in place of that gem, or of none (-1).
    std::optional<int> FindSocket(const GemInventoryItem& gem) const;
    /// For all sockets at once. Costs time only after gear, jewels or levels have changed.
    const std::vector<GemMove>& Plan() const;
    void Equip();

private:
    std::vector<int> GetBasis() const;
    std::vector<GemMove> MakePlan() const;
    std::vector<GemMove> FindMoves(const GemInventoryItem& gem, const std::vector<int>& sockets) const;
    std::optional<GemMove> PlanMove(const GemInventoryItem& gem, const std::vector<int>& sockets,
        const std::vector<GemMove>& before) const;
    std::optional<GemMove> FindHarmless(
        const std::vector<GemMove>& choices, const std::vector<GemMove>& before) const;

    mutable std::vector<int> m_Basis; // of the plan: whatever it depends on
    mutable std::vector<GemMove> m_Plan;
};

/// As if that had been done.
void Suppose(WhatIf& whatIf, IContext& context, const GemMove& move);

} // namespace Corvane
