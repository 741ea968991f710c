/*
 * Owns the window, the OpenGL ES context and the frame that everything is drawn into. Each frame
 * runs from `beginFrame` through the drawing to `endFrame`, which copies the multisampled frame
 * into a plain one; `present` and the picture methods read that copy. Changes of size or samples
 * only set `m_frameIsOld`, and `beginFrame` then rebuilds the storage. Shaders are compiled and
 * textures uploaded when first asked for, and again after `renew` has replaced the context.
 */
#include "engine/render/Device.h"

#include "engine/base/Error.h"
#include "engine/data/Files.h"
#include "engine/objects/Callback.h"
#include "engine/render/Shader.h"
#include "engine/render/Texture.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include <algorithm>

namespace eng {

namespace {

[[noreturn]] void throwSdl(const char* what)
{
    throw Error(ErrorKind::InvalidState, std::string(what) + ": " + SDL_GetError());
}

constexpr Int2 PhoneSize{540, 960};

/// As large as on other screens also where the system counts in the screen's own, very small dots.
Int2 enlargeForTinyDots(Int2 size)
{
    constexpr float UsualDots = 110; // an inch
    float dots = 0;
    if (SDL_GetCurrentVideoDriver() != std::string_view("x11")
        || SDL_GetDisplayDPI(0, &dots, nullptr, nullptr) != 0)
        return size;
    // At 220 dots an inch the factor is 2 and 540 by 960 becomes 1080 by 1920; at 96 it stays 1,
    // so nothing shrinks.
    return Int2(Vec2(size) * std::max(1.f, dots / UsualDots));
}

/// A window larger than its screen would hide its edges, and with them the buttons there.
Int2 fitToScreen(Int2 size)
{
    SDL_Rect screen;
    if (SDL_GetDisplayUsableBounds(0, &screen) != 0)
        return size;
    constexpr float Free = 0.93f; // the rest is the window's title
    const Vec2 wanted(size);
    const Vec2 room = Free * Vec2(screen.w, screen.h) / wanted;
    // One factor for both sides keeps the shape, and the 1 keeps small windows from growing. On a
    // screen 768 high, 960 has room for 0.93 * 768 / 960 = 0.744 of itself, so 540 by 960 becomes
    // 401 by 714.
    return Int2(wanted * std::min({1.f, room.x, room.y}));
}

} // namespace

Device::Device(const DeviceOptions& options)
    : m_size(options.size == Int2(0) ? PhoneSize : options.size)
    , m_samples(options.samples)
{
    openWindow(options);
    openContext();
    // Stands in wherever `bind` gets no texture.
    m_white = std::make_unique<Texture>(Int2(1, 1), Texture::Format::Colours, std::vector<uint8_t>(4, 255));
}

Device::~Device()
{
    // All this must go while the context exists. The members' own destructors run after this body,
    // too late for that, and then find nothing left to free.
    m_shaders.clear();
    m_white.reset();
    for (CardObject* object : {&m_frame, &m_colours, &m_depths, &m_result, &m_resultColours})
        object->free();
    SDL_GL_DeleteContext(m_context);
    SDL_DestroyWindow(m_window);
}

void Device::renew()
{
    // Shaders are cleared while their context still lives. Other card objects need no visit:
    // `openContext` takes a new id, by which they see that they must be made again.
    m_shaders.clear();
    SDL_GL_DeleteContext(m_context);
    openContext();
    m_frameIsOld = true;
}

void Device::openWindow(const DeviceOptions& options)
{
    // Without a title there is no visible window: the driver is set to draw offscreen and the
    // window is a hidden single pixel, while the frame keeps the size asked for. The hints must be
    // set before the video system starts, as the driver is chosen there.
    const bool isShown = !options.title.empty();
    if (isShown)
        SDL_SetHint(SDL_HINT_APP_NAME, options.title.c_str()); // in the system's lists of who plays sounds
    else
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0"); // or KDE ends all its effects meanwhile
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        throwSdl("no display");
    // Never unloaded: Mesa's software driver would leak what it keeps.
    static const bool hasDriver = SDL_GL_LoadLibrary(nullptr) == 0;
    if (!hasDriver)
        throwSdl("no OpenGL ES");
    // These must be set before the window is created, which already depends on them.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0); // the frame has its own
    const uint32_t flags
        = SDL_WINDOW_OPENGL | (isShown ? SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI : SDL_WINDOW_HIDDEN);
    const Int2 wanted = options.size == Int2(0) ? enlargeForTinyDots(PhoneSize) : options.size;
    const Int2 size = isShown ? fitToScreen(wanted) : Int2(1);
    m_window = SDL_CreateWindow(
        options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y, flags);
    if (!m_window)
        throwSdl("no window");
}

void Device::openContext()
{
    m_id = ++s_lastId;
    m_context = SDL_GL_CreateContext(m_window);
    if (!m_context)
        throwSdl("no OpenGL ES 3.0");
    SDL_GL_SetSwapInterval(0); // the frame limiter waits, not the driver
}

void Device::setSize(Int2 pixels)
{
    // Never below one pixel, as a frame without area can't be complete.
    const Int2 size = glm::max(pixels, Int2(1));
    // Adds to the flag instead of setting it, so going back to the former size doesn't hide a
    // rebuild that is still due.
    m_frameIsOld |= size != m_size;
    m_size = size;
}

void Device::setSamples(int samples)
{
    m_frameIsOld |= samples != m_samples;
    m_samples = samples;
}

void Device::makeFrame()
{
    GLint most = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    // Limited to what the card can do, and 0, meaning plain storage, where one sample or none is
    // left. Asking for 8 where 4 is the most gives 4; asking for 1 gives 0.
    const int samples = std::min(m_samples, most) > 1 ? std::min(m_samples, most) : 0;
    const auto surface = [&](CardObject& object, GLenum format, int count) {
        glBindRenderbuffer(GL_RENDERBUFFER, object.name());
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, count, format, m_size.x, m_size.y);
        return object.name();
    };
    glBindFramebuffer(GL_FRAMEBUFFER, m_frame.name());
    glFramebufferRenderbuffer(
        GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, surface(m_colours, GL_RGBA8, samples));
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER,
        surface(m_depths, GL_DEPTH_COMPONENT24, samples));
    // The second frame has no multisampling, because `glReadPixels` can't read from a multisampled
    // one. It needs no depths, as only colours are copied into it.
    glBindFramebuffer(GL_FRAMEBUFFER, m_result.name());
    glFramebufferRenderbuffer(
        GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, surface(m_resultColours, GL_RGBA8, 0));
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw Error(ErrorKind::InvalidState, "the graphics card can't draw a frame of this size");
    m_frameIsOld = false;
}

