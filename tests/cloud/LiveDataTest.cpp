#include "castle/CastleIds.h"
#include "castle/campaign/StageSetting.h"
#include "cloud/CloudServer.h"
#include "cloud/Device.h"
#include "cloud/live/OverlayConflicts.h"
#include "cloud/live/OverlayResolver.h"
#include "designer/SettingsPublisher.h"
#include "device/BuilderData.h"
#include "device/sound/AudioSystemSettings.h"
#include "engine/app/App.h"
#include "harness/Victim.h"
#include "ui/sceneries/GameScenerySettingCollection.h"

#include <fstream>

#include <unistd.h>

namespace Corvane {
namespace {

constexpr const char* FirstStage = "Gameplay/Castles/Stages/01 Wheat Fields";

struct LiveDataTest : testing::Test {
    const SettingsSnapshot released = SettingsSnapshot::Load("data");
    CloudServer server;
    TemporaryFolder phone, tablet;

    void SetUp() override
    {
        server.Join(phone.Path(), "anna-of-the-wall");
        server.Join(tablet.Path(), "bert-of-the-wall");
        server.SetBootstrap(R"({"featureFlags": {"versioned_data": true}})");
        for (const TemporaryFolder* folder : {&phone, &tablet})
            Device device(*folder); // hears of the flag
    }

    static const StageSetting& GetStage() { return *Named<StageSettingId>(FirstStage).GetSettings(); }

    FirebaseCloudService Maker() const
    {
        return FirebaseCloudService({.ServiceUri = server.Url(),
            .RootPath = FirebaseCloudService::RootPath,
            .AppVersion = BuilderData::GetInstance().GetVersionText(),
            .AccessToken = CloudServer::MakersToken,
            .Author = "the tests"});
    }
    /// The first stage at another price.
    int Publish(
        Device& device, int energy, ChangelistNote::Kind kind, const FirebaseCloudService& maker) const
    {
        return Publish(device, GetStage(), "EnergyCost", energy, kind, maker);
    }
    int Publish(Device& device, const SettingObject& settings, const char* member, const eng::Json& value,
        ChangelistNote::Kind kind, const FirebaseCloudService& maker) const
    {
        SettingsSnapshot now = released;
        now.ById.at(settings.GetId()).Fields[member] = value;
        const SettingsChanges changes = SettingsChanges::Between(released, now);
        EXPECT_EQ(changes.Lines.size(), 1u);
        return device.WaitFor(PublishSettings(maker, changes, {kind}));
    }
    static int EnergyOn(const TemporaryFolder& folder)
    {
        const Device device(folder);
        return GetStage().EnergyCost;
    }

