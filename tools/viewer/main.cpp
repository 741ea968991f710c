#include "designer/Viewer.h"
#include "engine/app/Engine.h"
#include "engine/app/Window.h"
#include "settings/SettingsManager.h"

#include <cstdio>

using namespace Corvane;

namespace {

constexpr const char* Help = R"(tools/view ADDRESS [--size WxH] [--state NAME] [--picture FILE]
  ADDRESS   Button, templates/kit/Button or data/templates/kit/Button.xml; models and scenes alike
  --size    of the window or picture in pixels
  --state   of its animator, such as Attack: it plays again and again, and tells its seconds;
            Dissolve: it bursts as the dead do, and comes together again
  --picture writes a PNG instead of opening a window
F5 reads the files anew, Escape leaves.
)";

struct Wish {
    std::string Address, Picture, State;
    eng::Int2 Size{0};
};

std::optional<Wish> Read(const std::vector<std::string>& words)
{
    Wish wish;
    for (size_t i = 0; i < words.size(); ++i) {
        const bool hasValue = i + 1 < words.size();
        if (words[i] == "--picture" && hasValue)
            wish.Picture = words[++i];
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
    if (wish.Size == eng::Int2(0) && !wish.Picture.empty())
        wish.Size = eng::Int2(1080, 1920);
    return wish;
}

bool DrawPicture(eng::Engine& engine, Viewer& viewer, const std::string& file)
{
    const eng::Task<> showing = viewer.Show();
    while (showing.pending())
        engine.advance(0.02);
    for (int frame = 0; frame < 10; ++frame) // whatever moves in comes to rest
        engine.advance(0.1);
    eng::Device::current().savePicture(file);
    return !viewer.HasFailed();
}

class Keys final : public eng::Component {
    DESCRIBED(Keys, eng::Component)
public:
    Viewer* m_Viewer = nullptr;

private:
    eng::Task<> m_Showing;

    void update() override
    {
        if (eng::Input::current().wasKeyPressed(eng::Key::F5) && !m_Showing.pending())
            m_Showing = m_Viewer->Show();
        if (eng::Input::current().wasKeyPressed(eng::Key::Escape))
            eng::App::current().quit();
    }
};

void OpenWindow(eng::Window& window, Viewer& viewer)
{
    eng::Object& keys = eng::create("Keys");
    eng::keep(keys);
    keys.add<Keys>().m_Viewer = &viewer;
    eng::detach(viewer.Show());
    window.run();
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
    eng::Window window(engine, {wish->Picture.empty() ? wish->Address : "", wish->Size});
    SettingsManager::LoadSetting();
    Viewer viewer(wish->Address, wish->State);
    bool isFine = true;
    if (wish->Picture.empty())
        OpenWindow(window, viewer);
    else
        isFine = DrawPicture(engine, viewer, wish->Picture);
    SettingsManager::Unload();
    return isFine ? EXIT_SUCCESS : EXIT_FAILURE;
}
