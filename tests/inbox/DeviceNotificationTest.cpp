#include "inbox/reminders/DeviceNotificationService.h"

#include "TestGame.h"
#include "engine/data/Clock.h"
#include "engine/text/Texts.h"
#include "inbox/reminders/NotificationSettings.h"
#include "inbox/reminders/NotificationsData.h"
#include "platform/INotificationProvider.h"
#include "ui/dialogs/IDialogService.h"
#include "userdata/time/ITimeService.h"

#include <map>

namespace Corvane {
namespace {

TEST(NotificationSetting, WakesNobody)
{
    struct Case {
        const char* Why;
        eng::DateTime Time, Told;
    };
    const Case cases[] = {
        {"too early", {2024, 5, 1, 5, 30}, {2024, 5, 1, 7}},
        {"too late", {2024, 5, 1, 22, 15}, {2024, 5, 2, 7}},
        {"just in time", {2024, 5, 1, 22}, {2024, 5, 1, 22}},
    };
    for (const Case& c : cases)
        EXPECT_EQ(NotificationSetting().WakingTime(c.Time), c.Told) << c.Why;
}

/// A device that keeps what it was given.
class Device final : public INotificationProvider {
public:
    eng::Task<bool> AskPermission() override { return eng::finished(true); }
    void RegisterChannel(const NoticeChannel&) override { }
    bool Post(int id, const DeviceNotice& notice) override
    {
        Notices[id] = notice.Time;
        LastTitle = notice.Title;
        return true;
    }
    void Cancel(int id) override { Notices.erase(id); }
    void CancelAll() override { Notices.clear(); }

    std::map<int, eng::DateTime> Notices;
    std::string LastTitle;
};

struct Reminders : testing::Test {
    TestGame Game;
    Device Phone;
    DependencyLocator Services;
    Context Around;
    std::optional<DeviceNotificationService> Service;
    const NotificationSettingId Energy{Game.Add<NotificationSetting>("Energy")};

    void Start()
    {
        Services.Register(Phone);
        Services.Register(Game.Service<ITimeService>());
        Services.Register(Game.Service<IDialogService>());
        Around.SetServices(&Services);
        Around.SetSettings(&Game.Context.Settings());
        Around.SetUserData(&Game.Context.UserData());
        Restart();
    }
    void Restart()
    {
        Service.emplace();
        Service->SetContext(Around);
        Game.Run(Service->InitializeAsync(Around));
        Service->OnStart(Around);
    }
    eng::DateTime In(double minutes) const { return eng::now() + eng::TimeSpan::ofMinutes(minutes); }
};

TEST_F(Reminders, AreGivenToTheDeviceAgainUnlessThePlayerIsThereAnyway)
{
    Start();
    Service->CreateNotification(Energy, In(3));
    Service->CreateNotification(Energy, In(10));
    ASSERT_EQ(Phone.Notices.size(), 2u);
    const eng::DateTime later = std::max(Phone.Notices.begin()->second, Phone.Notices.rbegin()->second);
    Restart();
    ASSERT_EQ(Phone.Notices.size(), 1u);
    EXPECT_EQ(Phone.Notices.begin()->second, later);
    Service->CancelNotifications(Energy);
    EXPECT_TRUE(Phone.Notices.empty());
    EXPECT_FALSE(Service->IsNotificationPlanned(Energy));
}

TEST_F(Reminders, LeaveOutWhatTheSettingsDontName)
{
    auto& greeting = Game.Add<NotificationSetting>("Greeting");
    greeting.TimeOffSet = eng::TimeSpan::ofHours(3);
    Game.Settings<DeviceNotificationSettingCollection>().GameNotifications
        = {NotificationSettingId(), NotificationSettingId(eng::Guid::random()), greeting};
    Start();
    EXPECT_EQ(Phone.Notices.size(), 1u);
    Service->CreateNotification(NotificationSettingId(eng::Guid::random()), In(30));
    EXPECT_EQ(Phone.Notices.size(), 1u);
}

TEST_F(Reminders, ComeBackWhenThePlayerWantsThemAgain)
{
    Start();
    Service->CreateNotification(Energy, In(30));
    Service->SetNotificationState(false);
    EXPECT_TRUE(Phone.Notices.empty());
    Service->CreateNotification(Energy, In(40));
    EXPECT_TRUE(Phone.Notices.empty()) << "none are wanted";
    Restart();
    EXPECT_TRUE(Phone.Notices.empty());
    Service->SetNotificationState(true);
    EXPECT_EQ(Phone.Notices.size(), 2u) << "whoever asked meanwhile doesn't ask again";
}

TEST_F(Reminders, SpeakTheLanguageThatThePlayerChooses)
{
    auto& greeting = Game.Add<NotificationSetting>("Greeting");
    greeting.Title = LocalizedTermId("GAME_OVER");
    Start();
    Service->CreateNotification(greeting, In(30));
    EXPECT_EQ(Phone.LastTitle, eng::translate("GAME_OVER", "en"));
    eng::Texts::current().setLanguage("de");
    EXPECT_EQ(Phone.LastTitle, eng::translate("GAME_OVER", "de"));
    EXPECT_EQ(Phone.Notices.size(), 1u);
}

TEST_F(Reminders, GoByTheClockOfTheDevice)
{
    Start();
    auto& clock = Game.Service<ITimeService>();
    clock.SetServerTimeUtc(clock.UtcNow() + eng::TimeSpan::ofDays(3)); // the device's is wrong
    Service->CreateNotification(Energy, clock.UtcNow() + eng::TimeSpan::ofMinutes(30));
    ASSERT_EQ(Phone.Notices.size(), 1u);
    EXPECT_EQ(Phone.Notices.begin()->second, In(30));
}

TEST_F(Reminders, FollowAClockThatLearnsTheTimeAfterTheStart)
{
    Start();
    auto& clock = Game.Service<ITimeService>();
    Service->CreateNotification(Energy, clock.UtcNow() + eng::TimeSpan::ofMinutes(90));
    clock.SetServerTimeUtc(clock.UtcNow() + eng::TimeSpan::ofMinutes(60));
    clock.CaughtUp.tell(eng::TimeSpan::ofMinutes(60));
    ASSERT_EQ(Phone.Notices.size(), 1u);
    EXPECT_EQ(Phone.Notices.begin()->second, In(30));
}

} // namespace
} // namespace Corvane