    /// The first stage's price, and how loud buttons are.
    using Feel = std::pair<int, float>;
    static constexpr Feel Changed{2, 0.25f};
    static Feel FeelOn(const TemporaryFolder& folder)
    {
        const Device device(folder);
        return {
            GetStage().EnergyCost, SettingsManager::Get<AudioSystemSettings>()->Actions[0].Clips[0].Volume};
    }
    /// Two objects: one of a collection, and one that lies beside them all.
    int PublishFeel(Device& device, ChangelistNote::Kind kind) const
    {
        SettingsSnapshot now = released;
        now.ById.at(GetStage().GetId()).Fields["EnergyCost"] = Changed.first;
        eng::Json& audio = now.ById.at(SettingsManager::Get<AudioSystemSettings>()->GetId()).Fields;
        audio["Actions"].items()[0]["Clips"].items()[0]["Volume"] = Changed.second;
        return device.WaitFor(PublishSettings(Maker(), SettingsChanges::Between(released, now), {kind}));
    }
    static std::vector<std::filesystem::path> FilesOf(const TemporaryFolder& folder)
    {
        std::vector<std::filesystem::path> files;
        std::error_code missing;
        for (const auto& file :
            std::filesystem::recursive_directory_iterator(folder.Path() + "/VDM", missing))
            if (file.is_regular_file())
                files.push_back(file.path());
        return files;
    }
    static std::string TextOf(const std::filesystem::path& file)
    {
        return eng::Folder(file.parent_path().string()).readText(file.filename().string());
    }
};

TEST_F(LiveDataTest, IsPublishedPlayedAndTakenBack)
{
    int usual = 0, forAll = 0, forSome = 0;
    {
        Device device(phone);
        usual = GetStage().EnergyCost;
        forAll = Publish(device, 2, ChangelistNote::Kind::Base, Maker());
        forSome = Publish(device, 1, ChangelistNote::Kind::Overlay, Maker());
    }
    EXPECT_EQ(EnergyOn(phone), usual) << "it isn't released yet";
    {
        Device device(phone);
        EXPECT_THROW(device.WaitFor(Maker().Release(forSome)), eng::Error) << "it's for an experiment";
        EXPECT_THROW(device.WaitFor(Maker().Release(99)), eng::Error);
        device.WaitFor(Maker().Release(forAll));
    }
    EXPECT_EQ(EnergyOn(phone), 2);
    for (const auto mood : {TestServer::Mood::Broken, TestServer::Mood::Nonsense}) {
        server.SetMood(mood);
        EXPECT_EQ(EnergyOn(phone), 2) << "what arrived once stays";
    }
    server.SetMood(TestServer::Mood::Fine);

    server.Set("vd/v1/experiments/active",
        eng::Json::parse(
            R"({"summer": {"variants": {"control": {}, "b": {"cl": )" + std::to_string(forSome) + R"(}}}})"));
    TemporaryFolder third, fourth;
    for (const auto& [folder, variant, energy] :
        {std::tuple(&third, "b", 1), std::tuple(&fourth, "control", 2)}) {
        server.SetRemoteConfig("vd_exp_summer", variant);
        server.Join(folder->Path(), "carla-of-the-wall");
        EnergyOn(*folder); // hears of the flag
        EXPECT_EQ(EnergyOn(*folder), energy) << variant;
    }
    {
        Device device(phone);
        device.WaitFor(Maker().Release(0));
    }
    EXPECT_EQ(EnergyOn(phone), usual);
}

TEST_F(LiveDataTest, ABadPayloadCostsNoStart)
{
    int usual = 0;
    std::string path;
    {
        Device device(phone);
        usual = GetStage().EnergyCost;
        const int number = Publish(device, 2, ChangelistNote::Kind::Base, Maker());
        device.WaitFor(Maker().Release(number));
        const eng::Json objects = server.Get("vd/v1/objects");
        const auto& [id, versions] = objects.members().front();
        path = "vd/v1/objects/" + id + "/" + versions.members().front().name;
    }
    const eng::Json good = server.Get(path);
    const std::string text = good.asText();
    for (const eng::Json& bad : {eng::Json(text.substr(0, text.size() / 2)), eng::Json("no payload"),
             eng::Json(7), eng::Json(), eng::Json::object({{"a", 1}})}) {
        server.Set(path, bad);
        EXPECT_EQ(EnergyOn(phone), usual) << bad.toText();
    }
    server.Set(path, good);
    EXPECT_EQ(EnergyOn(phone), 2);
}

TEST_F(LiveDataTest, ExperimentsHoldNothingThatEverybodyHas)
{
    const auto stage = [](const char* name) {
        return Named<StageSettingId>("Gameplay/Castles/Stages/" + std::string(name)).GetSettings();
    };
    constexpr const char *Second = "02 Old Mill", *Third = "03 Sunflower Road";
    int usual = 0;
    {
        Device device(phone);
        usual = GetStage().EnergyCost;
        const std::string first = GetStage().GetId(), second = stage(Second)->GetId(),
                          third = stage(Third)->GetId();
        SettingsSnapshot tree = released; // what is published stays in it
        const auto publish = [&](ChangelistNote::Kind kind, const ExperimentGround& ground, size_t lines) {
            const SettingsChanges changes = SettingsChanges::Between(released, tree, ground);
            EXPECT_EQ(changes.Lines.size(), lines) << testing::PrintToString(changes.Lines);
            return device.WaitFor(PublishSettings(Maker(), changes, {kind, "a note", "abc", true}));
        };
        const auto price
            = [&](const std::string& id) -> eng::Json& { return tree.ById.at(id).Fields["EnergyCost"]; };
        price(first) = 99;
        const int mistake = publish(ChangelistNote::Kind::Base, {}, 1);
        device.WaitFor(Maker().Release(mistake));
        EXPECT_EQ(device.WaitFor(Maker().GetReleases()).back().Changelist, mistake);
        const ExperimentGround ground{device.WaitFor(FetchPayloads(Maker(), mistake)), {}};
        price(second) = 1;
        const int summer = publish(ChangelistNote::Kind::Overlay, ground, 1);
        price(second) = released.ById.at(second).Fields["EnergyCost"];
        price(third) = 2;
        const int winter = publish(ChangelistNote::Kind::Overlay, ground, 1);

        EXPECT_THROW(device.WaitFor(Maker().SetExperiment("summer", {{"b", mistake}}, 0)), eng::Error)
            << "that one is for everybody";
        device.WaitFor(Maker().SetExperiment("summer", {{"b", summer}}, 1));
        device.WaitFor(Maker().SetExperiment("winter", {{"b", winter}}, 0));
        const ChangelistStatus status = device.WaitFor(Maker().GetChangelistStatus());
        EXPECT_EQ(std::pair(status.Released, status.Latest), std::pair(mistake, mistake));
        const ChangelistNote note = device.WaitFor(Maker().GetNote(mistake, ChangelistNote::Kind::Base));
        EXPECT_EQ(note.Revision, "abc");
        EXPECT_TRUE(note.HasLocalChanges);
    }
    TemporaryFolder third;
    server.SetRemoteConfig("vd_exp_summer", "b", "both");
    server.SetRemoteConfig("vd_exp_winter", "b", "both");
    server.Join(third.Path(), "carla-of-the-wall", "both");
    EnergyOn(third); // hears of the flag
    {
        const Device device(third);
        EXPECT_EQ(GetStage().EnergyCost, 99);
        EXPECT_EQ(stage(Second)->EnergyCost, 1);
        EXPECT_EQ(stage(Third)->EnergyCost, 2);
    }
    {
        Device device(phone);
        device.WaitFor(Maker().Release(0));
        device.WaitFor(Maker().SetExperiment("winter", {}, 0));
        EXPECT_EQ(device.WaitFor(Maker().GetReleases()).back().Changelist, 0);
    }
    const Device device(third);
    EXPECT_EQ(GetStage().EnergyCost, usual) << "the mistake is taken back for all";
    EXPECT_EQ(stage(Second)->EnergyCost, 1);
    EXPECT_NE(stage(Third)->EnergyCost, 2) << "that experiment has ended";
}

TEST_F(LiveDataTest, MakersHearWhatPlayersCouldNotUse)
{
    server.SetRemoteConfig("vd_exp_lost", "b", "2");
    server.Join(phone.Path(), "anna-of-the-wall", "2");
    int number = 0;
    {
        Device device(phone);
        number = Publish(device, GetStage(), "EnergyCost", "many", ChangelistNote::Kind::Base, Maker());
        device.WaitFor(Maker().Release(number));
    }
    std::string told;
    const eng::LogListener before
        = eng::setLogListener([&told](eng::LogLevel, const std::string& line) { told += line + "\n"; });
    EnergyOn(phone);
    eng::setLogListener(before);
    EXPECT_NE(told.find("vd_applied cl=" + std::to_string(number) + " dl=new obj=1 err=1 warn=1 issue="),
        std::string::npos)
        << told;
}

TEST_F(LiveDataTest, MakersHearOfEachObjectThatTheCloudHasDamaged)
{
    std::vector<DataNode> nodes;
    {
        Device device(phone);
        const int number = PublishFeel(device, ChangelistNote::Kind::Base);
        nodes = device.WaitFor(Maker().GetToc(number));
        for (const DataNode& node : nodes)
            device.WaitFor(Maker().PutObjectData(node, "{}"));
        device.WaitFor(Maker().Release(number));
    }
    std::string told;
    const eng::LogListener before
        = eng::setLogListener([&told](eng::LogLevel, const std::string& line) { told += line + "\n"; });
    EXPECT_NE(FeelOn(phone), Changed);
    eng::setLogListener(before);
    EXPECT_EQ(nodes.size(), 2u);
    for (const DataNode& node : nodes)
        EXPECT_NE(told.find(node.FullId + ": downloaded data does not match"), std::string::npos) << told;
}

TEST_F(LiveDataTest, WhatCantBeReadOnTheDeviceIsFetchedAnew)
{
    int usual = 0;
    {
        Device device(phone);
        usual = GetStage().EnergyCost;
        device.WaitFor(Maker().Release(Publish(device, 2, ChangelistNote::Kind::Base, Maker())));
    }
    using Damage = void (*)(const std::filesystem::path& file);
    const Damage damages[] = {
        [](const auto& file) { std::ofstream(file) << "damaged"; },
        [](const auto& file) { // there, but nobody can read it, as on a bad sector
            std::filesystem::remove(file);
            std::filesystem::create_symlink("/proc/self/mem", file);
        },
        [](const auto& file) { // made for a version that the player had before
            std::string text = TextOf(file);
            if (const size_t version = text.find("AppVersion"); version != std::string::npos)
                std::ofstream(file) << text.insert(text.find('"', version + 11) + 1, "9.");
        },
    };
    for (const Damage damage : damages) {
        EXPECT_EQ(EnergyOn(phone), 2);
        const std::vector<std::filesystem::path> files = FilesOf(phone);
        EXPECT_GE(files.size(), 2u) << "what is in force, and its payload";
        std::ranges::for_each(files, damage);
        server.SetMood(TestServer::Mood::HangsUp);
        EXPECT_EQ(EnergyOn(phone), usual) << "the game's own settings play";
        server.SetMood(TestServer::Mood::Fine);
    }
    EXPECT_EQ(EnergyOn(phone), 2);
}

TEST_F(LiveDataTest, ADamagedObjectTakesOnlyItsExperimentAlong)
{
    const Feel usual = FeelOn(phone);
    struct Case {
        ChangelistNote::Kind Kind;
        Feel WhatRemains;
    };
    const Case cases[] = {{ChangelistNote::Kind::Base, {usual.first, Changed.second}},
        {ChangelistNote::Kind::Overlay, usual}}; // half of it would be another experiment
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Kind == ChangelistNote::Kind::Base ? "for everybody" : "an experiment");
        {
            Device device(phone);
            const int number = PublishFeel(device, c.Kind);
            device.WaitFor(c.Kind == ChangelistNote::Kind::Base
                    ? Maker().Release(number)
                    : Maker().SetExperiment("summer", {{"b", number}}, 0));
            if (c.Kind == ChangelistNote::Kind::Overlay)
                device.WaitFor(Maker().Release(0));
        }
        server.SetRemoteConfig("vd_exp_summer", "b", "2");
        server.Join(phone.Path(), "anna-of-the-wall", "2");
        EXPECT_EQ(FeelOn(phone), Changed);
        for (const std::filesystem::path& file : FilesOf(phone))
            if (TextOf(file).find("EnergyCost") != std::string::npos)
                std::ofstream(file) << "damaged";
        server.SetMood(TestServer::Mood::HangsUp);
        EXPECT_EQ(FeelOn(phone), c.WhatRemains);
        server.SetMood(TestServer::Mood::Fine);
        EXPECT_EQ(FeelOn(phone), Changed) << "it is fetched anew";
    }
}

