#pragma once

#include "engine/text/TextLayout.h"
#include "engine/ui/Canvas.h"

namespace eng {

class Graphic;

/// Walks the elements of one canvas and writes down what they show and where they take pointers.
class Recorder {
public:
    explicit Recorder(Canvas& canvas)
        : m_canvas(canvas)
    {
    }
    void run();

private:
    /// What the elements above mean for those below; the brush's place is the parent's, in canvas units.
    struct Above {
        TextBrush brush;
        Vec3 sunk{0};
        bool takesPointers = true;
    };
    void visit(Object& object, const Above& above);
    void visitBelow(Object& object, Above& here);
    void note(Canvas* canvas, FlatVisual* visual, const Above& above);
    void show(const Graphic& graphic, const Rect& area, const Above& here);
    void noteHit(Graphic& graphic, const Rect& area, const Above& here);

    Canvas& m_canvas;
};

/// The smallest upright rectangle around one that a matrix moves.
Rect boundsOf(const Rect& area, const Mat4& matrix);

} // namespace eng
