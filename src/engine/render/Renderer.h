#pragma once

#include "engine/render/FlatPainter.h"
#include "engine/render/SolidPainter.h"
#include "engine/types/Single.h"

#include <span>

namespace eng {

struct FloatPicture;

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

    /// 0 for weak devices, 1, or 2 for all that can be had: smooth edges, fine shadows, many particles.
    void setQuality(int level);
    /// What one camera sees, without the interface. Where it sees nothing, the picture is clear.
    FloatPicture capture(Camera& camera, Int2 size);

private:
    void drawCamera(const Camera& camera, std::span<const PaintPart> inWorld);
    void drawSpots(const Camera& camera);
    void drawHaze(const Camera& camera);
    void drawOverlays(std::span<const PaintPart> overlays);

    Device& m_device;
    SolidPainter m_solids;
    PaintPainter m_paint;
    FlatPainter m_flats{m_paint};
    PaintList m_spots, m_haze;
    uint64_t m_frame = 0;
    int m_quality = -1; // none was asked for: all that the device was made for
};

} // namespace eng