TEST_F(LiveDataTest, NobodyReadsOfItOnADeviceWithAKey)
{
    const auto setKey = [this](const char* key) {
        const std::string file = phone.Path() + "/local/services.json";
        eng::Json services = eng::Json::parse(TextOf(file));
        for (const char* name : {"CacheSalt", "CacheKey", "CacheVector"})
            services["Cloud"][name] = key;
        std::ofstream(file) << services.toText();
    };
    const Feel usual = FeelOn(phone);
    {
        Device device(phone);
        device.WaitFor(Maker().Release(PublishFeel(device, ChangelistNote::Kind::Base)));
    }
    EXPECT_EQ(FeelOn(phone), Changed); // readable until now
    setKey("rampart7");
    EXPECT_EQ(FeelOn(phone), Changed);
    EXPECT_EQ(FilesOf(phone).size(), 3u);
    for (const std::filesystem::path& file : FilesOf(phone)) {
        EXPECT_EQ(TextOf(file).find("Settings"), std::string::npos) << file;
        EXPECT_EQ(TextOf(file).find("\"ID\""), std::string::npos) << file;
        EXPECT_EQ(file.string().find("VDM_Active"), std::string::npos);
    }
    server.SetMood(TestServer::Mood::HangsUp);
    EXPECT_EQ(FeelOn(phone), Changed);
    setKey("evening9");
    EXPECT_EQ(FeelOn(phone), usual);
    server.SetMood(TestServer::Mood::Fine);
    EXPECT_EQ(FeelOn(phone), Changed);
    setKey("too short to be a key"); // then nothing is kept
    EXPECT_EQ(FeelOn(phone), Changed);
    server.SetMood(TestServer::Mood::HangsUp);
    EXPECT_EQ(FeelOn(phone), usual);
}

