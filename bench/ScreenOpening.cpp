/*
 * Times the opening of one large screen. Engine, settings, canvas and holder are prepared outside
 * the clock; inside it the screen is prepared over as many frames as it takes, then opened and
 * given one frame more.
 */
#include "Measure.h"
#include "engine/app/Engine.h"
#include "engine/ui/Canvas.h"
#include "framework/Context.h"
#include "settings/SettingsManager.h"
#include "ui/screens/ScreenHolder.h"
#include "ui/screens/ScreenLoader.h"
#include "ui/screens/ScreenSetting.h"

namespace {

using namespace Corvane;

class Screens final : public ScreenHolder {
    DESCRIBED(Screens, ScreenHolder)
    void created() override { m_ScreenRootTransform = &eng::createElement("root", object()).object(); }
};

/// A screen of 500 elements, from the request to its first picture, with nothing loaded before.
double measureOpening()
{
    eng::Engine engine{{}};
    SettingsManager::LoadSetting(0, SettingsManager::Source::Defaults);
    auto& setting = SettingsManager::Add<ScreenSetting>("Busy");
    setting.ScreenTemplate = eng::AssetAddress("templates/pictures/Busy");
    Context context;
    eng::Object& canvas = eng::create("canvas").add<eng::Canvas>().object();
    auto& screens = canvas.add<Screens>();
    screens.SetUp(context, std::make_unique<ScreenLoader>(), nullptr);
    // A frame for the canvas and the holder, so that their own start isn't counted.
    engine.advance(0.02);

    const double time = bench::timeOf<std::milli>([&] {
        const std::vector<OpenScreen> open{{setting, std::make_shared<char>(), {}}};
        const eng::Task<> prepared = screens.Prepare(open);
        while (prepared.pending())
            engine.advance(0.02);
        // Not waited for: the clock stops after the next frame, even if the opening goes on.
        eng::detach(screens.Open(open));
        engine.advance(0.02);
    });
    // The holder goes first, while the settings it was given are still loaded.
    screens.TearDown();
    SettingsManager::Unload();
    return time;
}

const bench::Register All{{"screen_open_ms", "ms", measureOpening}};

} // namespace
