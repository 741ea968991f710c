#pragma once

#include "engine/render/FlatVisual.h"

namespace eng {

/// Lines and faces over the field, for developers who want to see what their code sees. Each is shown for one
/// frame, in the colour and through the matrix that were set when it was drawn.
class Gizmos final : public FlatVisual {
    DESCRIBED(Gizmos, FlatVisual)
public:
    static Gizmos& current(); // made on first use

    struct Line {
        Vec3 from, to;
        Colour colour;
    };
    Colour pen{1, 1, 1, 1};
    Mat4 matrix{1};

    void line(Vec3 from, Vec3 to);
    void face(std::span<const Vec3> corners); // flat and convex
    void cube(Vec3 centre, Vec3 size);
    void sphere(Vec3 centre, float radius);
    void wireSphere(Vec3 centre, float radius);

    const std::vector<Line>& lines(); // of this frame
    size_t faceCount(); // also those of cubes and spheres

    void paint(PaintList& list, const FlatView& view) const override;

private:
    struct Face {
        std::vector<Vec3> corners;
        Colour colour;
    };
    struct Sphere {
        Vec3 centre;
        float radius;
        Colour colour;
    };
    void beginFrame();
    Vec3 placed(Vec3 point) const { return Vec3(matrix * Vec4(point, 1)); }

    int64_t m_frame = -1;
    std::vector<Line> m_lines;
    std::vector<Face> m_faces;
    std::vector<Sphere> m_spheres;
};

} // namespace eng