TEST_F(LiveDataTest, WhatTheDiskDoesNotTakeCountsUntilTheGameEnds)
{
    const Feel usual = FeelOn(phone);
    {
        Device device(phone);
        device.WaitFor(Maker().Release(PublishFeel(device, ChangelistNote::Kind::Base)));
    }
    std::filesystem::remove_all(phone.Path() + "/VDM");
    std::ofstream(phone.Path() + "/VDM") << "in the way";
    EXPECT_EQ(FeelOn(phone), Changed);
    server.SetMood(TestServer::Mood::HangsUp);
    EXPECT_EQ(FeelOn(phone), usual);
}

TEST_F(LiveDataTest, AGameThatIsKilledWhileItWritesHasAllOrNothing)
{
    const Feel usual = FeelOn(phone);
    {
        Device device(tablet);
        device.WaitFor(Maker().Release(PublishFeel(device, ChangelistNote::Kind::Base)));
    }
    constexpr size_t All = 3; // two objects, then the list that makes them count
    for (size_t count = 1; count <= All; ++count) {
        {
            harness::Victim game([&](const harness::Victim::Tell& tell) {
                Player player(Player::Phone{
                    .SaveFolder = phone.Path(), .Reach = eng::Reach::ThisMachine, .BeforeFrame = [&] {
                        TestServer::LetAnswersCome();
                        if (FilesOf(phone).size() < count)
                            return;
                        tell("");
                        pause();
                    }});
                player.Wait(10);
                tell("nothing was written");
            });
            EXPECT_EQ(game.next(), "") << count;
        } // dead, and with it the thread that writes: it may have got further than the frame saw
        const auto whole = std::ranges::count_if(
            FilesOf(phone), [](const std::filesystem::path& file) { return file.extension() != ".new"; });
        server.SetMood(TestServer::Mood::HangsUp);
        EXPECT_EQ(FeelOn(phone), whole < static_cast<ptrdiff_t>(All) ? usual : Changed) << whole << " files";
        server.SetMood(TestServer::Mood::Fine);
    }
    EXPECT_EQ(FeelOn(phone), Changed) << "in the end all of it arrives";
}