void Device::drawToFrame()
{
    glBindFramebuffer(GL_FRAMEBUFFER, m_frame.name());
    glViewport(0, 0, m_size.x, m_size.y);
}

void Device::beginFrame()
{
    // A visible window sets the frame's size anew each time, so resizing it needs no event. A
    // hidden one leaves the size to `setSize`.
    if (!(SDL_GetWindowFlags(m_window) & SDL_WINDOW_HIDDEN)) {
        Int2 shown{0};
        SDL_GL_GetDrawableSize(m_window, &shown.x, &shown.y);
        setSize(shown);
    }
    if (m_frameIsOld)
        makeFrame();
    drawToFrame();
    // `glClear` obeys the scissor and the write masks, so what the last drawing left set would
    // keep parts of the old frame.
    glDisable(GL_SCISSOR_TEST);
    glDepthMask(GL_TRUE);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void Device::endFrame()
{
    // The scissor would cut the copy as well.
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_frame.name());
    const GLenum depths = GL_DEPTH_ATTACHMENT, colours = GL_COLOR_ATTACHMENT0;
    glInvalidateFramebuffer(
        GL_READ_FRAMEBUFFER, 1, &depths); // before the copy, or phones write them to memory
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, m_result.name());
    // This copy merges the samples of each pixel. OpenGL ES demands equal rectangles for that, so
    // any scaling has to happen later.
    glBlitFramebuffer(0, 0, m_size.x, m_size.y, 0, 0, m_size.x, m_size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, 1, &colours);
}

void Device::present()
{
    if (SDL_GetWindowFlags(m_window) & SDL_WINDOW_HIDDEN)
        return;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_result.name());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, m_size.x, m_size.y, 0, 0, m_size.x, m_size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    SDL_GL_SwapWindow(m_window);
}

void Device::finish()
{
    glFinish();
}

