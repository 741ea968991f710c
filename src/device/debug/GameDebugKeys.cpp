#include "core/Lifecycle.h"
#include "core/LocalDataUtility.h"
#include "device/IDebugService.h"
#include "device/debug/CameraScreenshotCapture.h"
#include "device/debug/DebugLine.h"
#include "device/debug/ResourceAnalyzer.h"
#include "engine/app/App.h"
#include "engine/base/Maths.h"
#include "engine/data/Files.h"
#include "engine/data/Format.h"
#include "engine/data/Preferences.h"
#include "engine/render/Camera.h"
#include "framework/IContext.h"
#include "framework/IGameState.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "inventory/badges/MiniNotificationService.h"
#include "ui/viewport/ViewportService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

/// The trusted time, as the game's features get it.
class GameClockView final : public eng::Component {
    DESCRIBED(GameClockView, eng::Component)
    void update() override { get<eng::Label>()->setText(eng::format("Time: {0}", Time->Now())); }

public:
    const ITimeService* Time = nullptr; // set by who adds it
};

/// The game's own commands of the developers' console.
class GameDebugKeys final : public IInitializeWithContext, public IGameState {
    static constexpr std::string_view ClockKey = "Debug.Clock";

    bool m_ResetsPlayer = false;
    IContext* m_Context = nullptr;
    eng::Handle<GameClockView> m_Clock;

    void Initialize(IContext& context) override
    {
        m_Context = &context;
        auto& debug = context.Service<IDebugService>();
        auto& viewport = context.Service<ViewportService>();
        debug.AddCommand({"fps", "shows or hides the frames a second",
            [&debug](const std::string&) { debug.ToggleFPSView(); }});
        debug.AddCommand({"clock", "shows or hides the game's time",
            [this](const std::string&) { ShowClock(!m_Clock || !m_Clock->object().isOn()); }});
        debug.AddCommand(
            {"memory", "writes down what fills the memory", [](const std::string&) {
                 const std::string file = ResourceAnalyzer::Analyze();
                 eng::logInfo(eng::dataFiles().path() + "/" + file + "\n" + eng::dataFiles().readText(file));
             }});
        debug.AddCommand({"screenshot", "takes a large picture of the field, without the interface",
            [](const std::string&) { TakeScreenshot(); }});
        debug.AddCommand({"banner", "leaves room for an advertisement below: banner 50",
            [&viewport](const std::string& height) {
                viewport.SetBottomReservation(height.empty() ? 0 : PixelsOf(std::stof(height)));
            }});
        debug.AddCommand({"give",
            "adds an item of the settings to the player's, a minus takes it away: give 500 "
            "Items/Currencies/Coins",
            [&context](const std::string& order) { Give(order, context.Service<IInventoryController>()); }});
        debug.AddCommand({"news", "counts one new thing of a category of badges: news 1",
            [&context](const std::string& category) {
                context.Service<MiniNotificationService>().AddMiniNotification(
                    category.empty() ? 1 : std::stoi(category), 0);
            }});
        debug.AddCommand({"reset", "forgets the player and closes the game", [this](const std::string&) {
                              m_ResetsPlayer = true;
                              eng::App::current().quit();
                          }});
    }

    void DeInitialize() override
    {
        if (!m_ResetsPlayer) // only now: the services that ended before have saved once more
            return;
        for (const std::string& left : LocalDataUtility::DeleteAll())
            eng::logError("can't be deleted: " + left);
        eng::Preferences::current().removeAll();
    }

    void GameStarted() override
    {
        if (IDebugService::IsForDevelopers && eng::Preferences::current().has(ClockKey))
            ShowClock(true);
    }
    void ShowClock(bool isShown)
    {
        if (isShown)
            eng::Preferences::current().set(ClockKey, 1);
        else
            eng::Preferences::current().remove(ClockKey);
        if (!m_Clock) {
            m_Clock = &CreateDebugLine("TimeDebugger", 1).object().add<GameClockView>();
            m_Clock->Time = &m_Context->Service<ITimeService>();
        }
        m_Clock->object().setActive(isShown);
    }

    static void Give(const std::string& order, IInventoryController& inventory)
    {
        const auto [count, item] = ReadOrder<ItemSettingsID>(order);
        if (count > 0)
            inventory.ClaimReward({{item, count}}, {"debug", "console"});
        else if (!inventory.Consume({{item, -count}}, {"debug", "console"}))
            throw eng::Error(eng::ErrorKind::Argument, "so many can't be taken away: " + order);
    }

    static void TakeScreenshot()
    {
        if (eng::Camera::running().empty())
            throw eng::Error(eng::ErrorKind::InvalidState, "there is no camera");
        eng::Object& camera = eng::Camera::running().front()->object();
        auto* capture = camera.get<CameraScreenshotCapture>();
        (capture ? *capture : camera.add<CameraScreenshotCapture>()).CaptureScreenshot();
    }

    /// For a height as phones measure it, in 1/160 inch.
    static float PixelsOf(float height)
    {
        return static_cast<float>(eng::nearest(eng::App::current().dotsPerInch() / 160 * height)) + 1;
    }
};

const RegisterService<GameDebugKeys> Registered;

} // namespace

} // namespace Corvane
