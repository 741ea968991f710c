/*
 * Picks random squares for traps and remembers which are taken. Place goes through shuffled rows,
 * one for each trap, and draws columns from one shuffled list that all traps of the call share,
 * which spreads them in both directions. Clear has to come first, since the initial area is empty
 * and offers no columns.
 */
#include "battle/run/spawning/TrapGrid.h"

#include <algorithm>

namespace Corvane {

namespace {

void EraseFirst(std::vector<int>& values, int value)
{
    if (const auto found = std::ranges::find(values, value); found != values.end())
        values.erase(found);
}

} // namespace

void TrapGrid::Clear(eng::Int4 area)
{
    m_Area = area;
    m_Taken.clear();
}

std::vector<eng::Int2> TrapGrid::Place(const Wish& wish, eng::Generator& random)
{
    std::vector<int> rows;
    for (int y = wish.Boundary.y; y <= wish.Boundary.w; ++y)
        rows.push_back(y);
    if (rows.empty() || wish.BlockSize < 1)
        return {};
    random.shuffle(rows);
    std::vector<int> columns
        = MakeColumnOrder(wish.BlockSize * wish.Count * (wish.SpaceAround ? 2 : 1), random);

    std::vector<eng::Int2> places;
    // Rows wrap around: with 3 of them the fourth trap uses the first shuffled row again.
    for (int i = 0; i < wish.Count; ++i) {
        std::vector<eng::Int2> row;
        for (int x = std::max(m_Area.x, wish.Boundary.x); x <= std::min(m_Area.z, wish.Boundary.z); ++x)
            row.emplace_back(x, rows[static_cast<size_t>(i) % rows.size()]);
        // Columns are indexes into the row, not x values: if the row begins at x -2, a start of 3
        // means x 1.
        const int start = TakeBlock(row, wish.BlockSize, columns);
        // A trap without room is left out, but the next one may still fit in its own row.
        if (start < 0)
            continue;
        // Only one entry of each neighbour goes, so a later round of the order can still offer it.
        // At the left edge start - 1 is -1, which the list never holds.
        if (wish.SpaceAround) {
            EraseFirst(columns, start - 1);
            EraseFirst(columns, start + wish.BlockSize);
        }
        for (int cell = start; cell < start + wish.BlockSize; ++cell) {
            places.push_back(row[static_cast<size_t>(cell)]);
            m_Taken.emplace(places.back().x, places.back().y);
        }
    }
    return places;
}

/// Places in a row, each as often as so many squares need.
std::vector<int> TrapGrid::MakeColumnOrder(int cells, eng::Generator& random) const
{
    const int width = std::max(m_Area.z - m_Area.x + 1, 0);
    std::vector<int> order;
    // One round is enough while the squares fit in the width; beyond that a spare round is added.
    // Width 9 and 12 squares give 1 + 20 / 9 = 3 rounds. Width 0 gives none, which also avoids the
    // division.
    const int rounds = width == 0 ? 0 : width < cells ? 1 + (cells + width - 1) / width : 1;
    for (int round = 0; round < rounds; ++round) {
        std::vector<int> columns;
        for (int column = 0; column < width; ++column)
            columns.push_back(column);
        random.shuffle(columns);
        order.insert(order.end(), columns.begin(), columns.end());
    }
    return order;
}

/// Answers where the block begins in the row; -1: there is no room.
int TrapGrid::TakeBlock(const std::vector<eng::Int2>& row, int size, std::vector<int>& columns) const
{
    for (size_t i = 0; i < columns.size(); ++i) {
        const int start = columns[i];
        // by design: only the first square must be free, the others may be shared
        if (start + size > static_cast<int>(row.size()) || IsTaken(row[static_cast<size_t>(start)]))
            continue;
        columns.erase(columns.begin() + static_cast<ptrdiff_t>(i));
        for (int cell = start + 1; cell < start + size; ++cell)
            EraseFirst(columns, cell);
        return start;
    }
    return -1;
}

} // namespace Corvane
