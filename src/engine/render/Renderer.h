#pragma once

#include "engine/render/FlatPainter.h"
#include "engine/render/SolidPainter.h"
#include "engine/types/Single.h"

#include <span>

namespace eng {

/// Draws the game: what the cameras see, and the interface over it.
class Renderer : public Single<Renderer> {
public:
    explicit Renderer(Device& device);
    ~Renderer();

    /// One frame. `inWorld` are pictures on planes of the world, `overlays` those over all cameras; both in
    /// their drawing order. Where nothing covers the frame, it is black. With neither
    /// cameras nor overlays the last one stays.
    void draw(std::span<const PaintPart> inWorld, std::span<const PaintPart> overlays);
    uint64_t frame() const { return m_frame; } // the number of the last one

    /// The longer side of the sun's picture of the field, in pixels: how fine shadows are. 0: none.
    void setShadowSize(int pixels) { m_solids.setShadowSize(pixels); }

private:
    void drawCamera(const Camera& camera, std::span<const PaintPart> inWorld);
    void drawHaze(const Camera& camera);
    void drawOverlays(std::span<const PaintPart> overlays);

    Device& m_device;
    SolidPainter m_solids;
    PaintPainter m_paint;
    FlatPainter m_flats{m_paint};
    PaintList m_haze;
    uint64_t m_frame = 0;
};

} // namespace eng
