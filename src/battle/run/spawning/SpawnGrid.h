#pragma once

#include "engine/base/Maths.h"
#include "engine/types/Described.h"

namespace Corvane {

/// The squares of the field in which designers count.
struct SpawnGrid {
    DESCRIBED(SpawnGrid)
    FIELD(eng::Vec3, Origin) { 0 }; // the centre of the square 0, 0
    FIELD(eng::Vec2, CellSize) { 1 };

    eng::Vec3 GetCellCentre(eng::Int2 cell) const
    {
        const eng::Vec2 offset = eng::Vec2(cell) * CellSize;
        return Origin + eng::Vec3(offset.x, 0, offset.y);
    }
};

} // namespace Corvane