/// The game as players see it while it loads.
struct Loading : Player {
    explicit Loading(const TemporaryFolder& folder)
        : Player(Phone{.SaveFolder = folder.Path(),
              .Reach = eng::Reach::ThisMachine,
              .BeforeFrame = &TestServer::LetAnswersCome})
    {
        WaitUntil([] { return SettingsManager::IsReady(); }, "the settings");
    }
    /// Killed while it loads, asleep or not. Answers the price that its first stage had.
    static std::string AndDie(const TemporaryFolder& folder, bool isAsleep = false)
    {
        harness::Victim game([&](const harness::Victim::Tell& tell) {
            Loading loading(folder);
            eng::App::current().setPaused(isAsleep);
            tell(std::to_string(Named<StageSettingId>(FirstStage)->EnergyCost));
            pause();
        });
        return game.next().value_or("nothing");
    }
};

TEST_F(LiveDataTest, DataThatKillsTheGameIsGivenUp)
{
    int usual = 0, second = 0, third = 0;
    {
        Device device(phone);
        usual = GetStage().EnergyCost;
        device.WaitFor(Maker().Release(Publish(device, 2, ChangelistNote::Kind::Base, Maker())));
        second = Publish(device, 3, ChangelistNote::Kind::Base, Maker());
        third = Publish(device, 4, ChangelistNote::Kind::Base, Maker());
    }
    const auto release = [this](int changelist) { // elsewhere: each start of the phone counts
        Device device(tablet);
        device.WaitFor(Maker().Release(changelist));
    };
    EXPECT_EQ(EnergyOn(phone), 2);
    EXPECT_EQ(Loading::AndDie(phone), "2");
    EXPECT_EQ(Loading::AndDie(phone), "2");
    release(second);
    EXPECT_EQ(EnergyOn(phone), 3) << "the new data has killed nothing";
    EXPECT_EQ(Loading::AndDie(phone), "3");
    EXPECT_EQ(Loading::AndDie(phone), "3");
    EXPECT_EQ(EnergyOn(phone), usual);
    EXPECT_EQ(EnergyOn(phone), usual) << "nor is it tried again";
    eng::Json preferences = eng::Json::parse(TextOf(phone.Path() + "/preferences.json"));
    eng::Json& since = preferences["VersionedData.BadSince"];
    since = since.asInteger() - eng::TimeSpan::TicksPerDay;
    std::ofstream(phone.Path() + "/preferences.json") << preferences.toText();
    EXPECT_EQ(EnergyOn(phone), 3) << "on the next day it is: perhaps something else was to blame";
    release(third);
    EXPECT_EQ(EnergyOn(phone), 4);
}

