#include "ads/age/AgeAssurance.h"
#include "cloud/CloudTest.h"
#include "cloud/account/ICloudAccount.h"
#include "cloud/account/IPlatformGameServices.h"
#include "cloud/connectivity/IConnectivity.h"
#include "engine/app/App.h"
#include "engine/data/Files.h"
#include "engine/tasks/Wait.h"
#include "framework/RegisterService.h"
#include "inventory/IInventoryController.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/CommonData.h"
#include "userdata/ICloud.h"
#include "userdata/IOtherCastles.h"
#include "userdata/IUser.h"

#include <fstream>

namespace Corvane {
namespace {

TEST_F(CloudTest, WhatOneDeviceEarnsTheOtherHas)
{
    {
        OwnDevice device(phone);
        device.Fight();
        device.SaveInCloud();
        EXPECT_EQ(device.Errors, "");
    }
    OwnDevice other(tablet);
    EXPECT_EQ(other.Battles(), 1);
    EXPECT_EQ(other.Errors, "");
    EXPECT_EQ(server.AccountCount(), 1u);
}

TEST_F(CloudTest, WhatWasDoneJustBeforeTheEndArrivesToo)
{
    {
        OwnDevice device(phone);
        device.SaveInCloud(); // the next copy would go in two minutes
        device.Fight();
        device.Service<IUserSave>().Save();
        device.Wait(0.1);
    }
    EXPECT_EQ(OwnDevice(tablet).Battles(), 1);
}

TEST_F(CloudTest, PlayersSaveInTheCloudByAButtonAndHearWhenItFails)
{
    OwnDevice device(phone);
    device.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Options"));
    device.ComeTo("Options");
    const auto openAccount = [&] {
        device.Tap("Account");
        device.ComeTo("Account");
    };
    const auto saveInVain = [&] {
        device.Tap("Save in the cloud");
        device.WaitUntil(
            [&] { return device.Sees("The cloud doesn't answer. Please try again later."); }, "the news");
    };
    openAccount();
    server.RefuseData(401); // as a project without rules does: signing in works
    saveInVain();
    device.Tap("Close");
    device.ComeTo("Options");
    openAccount();
    EXPECT_TRUE(device.Sees("Save in the cloud")) << "it isn't there now either";
    server.RefuseData(0);
    server.SetMood(Mood::Broken);
    saveInVain();
    server.SetMood(Mood::Fine);
    device.Tap("Save in the cloud");
    device.WaitUntil(
        [&] { return device.Sees("Your castle is in the cloud. All your devices share it."); }, "it");
    EXPECT_FALSE(server.Get("users/user0").isNull());
    EXPECT_EQ(device.Errors, "") << "no fault of the game";
}

TEST_F(CloudTest, SavesArriveWhenTheServerEndsATokenEarly)
{
    OwnDevice device(phone);
    device.SaveInCloud();
    server.RefuseTokens();
    const size_t before = server.Count("GET", "/users/") + server.Count("PUT", "/users/");
    device.Fight();
    device.SaveInCloud();
    EXPECT_EQ(server.Count("GET", "/users/") + server.Count("PUT", "/users/") - before, 4u)
        << "looked and written, each refused once";
    EXPECT_EQ(device.Errors, "");
}

TEST_F(CloudTest, TheCastleIsFoundWhereTheDatabaseHasMoved)
{
    server.MoveData();
    {
        OwnDevice device(phone);
        device.Fight();
        device.SaveInCloud();
    }
    OwnDevice other(tablet);
    EXPECT_EQ(other.Battles(), 1);
    EXPECT_EQ(other.Errors, "");
}

TEST_F(CloudTest, ACastleWhoseAccountIsGoneIsPutAsideWithAWord)
{
    {
        OwnDevice device(phone);
        device.Fight();
        device.SaveInCloud();
    }
    server.RemoveAccounts();
    OwnDevice device(phone);
    EXPECT_EQ(device.Battles(), 0);
    device.ComeTo("Info");
    EXPECT_TRUE(device.Sees("The castle on this device isn't the one of your account. It was put aside, and "
                            "its file is kept here."));
    EXPECT_EQ(eng::dataFiles().list("UserDataV2-*.json").size(), 2u) << "and the last good one";
}

TEST_F(CloudTest, WhatWasDeletedComesBackOnlyWhenThePlayerWantsIt)
{
    enum class Heard { AtItsStart, WhileItPlays };
    for (const Heard when : {Heard::AtItsStart, Heard::WhileItPlays}) {
        SCOPED_TRACE(when == Heard::AtItsStart ? "at its start" : "while it plays");
        std::optional<OwnDevice> device(phone);
        device->Fight();
        device->SaveInCloud();
        if (when == Heard::AtItsStart)
            device.reset();
        server.Set("users/user0", {}); // by another device
        if (!device)
            device.emplace(phone);
        const int battles = device->Battles();
        device->FightAndSave(3);
        device->Wait(2);
        EXPECT_TRUE(server.Get("users/user0").isNull());
        if (when == Heard::WhileItPlays) {
            device->Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Options"));
            device->ComeTo("Options");
            device->Tap("Close");
        }
        device->ComeTo("Confirm");
        device->Tap("Yes");
        device->WaitUntil([&] { return !server.Get("users/user0").isNull(); }, "the castle");
        EXPECT_EQ(device->Battles(), battles + 3);
    }
}

TEST_F(CloudTest, TwoThatPlayOfflineLoseNoPurchase)
{
    {
        OwnDevice device(phone);
        device.SaveInCloud();
    }
    {
        OwnDevice device(tablet);
    } // has the same castle now
    server.SetMood(Mood::HangsUp);
    {
        OwnDevice device(phone);
        device.Buy("from the phone");
    }
    {
        OwnDevice device(tablet);
        device.Fight();
        device.Buy("from the tablet");
        device.FightAndSave(5); // it has the newer save
    }
    server.Wake();
    std::ofstream(phone.Path() + "/UserDataV2.json")
        << "damaged"; // its last good one knows the purchase, too
    for (const TemporaryFolder* folder : {&phone, &tablet, &phone}) {
        OwnDevice device(*folder);
        device.SaveInCloud();
    }
    OwnDevice device(phone);
    EXPECT_TRUE(device.Owns("from the phone"));
    EXPECT_TRUE(device.Owns("from the tablet"));
    EXPECT_EQ(device.Battles(), 6);
}

TEST_F(CloudTest, WhatWasPaidForIsThereAfterSomebodyElseHasPlayed)
{
    int gems = 0;
    {
        OwnDevice device(phone);
        device.SaveInCloud();
        gems = device.Gems();
    }
    server.SetMood(Mood::HangsUp);
    OwnDevice(phone).Buy("without a net");
    server.Wake();
    {
        OwnDevice device(tablet);
        device.FightAndSave(5); // it has the newer save
        device.SaveInCloud();
    }
    server.Join(phone.Path(), "bert-of-the-wall");
    EXPECT_FALSE(OwnDevice(phone).Owns("without a net"));
    server.Join(phone.Path(), "anna-of-the-wall");
    for (int start = 0; start < 2; ++start) {
        OwnDevice device(phone);
        EXPECT_TRUE(device.Owns("without a net"));
        if (start == 0) {
            device.ComeTo("Info"); // there is a second castle
            device.Tap("Close");
            device.ComeTo("Treasure");
        }
        device.Wait(1);
        EXPECT_EQ(device.Gems(), gems + 80);
    }
}

TEST_F(CloudTest, WhoSharesADeviceFindsTheirOwnCastleAgain)
{
    for (const TemporaryFolder* shared : {&phone, &tablet}) {
        SCOPED_TRACE(shared == &phone ? "before anybody has an account" : "without a net");
        if (shared == &tablet) {
            OwnDevice(tablet).SaveInCloud(); // she has one, he hasn't
            server.SetMood(Mood::HangsUp);
        }
        for (int round = 0; round < 3; ++round)
            for (const auto& [player, battles] :
                {std::pair("anna-of-the-wall", 1), {"bert-of-the-wall", 2}}) {
                server.Join(shared->Path(), player);
                OwnDevice device(*shared);
                device.Wait(1); // now the start is over
                EXPECT_EQ(device.Battles(), round * battles) << player;
                EXPECT_TRUE(device.Service<IOtherCastles>().GetOtherCastles().empty()) << player;
                device.FightAndSave(battles);
            }
    }
}

TEST_F(CloudTest, WhoPlayedWithoutANetGoesOnFromThereAfterSomebodyElse)
{
    OwnDevice(phone).SaveInCloud();
    server.SetMood(Mood::HangsUp);
    OwnDevice(phone).FightAndSave(3);
    server.Wake();
    server.Join(phone.Path(), "bert-of-the-wall");
    OwnDevice(phone).Wait(1);
    server.Join(phone.Path(), "anna-of-the-wall");
    OwnDevice device(phone);
    EXPECT_EQ(device.Battles(), 3);
    EXPECT_TRUE(device.Service<IOtherCastles>().GetOtherCastles().empty());
}

TEST_F(CloudTest, ACastleOfAnOlderBuildStaysWithItsAccount)
{
    {
        OwnDevice device(phone);
        device.SaveInCloud();
        device.FightAndSave(1);
    }
    eng::Json save = eng::Json::parse(eng::Folder(phone.Path()).readText("UserDataV2.json"));
    save.remove("Player");
    std::ofstream(phone.Path() + "/UserDataV2.json") << save.toText();
    struct Start {
        const char* Player;
        Mood Net;
        int Battles;
    };
    const Start starts[] = {
        {"anna-of-the-wall", Mood::HangsUp, 1},
        {"bert-of-the-wall", Mood::HangsUp, 1}, // nobody can tell yet
        {"anna-of-the-wall", Mood::HangsUp, 1},
        {"bert-of-the-wall", Mood::Fine, 0},
        {"anna-of-the-wall", Mood::Fine, 1},
    };
    for (const Start& start : starts) {
        SCOPED_TRACE(start.Player);
        server.SetMood(start.Net);
        server.Join(phone.Path(), start.Player);
        OwnDevice device(phone);
        device.Wait(1);
        EXPECT_EQ(device.Battles(), start.Battles);
        EXPECT_TRUE(device.Service<IOtherCastles>().GetOtherCastles().empty());
    }
}

TEST_F(CloudTest, NobodyGetsWhatAnotherAccountHasPaidFor)
{
    server.Join(tablet.Path(), "bert-of-the-wall");
    OwnDevice(tablet).SaveInCloud();
    server.Set("users/user0/UID", ""); // a first copy doesn't know its account yet
    {
        OwnDevice device(phone);
        device.SaveInCloud();
        device.Buy("by Anna");
    }
    server.Join(phone.Path(), "bert-of-the-wall");
    EXPECT_FALSE(OwnDevice(phone).Owns("by Anna"));
}

TEST_F(CloudTest, WhoHasPlayedOnBothMayHaveTheOtherCastleBack)
{
    OwnDevice(phone).SaveInCloud();
    OwnDevice(tablet).Wait(1); // has the same castle now
    server.SetMood(Mood::HangsUp);
    OwnDevice(phone).FightAndSave(5);
    {
        OwnDevice device(tablet);
        device.Buy("from the tablet");
        device.FightAndSave(2);
    }
    server.Wake();
    OwnDevice(phone).SaveInCloud();
    {
        OwnDevice device(tablet);
        EXPECT_EQ(device.Battles(), 5);
        EXPECT_TRUE(device.Owns("from the tablet"));
        device.ComeTo("Info");
        EXPECT_TRUE(
            device.Sees("You have a second castle, with progress that this one lacks. It is kept for you: "
                        "see Options, Account."));
        device.Tap("Close");
        device.ComeTo("Treasure"); // what was bought there
        device.Tap("All right");
        device.ComeTo("Hub");
        device.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Account"));
        device.ComeTo("Account");
        device.Tap("Other castle > Keep");
        device.ComeTo("Confirm");
        device.Tap("Yes");
        device.WaitUntil([] { return eng::App::current().isQuitting(); }, "the end of the game");
    }
    for (const TemporaryFolder* folder : {&tablet, &phone}) {
        OwnDevice device(*folder);
        EXPECT_EQ(device.Battles(), 2);
        EXPECT_TRUE(device.Owns("from the tablet"));
        EXPECT_TRUE(device.Service<IOtherCastles>().GetOtherCastles().empty());
        device.SaveInCloud();
    }
}

TEST_F(CloudTest, WhoLiesOpenForLongGivesWayToWhoWasPlayed)
{
    OwnDevice(phone).SaveInCloud();
    OwnDevice(tablet).Wait(1);
    {
        OwnDevice idle(phone);
        for (int minute = 0; minute < 10; ++minute) {
            idle.Wait(60);
            idle.LookAway();
        }
    }
    server.SetMood(Mood::HangsUp);
    OwnDevice(tablet).FightAndSave(1);
    server.Wake();
    for (const TemporaryFolder* folder : {&tablet, &phone}) {
        OwnDevice device(*folder);
        EXPECT_EQ(device.Battles(), 1);
        EXPECT_TRUE(device.Service<IOtherCastles>().GetOtherCastles().empty());
        device.SaveInCloud();
    }
}

TEST_F(CloudTest, ACastleBegunOfflineNeverReplacesTheOldOne)
{
    {
        OwnDevice device(phone);
        device.Fight();
        device.SaveInCloud();
    }
    const eng::Json old = server.Get("users/user0");
    server.SetMood(Mood::HangsUp);
    {
        OwnDevice device(tablet); // a new one, which can't know of the castle
        device.Buy("as a guest");
        device.FightAndSave(20);
        server.SetMood(Mood::Fine);
        device.Service<IUserDatabaseProvider>().SetupUser(true, false);
        device.Fight();
        device.Service<IUserSave>().SaveNow();
        device.WaitUntil(
            [&] { return device.Service<IUserCloudSync>().IsUploadBlocked(); }, "the old castle");
    }
    EXPECT_EQ(server.Get("users/user0"), old);
    OwnDevice device(tablet);
    EXPECT_EQ(device.Battles(), 1);
    EXPECT_TRUE(device.Owns("as a guest"));
    EXPECT_EQ(device.Service<IOtherCastles>().GetOtherCastles().size(), 1u) << "it isn't thrown away";
}

TEST_F(CloudTest, DeletingTheAccountLeavesNothing)
{
    OwnDevice device(phone); // letters are switched off
    device.SaveInCloud();
    ASSERT_FALSE(server.Get("users/user0").isNull());
    server.Set("inboxes/uid:user0/messages", eng::Json::parse(R"({"1": {"id": "x"}, "7": {"id": "y"}})"));
    eng::Json others = server.Get("users/user0");
    others["UID"] = "user7"; // who plays here, too
    eng::dataFiles().write("UserDataV2-7.json", others.toText());
    device.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Account"));
    device.ComeTo("Account");
    const auto deleteAll = [&] {
        device.Tap("Delete everything");
        device.ComeTo("DeleteAccount");
        device.Tap("Delete");
        device.Wait(0.5);
        EXPECT_EQ(device.Scenery(), "DeleteAccount") << "without the word nothing happens";
        device.Tap("Word");
        eng::Input::current().feedText(" delete ");
        device.Wait(0.5);
        device.Tap("Delete");
    };

    server.SetMood(Mood::Broken);
    deleteAll();
    device.Wait(4);
    EXPECT_FALSE(eng::App::current().isQuitting()) << "the cloud doesn't answer: all stays";
    EXPECT_TRUE(device.Service<IUserDatabaseProvider>().CanSave());

    server.SetMood(Mood::Fine);
    device.ComeTo("Account");
    deleteAll();
    device.WaitUntil([] { return eng::App::current().isQuitting(); }, "the end of the game");
    device.CloseGame();
    EXPECT_TRUE(server.Get("users/user0").isNull());
    EXPECT_TRUE(server.Get("inboxes/uid:user0").isNull());
    EXPECT_EQ(eng::Folder(phone.Path()).list("UserData*"), std::vector<std::string>{"UserDataV2-7.json"});
    OwnDevice next(phone);
    EXPECT_EQ(next.Battles(), 0);
}

TEST_F(CloudTest, DeletingLeavesTheCastleOfWhoElsePlaysHere)
{
    server.Join(phone.Path(), "bert-of-the-wall");
    OwnDevice(phone).FightAndSave(2);
    server.Join(phone.Path(), "anna-of-the-wall");
    {
        OwnDevice device(phone);
        device.ComeTo("Info"); // his was put aside
        device.Tap("Close");
        device.Wait(1);
        device.DeleteEverything();
    }
    server.Join(phone.Path(), "bert-of-the-wall");
    EXPECT_EQ(OwnDevice(phone).Battles(), 2);
}

TEST_F(CloudTest, DeletingFindsTheCastleThatTheFirstStartCouldNotReach)
{
    OwnDevice(tablet).SaveInCloud();
    server.SetMood(Mood::HangsUp);
    OwnDevice device(phone);
    server.SetMood(Mood::Fine);
    eng::dataFiles().write("UserDataV2-7.json", server.Get("users/user0").toText()); // of an earlier time
    device.DeleteEverything();
    EXPECT_TRUE(server.Get("users/user0").isNull());
    EXPECT_TRUE(eng::Folder(phone.Path()).list("UserData*").empty());
}

TEST_F(CloudTest, AnotherCloudHasLostNothing)
{
    OwnDevice(phone).SaveInCloud();
    CloudServer another;
    another.Join(phone.Path(), "anna-of-the-wall");
    OwnDevice device(phone);
    EXPECT_FALSE(device.Service<IUserCloudSync>().IsGoneFromCloud());
    device.SaveInCloud();
}

/// Takes its time to say who plays.
struct SlowPlatform final : IPlatformGameServices {
    static inline std::string Player;
    static inline int Questions;

