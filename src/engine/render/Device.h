#pragma once

#include "engine/render/CardObject.h"
#include "engine/render/PictureFiles.h"
#include "engine/types/Single.h"

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct SDL_Window;

namespace eng {

class Shader;
class Texture;

struct DeviceOptions {
    std::string title; // of the window; without one nothing is shown, and no display is needed
    Int2 size{0}; // of the window, less on a small screen; without one, of the frame. None: as of a phone
    int samples = 4; // a pixel, for smooth edges
};

/// The graphics card, and the window if there is one. Every frame is drawn into a picture of its own, which
/// `present` shows and `picture` reads.
class Device : public Single<Device> {
public:
    explicit Device(const DeviceOptions& options);
    ~Device();

    uint32_t id() const { return m_id; } // never used again
    /// Gives the card anew all that it holds.
    void renew();
    SDL_Window* window() const { return m_window; }
    Int2 size() const { return m_size; } // of the frame in pixels
    void setSize(Int2 pixels); // of the frames to come; a window's frame follows the window instead
    void setSamples(int samples);

    void beginFrame(); // all black
    void endFrame();
    void present(); // nothing without a window
    void finish(); // waits until all is drawn: for measurements

    Picture picture(); // the last frame that was ended
    /// The same, halved so often on the card, smoothly; empty before the first one.
    Picture smallPicture(int halvings);
    void savePicture(const std::filesystem::path& file);
    /// What `draw` draws into a frame of its own, which is clear at first.
    FloatPicture capture(Int2 size, const std::function<void()>& draw);

    /// Of data/shaders, compiled on first use; `variant` is defined in it.
    Shader& shader(std::string_view name, std::string_view variant = {});
    /// Makes the texture readable for shaders, uploading what has changed; none is one white pixel.
    void bind(const Texture* texture, int unit);
    /// Lets draws go into the frame again, after they went elsewhere.
    void drawToFrame();

private:
    void openWindow(const DeviceOptions& options);
    void openContext();
    void makeFrame();
    static Picture read(uint32_t frame, Int2 size);
    void upload(const Texture& texture);

    static inline uint32_t s_lastId = 0;
    uint32_t m_id = 0;
    SDL_Window* m_window = nullptr;
    void* m_context = nullptr;
    Int2 m_size;
    int m_samples;
    bool m_frameIsOld = true;
    CardObject m_frame{CardObject::Kind::Frame}, m_colours{CardObject::Kind::Surface},
        m_depths{CardObject::Kind::Surface};
    CardObject m_result{CardObject::Kind::Frame}, m_resultColours{CardObject::Kind::Surface};
    std::unique_ptr<Texture> m_white;
    struct NamedShader {
        std::string name, variant;
        std::unique_ptr<Shader> shader;
    };
    std::vector<NamedShader> m_shaders;
};

} // namespace eng
