#include "Measure.h"
#include "engine/app/Engine.h"

#include <chrono>
#include <filesystem>
#include <fstream>

namespace {

using namespace eng;

/// A screen as large as they get: 500 elements, most of them from used templates.
struct Screen {
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "bastionfall-screen";
    std::optional<Engine> engine;

    Screen()
    {
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
        for (const char* part : {"templates", "settings", "fonts", "icons"})
            std::filesystem::copy(std::filesystem::path("data") / part, folder / part,
                std::filesystem::copy_options::recursive);
        std::filesystem::copy("data/palette.json", folder / "palette.json");
        std::ofstream file(folder / "templates/Screen.xml");
        file << "<object anchors='0 0 1 1'>\n";
        for (int i = 0; i < 100; ++i) // five elements each
            file << "<object name='Row' size='300 100'><use template='templates/kit/Button' position='" << i
                 << " 5'><object id='label'><Label text='" << i << "'/></object></use></object>\n";
        file << "</object>\n";
        file.close();
        engine.emplace(EngineOptions{.files = {.assetFolder = folder}});
    }
    ~Screen()
    {
        engine.reset();
        std::filesystem::remove_all(folder);
    }
};

template <class Call> double millisecondsOf(Call&& call)
{
    const auto start = std::chrono::steady_clock::now();
    call();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

double loadScreen()
{
    Screen screen;
    const Asset<Object> button = load<Object>("templates/kit/Button"); // fonts and icons are there already
    screen.engine->advance(0.02);
    Asset<Object> loaded;
    const double time = millisecondsOf([&] {
        loaded = load<Object>("templates/Screen");
        screen.engine->advance(0.02);
    });
    return loaded ? time : -1;
}

double copyScreen()
{
    Screen screen;
    Object& canvas = create("Canvas").add<Canvas>().object();
    const Asset<Object> loaded = load<Object>("templates/Screen");
    screen.engine->advance(0.02);
    return millisecondsOf([&] { copy(*loaded, &canvas); });
}

const bench::Register All{{"screen-load", "ms", loadScreen}, {"screen-copy", "ms", copyScreen}};

} // namespace