Picture Device::picture()
{
    // The flag means that the storage doesn't match `m_size` yet, or was never made.
    if (m_frameIsOld)
        throw Error(ErrorKind::InvalidState, "no frame of this size has been drawn");
    return read(m_result.name(), m_size);
}

// Halves step by step, because a linear copy reads only four neighbouring pixels: one big step
// would skip most of the picture. Three halvings take 540 by 960 to 270 by 480, 135 by 240 and 67
// by 120. With 0 the frame is read as it is; `halvings` must not be negative. Before a frame
// exists the picture is empty, where `picture` would throw.
Picture Device::smallPicture(int halvings)
{
    if (m_frameIsOld)
        return {};
    struct Step {
        CardObject frame{CardObject::Kind::Frame}, colours{CardObject::Kind::Surface};
    };
    std::vector<Step> steps(static_cast<size_t>(halvings)); // all live until the last one is read
    Int2 size = m_size;
    uint32_t source = m_result.name();
    for (Step& step : steps) {
        const Int2 half = glm::max(size / 2, Int2(1));
        glBindRenderbuffer(GL_RENDERBUFFER, step.colours.name());
        glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, half.x, half.y);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, step.frame.name());
        glFramebufferRenderbuffer(
            GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, step.colours.name());
        glBindFramebuffer(GL_READ_FRAMEBUFFER, source);
        glBlitFramebuffer(0, 0, size.x, size.y, 0, 0, half.x, half.y, GL_COLOR_BUFFER_BIT, GL_LINEAR);
        source = step.frame.name();
        size = half;
    }
    return read(source, size);
}

Picture Device::read(uint32_t frame, Int2 size)
{
    const auto row = static_cast<size_t>(size.x) * 4;
    std::vector<uint8_t> upwards(row * static_cast<size_t>(size.y));
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    glReadPixels(0, 0, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE, upwards.data());
    Picture picture{size, {}};
    picture.pixels.reserve(upwards.size());
    // OpenGL gives the lowest row first and a picture starts at the top, so the rows are copied
    // from the last to the first. Three rows of 8 bytes are taken as 16 to 24, 8 to 16 and 0 to 8.
    for (size_t end = upwards.size(); end > 0; end -= row)
        picture.pixels.insert(picture.pixels.end(), upwards.begin() + static_cast<ptrdiff_t>(end - row),
            upwards.begin() + static_cast<ptrdiff_t>(end));
    for (size_t alpha = 3; alpha < picture.pixels.size(); alpha += 4)
        picture.pixels[alpha] = 255; // what shines through in the frame shows black
    return picture;
}

void Device::savePicture(const std::filesystem::path& file)
{
    savePng(picture(), file);
}

FloatPicture Device::capture(Int2 size, const std::function<void()>& draw)
{
    CardObject frame{CardObject::Kind::Frame}, colours{CardObject::Kind::Surface},
        depths{CardObject::Kind::Surface};
    glBindFramebuffer(GL_FRAMEBUFFER, frame.name());
    for (const auto& [surface, format, place] : {std::tuple(&colours, GL_RGBA32F, GL_COLOR_ATTACHMENT0),
             std::tuple(&depths, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT)}) {
        glBindRenderbuffer(GL_RENDERBUFFER, surface->name());
        glRenderbufferStorage(GL_RENDERBUFFER, static_cast<GLenum>(format), size.x, size.y);
        glFramebufferRenderbuffer(
            GL_FRAMEBUFFER, static_cast<GLenum>(place), GL_RENDERBUFFER, surface->name());
    }
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw Error(ErrorKind::InvalidState, "the graphics card can't draw a picture of this size");

    // From here on `drawToFrame` leads to the picture's own frame, so `draw` needs no special
    // path. The old frame waits in `frame` until both are swapped back.
    std::swap(frame, m_frame);
    const Int2 sizeBefore = std::exchange(m_size, size);
    const Subscription backToTheWindow([&] {
        std::swap(frame, m_frame);
        m_size = sizeBefore;
    });
    drawToFrame();
    glDepthMask(GL_TRUE);
    // Alpha 0, unlike in `beginFrame`, so that places where nothing was drawn can be told apart.
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    draw();
    const auto row = static_cast<size_t>(size.x) * 4;
    FloatPicture picture{size, std::vector<float>(row * static_cast<size_t>(size.y))};
    // Bound once more, as `draw` may have left another frame bound.
    drawToFrame();
    // Reads row by row to turn the picture over: with a height of 3, picture row 0 comes from
    // OpenGL's row 2.
    for (int y = 0; y < size.y; ++y)
        glReadPixels(0, size.y - 1 - y, size.x, 1, GL_RGBA, GL_FLOAT,
            picture.pixels.data() + static_cast<size_t>(y) * row);
    return picture;
}