TEST_F(LiveDataTest, PhonesMayEndAGameThatSleepsWhileItLoads)
{
    {
        Device device(phone);
        device.WaitFor(Maker().Release(Publish(device, 2, ChangelistNote::Kind::Base, Maker())));
    }
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(Loading::AndDie(phone, true), "2");
    EXPECT_EQ(EnergyOn(phone), 2);
}

TEST_F(LiveDataTest, PlayersMayCloseAGameThatLoadsButNotADeadOne)
{
    {
        Device device(phone);
        device.WaitFor(Maker().Release(Publish(device, 2, ChangelistNote::Kind::Base, Maker())));
    }
    for (int i = 0; i < 3; ++i)
        Loading{phone};
    {
        Device device(phone);
        EXPECT_EQ(GetStage().EnergyCost, 2);
        const auto& sceneries = *SettingsManager::Get<GameScenerySettingCollection>();
        device.WaitFor(Maker().Release(
            Publish(device, sceneries, "FirstScenery", "", ChangelistNote::Kind::Base, Maker())));
    }
    for (int i = 0; i < 2; ++i) {
        Loading player(phone);
        player.Wait(3);
        EXPECT_FALSE(player.Sees("Map")) << "this start should have failed";
    }
    EXPECT_NE(EnergyOn(phone), 2) << "the game starts with its own settings";
}

TEST(AppVersions, AreComparedNumberByNumber)
{
    struct Case {
        const char *Version, *Min, *Max;
        bool IsIn;
    };
    const Case cases[] = {{"1.2.9", "", "1.2", true}, {"1.3", "", "1.2", false}, {"1.1.9", "1.2", "", false},
        {"1.10", "1.9", "", true}, {"1.2", "1.2.0", "1.2.0", true}, {"1.2.0-beta", "1.2", "", true},
        {"", "", "", true}};
    for (const Case& c : cases)
        EXPECT_EQ(IsAppVersionInRange(c.Version, c.Min, c.Max), c.IsIn)
            << c.Version << " " << c.Min << " " << c.Max;
}

TEST(Overlays, GoByPriorityAndNeverSetTheSameValue)
{
    const auto experiments = ParseExperiments(R"({"A": {"priority": 1, "variants": {"x": {"cl": 1}}},
        "B": {"priority": 5, "variants": {"x": {"cl": 2}}}, "C": {"priority": 5, "variants": {"x": {"cl": 3}}},
        "off": {"disabled": true, "variants": {"x": {"cl": 4}}}, "old": {"max_app_version": "1.1", "variants":
        {"x": {"cl": 5}}}, "number": 7})");
    std::string order, warnings;
    for (const LayerId& id : ResolveOverlays(
             {{"A", "x"}, {"C", "x"}, {"B", "x"}, {"off", "x"}, {"old", "x"}, {"unknown", "x"}, {"A", "y"}},
             experiments, "1.2.3", [&](const std::string& warning) { warnings += warning + "\n"; }))
        order += id.Key() + " ";
    EXPECT_EQ(order, "B/x C/x A/x ");
    EXPECT_EQ(warnings,
        "'unknown' is assigned but not in the registry, skipped.\n"
        "'A' variant 'y' has no overlay changelist, skipped.\n");

    const auto pathsOf = [](const DataNode& node) { return std::vector<std::string>{node.Hash}; };
    const auto overlay = [](const char* name, const char* path) {
        return DataLayer{{name, "x", 1}, {{"Settings/Units", path}}};
    };
    const DataLayers layers{{{.Changelist = 9}, {{"Settings/Units", "u/Speed"}}}, overlay("A", "u/Speed"),
        overlay("B", "u/Speed/Low"), overlay("C", "u/SpeedUp"), overlay("D", "")};
    std::vector<std::string> skipped;
    std::string kept;
    for (const DataLayer& layer : WithoutConflicts(layers, pathsOf, skipped))
        kept += layer.Id.Key() + " ";
    EXPECT_EQ(kept, "base A/x C/x ");
    ASSERT_EQ(skipped.size(), 2u);
    EXPECT_EQ(
        skipped[0], "Overlay B/x@1 skipped: Settings/Units 'u/Speed/Low' overlaps 'u/Speed' set by A/x@1.");
}

} // namespace
} // namespace Corvane
