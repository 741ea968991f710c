#pragma once

#include "engine/ui/Rectangle.h"

namespace eng {

/// Cuts off what its children show outside of its rectangle, and where they take pointers there.
class ClipArea final : public Component {
    DESCRIBED(ClipArea, Component)
    FIELD(Vec4, m_padding, storedAs("padding")) = Vec4(0); // left, bottom, right, top; inwards

public:
    Rect area() const; // in own units
    void setPadding(Vec4 padding);

private:
    void attached() override { object().getOrAdd<Rectangle>(); }
    void enabled() override { changed(); }
    void disabled() override { changed(); }
    void changed();
};

} // namespace eng
