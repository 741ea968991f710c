#pragma once

#include "engine/render/PaintList.h"
#include "engine/render/Visual.h"

#include <span>

namespace eng {

/// The side from which flat things are painted.
struct FlatView {
    Vec3 right{1, 0, 0}, up{0, 1, 0}, ahead{0, 0, 1};

    /// The same point on the screen, but nearer: what is there doesn't sink into the ground or into bodies.
    Vec3 lift(Vec3 point, float way) const { return point - ahead * way; }
};

/// A flat thing on the field, such as a sprite or an effect. It is painted anew for every frame: by order,
/// then from the back to the front.
class FlatVisual : public Visual {
    DESCRIBED(FlatVisual, Visual)
public:
    /// Adds the picture, in world units and turned to the viewer where it should be.
    virtual void paint(PaintList& list, const FlatView& view) const = 0;

    /// Then the canvas draws it among its elements, and cameras leave it out.
    bool isInCanvas() const;

    static std::span<FlatVisual* const> running();

protected:
    const char* commonShader() const override { return "paint"; }
    void addPolygon(PaintList& list, std::span<const PaintVertex> corners,
        const std::shared_ptr<const Texture>& texture) const;
    void enabled() override;
    void disabled() override;

private:
    size_t m_place = 0; // in the list of running ones
};

} // namespace eng
