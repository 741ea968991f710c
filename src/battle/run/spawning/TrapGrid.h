#pragma once

#include "engine/data/Random.h"

#include <set>
#include <vector>

namespace Corvane {

/// The squares in front of the wall on which traps stand; chance places them.
class TrapGrid {
public:
    /// Areas are left, near, right, far; all four lie within.
    void Clear(eng::Int4 area);
    void Free(eng::Int2 cell) { m_Taken.erase({cell.x, cell.y}); }

    struct Wish {
        eng::Int4 Boundary{0}; // the part of the area that this kind may use
        int Count = 1;
        int BlockSize = 1; // squares side by side that one trap takes
        bool SpaceAround = false; // beside each an empty square, as long as there are enough
    };
    /// Takes the squares of all traps that find room.
    std::vector<eng::Int2> Place(const Wish& wish, eng::Generator& random);

private:
    std::vector<int> MakeColumnOrder(int cells, eng::Generator& random) const;
    int TakeBlock(const std::vector<eng::Int2>& row, int size, std::vector<int>& columns) const;
    bool IsTaken(eng::Int2 cell) const { return m_Taken.contains({cell.x, cell.y}); }

    eng::Int4 m_Area{0, 0, -1, -1};
    std::set<std::pair<int, int>> m_Taken;
};

} // namespace Corvane
