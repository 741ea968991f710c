#pragma once

#include "engine/render/PaintList.h"

namespace eng {

class Device;
class Shader;

/// Draws recorded pictures. A list goes to the graphics card once and stays there until it changes.
class PaintPainter {
public:
    explicit PaintPainter(Device& device)
        : m_device(device)
    {
    }

    /// `toFrame` leads from where the part's matrix ends to the frame's -1 to 1.
    void draw(const PaintPart& part, const Mat4& toFrame);

private:
    void upload(const PaintList& list);
    Shader& prepare(const PaintPart& part, const Material* material, const Mat4& matrix);

    Device& m_device;
};

} // namespace eng
