#pragma once

#include "engine/render/PaintList.h"

#include <vector>

namespace eng {

/// Puts many small pictures into one for a frame: two bars over each of 256 enemies would be as many draws.
class PictureMerger {
public:
    void clear();
    /// Adds the part to what is drawn, joined with the last ones where it can be.
    void add(const PaintPart& part, std::vector<PaintPart>& drawn);

private:
    bool canJoin(const PaintPart& part) const;
    void copyVertices(const PaintPart& part, const PaintCommand& command);
    uint32_t styleOf(const PaintList& list, size_t index, float scale);

    PaintList m_list;
    std::vector<PaintVertex> m_vertices;
    std::vector<uint32_t> m_triangles;
};

} // namespace eng
