/*
 * Reads the command line into a wish and shows its address in a window, or steps the engine by
 * hand and writes a PNG. A strip goes before a picture if both are asked for. Mistakes in the
 * shown files are drawn like anything else, but for a PNG they also make the exit code a failure.
 */
#include "designer/Album.h"
#include "designer/Viewer.h"
#include "engine/app/Engine.h"
#include "engine/app/Window.h"
#include "engine/render/Camera.h"
#include "settings/SettingsManager.h"

#include <cstdio>

using namespace Corvane;

namespace {

constexpr const char* Help = R"(tools/view ADDRESS [--size WxH] [--state NAME] [--picture FILE] [--strip FILE]
  ADDRESS   Button, templates/kit/Button or data/templates/kit/Button.xml; models and scenes alike
  --size    of the window or picture in pixels
  --state   of its animator, such as Attack: it plays again and again, and tells its seconds;
            Dissolve: it bursts as the dead do, and comes together again
  --picture writes a PNG instead of opening a window
  --strip   writes its first second and a half as a PNG, frame beside frame, with their milliseconds
F5 reads the files anew, Escape leaves.
)";

// A size of 0 means that none was given.
struct Wish {
    std::string Address, Picture, Strip, State;
    bool HasWindow() const { return Picture.empty() && Strip.empty(); }
    eng::Int2 Size{0};
};

// Comes back empty for an unknown option, an option without its value, a second address or a size
// such as "0x640"; main then prints the help. An option given twice keeps its last value.
std::optional<Wish> Read(const std::vector<std::string>& words)
{
    Wish wish;
    for (size_t i = 0; i < words.size(); ++i) {
        const bool hasValue = i + 1 < words.size();
        if (words[i] == "--picture" && hasValue)
            wish.Picture = words[++i];
        else if (words[i] == "--strip" && hasValue)
            wish.Strip = words[++i];
        else if (words[i] == "--state" && hasValue)
            wish.State = words[++i];
        else if (words[i] == "--size" && hasValue
            && std::sscanf(words[i + 1].c_str(), "%dx%d", &wish.Size.x, &wish.Size.y) == 2
            && std::min(wish.Size.x, wish.Size.y) > 0)
            ++i;
        else if (wish.Address.empty() && !words[i].starts_with("--"))
            wish.Address = words[i];
        else
            return {};
    }
    if (wish.Address.empty())
        return {};
    // Only PNGs get a size here. A window without one is opened with 0 x 0, which is left to
    // Window.
    if (wish.Size == eng::Int2(0) && !wish.HasWindow())
        wish.Size = wish.Strip.empty() ? eng::Int2(1080, 1920) : eng::Int2(480, 640);
    return wish;
}

// Loading goes on only while the engine advances, so it's stepped until the task is done.
void Load(eng::Engine& engine, Viewer& viewer)
{
    const eng::Task<> showing = viewer.Show();
    while (showing.pending())
        engine.advance(0.02);
}

bool DrawPicture(eng::Engine& engine, Viewer& viewer, const std::string& file)
{
    Load(engine, viewer);
    // Ten steps of 0.1 let one second pass before the picture is taken.
    for (int frame = 0; frame < 10; ++frame) // whatever moves in comes to rest
        engine.advance(0.1);
    eng::Device::current().savePicture(file);
    return !viewer.HasFailed();
}

bool DrawStrip(eng::Engine& engine, const Wish& wish)
{
    constexpr double Seconds = 1.6, Step = 0.04;
    // No Window is made for a strip, so the size is set directly, before the viewer fits anything
    // to it.
    eng::Camera::setWindowSize(wish.Size);
    Album album(wish.Size, 2);
    Viewer viewer(wish.Address, wish.State);
    Load(engine, viewer);
    album.Film(Seconds, Step, [&engine](double seconds) { engine.advance(seconds); });
    album.SaveSheet(wish.Strip, 10);
    return !viewer.HasFailed();
}

class Keys final : public eng::Component {
    DESCRIBED(Keys, eng::Component)
public:
    // Set right after the component is added. The viewer must outlive the window's run, as F5
    // calls it.
    Viewer* m_Viewer = nullptr;

private:
    eng::Task<> m_Showing;

    void update() override
    {
        // A second F5 is ignored while the load begun by the first is still pending.
        if (eng::Input::current().wasKeyPressed(eng::Key::F5) && !m_Showing.pending())
            m_Showing = m_Viewer->Show();
        if (eng::Input::current().wasKeyPressed(eng::Key::Escape))
            eng::App::current().quit();
    }
};

bool OpenWindow(eng::Engine& engine, const Wish& wish)
{
    eng::Window window(engine, {wish.HasWindow() ? wish.Address : "", wish.Size});
    Viewer viewer(wish.Address, wish.State);
    if (!wish.HasWindow())
        return DrawPicture(engine, viewer, wish.Picture);
    eng::Object& keys = eng::create("Keys");
    // Each Show loads another scene, and the keys have to outlast that.
    eng::keep(keys);
    keys.add<Keys>().m_Viewer = &viewer;
    // Only started here; it's the window's loop that carries it on.
    eng::detach(viewer.Show());
    window.run();
    return true;
}

} // namespace

int main(int count, char** words)
{
    const std::optional<Wish> wish = Read({words + 1, words + count});
    if (!wish) {
        std::fputs(Help, stderr);
        return EXIT_FAILURE;
    }
    eng::Engine engine({.utcTicks = eng::systemUtcTicks()});
    SettingsManager::LoadSetting();
    const bool isFine = wish->Strip.empty() ? OpenWindow(engine, *wish) : DrawStrip(engine, *wish);
    // Must come before the engine is destroyed at the end of main.
    SettingsManager::Unload();
    return isFine ? EXIT_SUCCESS : EXIT_FAILURE;
}