Shader& Device::shader(std::string_view name, std::string_view variant)
{
    // A shader is known by its name and variant together. Each sits behind its own pointer, so the
    // returned reference survives growth of the list, but not `renew`.
    for (const NamedShader& known : m_shaders)
        if (known.name == name && known.variant == variant)
            return *known.shader;
    const std::string define = variant.empty() ? "" : "#define " + std::string(variant) + "\n";
    const std::string source
        = define + "#line 1\n" + assetFiles().readText("shaders/" + std::string(name) + ".glsl");
    m_shaders.push_back({std::string(name), std::string(variant), std::make_unique<Shader>(name, source)});
    return *m_shaders.back().shader;
}

void Device::bind(const Texture* texture, int unit)
{
    const Texture& bound = texture ? *texture : *m_white;
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    // Must be asked before `name`, which makes the object and so would hide that it is new.
    const bool isNew = !bound.m_card.exists();
    glBindTexture(GL_TEXTURE_2D, bound.m_card.name());
    if (isNew || bound.m_changedRows.x < bound.m_changedRows.y) {
        // A new object has no contents, so every row counts as changed, even if an earlier device
        // had them all.
        if (isNew)
            bound.m_changedRows = {0, bound.m_size.y};
        upload(bound);
    }
}

void Device::upload(const Texture& texture)
{
    const bool hasColours = texture.m_format == Texture::Format::Colours;
    const GLenum format = hasColours ? GL_RGBA : GL_RED;
    const auto [first, end] = std::pair(texture.m_changedRows.x, texture.m_changedRows.y);
    const size_t row = static_cast<size_t>(texture.m_size.x) * (hasColours ? 4 : 1);
    // A copy of the changed rows, from `first` up to but not including `end`, so that `m_pixels`
    // keeps its unmultiplied colours. With colours 64 wide, rows 2 to 5 are bytes 512 to 1280.
    std::vector<uint8_t> rows(
        texture.m_pixels.begin() + static_cast<ptrdiff_t>(row * static_cast<size_t>(first)),
        texture.m_pixels.begin() + static_cast<ptrdiff_t>(row * static_cast<size_t>(end)));
    if (hasColours) { // multiplied with alpha, or clear pixels would darken the edges
        // Adding 127 rounds to the nearest value: 200 at alpha 128 gives 25727 / 255, so 100.
        // Alpha itself stays as it is.
        for (size_t i = 0; i < rows.size(); i += 4)
            for (size_t channel = i; channel < i + 3; ++channel)
                rows[channel] = static_cast<uint8_t>((rows[channel] * rows[i + 3] + 127) / 255);
    }
    // Rows are packed without gaps. By default OpenGL expects each to start at a multiple of 4
    // bytes and would skew a one-channel texture 5 wide.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    // Only the full upload creates storage and sets the filters. A new object takes this path,
    // since `bind` marks all its rows; the partial one relies on storage made earlier.
    if (end - first == texture.m_size.y) {
        glTexImage2D(GL_TEXTURE_2D, 0, hasColours ? GL_RGBA8 : GL_R8, texture.m_size.x, texture.m_size.y, 0,
            format, GL_UNSIGNED_BYTE, rows.data());
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        // Textures with one channel get no smaller levels below, and a filter that expects them
        // would make the texture incomplete.
        glTexParameteri(
            GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, hasColours ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    } else {
        glTexSubImage2D(
            GL_TEXTURE_2D, 0, 0, first, texture.m_size.x, end - first, format, GL_UNSIGNED_BYTE, rows.data());
    }
    // The smaller levels come from the full one, so a partial change needs them made again too.
    if (hasColours)
        glGenerateMipmap(GL_TEXTURE_2D);
    // An empty range, so the next `bind` uploads nothing unless rows change again.
    texture.m_changedRows = {0, 0};
}

} // namespace eng
