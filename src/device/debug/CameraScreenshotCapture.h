#pragma once

#include "engine/objects/Component.h"

namespace eng {
struct FloatPicture;
}

namespace Corvane {

ENUMERATION(ScreenshotFormat, PNG, JPG, TGA, EXR)

/// Takes pictures of what its camera sees, without the interface and larger than any screen: for posters and
/// stores. They go to the folder in which the game was started.
class CameraScreenshotCapture final : public eng::Component {
    DESCRIBED(CameraScreenshotCapture, eng::Component)
    FIELD(std::string, FileName) = "Screenshot";
    FIELD(ScreenshotFormat, m_Format) = ScreenshotFormat::PNG;
    FIELD(eng::Int2, m_Resolution) = eng::Int2(4096, 4096); // pixels

public:
    void CaptureScreenshot();
    BINDABLE(CaptureScreenshot)

private:
    std::vector<uint8_t> Encode(const eng::FloatPicture& picture) const;
    std::string CreateFileName() const;
};

} // namespace Corvane
