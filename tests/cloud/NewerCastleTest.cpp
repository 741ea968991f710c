/*
 * Tests that a save in the cloud, newer than the one a device knows, is neither overwritten nor
 * kept from the player. PlayElsewhere stands for the other device by raising the version number in
 * the cloud's document. Devices started one after another on the same folder share what the
 * earlier ones saved there, and the server's mood decides whether a start reaches the cloud.
 */
#include "cloud/CloudTest.h"
#include "engine/app/App.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/IUser.h"

namespace Corvane {
namespace {

/// The cloud holds a castle that this device must not replace.
struct NewerCastleTest : CloudTest {
    static constexpr const char* News
        = "The cloud has another save of yours. Start the game anew with a connection "
          "to go on from there: what you do until then goes into a second castle.";

    // Raises the number and nothing else, so a castle taken from the cloud later has the battles
    // of the device that saved it. It needs a save in users/user0 to add to, so SaveInCloud comes
    // first.
    void PlayElsewhere(int saves = 100)
    {
        server.Set("users/user0/m_Ver", server.Get("users/user0/m_Ver").asInteger() + saves);
    }
};

TEST_F(NewerCastleTest, OfTwoThatPlayAtOnceNoneUndoesTheOthersSave)
{
    OwnDevice first(phone);
    first.SaveInCloud();
    PlayElsewhere();
    const eng::Json others = server.Get("users/user0");
    first.Fight();
    first.Service<IUserSave>().SaveNow();
    // Gives an upload the time to arrive; compared at once, the cloud could look untouched merely
    // because nothing had reached it yet.
    first.Wait(2);
    EXPECT_EQ(server.Get("users/user0"), others);
    EXPECT_TRUE(first.Service<IUserCloudSync>().IsUploadBlocked());
}

TEST_F(NewerCastleTest, PlayersHearOfANewerCastleBeforeTheyFightInVain)
{
    OwnDevice(phone).SaveInCloud();
    for (const bool hadNoNet : {false, true}) {
        SCOPED_TRACE(hadNoNet ? "the net comes back" : "the player does");
        server.SetMood(hadNoNet ? Mood::HangsUp : Mood::Fine);
        OwnDevice device(phone);
        server.SetMood(Mood::Fine);
        // Raised anew in each pass and only after the start, so that the device learns of it while
        // running: through LookAway in the first pass, through the returning net in the second.
        PlayElsewhere();
        if (!hadNoNet)
            device.LookAway();
        device.ComeTo("Restart");
        EXPECT_TRUE(device.Sees(News));
        device.Tap("Leave");
        device.WaitUntil([] { return eng::App::current().isQuitting(); }, "the end of the game");
    }
}

TEST_F(NewerCastleTest, PlayersHearOfANewerCastleWhenTheNetCameDuringTheStart)
{
    OwnDevice(phone).SaveInCloud();
    PlayElsewhere();
    server.SetMood(Mood::HangsUp);
    const auto countSignIns = [&] { return server.Count("POST", "/identitytoolkit"); };
    const size_t before = countSignIns();
    Player device({.SaveFolder = phone.Path(), .Reach = eng::Reach::ThisMachine, .BeforeFrame = [&] {
                       TestServer::LetAnswersCome();
                       // The count includes sign-ins from before this start, hence the comparison.
                       // The net returns only once this start has tried to sign in, so the first
                       // attempt meets a server that hangs up.
                       if (countSignIns() > before) // in vain
                           server.SetMood(Mood::Fine);
                   }});
    device.ComeTo("Restart");
    EXPECT_LT(eng::sinceStart(), 30) << "the next upload would be too late";
}

TEST_F(NewerCastleTest, ANewDeviceHearsOfTheCastleThatItsFirstStartCouldNotReach)
{
    // The order matters: the pass without a castle expects no account, and SaveInCloud in the
    // other makes one that stays.
    for (const bool hasCastle : {false, true}) {
        if (hasCastle)
            OwnDevice(phone).SaveInCloud();
        server.SetMood(Mood::HangsUp);
        OwnDevice device(tablet);
        server.SetMood(Mood::Fine);
        if (hasCastle)
            device.ComeTo("Restart");
        else
            device.Wait(20);
        EXPECT_EQ(server.AccountCount(), hasCastle ? 1u : 0u) << "who tries the game leaves no trace";
    }
}

TEST_F(NewerCastleTest, ANewerCastleWaitsHoweverLongThisDevicePlaysOn)
{
    eng::Json newer;
    {
        OwnDevice device(phone);
        device.SaveInCloud();
        PlayElsewhere(3);
        newer = server.Get("users/user0");
        device.FightAndSave(1);
        device.WaitUntil(
            [&] { return device.Service<IUserCloudSync>().IsUploadBlocked(); }, "the newer castle");
        device.FightAndSave(5); // more than the other
    }
    server.SetMood(Mood::HangsUp);
    {
        OwnDevice device(phone);
        // These are the 1 + 5 battles of the device's own save, as the cloud can't be reached at
        // this start.
        EXPECT_EQ(device.Battles(), 6);
        server.SetMood(Mood::Fine);
        device.FightAndSave(5);
        device.Wait(2);
        EXPECT_TRUE(device.Service<IUserCloudSync>().IsUploadBlocked());
    }
    EXPECT_EQ(server.Get("users/user0"), newer);
    OwnDevice device(phone);
    EXPECT_EQ(device.Battles(), 0) << "the other device fought none";
    device.SaveInCloud();
}

TEST_F(NewerCastleTest, WhoSharesTheDeviceHasNothingToDoWithIt)
{
    {
        OwnDevice device(phone);
        device.SaveInCloud();
        PlayElsewhere();
        device.FightAndSave(1);
        device.WaitUntil(
            [&] { return device.Service<IUserCloudSync>().IsUploadBlocked(); }, "the newer castle");
    }
    // Without the net, what the second player finds can come only from the phone itself, not from
    // an answer of the cloud.
    server.SetMood(Mood::HangsUp);
    server.Join(phone.Path(), "bert-of-the-wall");
    OwnDevice device(phone);
    EXPECT_EQ(device.Battles(), 0);
    EXPECT_FALSE(device.Service<IUserCloudSync>().IsUploadBlocked());
}

TEST_F(NewerCastleTest, WhoSavesBesideANewerCastleHearsOfIt)
{
    OwnDevice(phone).SaveInCloud();
    server.SetMood(Mood::HangsUp);
    OwnDevice device(tablet); // begins one of its own
    server.SetMood(Mood::Fine);
    device.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Account"));
    device.ComeTo("Account");
    device.Tap("Save in the cloud");
    device.WaitUntil([&] { return device.Sees(News); }, "the news");
}

TEST_F(NewerCastleTest, WhoseOtherDeviceHasANewerVersionHearsThatNothingIsKept)
{
    OwnDevice(phone).SaveInCloud();
    PlayElsewhere();
    server.Set("users/user0/Common/V", 99);
    // Copied after both changes to the cloud, so that the comparison at the end shows whether the
    // device altered anything.
    const eng::Json newer = server.Get("users/user0");
    OwnDevice device(phone);
    device.ComeTo("Info");
    EXPECT_TRUE(device.Sees("A newer version of the game has saved your castle. Please update: nothing that "
                            "you do in this one is kept."));
    device.FightAndSave(1);
    EXPECT_EQ(server.Get("users/user0"), newer);
}

} // namespace
} // namespace Corvane
