/*
 * Starts camera shakes and haptics through a FeelService and checks how far they move the camera
 * rig and what reaches a fake pad. Settings are read from JSON, started by an id and driven by
 * hand through OnLateUpdate, whose argument is the time step; a step of 0 shows a shake at its
 * first moment. Shakes need the rig that AddCamera builds, haptics do without it. Pad turns its
 * calls into text in Felt, so one string comparison checks order and absence together.
 */
#include "device/feel/FeelService.h"

#include "TestGame.h"
#include "device/feel/FeelActionSetting.h"
#include "device/feel/IHapticProvider.h"
#include "engine/data/DescribedJson.h"
#include "engine/data/Format.h"
#include "engine/render/Camera.h"
#include "userdata/CommonData.h"

using namespace Corvane;

namespace {

/// Once up, within a second.
const std::string KickModule = R"({"$type":"DirectionalKickShakeModule","Duration":1,"springFrequency":1,
    "springDamping":0,"positionAmplitude":1,"direction":"Fixed","fixedDirection":{"x":0,"y":3}})";

/// Writes down what hands would feel.
class Pad final : public IHapticProvider {
public:
    explicit Pad(std::string& felt)
        : m_Felt(felt)
    {
    }
    void PlayTransient(float intensity, int milliseconds) override
    {
        m_Felt += eng::format("{0:0.##} for {1}; ", intensity, milliseconds);
    }
    void PlayPreset(HapticPreset preset) override { m_Felt += std::string(eng::nameOf(preset)) + "; "; }
    void PlayPattern(const std::vector<int64_t>&, const std::vector<float>&, float, int) override
    {
        m_Felt += "a pattern; ";
    }
    void Cancel() override { m_Felt += "the end; "; }

private:
    std::string& m_Felt;
};

struct FeelServiceTest : testing::Test {
    // Declared first, so that it exists before the other members are built and goes after them.
    eng::Engine Engine{{}};
    CommonData User;
    DependencyLocator UserData;
    Context GameContext;
    FeelService Service;
    FeelActionSetting Kick;
    std::string Felt;
    eng::Object* Rig = nullptr;

    FeelServiceTest()
    {
        // OnStart gets the context, so the user's data is put into it beforehand.
        UserData.Register(User);
        GameContext.SetUserData(&UserData);
        Service.OnStart(GameContext);
        Service.SetHaptics(std::make_unique<Pad>(Felt));
        Read(Kick, KickModule);
    }
    // Wraps one module, or several separated by commas, in the JSON of an action. The fresh guid
    // keeps settings apart, since Start hands the service an id made from the setting.
    static void Read(FeelActionSetting& action, const std::string& modules, int priority = 1)
    {
        action.SetGuid(eng::Guid::random());
        eng::fromJson(eng::Json::parse(
                          R"({"Priority":)" + std::to_string(priority) + R"(,"Modules":[)" + modules + "]}"),
            action);
    }
    void AddCamera()
    {
        Rig = &eng::create("Camera");
        Rig->add<eng::Camera>();
        Rig->add<CameraShakeReceiver>();
    }
    bool Start(const FeelActionSetting& setting, IFeelAction::Source source = {})
    {
        return Service.Start(FeelActionSettingsId(setting), source);
    }
};

TEST_F(FeelServiceTest, ShakesTheCameraAndLeavesItAtRest)
{
    EXPECT_FALSE(Start(Kick)); // nobody would see it
    AddCamera();
    // The delay of 1 s is used up by 0.75 + 0.25, so the second update shows the kick at its full
    // 1. The fixed direction (0, 3) gives the way only, not the size.
    ASSERT_TRUE(Start(Kick, {.StartDelay = 1}));
    Service.OnLateUpdate(0.75f);
    EXPECT_EQ(Rig->localPosition(), eng::Vec3(0));
    Service.OnLateUpdate(0.25f);
    EXPECT_NEAR(Rig->localPosition().y, 1, 1e-4);
    // Half a second at frequency 1 is half a swing, which turns the kick round, and half of its
    // life is left: -1 * 0.5 = -0.5. After the other half the rig must stand at exactly 0, not
    // just near it.
    Service.OnLateUpdate(0.5f);
    EXPECT_NEAR(Rig->localPosition().y, -0.5, 1e-4);
    Service.OnLateUpdate(0.5f);
    EXPECT_EQ(Rig->localPosition(), eng::Vec3(0));
}

TEST_F(FeelServiceTest, IsAsStrongAsThePlayerLikesIt)
{
    AddCamera();
    User.SetCameraShakeGlobalIntensity(0.25f);
    // The expected 0.5 isn't the plain product 0.25 * 1.5 = 0.375, so the two intensities aren't
    // simply multiplied.
    ASSERT_TRUE(Start(Kick, {.Intensity = 1.5f}));
    Service.OnLateUpdate(0);
    EXPECT_NEAR(Rig->localPosition().y, 0.5, 1e-4);
    User.SetCameraShakeGlobalIntensity(0);
    EXPECT_FALSE(Start(Kick));
}

