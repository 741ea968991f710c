#pragma once

#include "abilities/bonus/BonusAbilitySetting.h"

namespace Corvane {

class HeroCardLookupService;

/// All cards that lead to one, or follow from it, in rows: each stands below those that open it.
class CardUnlockGraph {
public:
    CardUnlockGraph(const HeroCardLookupService& lookup, const BonusAbilitySetting& selected);

    struct Node {
        const BonusAbilitySetting* Card = nullptr;
        std::vector<size_t> Parents; // by their places in Nodes
        size_t Row = 0;
        float Place = 0; // in its row, from the middle: -1, 0, 1
    };
    const std::vector<Node>& Nodes() const { return m_Nodes; }
    size_t RowCount() const { return m_RowCount; }
    size_t WidestRow() const;
    bool HasCycle() const { return m_HasCycle; } // cards that open each other stand below all others

private:
    void Gather(const HeroCardLookupService& lookup, const BonusAbilitySetting& selected);
    void LayOutRows();
    void OrderRow(size_t row);

    std::vector<Node> m_Nodes;
    size_t m_RowCount = 0;
    bool m_HasCycle = false;
};

} // namespace Corvane
