#include "device/feel/FeelService.h"

#include "TestGame.h"
#include "device/feel/FeelActionSetting.h"
#include "engine/render/Camera.h"
#include "userdata/CommonData.h"

using namespace Corvane;

namespace {

struct FeelServiceTest : testing::Test {
    eng::Engine Engine{{}};
    CommonData User;
    DependencyLocator UserData;
    Context GameContext;
    FeelService Service;
    FeelActionSetting Kick;
    eng::Object* Rig = nullptr;

    FeelServiceTest()
    {
        UserData.Register(User);
        GameContext.SetUserData(&UserData);
        Service.OnStart(GameContext);
        Kick.SetGuid(eng::Guid::random());
        CameraShakeModule& module = Kick.Modules.emplace_back();
        module.Duration = 1;
        module.Frequency = 1;
        module.PositionAmplitude = 1;
        module.Direction = {0, 3};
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
    ASSERT_TRUE(Start(Kick, {.StartDelay = 1}));
    Service.OnUpdate(0.75f);
    EXPECT_EQ(Rig->localPosition(), eng::Vec3(0));
    Service.OnUpdate(0.25f);
    EXPECT_NEAR(Rig->localPosition().y, 1, 1e-4);
    Service.OnUpdate(0.5f);
    EXPECT_NEAR(Rig->localPosition().y, -0.5, 1e-4);
    Service.OnUpdate(0.5f);
    EXPECT_EQ(Rig->localPosition(), eng::Vec3(0));
}

TEST_F(FeelServiceTest, IsAsStrongAsThePlayerLikesIt)
{
    AddCamera();
    User.SetCameraShakeGlobalIntensity(0.25f);
    ASSERT_TRUE(Start(Kick, {.Intensity = 1.5f}));
    Service.OnUpdate(0);
    EXPECT_NEAR(Rig->localPosition().y, 0.5, 1e-4);
    User.SetCameraShakeGlobalIntensity(0);
    EXPECT_FALSE(Start(Kick));
}

TEST_F(FeelServiceTest, NeverGoesTooFar)
{
    AddCamera();
    for (int i = 0; i < 5; ++i)
        Start(Kick);
    Service.OnUpdate(0);
    EXPECT_NEAR(Rig->localPosition().y, 1.5, 1e-4);
}

TEST_F(FeelServiceTest, FeelsLessOfWhatIsFar)
{
    AddCamera();
    Kick.Modules.front().FalloffRadius = 10;
    Start(Kick, {.Position = eng::Vec3(0, 0, 5)});
    Start(Kick, {.Position = eng::Vec3(0, 0, 12)});
    Service.OnUpdate(0);
    EXPECT_NEAR(Rig->localPosition().y, 0.5, 1e-4);
}

TEST_F(FeelServiceTest, DropsWhatMattersLeastWhenTooMuchHappens)
{
    AddCamera();
    for (int i = 0; i < 8; ++i)
        EXPECT_TRUE(Start(Kick));
    EXPECT_FALSE(Start(Kick));
    FeelActionSetting important;
    important.SetGuid(eng::Guid::random());
    important.Priority = 2;
    important.Modules = Kick.Modules;
    EXPECT_TRUE(Start(important));
}

} // namespace