    bool IsAvailable() const override { return true; }
    eng::Task<std::optional<std::string>> SignIn() override
    {
        ++Questions;
        co_await eng::delay(3, eng::Clock::Real);
        co_return Player.empty() ? std::nullopt : std::optional(Player);
    }
    std::string GetPlayerId() const override { return Player; }
    bool HasAchievement(std::string_view) const override { return false; }
    eng::Task<bool> ReportAchievement(std::string) override { co_return true; }
    eng::Task<bool> ReportStats(PlatformStats) override { co_return true; }
};

struct SlowPlatformTest : CloudTest {
    SlowPlatformTest()
    {
        AllServiceMakers().at("PlatformGameServices")
            = []() -> std::unique_ptr<Locatable> { return std::make_unique<SlowPlatform>(); };
    }
};

TEST_F(SlowPlatformTest, NobodyPlaysOnInAnothersCastle)
{
    SlowPlatform::Player = "anna-of-the-wall";
    {
        OwnDevice device(phone);
        device.Fight();
        device.SaveInCloud();
    }
    SlowPlatform::Player = "bert-of-the-wall";
    {
        OwnDevice device(phone);
        EXPECT_EQ(device.Battles(), 1) << "nobody waits for the platform";
        device.ComeTo("Restart");
        const char* news = "You have signed in as somebody else, and this is the other player's castle. "
                           "Start the game anew to play your own: nothing is kept until then.";
        EXPECT_TRUE(device.Sees(news));
        device.Tap("Later");
        device.Wait(1);
        device.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Account"));
        device.ComeTo("Account");
        EXPECT_TRUE(device.Sees(news)) << "it isn't the player's that is in the cloud";
        device.FightAndSave(1);
    }
    for (const Mood mood : {Mood::HangsUp, Mood::Fine}) {
        server.SetMood(mood);
        EXPECT_EQ(OwnDevice(phone).Battles(), 0) << "with a net or without";
    }
    SlowPlatform::Player = "anna-of-the-wall";
    OwnDevice(phone).Wait(4);
    EXPECT_EQ(OwnDevice(phone).Battles(), 1);
}

TEST_F(SlowPlatformTest, WhoDoesNotSignInIsAskedOnlyOnce)
{
    SlowPlatform::Player.clear();
    OwnDevice device(phone);
    device.Service<IUserDatabaseProvider>().SetupUser(true, false);
    const int atStart = SlowPlatform::Questions;
    for (int i = 0; i < 3; ++i) {
        device.FightAndSave(1);
        device.Wait(5);
    }
    EXPECT_EQ(SlowPlatform::Questions, atStart + 1);
}

TEST_F(SlowPlatformTest, WhoCouldNotSignInWithoutANetIsAskedOnceItIsBack)
{
    SlowPlatform::Player.clear();
    server.SetMood(Mood::HangsUp);
    OwnDevice device(phone);
    device.Service<IUserDatabaseProvider>().SetupUser(true, false);
    device.FightAndSave(1);
    device.Wait(5);
    SlowPlatform::Player = "anna-of-the-wall";
    server.SetMood(Mood::Fine);
    device.WaitUntil([&] { return !server.Get("users/user0").isNull(); }, "the upload");
}

TEST_F(CloudTest, TheGameStartsWhateverTheServersDo)
{
    {
        OwnDevice device(phone);
        device.Fight();
        device.SaveInCloud();
    }
    for (const Mood mood :
        {Mood::Silent, Mood::Half, Mood::Garbage, Mood::Broken, Mood::Nonsense, Mood::HangsUp}) {
        SCOPED_TRACE(static_cast<int>(mood));
        server.SetMood(mood);
        OwnDevice device(phone);
        EXPECT_LT(eng::sinceStart(), 12) << "nobody looks at a loading picture for longer";
        EXPECT_EQ(device.Battles(), 1);
        device.Service<IUserSave>().SaveNow();
        device.Wait(1);
    }
    server.Wake();
    OwnDevice device(phone);
    EXPECT_EQ(device.Battles(), 1);
    device.SaveInCloud();
}

struct CountedAges final : IAgeBridge {
    static inline int Questions;
    eng::Task<AgeAssuranceResult> RequestAgeRange(std::vector<int>) override
    {
        ++Questions;
        co_return AgeAssuranceResult();
    }
};

TEST_F(CloudTest, WhoLeavesWhileTheCastleIsFetchedStartsNothingMore)
{
    OwnDevice(phone).SaveInCloud();
    AllServiceMakers().at("AgeBridge")
        = []() -> std::unique_ptr<Locatable> { return std::make_unique<CountedAges>(); };
    const size_t signIns = server.Count("POST", "/identitytoolkit"), looks = server.Count("GET", "/users/");
    Player device({.SaveFolder = phone.Path(), .Reach = eng::Reach::ThisMachine, .BeforeFrame = [&] {
                       TestServer::LetAnswersCome();
                       if (server.Count("POST", "/identitytoolkit") > signIns)
                           server.SetMood(Mood::Silent);
                   }});
    device.WaitUntil([&] { return server.Count("GET", "/users/") > looks; }, "the question for the castle");
    device.CloseGame();
    EXPECT_EQ(CountedAges::Questions, 0) << "the services would ask as they start";
    EXPECT_EQ(device.Errors, "");
}

TEST_F(CloudTest, AnObsoleteVersionIsSentToTheStore)
{
    server.SetBootstrap(R"({"minSupportedVersion": "99.1"})");
    OwnDevice device(phone);
    device.ComeTo("ForceUpdate");
    EXPECT_TRUE(device.Sees("Version 99.1 or newer"));
    EXPECT_FALSE(device.Service<ISceneryService>().TryRequestBack() && device.Scenery() != "ForceUpdate");
}

} // namespace
} // namespace Corvane
