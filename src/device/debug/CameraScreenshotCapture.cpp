/*
 * Renders the view of the camera on the same object at the set resolution, encodes it in the
 * chosen format and writes it under a name that is still free. The name has no folder, so the file
 * lands in the working directory.
 */
#include "device/debug/CameraScreenshotCapture.h"

#include "engine/base/Log.h"
#include "engine/data/Clock.h"
#include "engine/data/Format.h"
#include "engine/render/Camera.h"
#include "engine/render/Device.h"
#include "engine/render/Renderer.h"

#include <filesystem>
#include <fstream>

namespace Corvane {

void CameraScreenshotCapture::CaptureScreenshot()
{
    const eng::FloatPicture picture = eng::Renderer::current().capture(*get<eng::Camera>(), m_Resolution);
    const std::vector<uint8_t> file = Encode(picture);
    const std::string name = CreateFileName();
    std::ofstream stream(name, std::ios::binary);
    stream.write(reinterpret_cast<const char*>(file.data()), static_cast<std::streamsize>(file.size()));
    // A file that couldn't be opened also ends up here, since the stream then stays in its failed
    // state through write and flush.
    if (!stream.flush())
        throw eng::Error(eng::ErrorKind::InputOutput, "can't write " + name);
    eng::logInfo(eng::format("Screenshot Saved {0}, size {1}", name, static_cast<int64_t>(file.size())));
}

std::vector<uint8_t> CameraScreenshotCapture::Encode(const eng::FloatPicture& picture) const
{
    switch (m_Format) {
    case ScreenshotFormat::JPG:
        return eng::writeJpeg(picture.rounded(), 100);
    case ScreenshotFormat::TGA:
        return eng::writeTga(picture.rounded());
    // The only format that gets the float values as they are; the others get the rounded picture.
    case ScreenshotFormat::EXR:
        return eng::writeExr(picture);
    default:
        return eng::writePng(picture.rounded());
    }
}

/// One that isn't taken; only the hundred-and-first picture of one second replaces the first.
std::string CameraScreenshotCapture::CreateFileName() const
{
    // Indexed by the value of ScreenshotFormat, so both must keep the same order: TGA is 2 and
    // gives ".tga".
    constexpr const char* endings[] = {".png", ".jpg", ".tga", ".exr"};
    const std::string ending = endings[static_cast<size_t>(m_Format)];
    const std::string name = FileName + "-" + eng::format("{0:yyyyMMddHHmmss}", eng::localNow());
    const auto isFree = [](const std::string& file) { return !std::filesystem::exists(file); };
    if (isFree(name + ending))
        return name + ending;
    for (int i = 0; i < 99; ++i)
        if (const std::string next = name + "_" + std::to_string(i) + ending; isFree(next))
            return next;
    return name + ending;
}

} // namespace Corvane
