#pragma once

#include "engine/render/PaintPainter.h"
#include "engine/types/Single.h"

#include <span>

namespace eng {

/// Draws the game: what the cameras see, and the interface over it.
class Renderer : public Single<Renderer> {
public:
    explicit Renderer(Device& device);
    ~Renderer();

    /// One frame. `inWorld` are pictures on planes of the world, `overlays` those over all cameras; both in
    /// their drawing order. Where nothing covers the frame, it is black.
    void draw(std::span<const PaintPart> inWorld, std::span<const PaintPart> overlays);

private:
    void draw(const Camera& camera, std::span<const PaintPart> inWorld);
    void drawOverlays(std::span<const PaintPart> overlays);

    Device& m_device;
    PaintPainter m_paint;
};

} // namespace eng
