#include "cloud/CloudServer.h"
#include "cloud/OwnDevice.h"
#include "designer/LetterWriter.h"
#include "engine/data/DescribedJson.h"
#include "engine/tasks/Join.h"
#include "inbox/delivery/InboxUserData.h"
#include "inventory/IInventoryController.h"
#include "userdata/ICloud.h"
#include "userdata/IUser.h"
#include "userdata/time/ITimeService.h"

#include <fstream>

namespace Corvane {
namespace {

constexpr const char* Own = "uid:user0";

struct LettersTest : testing::Test {
    CloudServer server;
    const InboxSigner signer = InboxSigner::Create();

    void SetUp() override
    {
        server.SetBootstrap(R"({"featureFlags": {"inbox": true}})");
        server.InboxKey = eng::toJson(signer.PublicKey());
    }
    void Send(Device& device, const std::string& inbox, const std::string& text, int gems) const
    {
        const LetterWriter writer(
            FirebaseRestClient({.ServiceUri = server.Url(), .AccessToken = CloudServer::MakersToken}), "test",
            signer);
        const eng::DateTime now = device.Service<ITimeService>().UtcNow();
        device.WaitFor(
            writer.Publish(inbox, MakeLetter({text, "Items/Currencies/Gems", std::to_string(gems)}, now)));
    }
    static void JoinCloud(Device& device)
    {
        device.Service<IUserDatabaseProvider>().SetupUser(true, false);
        device.Service<IUserSave>().SaveNow();
        device.Wait(1);
    }
    static int Gems(Device& device)
    {
        return device.Service<IInventoryController>().GetItemsCountByID(
            Named<ItemSettingsID>("Items/Currencies/Gems"));
    }
    static bool HasRead(Device& device)
    {
        const InboxReadState* state = device.Context().UserData<InboxUserData>().Find(Own);
        return state && state->ExaminedThrough > 0;
    }
};

TEST_F(LettersTest, AreReadWithThePlayersOwnEyesAndThenForgotten)
{
    const TemporaryFolder phone;
    server.Join(phone.Path(), "anna-of-the-wall");
    Device device(phone);
    JoinCloud(device);
    const int before = Gems(device);
    Send(device, Own, "Sorry for the storm!", 20);
    Send(device, "everybody", "Happy harvest!", 5);
    device.ComeTo("Letter");
    EXPECT_TRUE(device.Sees("Sorry for the storm!"));
    EXPECT_EQ(Gems(device), before + 25);
    device.Tap("Take");
    device.WaitUntil([&] { return device.Sees("Happy harvest!"); }, "the second one");
    device.ComeTo("Letter");
    device.Tap("Take");
    device.ComeTo("Hub");
    device.WaitUntil([&] { return server.Get("inboxes/uid:user0/messages").size() == 0; }, "the clean-up");
    EXPECT_EQ(server.Get("inboxes/everybody/messages").size(), 1u);
    EXPECT_EQ(Gems(device), before + 25);
    EXPECT_EQ(device.Errors, "");
}

TEST_F(LettersTest, BothArriveThatAreSentAtTheSameMoment)
{
    const TemporaryFolder folder;
    server.Join(folder.Path(), "maker");
    Device device(folder);
    const LetterWriter writer(
        FirebaseRestClient({.ServiceUri = server.Url(), .AccessToken = CloudServer::MakersToken}), "test",
        signer);
    std::vector<eng::Task<int64_t>> letters;
    for (const char* text : {"Hello!", "Hello again!"})
        letters.push_back(writer.Publish("everybody",
            MakeLetter({text, "Items/Currencies/Gems", "5"}, device.Service<ITimeService>().UtcNow())));
    std::vector<int64_t> numbers = device.WaitFor(eng::all(std::move(letters)));
    std::ranges::sort(numbers);
    EXPECT_EQ(numbers, (std::vector<int64_t>{1, 2}));
    EXPECT_EQ(server.Get("inboxes/everybody/messages").size(), 2u);
    EXPECT_EQ(server.Get("inboxes/everybody/publishedThrough"), eng::Json(2));
}

TEST_F(LettersTest, LongerOnesThanTheirPageAreRefused)
{
    const eng::DateTime now(2024, 5, 1);
    const eng::Engine engine({});
    SettingsManager::LoadSetting();
    EXPECT_NO_THROW(MakeLetter({std::string(400, 'a'), "Items/Gems/Ruby:Rare", "5"}, now));
    EXPECT_THROW(MakeLetter({std::string(401, 'a'), "Items/Gems/Ruby:Rare", "5"}, now), eng::Error);
    EXPECT_THROW(MakeLetter({"Hello!", "Items/Gems/Ruby:Rare", "6"}, now), eng::Error);
    SettingsManager::Unload();
}

TEST_F(LettersTest, CanBeTakenBackFromWhoWaitsForThem)
{
    const TemporaryFolder phone;
    server.Join(phone.Path(), "anna-of-the-wall");
    Device device(phone);
    JoinCloud(device);
    const int before = Gems(device);
    auto& time = device.Service<ITimeService>();
    const LetterWriter writer(
        FirebaseRestClient({.ServiceUri = server.Url(), .AccessToken = CloudServer::MakersToken}), "test",
        signer);
    const auto send = [&](const char* gems, const eng::DateTime& day) {
        const std::vector<std::string> words
            = {"Hello!", "Items/Currencies/Gems", gems, "from", eng::format("{0:yyyy-MM-dd HH:mm}", day)};
        return device.WaitFor(writer.Publish("everybody", MakeLetter(words, time.UtcNow())));
    };
    const eng::DateTime tomorrow = time.UtcNow() + eng::TimeSpan::ofDays(1);
    const int64_t slip = send("900", tomorrow);
    send("20", tomorrow);
    const auto waiting = [&] {
        const InboxReadState* state = device.Context().UserData<InboxUserData>().Find("everybody");
        return state ? state->Pending.size() : 0;
    };
    device.WaitUntil([&] { return waiting() == 2; }, "both letters");
    device.WaitFor(writer.Retire("everybody", slip));
    EXPECT_THROW(device.WaitFor(writer.Retire("everybody", 3)), eng::Error) << "there is none";
    time.SetServerTimeUtc(tomorrow + eng::TimeSpan::ofMinutes(1));
    device.WaitUntil([&] { return waiting() == 0; }, "the day");
    EXPECT_EQ(Gems(device), before + 20);
}

TEST_F(LettersTest, BringTheirGiftsToTheCastleThatGoesOn)
{
    const TemporaryFolder phone, tablet;
    for (const TemporaryFolder* folder : {&phone, &tablet})
        server.Join(folder->Path(), "anna-of-the-wall");
    int before = 0;
    {
        OwnDevice device(phone);
        device.SaveInCloud();
        before = Gems(device);
    }
    OwnDevice(tablet).Wait(1); // has the same castle now
    {
        OwnDevice device(phone);
        Send(device, Own, "Sorry for the storm!", 20);
        Send(device, "everybody", "Happy harvest!", 5);
        device.LookAway(); // it asks for letters then
        device.ComeTo("Letter");
        device.FightAndSave(1);
        device.WaitUntil(
            [&] { return server.Get("inboxes/uid:user0/messages").size() == 0; }, "the clean-up");
    }
    server.SetMood(TestServer::Mood::HangsUp);
    OwnDevice(tablet).FightAndSave(5);
    server.Wake();
    for (const TemporaryFolder* folder : {&tablet, &phone, &tablet}) {
        OwnDevice device(*folder);
        device.Wait(3);
        EXPECT_EQ(device.Battles(), 5);
        EXPECT_EQ(Gems(device), before + 25);
        device.SaveInCloud();
    }
}

TEST_F(LettersTest, AServerThatCantForgetThemIsLeftInPeace)
{
    const TemporaryFolder phone;
    server.Join(phone.Path(), "anna-of-the-wall");
    Device device(phone);
    JoinCloud(device);
    Send(device, Own, "Hello!", 20);
    device.WaitUntil([&] { return HasRead(device); }, "the letter");
    server.RefuseData(503, "inboxes");
    device.Service<IUserSave>().SaveNow();
    device.Wait(10);
    const size_t before = server.Requests().size();
    device.Wait(40);
    EXPECT_LT(server.Requests().size() - before, 20u);
    server.RefuseData(0);
    device.Service<IUserSave>().SaveNow();
    device.Wait(200);
    EXPECT_EQ(server.Get("inboxes/uid:user0/messages").size(), 0u);
}

/// The phone's battery may be empty at any moment: what the disk and the cloud hold then is all that is left.
TEST_F(LettersTest, GiveTheSameWheneverTheGameIsKilled)
{
    struct Moment {
        std::string Save;
        eng::Json Cloud;
    };
    const auto read = [](const std::string& file) {
        std::ifstream stream(file);
        return std::string(std::istreambuf_iterator<char>(stream), {});
    };
    std::vector<Moment> moments;
    int before = 0;
    {
        const TemporaryFolder phone;
        server.Join(phone.Path(), "anna-of-the-wall");
        Device device(phone);
        JoinCloud(device);
        before = Gems(device);
        Send(device, Own, "Hello!", 20);
        const auto hasEnded = [&] { return server.Get("inboxes/uid:user0/messages").size() == 0; };
        for (int frame = 0; frame < 3000 && !(hasEnded() && HasRead(device)); ++frame) {
            Moment now{read(phone.Path() + "/UserDataV2.json"), server.Get("")};
            if (moments.empty() || moments.back().Save != now.Save || moments.back().Cloud != now.Cloud)
                moments.push_back(std::move(now));
            device.Wait(0.02);
        }
        EXPECT_TRUE(hasEnded());
        moments.push_back({read(phone.Path() + "/UserDataV2.json"), server.Get("")});
    }
    EXPECT_GE(moments.size(), 4u) << "read, saved, uploaded, forgotten";
    for (size_t i = 0; i < moments.size(); ++i) {
        server.Set("", moments[i].Cloud);
        const TemporaryFolder phone;
        server.Join(phone.Path(), "anna-of-the-wall");
        std::ofstream(phone.Path() + "/UserDataV2.json") << moments[i].Save;
        Device device(phone);
        JoinCloud(device);
        device.WaitUntil([&] { return HasRead(device); }, "the inbox");
        device.Wait(3);
        EXPECT_EQ(Gems(device), before + 20) << "killed at moment " << i << " of " << moments.size();
    }
}

TEST(LetterWords, TellWhatTheLetterBringsAndWhen)
{
    const eng::Engine engine({});
    SettingsManager::LoadSetting();
    const eng::DateTime now(2026, 12, 1);
    const std::string gems = "Items/Currencies/Gems";
    struct Case {
        const char* Why;
        std::vector<std::string> Words;
        const char *From, *End; // none: refused
    };
    const Case cases[] = {
        {"for 30 days", {"Hi", gems, "20"}, "null", "2026-12-31T00:00:00"},
        {"for 30 days from its first", {"Hi", gems, "20", "from", "2026-12-24"}, "1798070400000",
            "2027-01-23T00:00:00"},
        {"with its last day", {"Hi", "from", "2026-12-24 18:00", "until", "2026-12-24", gems, "20"},
            "1798135200000", "2026-12-25T00:00:00"},
        {"until an hour", {"Hi", gems, "20", "until", "2026-12-02 18:30"}, "null", "2026-12-02T18:30:00"},
        {"a jewel of a rarity", {"Hi", "Items/Gems/Ruby:Rare", "1"}, "null", "2026-12-31T00:00:00"},
        {"a jewel of any rarity", {"Hi", "Items/Gems/Ruby", "1"}, nullptr, nullptr},
        {"a rarity that nothing has", {"Hi", "Items/Gems/Ruby:Nice", "1"}, nullptr, nullptr},
        {"coins have none", {"Hi", gems + ":Rare", "1"}, nullptr, nullptr},
        {"no gift", {"Hi"}, nullptr, nullptr},
        {"nothing there", {"Hi", "Items/Currencies/Gold", "1"}, nullptr, nullptr},
        {"no item", {"Hi", "Sceneries/Hub", "1"}, nullptr, nullptr},
        {"none of it", {"Hi", gems, "0"}, nullptr, nullptr},
        {"less than none", {"Hi", gems, "-20"}, nullptr, nullptr},
        {"a slip of the finger", {"Hi", gems, "2000000000"}, nullptr, nullptr},
        {"a word", {"Hi", gems, "many"}, nullptr, nullptr},
        {"half a pair", {"Hi", gems}, nullptr, nullptr},
        {"too long", {std::string(2049, 'x'), gems, "20"}, nullptr, nullptr},
        {"over before it comes", {"Hi", gems, "20", "until", "2026-11-30"}, nullptr, nullptr},
        {"no day", {"Hi", gems, "20", "from", "Christmas"}, nullptr, nullptr},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        if (!c.End) {
            EXPECT_ANY_THROW(MakeLetter(c.Words, now));
            continue;
        }
        const eng::Json letter = MakeLetter(c.Words, now);
        EXPECT_EQ(letter["readyAt"].toText(), c.From);
        EXPECT_EQ(letter["retention"].items()[0]["expiresAt"].asText(), c.End);
        EXPECT_EQ(letter["payload"]["items"].size(), 1u);
    }
    SettingsManager::Unload();
}

} // namespace
} // namespace Corvane
