// Stands in for real screens in the tests of the screen holder. Its loader builds a screen from
// nothing but a setting's name, and the name also says how that screen behaves: whether it can be
// loaded, fails when shown, is transparent or hides those below. What is unloaded goes into one
// shared string for the tests to read.
#define ENG_DESCRIBED_FOLDER "/tests/ui" // the classes of the header are described in this source
#include "ui/ScreenFixture.h"

#include "ui/screens/ScreenSetting.h"

namespace Corvane {

namespace {

class TestLoader final : public IScreenLoader {
    eng::Task<ScreenView*> LoadScreen(ScreenSettingID id, eng::Handle<eng::Object> parent) override
    {
        // Loading takes a frame, as do the steps below, so that a test can step in between.
        co_await eng::nextFrame();
        if (id->GetName().ends_with("lost"))
            throw eng::Error(eng::ErrorKind::MissingAsset, "there is no such template");
        eng::Object& object = eng::create(id->GetName(), parent.get());
        // It comes hidden, and showing it is left to the holder.
        object.setActive(false);
        auto& screen = object.add<TestScreen>();
        screen.Behave(id->GetName());
        co_return &screen;
    }
    void UnloadScreen(const ScreenSettingID& id) override { TestScreen::Seen += id->GetName() + "0 "; }
};

} // namespace

std::string TestScreen::Seen;

void TestScreen::Behave(const std::string& name)
{
    // "menu" is transparent, "Menu" isn't.
    m_IsTransparentScreen = std::islower(name[0]);
    m_ShowScreensUnder = !name.ends_with("alone");
}

eng::Task<> TestScreen::InitializeAsync(IContext&)
{
    co_await eng::nextFrame();
}

eng::Task<> TestScreen::OnSetupBeforeShow(const DependencyLocator& dataDelivery)
{
    // A greeting is optional. Without one, Heard stays as it was.
    if (const Greeting* greeting = dataDelivery.Get<Greeting>())
        Heard = greeting->Text;
    co_await eng::nextFrame();
    if (object().name().ends_with("broken"))
        throw eng::Error(eng::ErrorKind::InvalidData, "this screen has nothing to show");
}

eng::Task<> TestScreen::OnFadeOut()
{
    // Tests have to let half a second pass before a screen is gone.
    co_await eng::delay(0.5);
}

eng::Task<bool> TestScreen::OnCanHideScreen(bool)
{
    co_return !Refuses;
}

void TestScreenHolder::Start(IContext& context, IPerformanceService* performance)
{
    SetUp(context, std::make_unique<TestLoader>(), performance);
}

std::string TestScreenHolder::Visible() const
{
    // In the order of the children, each name with a space behind it: "Menu shop ".
    std::string names;
    for (const eng::Object* screen : GetTransform().children())
        if (screen->isActive())
            names += screen->name() + " ";
    return names;
}

void ScreenFixture::SetUp()
{
    SettingsManager::LoadSetting(0, SettingsManager::Source::Defaults);
    TestScreen::Seen.clear();
}

ScreenSettingID ScreenFixture::ScreenId(const std::string& name)
{
    ScreenSettingID& id = m_ScreenIds[name];
    // Only the first call for a name adds a setting, later ones get the same id.
    if (id.IsEmpty())
        id = SettingsManager::Add<ScreenSetting>(name);
    return id;
}

} // namespace Corvane
