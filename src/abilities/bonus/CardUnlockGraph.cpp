/*
 * Collects the cards linked to a selected one and gives each a row and a place in it. The
 * constructor runs the steps in a fixed order: Gather fills the nodes, LayOutRows sets their rows,
 * and OrderRow goes from the top down, because a row takes its places from those above it. Links
 * between nodes are indices into m_Nodes, so the order of the nodes must not change after Gather.
 */
#include "abilities/bonus/CardUnlockGraph.h"

#include "abilities/bonus/HeroCardLookupService.h"

namespace Corvane {

CardUnlockGraph::CardUnlockGraph(const HeroCardLookupService& lookup, const BonusAbilitySetting& selected)
{
    Gather(lookup, selected);
    LayOutRows();
    for (size_t row = 0; row < m_RowCount; ++row)
        OrderRow(row);
}

/// From a card that brings a unit only upwards: whatever needs that unit would come otherwise.
void CardUnlockGraph::Gather(const HeroCardLookupService& lookup, const BonusAbilitySetting& selected)
{
    std::vector<const BonusAbilitySetting*> cards{&selected};
    const auto add = [&](const HeroCardLookupService::Cards& others) {
        for (const BonusAbilitySetting* other : others)
            if (std::ranges::find(cards, other) == cards.end())
                cards.push_back(other);
    };
    // Goes by index because add lengthens the vector during the walk, which may move its storage.
    // The reference to the card stays good, as the vector holds only pointers.
    for (size_t i = 0; i < cards.size(); ++i) {
        const BonusAbilitySetting& card = *cards[i];
        add(lookup.GetCardsBefore(card));
        if (card.GetSettingType() != BonusAbilitySettingType::SpawnUnit)
            add(lookup.GetCardsAfter(card));
    }
    // Sorting by Guid makes the order independent of the card from which the search began. It must
    // come before the parents are turned into indices.
    std::ranges::sort(cards, {}, [](const BonusAbilitySetting* card) { return card->GetGuid(); });
    for (const BonusAbilitySetting* card : cards) {
        Node& node = m_Nodes.emplace_back();
        node.Card = card;
        // The search finds each parent, since the walk above added the cards before every card it
        // visited.
        for (const BonusAbilitySetting* parent : lookup.GetCardsBefore(*card))
            node.Parents.push_back(static_cast<size_t>(std::ranges::find(cards, parent) - cards.begin()));
    }
}

void CardUnlockGraph::LayOutRows()
{
    std::vector<bool> isPlaced(m_Nodes.size());
    const auto isReady = [&](size_t i) {
        return !isPlaced[i]
            && std::ranges::all_of(m_Nodes[i].Parents, [&](size_t parent) { return isPlaced[parent]; });
    };
    for (;; ++m_RowCount) {
        // The whole row is gathered before any of it is marked as placed; otherwise a child could
        // land beside its parent. If A opens B and both open C, they get rows 0, 1 and 2.
        std::vector<size_t> ready;
        for (size_t i = 0; i < m_Nodes.size(); ++i)
            if (isReady(i))
                ready.push_back(i);
        if (ready.empty())
            break;
        for (const size_t i : ready) {
            m_Nodes[i].Row = m_RowCount;
            isPlaced[i] = true;
        }
    }
    // What is left stands in a circle or behind one, and gets a row for each card.
    for (size_t i = 0; i < m_Nodes.size(); ++i)
        if (!isPlaced[i]) {
            m_HasCycle = true;
            m_Nodes[i].Row = m_RowCount++;
        }
}

/// Each card stands below the middle of its parents, as far as the others let it.
void CardUnlockGraph::OrderRow(size_t row)
{
    std::vector<std::pair<float, size_t>> order;
    for (size_t i = 0; i < m_Nodes.size(); ++i) {
        if (m_Nodes[i].Row != row)
            continue;
        float sum = 0, count = 0;
        for (const size_t parent : m_Nodes[i].Parents)
            if (m_Nodes[parent].Row < row) {
                // Parents in the same or a later row have no place yet, which happens with
                // circles, so they don't count.
                sum += m_Nodes[parent].Place;
                ++count;
            }
        order.emplace_back(count > 0 ? sum / count : 0, i);
    }
    // Equal middles are ordered by index, which keeps the result stable.
    std::ranges::sort(order);
    // Three cards get -1, 0 and 1; two get -0.5 and 0.5.
    for (size_t i = 0; i < order.size(); ++i)
        m_Nodes[order[i].second].Place
            = static_cast<float>(i) - (static_cast<float>(order.size()) - 1) * 0.5f;
}

size_t CardUnlockGraph::WidestRow() const
{
    size_t widest = 0;
    for (size_t row = 0; row < m_RowCount; ++row)
        widest = std::max(
            widest, static_cast<size_t>(std::ranges::count(m_Nodes, row, &CardUnlockGraph::Node::Row)));
    return widest;
}

} // namespace Corvane