TEST_F(FeelServiceTest, NeverGoesTooFar)
{
    AddCamera();
    // Five kicks of 1 would add up to 5, but the sum is held at 1.5.
    for (int i = 0; i < 5; ++i)
        Start(Kick);
    Service.OnLateUpdate(0);
    EXPECT_NEAR(Rig->localPosition().y, 1.5, 1e-4);
}

TEST_F(FeelServiceTest, FeelsLessOfWhatIsFar)
{
    AddCamera();
    FeelActionSetting near;
    // Cuts off the closing brace of the module to append one more field. From the rig at the
    // origin, the source at distance 5 counts 1 - 5 / 10 = 0.5, and the one at 12, beyond the
    // radius, adds nothing.
    Read(near, KickModule.substr(0, KickModule.size() - 1) + R"(,"falloffRadius":10})");
    Start(near, {.Position = eng::Vec3(0, 0, 5)});
    Start(near, {.Position = eng::Vec3(0, 0, 12)});
    Service.OnLateUpdate(0);
    EXPECT_NEAR(Rig->localPosition().y, 0.5, 1e-4);
}

TEST_F(FeelServiceTest, DropsWhatMattersLeastWhenTooMuchHappens)
{
    AddCamera();
    // Eight kicks of equal priority fill the service: a ninth is refused, while one of priority 2
    // still gets in.
    for (int i = 0; i < 8; ++i)
        EXPECT_TRUE(Start(Kick));
    EXPECT_FALSE(Start(Kick));
    FeelActionSetting important;
    Read(important, KickModule, 2);
    EXPECT_TRUE(Start(important));
}

TEST_F(FeelServiceTest, KicksTheCameraAwayFromWhatHitIt)
{
    AddCamera();
    FeelActionSetting push;
    Read(push, R"({"$type":"DirectionalKickShakeModule","positionAmplitude":1,"rollCoupling":0})");
    // The source stands at x = 4, so the rig goes towards negative x, by the amplitude 1 and not
    // by the distance. The depth of 9 takes nothing from the push.
    Start(push, {.Position = eng::Vec3(4, 0, 9)});
    Service.OnLateUpdate(0);
    EXPECT_NEAR(Rig->localPosition().x, -1, 1e-4);
    EXPECT_NEAR(Rig->localPosition().y, 0, 1e-4);
}

TEST_F(FeelServiceTest, FollowsDrawnJoltsRoundAndRound)
{
    AddCamera();
    FeelActionSetting jolts;
    // With a constant amplitude and no random start, only the path between the two profile points
    // is left. At scroll speed 0.5, half a second covers a quarter of the loop, which is half the
    // way from one point to the other.
    Read(jolts, R"({"$type":"NoiseTextureShakeModule","Duration":4,"positionAmplitude":1,"scrollSpeed":0.5,
        "amplitudeOverLife":{"keys":[{"time":0,"value":1}]},"randomizeStartOffset":false,
        "profile":[{"x":0,"y":1,"z":0},{"x":1,"y":0,"z":0}]})");
    ASSERT_TRUE(Start(jolts));
    const auto isAt
        = [&](eng::Vec2 place) { return glm::length(eng::Vec2(Rig->localPosition()) - place) < 1e-4f; };
    Service.OnLateUpdate(0);
    EXPECT_TRUE(isAt({0, 1}));
    Service.OnLateUpdate(0.5f);
    EXPECT_TRUE(isAt({0.5f, 0.5f}));
    Service.OnLateUpdate(0.5f);
    EXPECT_TRUE(isAt({1, 0}));
    Service.OnLateUpdate(0.5f); // on the way back to the first
    EXPECT_TRUE(isAt({0.5f, 0.5f}));
}

TEST_F(FeelServiceTest, LetsHandsTrembleWithoutACameraButNotTooOften)
{
    FeelActionSetting touch;
    Read(touch, R"({"$type":"TransientHapticModule"},
        {"$type":"PresetHapticModule","StartTime":0.02},
        {"$type":"PatternHapticModule","StartTime":0.5,"RepeatIndex":0})");
    User.SetHapticFeedbackGlobalIntensity(0.5f);
    // Moves the engine's time and the service's by the same step, as a frame would.
    const auto wait = [&](float seconds) {
        Engine.advance(static_cast<double>(seconds));
        Service.OnLateUpdate(seconds);
    };
    ASSERT_TRUE(Start(touch));
    EXPECT_EQ(Felt, "0.5 for 20; ");
    wait(0.03f); // the preset comes too soon
    // The action is 0.33 s old after this and 0.63 s after the next wait, which passes the
    // pattern's start at 0.5.
    wait(0.3f);
    wait(0.3f);
    EXPECT_EQ(Felt, "0.5 for 20; a pattern; ");
    wait(0.3f);
    Service.OnFinish(GameContext);
    EXPECT_EQ(Felt, "0.5 for 20; a pattern; the end; ");
    User.SetHapticFeedbackGlobalIntensity(0);
    EXPECT_FALSE(Start(touch));
}

} // namespace
