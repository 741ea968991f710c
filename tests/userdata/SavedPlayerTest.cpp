/*
 * Plays short sessions on one folder and looks at what the next start makes of the save, after it
 * was damaged, made unreadable, written by a newer build or met by another copy from the cloud.
 * Most tests follow one pattern: Play leaves a save, the test changes the file or the cloud, and a
 * new Session or Wins shows which castle is loaded. SetAside and OtherCastles count what was put
 * away instead of being lost. The tests at the end look at when saves are written and at what new
 * players get.
 */
#include "PlayerFixture.h"

#include "cards/CardData.h"
#include "castle/campaign/CastleSetting.h"
#include "core/ZipHelper.h"
#include "engine/data/Json.h"
#include "inventory/ItemSettingsCollection.h"
#include "inventory/items/CurrencySettings.h"
#include "inventory/items/TokenSettings.h"
#include "inventory/items/UnitInventory.h"
#include "userdata/CommonData.h"
#include "userdata/PlayerSettings.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace Corvane {
namespace {

const std::string File = "/UserDataV2.json";

// Each test has its own folder, so the starts within a test share a player and different tests
// don't.
struct SavedPlayerTest : testing::Test {
    TemporaryFolder folder;
    Reports reports;

    eng::Json Saved() const
    {
        return eng::Json::parse(eng::Folder(folder.Path()).readText("UserDataV2.json"));
    }
    void Write(const eng::Json& document) const { std::ofstream(folder.Path() + File) << document.toText(); }
    /// A player who has won that many battles, saved by an ordinary start of the game.
    void Play(int wins, TestCloud* cloud = nullptr)
    {
        Session session(folder.Path(), cloud);
        session.Load();
        for (int i = 0; i < wins; ++i)
            session.Data<CommonData>().MatchFinished(true);
        session.user.SaveNow();
        // A save needs some frames after it was asked for; without them the session would end
        // before it is written.
        for (int frame = 0; frame < 4; ++frame)
            session.engine.advance(0.02);
    }
    // Also used just for its start, which may put files away or make the last good copy. It asks
    // for no save itself.
    int Wins(TestCloud* cloud = nullptr)
    {
        Session session(folder.Path(), cloud);
        session.Load();
        return session.Data<CommonData>().GetMatchCount();
    }
    size_t SetAside() const { return eng::Folder(folder.Path()).list("damaged/*.json").size(); }
    size_t OtherCastles() const // beside the save and the last good one
    {
        const eng::Folder files(folder.Path());
        // The first pattern needs the dash, so the save itself isn't counted, but it takes in the
        // good copy, which is subtracted.
        return files.list("UserDataV2-*.json").size() - files.list("UserDataV2-good.json").size();
    }
    void Forget() const
    {
        for (const auto& file : std::filesystem::directory_iterator(folder.Path()))
            std::filesystem::remove_all(file);
    }
};

TEST_F(SavedPlayerTest, IsKeptFromStartToStart)
{
    Play(3);
    Play(4);
    Session session(folder.Path());
    session.Load();
    EXPECT_EQ(session.Data<CommonData>().GetMatchCount(), 7);
    // Two calls of Play and this start make 3, while the file still has version 2, as this session
    // hasn't saved.
    EXPECT_EQ(session.Data<CommonData>().GetSessionCount(), 3);
    EXPECT_EQ(Saved()["m_Ver"].asInteger(), 2);
    EXPECT_EQ(Saved()["ANUID"].asText().size(), 44u);
    EXPECT_EQ(reports.text(), "");
}

TEST_F(SavedPlayerTest, WritesItsEntriesInTheOldOrder)
{
    Play(1);
    std::string order;
    const eng::Json document = Saved();
    for (const auto& [name, value] : document.members())
        if (name != "StageData" && name != "WallData") // whichever modules exist by now
            order += name + " ";
    EXPECT_EQ(
        order.substr(0, order.find("CardUnit")), "m_Ver LAT UT ANUID UID Migration Common Inbox Profile ");
    // Just the order is compared here, because other modules may stand between these.
    EXPECT_LT(order.find("CurrencyInv"), order.find("CardInv"));
    EXPECT_LT(order.find("CardInv"), order.find("Time"));
    EXPECT_EQ(Saved()["UT"].asText(), "Unknown");
}

TEST_F(SavedPlayerTest, LosesAnEveningWhenDamaged)
{
    Play(5);
    const eng::Json whole = Saved();
    eng::Json cut = whole;
    // The document stays valid JSON and one module's packed text breaks off, which must be enough
    // to count the whole save as damaged.
    cut["Common"]["D"] = whole["Common"]["D"].asText().substr(0, 40);
    // The text with a zero byte is given its length, as it would end there otherwise: 4 bytes and
    // the 7 of "garbage" make 11.
    const std::pair<const char*, std::string> cases[] = {
        {"half of the file", whole.toText().substr(0, 200)},
        {"one module", cut.toText()},
        {"no text at all", std::string("\xff\xfe\x00\x01garbage", 11)},
        {"nothing in it", ""},
    };
    const auto startAgain = [&](LocalSaveFate fate, int wins) {
        Session session(folder.Path());
        session.Load();
        EXPECT_EQ(session.user.GetLocalSaveFate(), fate);
        EXPECT_EQ(session.Data<CommonData>().GetMatchCount(), wins);
    };
    const auto startWith = [&](const std::string& text, LocalSaveFate fate, int wins) {
        // Emptied first, so that the one file found afterwards is the one from this start. It must
        // hold the damaged text byte for byte.
        std::filesystem::remove_all(folder.Path() + "/damaged");
        std::ofstream(folder.Path() + File) << text;
        startAgain(fate, wins);
        ASSERT_EQ(SetAside(), 1u);
        const std::string kept = eng::Folder(folder.Path()).list("damaged/*.json").front();
        std::ifstream file(folder.Path() + "/" + kept);
        EXPECT_EQ(std::string(std::istreambuf_iterator<char>(file), {}), text);
    };
    for (const auto& [why, text] : cases) {
        SCOPED_TRACE(why);
        // Without a good copy there is nothing to go back to, so the first start finds the player
        // lost and begins at 0.
        std::filesystem::remove(folder.Path() + "/UserDataV2-good.json");
        startWith(text, LocalSaveFate::Lost, 0);
        Play(1);
        Play(2); // its start has read the one before
        // The file had 3 wins before it was damaged, but the good copy dates from the start of the
        // second Play, when there was 1.
        startWith(text, LocalSaveFate::Restored, 1);
        startAgain(LocalSaveFate::Restored, 1); // the last one was killed before it saved anything
    }
}

TEST_F(SavedPlayerTest, NeverLosesWhatAStoreWasToldOf)
{
    {
        Session session(folder.Path());
        session.Load();
        session.Data<CommonData>().MatchFinished(true); // stands for something that was paid for
        session.user.Save();
        const eng::Task<bool> saved = session.user.Saved();
        for (int frame = 0; frame < 6; ++frame)
            session.engine.advance(0.02);
        // The result may be taken only when the task has finished, so pending is asked first.
        ASSERT_TRUE(!saved.pending() && saved.operator co_await().await_resume());
    }
    std::ofstream(folder.Path() + File) << "damaged";
    // No start came between the save and the damage, so the good copy must have had this win by
    // the time Saved answered true.
    EXPECT_EQ(Wins(), 1);
}

TEST_F(SavedPlayerTest, GoesOnWhereThereIsNoRoomForTheDamagedOne)
{
    Play(2);
    std::ofstream(folder.Path() + File) << "damaged";
    // A file with the folder's name keeps the folder from being made.
    std::ofstream(folder.Path() + "/damaged") << "no folder can be made here";
    Play(1);
    EXPECT_GE(Wins(), 1);
}

TEST_F(SavedPlayerTest, ReplacesNoDamagedOneThatCannotBePutAside)
{
    Play(2);
    std::ofstream(folder.Path() + File) << "damaged";
    std::ofstream(folder.Path() + "/damaged") << "no folder can be made here";
    // The second place for it is a name with the time of the start, known here because the clock
    // is fixed. A folder that isn't empty blocks that one too.
    std::filesystem::create_directories(
        folder.Path() + "/UserDataV2-" + std::to_string(Start.ticks()) + ".json/in the way");
    Session session(folder.Path());
    session.Load();
    EXPECT_TRUE(session.user.HasSaveFailed()) << "the player hears of it";
    session.user.SaveNow();
    session.engine.advance(0.02);
    // With nowhere to put the damaged text, saving must not write over it.
    EXPECT_EQ(eng::Folder(folder.Path()).readText("UserDataV2.json"), "damaged");
}

TEST_F(SavedPlayerTest, WaitsForADiskThatStumbles)
{
    Play(5);
    const eng::Json whole = Saved();
    Wins();
    const auto breakDisk = [&] {
        // A folder in the file's place is there but can't be read, which differs from a save that
        // is missing or damaged.
        std::filesystem::remove_all(folder.Path() + File);
        std::filesystem::create_directory(folder.Path() + File); // nobody can read that
    };
    breakDisk();
    // Two starts in vain change nothing: no good copy is taken instead, nothing is put aside, and
    // a save that is asked for must not replace the file.
    for (int start = 1; start <= 2; ++start) {
        Session session(folder.Path());
        session.Load();
        EXPECT_EQ(session.user.GetLocalSaveFate(), LocalSaveFate::Unreadable);
        session.user.SaveNow();
        session.engine.advance(0.02);
    }
    EXPECT_EQ(SetAside(), 0u);
    std::filesystem::remove_all(folder.Path() + File);
    Write(whole);
    EXPECT_EQ(Wins(), 5) << "it was left alone";
    Play(1);
    const eng::Json sixth = Saved();
    breakDisk();
    // The save was read in between, so the count has begun anew; otherwise these would be the
    // third and fourth starts in vain.
    for (int start = 1; start <= 2; ++start)
        Wins();
    EXPECT_EQ(SetAside(), 0u);
    // This third start falls back to the good copy with 5 wins and adds one, so its 6 aren't the
    // same 6 as in the save from before.
    Play(1);
    EXPECT_EQ(Wins(), 6) << "after the third start in vain it counts as damaged";
    std::ofstream(folder.Path() + "/UserDataV2-1.json") << sixth.toText(); // the disk gives it out again
    Session session(folder.Path());
    session.Load();
    // Both castles have 6 wins, but they went apart after the fifth, so the one that turns up
    // again is offered and not dropped.
    EXPECT_EQ(session.user.GetOtherCastles().size(), 1u);
}

TEST_F(SavedPlayerTest, OfANewerBuildIsLeftAlone)
{
    Play(5);
    eng::Json newer = Saved();
    // One module with a version above the known one is enough to protect the whole file.
    newer["Common"]["V"] = 99;
    Write(newer);
    Play(2);
    // The two wins just played are not written: the newer save matters more than this session.
    EXPECT_EQ(Saved(), newer);
    EXPECT_EQ(SetAside(), 0u);
    newer["Common"]["V"] = 1; // the game was updated
    Write(newer);
    EXPECT_EQ(Wins(), 5);
}

TEST_F(SavedPlayerTest, CarriesEntriesThatThisBuildDoesNotKnow)
{
    Play(1);
    eng::Json document = Saved();
    const eng::Json dragons = eng::Json::parse(R"({"V": 7, "D": "x", "E": [1, {"a": null}]})");
    document["Dragons"] = dragons;
    document["PBD"] = dragons; // has its place in the order, but no class yet
    // The third place for something unknown is inside a module. The win in the next Play changes
    // Common, so it is packed again and must carry the strange member along.
    eng::Json common = eng::Json::parse(ZipHelper::Decompress(document["Common"]["D"].asText()));
    common["m_Dragons"] = dragons;
    document["Common"]["D"] = ZipHelper::Compress(common.toText());
    Write(document);
    Play(1);
    EXPECT_EQ(Saved()["Dragons"], dragons);
    EXPECT_EQ(Saved()["PBD"], dragons);
    EXPECT_EQ(eng::Json::parse(ZipHelper::Decompress(Saved()["Common"]["D"].asText()))["m_Dragons"], dragons);
    EXPECT_EQ(Wins(), 2);
}

TEST_F(SavedPlayerTest, TakesTheBetterOfCloudAndDevice)
{
    TestCloud cloud;
    cloud.IsOnline = true;
    Play(1, &cloud);
    // Taken after the first session, so it is an earlier state of the same castle that later has 3
    // wins, and neither is a rival of the other.
    const std::string one = cloud.Copy;
    Play(1, &cloud);
    Play(1, &cloud);
    const eng::Json three = Saved();
    ASSERT_EQ(eng::Json::parse(cloud.Copy)["UID"].asText(), "me");
    eng::Json theirs = three, cut = three;
    theirs["UID"] = "somebody else";
    cut["Common"]["D"] = three["Common"]["D"].asText().substr(0, 40);
    struct Case {
        const char* Why;
        std::string Cloud, Local;
        int Wins;
        size_t PutAside;
    };
    // PutAside counts damaged files and other castles together. An older state of the same castle
    // is replaced without a trace, while a save of another account or one that can't be read is
    // kept.
    const Case cases[] = {
        {"the device played on without a net", one, three.toText(), 3, 0},
        {"another device has played on", three.toText(), one, 3, 0},
        {"a new device", three.toText(), "", 3, 0},
        {"the save of another account", one, theirs.toText(), 1, 1},
        {"the save of another account, in one without any", "", theirs.toText(), 0, 1},
        {"a damaged save", one, "{", 1, 1},
        {"a damaged copy", "{", three.toText(), 3, 0},
        {"a copy that this version can't read, on a new device", cut.toText(), "", 0, 1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        Forget();
        if (!c.Local.empty())
            std::ofstream(folder.Path() + File) << c.Local;
        cloud.Copy = c.Cloud;
        EXPECT_EQ(Wins(&cloud), c.Wins);
        EXPECT_EQ(SetAside() + OtherCastles(), c.PutAside);
    }
}

TEST_F(SavedPlayerTest, MayChooseBetweenTwoCastlesThatWerePlayed)
{
    Play(1);
    const eng::Json common = Saved();
    Play(1);
    Play(1);
    // The version grows with each save, so this one stands at 3 with 3 wins, and the other below
    // at 2 with 5 wins. The higher version is loaded although it has fewer wins.
    const eng::Json often = Saved(); // 3 wins, in more sittings
    Write(common);
    Play(4);
    const eng::Json inOneGo = Saved(); // 5 wins
    // Takes the history away and leaves a bare version, as in saves that know no history. A high
    // number then says little about how much was played: 128 goes with 1 win and 69 with 5.
    const auto countedByTime = [](eng::Json save, int version) {
        save.remove("Past");
        save["m_Ver"] = version;
        return save;
    };
    const auto idle = countedByTime(common, 128), played = countedByTime(inOneGo, 69);
    // Reads the offered castle on its own, without making it the session's player.
    const auto other = [](Session& session) {
        UserDocument castle;
        castle.Read(session.user.GetOtherCastles().at(0));
        castle.Load(nullptr);
        return castle.GetLocator().Require<CommonData>()->GetMatchCount();
    };
    struct Case {
        const char* Why;
        const eng::Json &Cloud, &Local;
        int Wins, Other;
    };
    const Case cases[] = {
        {"the cloud's has gone further", often, inOneGo, 3, 5},
        {"the device's has gone further", inOneGo, often, 3, 5},
        {"an old build has let its clock count", idle, played, 1, 5},
    };
    for (const Case& c : cases)
        for (const bool takesOther : {true, false}) {
            SCOPED_TRACE(std::string(c.Why) + (takesOther ? ", and the other is taken" : ", and is kept"));
            Forget();
            TestCloud cloud;
            cloud.IsOnline = true;
            cloud.Copy = c.Cloud.toText();
            Write(c.Local);
            {
                Session session(folder.Path(), &cloud);
                session.Load();
                EXPECT_EQ(session.Data<CommonData>().GetMatchCount(), c.Wins);
                ASSERT_EQ(session.user.GetOtherCastles().size(), 1u);
                EXPECT_EQ(other(session), c.Other);
                const std::string castle = session.user.GetOtherCastles().front();
                // Either answer must settle the matter for good, for this device and for the
                // cloud.
                takesOther ? session.user.GoOnWith(castle) : session.user.LetGo(castle);
                for (int frame = 0; frame < 4; ++frame)
                    session.engine.advance(0.02);
            }
            // The second start shows that the choice was saved and not just remembered, and the
            // frames let it reach the cloud.
            for (int start = 1; start <= 2; ++start) {
                Session session(folder.Path(), &cloud);
                session.Load();
                EXPECT_EQ(session.Data<CommonData>().GetMatchCount(), takesOther ? c.Other : c.Wins);
                EXPECT_TRUE(session.user.GetOtherCastles().empty()) << "they choose once";
                session.user.SaveNow();
                for (int frame = 0; frame < 8; ++frame)
                    session.engine.advance(0.02);
            }
            EXPECT_EQ(OtherCastles(), 0u) << "nothing that was paid for is in it alone";
            // The cloud's copy now counts both castles as its past, so whichever one this device
            // has must give way to it.
            Write(takesOther ? c.Cloud : c.Local); // another device that had one of them
            EXPECT_EQ(Wins(&cloud), takesOther ? c.Other : c.Wins) << "takes what was chosen";
        }
    EXPECT_EQ(reports.text(), "");
}

TEST(SaveHistory, HoldsBothCastlesOfAChoiceWhateverTheStretchIsCalled)
{
    const SaveHistory mine("", 128), theirs("", 69); // an old build has saved both
    // These begin with characters that sort before and after digits and letters, so the outcome
    // can't hang on how the names compare.
    for (const std::string stretch : {"-evening", "0evening", "Evening", "_evening", "evening"}) {
        SCOPED_TRACE(stretch);
        SaveHistory left = mine, taken = theirs;
        left.GoOn(stretch, 128);
        // The chosen castle takes in the history of the other and goes on at 129, one above the
        // higher of 128 and 69. The second half does the same with the roles changed.
        taken.TakeIn(left);
        taken.GoOn(stretch + "+", 129);
        SaveHistory refused = theirs, kept = mine;
        refused.GoOn(stretch + "-", 69);
        kept.TakeIn(refused);
        kept.GoOn(stretch, 129);
        // Written out and read back, either choice must still cover the bare versions up to 128,
        // or an old copy would come up as a rival again.
        for (const SaveHistory& chosen : {taken, kept})
            for (const int version : {60, 69, 100, 128}) // copies in the cloud and on other devices
                EXPECT_TRUE(SaveHistory("", version).IsPartOf(SaveHistory(chosen.Write(), 129))) << version;
    }
}

TEST(SaveCopy, GoesByTheBattlesWhereTheHistoryIsTooLong)
{
    SaveCopy old(""), now("");
    old.History.GoOn("evening", 5);
    old.Battles = 7;
    now.History = old.History;
    // Adds 294 more stretches, too many for the history to answer for the early one alone.
    for (int start = 6; start < 300; ++start)
        now.History.GoOn("start" + std::to_string(start), start);
    for (const int battles : {6, 7}) {
        now.Battles = battles;
        // With 6 battles the later copy has fewer than the 7 of the old one and can't contain it;
        // an equal number is enough.
        EXPECT_EQ(old.IsPartOf(now), battles == 7);
    }
}

TEST(SaveCopy, BelongsToAnAccountOrElseToThePlatformsPlayer)
{
    struct Case {
        const char* Why;
        CastleOwner Castle, Player;
        bool MayBe, Is;
    };
    // The first name is the account, the second the platform's player. Accounts decide when both
    // sides have one: "anna" outweighs the wrong mark "b", and "lost" outweighs the right mark
    // "a". With no account to compare, the marks decide, and where nothing can be compared the
    // castle may be hers but isn't known to be.
    const Case cases[] = {
        {"a guest's", {}, {"anna", "a"}, true, true},
        {"an older build's, without a net", {"anna", ""}, {"", "a"}, true, false},
        {"her own before she has an account", {"", "a"}, {"anna", "a"}, true, true},
        {"her brother's", {"", "b"}, {"anna", "a"}, false, false},
        {"hers, with the mark that an older build has left there", {"anna", "b"}, {"anna", "a"}, true, true},
        {"that of an account that is gone", {"lost", "a"}, {"anna", "a"}, false, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        SaveCopy castle("");
        castle.Owner = c.Castle;
        EXPECT_EQ(castle.MayBeOf(c.Player), c.MayBe);
        EXPECT_EQ(castle.IsOf(c.Player), c.Is);
    }
}

TEST_F(SavedPlayerTest, SavesOnlyWhatChangedAndManyAtOnce)
{
    TestCloud cloud;
    cloud.IsOnline = true;
    Session session(folder.Path(), &cloud);
    session.Load();
    session.user.SaveNow();
    session.engine.advance(0.02);
    session.engine.advance(0.02);
    EXPECT_EQ(cloud.Uploads, 1);
    const int before = session.user.SaveRevision();
    session.user.Save();
    session.Data<CommonData>().SetLevel(5);
    session.user.Save();
    // The first request was still waiting for its frame when the level changed, so the second one
    // joins it and gets no revision of its own.
    EXPECT_EQ(session.user.SaveRevision(), before + 1) << "it will be in the next one";
    // No frame has passed since, so the disk still has the first save.
    EXPECT_EQ(Saved()["m_Ver"].asInteger(), 1);
    session.engine.advance(0.02);
    EXPECT_EQ(session.user.SaveRevision(), before + 1);
    EXPECT_FALSE(session.user.IsSaveUploaded(before + 1)) << "unforced saves wait two minutes";
    session.engine.advance(121);
    session.Data<CommonData>().SetLevel(6);
    session.user.Save();
    session.engine.advance(0.02);
    session.engine.advance(0.02);
    // Levels 5 and 6 went up in one upload: the earlier revision waited, and the later one
    // contains it.
    EXPECT_EQ(cloud.Uploads, 2);
    EXPECT_TRUE(session.user.IsSaveUploaded(before + 2));
}

TEST_F(SavedPlayerTest, TellsWhetherAllIsOnTheDisk)
{
    struct Run final : IUserSerialization {
        bool IsBroken = false;
        void OnBeforeSerialize() override
        {
            if (IsBroken)
                throw eng::Error(eng::ErrorKind::InvalidState, "the run can't be saved");
        }
    } run;
    Session session(folder.Path());
    session.services.Register(run);
    session.user.Initialize(session.context); // it learns of the run
    session.Load();
    const auto save = [&] {
        session.user.Save();
        const eng::Task<bool> saved = session.user.Saved();
        for (int frame = 0; frame < 4; ++frame)
            session.engine.advance(0.02);
        return !saved.pending() && saved.operator co_await().await_resume();
    };
    // The good save after the broken one shows that a failure doesn't stick to those that follow.
    for (const bool isBroken : {false, true, false}) {
        run.IsBroken = isBroken;
        session.Data<CommonData>().MatchFinished(true);
        EXPECT_EQ(save(), !isBroken);
    }
    EXPECT_TRUE(reports.tell("the run can't be saved"));

    // The new text is written under this name first, so a folder here makes the write fail.
    eng::dataFiles().makeFolder("UserDataV2.json.new"); // in the way, as a full disk would be
    session.Data<CommonData>().MatchFinished(true);
    EXPECT_FALSE(save());
    // Asked again with no further change, it must still say no, because the win isn't on the disk
    // yet. The same memory lets the save succeed once the way is free.
    EXPECT_FALSE(save());
    EXPECT_TRUE(session.user.HasSaveFailed());
    eng::dataFiles().remove("UserDataV2.json.new");
    EXPECT_TRUE(save()) << "though nothing has changed since";
    EXPECT_FALSE(session.user.HasSaveFailed());
}

TEST_F(SavedPlayerTest, WritesReferencesAsObjectsAndReadsBareTextToo)
{
    const eng::Guid card = eng::Guid::random();
    {
        Session session(folder.Path());
        session.Load();
        session.Data<CardData>().SetBonusAbilityUpgradeTier(BonusAbilitySettingId(card), 3);
        session.user.SaveNow();
        session.engine.advance(0.02);
    }
    eng::Json document = Saved();
    const std::string module = ZipHelper::Decompress(document["CardUnit"]["D"].asText());
    const std::string written = R"("m_AbilityId":{"I":")" + card.toShortText() + "\"}";
    const size_t place = module.find(written);
    ASSERT_NE(place, std::string::npos) << module;
    // The same reference without the object around it. The test puts it into the packed module and
    // expects tier 3 from both forms.
    const std::string bare = R"("m_AbilityId":")" + card.toShortText() + "\"";
    document["CardUnit"]["D"] = ZipHelper::Compress(std::string(module).replace(place, written.size(), bare));
    for (const eng::Json& form : {Saved(), document}) {
        Write(form);
        Session session(folder.Path());
        session.Load();
        EXPECT_EQ(session.Data<CardData>().GetBonusAbilityUpgradeTier(BonusAbilitySettingId(card)), 3);
    }
}

TEST_F(SavedPlayerTest, NewPlayersGetTheirFirstThings)
{
    Session session(folder.Path());
    // The first things are given out during Load, so the settings for them must be there before
    // it.
    auto& bow = SettingsManager::Add<BaseUnitSetting>("bow");
    auto& token = SettingsManager::Add<UnitCardUnlockTokenSetting>("bow token");
    auto& coins = SettingsManager::Add<CurrencySettings>("coins");
    bow.m_CanBeUnlocked = true;
    token.m_UnitSettingIdToUnlock = bow;
    NewUserItem unlocked, lost, some;
    unlocked.Item = {ItemSettingsID(token), 2};
    unlocked.Equip = true;
    // No settings have this ID. It stands before the coins, so they arrive only if it is passed
    // over.
    lost.Item = {ItemSettingsID(eng::Guid::random())};
    some.Item = {ItemSettingsID(coins), 70};
    const_cast<PlayerSettings*>(SettingsManager::Get<PlayerSettings>())->UserSetup = {unlocked, lost, some};

    session.Load();
    const auto card = std::dynamic_pointer_cast<UnitInventoryItem>(
        session.inventory.GetFirstItemByID(ItemSettingsID(bow)));
    ASSERT_TRUE(card);
    EXPECT_TRUE(card->IsUnlocked());
    EXPECT_EQ(card->GetLevel(), 1);
    // The two tokens turn into the bow's card with a count of 2, and no token is left in the
    // inventory.
    EXPECT_EQ(card->GetCount(), 2);
    EXPECT_EQ(session.Data<CardData>().GetEquippedCard(), card->ItemUID());
    EXPECT_EQ(session.inventory.GetItemsCountByID(ItemSettingsID(coins), false), 70);
    EXPECT_FALSE(session.inventory.HasItem(ItemSettingsID(token)));
}

TEST_F(SavedPlayerTest, NewPlayersCanPlayAtOnce)
{
    // Uses the settings from the files instead of the classes' defaults, so this checks the game's
    // real data: a weapon in hand, an open first stage and enough energy to enter it.
    Session session(folder.Path(), nullptr, SettingsManager::Source::Files);
    session.Load();
    const ItemPointer weapon = session.inventory.GetItem(session.Data<CardData>().GetEquippedCard());
    ASSERT_TRUE(weapon);
    EXPECT_TRUE(weapon->GetSettings<BaseUnitSetting>()->CanEquip());
    const auto& items = *SettingsManager::Get<ItemSettingsCollection>();
    const auto& castle = SettingsManager::Get<CastleSettingCollection>()->MainCastleId;
    EXPECT_GE(session.inventory.GetItemsCountByID(items.EnergyID, false), castle->Stages.at(0)->EnergyCost);
    EXPECT_TRUE(castle->Stages.at(0)->IsUnlockedByDefault);
    EXPECT_EQ(reports.text(), "");
}

} // namespace
} // namespace Corvane
