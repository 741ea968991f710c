/*
 * Times two ways to get a large screen: loading it from its template file, and copying the object
 * that was loaded. Each measurement first fills a temporary asset folder with the kit's real files
 * and a generated screen, then starts its own engine on that folder. The registration at the end
 * hands both functions to the benchmark's `main`.
 */
#include "Measure.h"
#include "designer/TemporaryFolder.h"
#include "engine/app/Engine.h"

#include <filesystem>
#include <fstream>

namespace {

using namespace eng;

/// A screen as large as they get: 500 elements, most of them from used templates.
struct Screen {
    const TemporaryFolder home; // gone after the engine
    const std::filesystem::path folder = home.Path();
    std::optional<Engine> engine;

    Screen()
    {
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
        // Closing writes out what is still buffered, so the engine that starts next finds a
        // complete file.
        file.close();
        engine.emplace(EngineOptions{.files = {.assetFolder = folder}});
    }
};

double loadScreen()
{
    Screen screen;
    const Asset<Object> button = load<Object>("templates/kit/Button"); // fonts and icons are there already
    screen.engine->advance(0.02);
    // Declared outside the timed function, so the check below can see the result and letting go of
    // it isn't part of the time.
    Asset<Object> loaded;
    const double time = bench::timeOf<std::milli>([&] {
        loaded = load<Object>("templates/Screen");
        screen.engine->advance(0.02);
    });
    if (!loaded)
        throw Error(ErrorKind::InvalidState, "the screen can't be loaded");
    return time;
}

double copyScreen()
{
    Screen screen;
    Object& canvas = create("Canvas").add<Canvas>().object();
    const Asset<Object> loaded = load<Object>("templates/Screen");
    screen.engine->advance(0.02);
    // Loading and the first frame are over by now, so only the copying counts.
    return bench::timeOf<std::milli>([&] { copy(*loaded, &canvas); });
}

const bench::Register All{{"screen_load_ms", "ms", loadScreen}, {"screen_copy_ms", "ms", copyScreen}};

} // namespace
