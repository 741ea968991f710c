/*
 * Runs the commands that bring changed settings to players without a new version: compare, upload,
 * release, list and experiment. The first word names the command and the second the folder with
 * the players' version, whose settings are compared with those in the current directory. Uploading
 * and releasing are separate steps: Publish only makes a numbered changelist, and Release or
 * SetExperiment decides who gets it. Find checks the number of words against a table, so the
 * commands use them by index; ask IsLiveDataCommand before RunLiveDataCommand.
 */
#include "designer/LiveDataCommands.h"

#include "designer/MakersCloud.h"
#include "designer/SettingsPublisher.h"
#include "device/BuilderData.h"
#include "engine/app/Window.h"
#include "engine/data/Format.h"

#include <algorithm>
#include <charconv>
#include <cstdio>

#include <pwd.h>
#include <unistd.h>

namespace Corvane {

namespace {

using Words = std::vector<std::string>;

void Print(const Words& lines)
{
    for (const std::string& line : lines)
        std::puts(line.c_str());
}

// Takes the word only as a whole, so "7a", "-1" and an empty one are refused. 0 passes, since it
// stands for the game's own settings, as in NameOf.
int ToNumber(const std::string& word)
{
    int number = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
    if (error != std::errc() || end != word.data() + word.size() || number < 0)
        throw eng::Error(eng::ErrorKind::Argument, "\"" + word + "\" is no number of a changelist");
    return number;
}

std::string NameOf(int changelist)
{
    return changelist == 0 ? "the game's own settings" : "changelist " + std::to_string(changelist);
}

FirebaseCloudService OpenCloud(const std::string& version)
{
    // Null if the system doesn't know the user; the author is left empty then.
    const passwd* author = getpwuid(getuid());
    return FirebaseCloudService({.ServiceUri = FromEnvironment("BASTIONFALL_DATABASE"),
        .RootPath = FirebaseCloudService::RootPath,
        .AppVersion = version,
        .AccessToken = FromEnvironment("BASTIONFALL_TOKEN"),
        .Author = author ? author->pw_name : ""});
}

/// The makers' way to the live data of one version.
struct Cloud {
    // Stands before Service so that the engine exists when the service is made and is destroyed
    // after it. It runs on the real time and may reach the network.
    eng::Engine Engine;
    const FirebaseCloudService Service;

    explicit Cloud(const std::string& version)
        : Engine({.utcTicks = eng::systemUtcTicks(), .reach = eng::Reach::Everywhere})
        , Service(OpenCloud(version))
    {
    }
    // The namespace is written out because the plain name would find this member instead of the
    // function that takes the engine.
    template <class T> T WaitFor(eng::Task<T> task) { return Corvane::WaitFor(Engine, std::move(task)); }
};

/// What players have, and what they would get.
struct Comparison {
    SettingsSnapshot Released, Now;

    explicit Comparison(const std::string& folder)
        : Released(SettingsSnapshot::Load(folder + "/data"))
        , Now(SettingsSnapshot::Load("data"))
    {
        Released.Code = Declarations::Read(folder + "/src");
        Now.Code = Declarations::Read("src");
        // Only mistakes in the new settings stop the command. Publish makes its Comparison before
        // it opens the cloud, so nothing is uploaded by then.
        Print(Now.Mistakes);
        if (!Now.Mistakes.empty())
            throw eng::Error(eng::ErrorKind::InvalidData, "settings with mistakes aren't published");
    }
};

void Tell(const SettingsChanges& changes)
{
    Print(changes.Lines);
    if (!changes.OnlyWithAVersion.empty())
        std::printf("\nOnly a new version brings players these, and nothing is published with them:\n");
    Print(changes.OnlyWithAVersion);
    if (!changes.SharedLists.empty())
        std::printf("\nLists travel whole. These hold what everybody has today, too: publish the experiment "
                    "anew when that changes.\n");
    Print(changes.SharedLists);
}

// Needs no cloud: both sides are read from folders.
int ShowChanges(const Words& words)
{
    const Comparison games(words[1]);
    const SettingsChanges changes = SettingsChanges::Between(games.Released, games.Now);
    Tell(changes);
    if (changes.Lines.empty() && changes.OnlyWithAVersion.empty())
        std::puts("No setting has changed.");
    return EXIT_SUCCESS;
}

/// NOTE ["overlay" VALUE...]
int Publish(const Words& words)
{
    const Comparison games(words[1]);
    // Uses the version in the players' folder, not the one worked on here, because the changelist
    // is meant for games already installed.
    Cloud cloud(games.Released.Version);
    const bool isOverlay = words.size() > 4;
    ExperimentGround ground;
    // An overlay is compared on top of what is released now, and the words after "overlay" name
    // values to keep in it even so. For a base changelist the ground stays empty. With "overlay"
    // alone, the list of kept values is empty, too.
    if (isOverlay) {
        const int released = cloud.WaitFor(cloud.Service.GetReleasedChangelist());
        ground = {cloud.WaitFor(FetchPayloads(cloud.Service, released)),
            FindKeptPaths(games.Now, {words.begin() + 5, words.end()})};
    }
    const SettingsChanges changes = SettingsChanges::Between(games.Released, games.Now, ground);
    Tell(changes);
    // One change that needs a new version stops the whole upload, also for the changes that could
    // go out alone, and the command reports failure.
    if (!changes.OnlyWithAVersion.empty()) {
        std::printf("\nTo publish the others, make them where nothing else has changed:\n"
                    "    git worktree add ../players %s\n",
            words[2].c_str());
        return EXIT_FAILURE;
    }
    if (changes.Payloads.empty()) {
        std::puts(isOverlay ? "Everybody has all of this already." : "No setting has changed.");
        return EXIT_SUCCESS;
    }
    const BuilderData& source = BuilderData::GetInstance(); // this tool is built where the settings are
    const int number = cloud.WaitFor(PublishSettings(cloud.Service, changes,
        {isOverlay ? ChangelistNote::Kind::Overlay : ChangelistNote::Kind::Base, words[3], source.m_Revision,
            source.m_HasLocalChanges}));
    std::printf("Changelist %d is uploaded for version %s. Nobody has it yet.\n", number,
        games.Released.Version.c_str());
    return EXIT_SUCCESS;
}

/// NUMBER
int Release(const Words& words)
{
    const SettingsSnapshot players = SettingsSnapshot::Load(words[1] + "/data");
    Cloud cloud(players.Version);
    // The number released before is fetched first, as it is needed both for the comparison and for
    // the last message, and Release replaces it.
    const int number = ToNumber(words[3]), before = cloud.WaitFor(cloud.Service.GetReleasedChangelist());
    const ChangelistComparison difference
        = CompareChangelists(players, cloud.WaitFor(FetchPayloads(cloud.Service, before)),
            cloud.WaitFor(FetchPayloads(cloud.Service, number)));
    cloud.WaitFor(cloud.Service.Release(number)); // last: whatever fails before has changed nothing
    Print(difference.Lines);
    if (difference.SameCount > 0)
        std::printf("Another %d settings that were changed stay so.\n", difference.SameCount);
    std::printf("Players of version %s get %s at their next start, in place of %s.\n",
        players.Version.c_str(), NameOf(number).c_str(), NameOf(before).c_str());
    return EXIT_SUCCESS;
}

/// NAME VARIANT=NUMBER... ["priority=" NUMBER], or NAME "end"
int SetExperiment(const Words& words)
{
    const auto checkName = [](const std::string& name) {
        // Takes unsigned characters, since std::isalnum is undefined for negative values, which
        // bytes beyond ASCII can have in a plain char.
        const bool isFine = !name.empty()
            && std::ranges::all_of(name, [](unsigned char c) { return std::isalnum(c) || c == '_'; });
        if (!isFine)
            throw eng::Error(eng::ErrorKind::Argument, "\"" + name + "\" must have letters and digits only");
    };
    const std::string& name = words[3];
    checkName(name);
    std::vector<std::pair<std::string, int>> variants;
    int priority = 0;
    // "end" counts only as the sole word after the name. The loop is skipped then, and the
    // experiment is set without variants, which ends it.
    const bool ends = words.size() == 5 && words[4] == "end";
    for (size_t i = 4; i < words.size() && !ends; ++i) {
        // In "b=7" the mark is 1, which gives the variant "b" and the number 7. Without a "=" it
        // is the length, so the number is empty and ToNumber refuses it. The name "priority" is
        // taken, so no variant can be called that.
        const size_t mark = std::min(words[i].find('='), words[i].size());
        const std::string variant = words[i].substr(0, mark);
        checkName(variant);
        const int number = ToNumber(words[i].substr(std::min(mark + 1, words[i].size())));
        if (variant == "priority")
            priority = number;
        else
            variants.emplace_back(variant, number);
    }
    if (variants.empty() && !ends)
        throw eng::Error(eng::ErrorKind::Argument, "an experiment needs a variant, like b=7");
    // Loaded only after all words are checked, so a typing mistake shows before the cloud is
    // opened.
    const std::string version = SettingsSnapshot::Load(words[1] + "/data").Version;
    Cloud cloud(version);
    cloud.WaitFor(cloud.Service.SetExperiment(name, variants, priority));
    if (ends)
        std::printf("The experiment %s has ended: its players have what everybody has at their next start.\n",
            name.c_str());
    for (const auto& [variant, number] : variants)
        std::printf(
            "Players of version %s whose vd_exp_%s is \"%s\" get changelist %d at their next start.\n",
            version.c_str(), name.c_str(), variant.c_str(), number);
    return EXIT_SUCCESS;
}

std::string Describe(const ChangelistNote& note)
{
    return "\"" + note.Note + "\", made of " + (note.Revision.empty() ? "an unknown revision" : note.Revision)
        + (note.HasLocalChanges ? " with local changes" : "");
}

int ShowReleases(const Words& words)
{
    const std::string version = SettingsSnapshot::Load(words[1] + "/data").Version;
    Cloud cloud(version);
    const ChangelistStatus status = cloud.WaitFor(cloud.Service.GetChangelistStatus());
    std::printf("Players of version %s have %s. The newest for everybody is %s.\n", version.c_str(),
        NameOf(status.Released).c_str(), NameOf(status.Latest).c_str());
    for (const ReleaseRecord& release : cloud.WaitFor(cloud.Service.GetReleases())) {
        // Changelist 0 was never uploaded and has no note to fetch. Releases have notes of the
        // base kind, the variants of experiments below those of overlays.
        const std::string what = release.Changelist == 0
            ? "the game's own settings"
            : Describe(cloud.WaitFor(cloud.Service.GetNote(release.Changelist, ChangelistNote::Kind::Base)));
        std::puts(eng::format("{0:yyyy-MM-dd HH:mm} UTC  {1}  {2}, released by {3}", release.At,
            release.Changelist, what, release.By)
                .c_str());
    }
    for (const ExperimentInfo& experiment : cloud.WaitFor(cloud.Service.GetExperiments())) {
        // Experiments can be bound to a range of versions; those that don't include this one are
        // left out.
        if (!IsAppVersionInRange(version, experiment.MinAppVersion, experiment.MaxAppVersion))
            continue;
        for (const auto& [variant, number] : experiment.VariantChangelists)
            std::puts(eng::format("Experiment {0}, variant {1}: changelist {2}, {3}", experiment.Key, variant,
                number, Describe(cloud.WaitFor(cloud.Service.GetNote(number, ChangelistNote::Kind::Overlay))))
                    .c_str());
    }
    return EXIT_SUCCESS;
}

// One row of the table below. The counts include the command's own name, and FewestWords has to
// cover every index that Run uses without a check.
struct Command {
    const char* Name;
    size_t FewestWords, MostWords;
    int (*Run)(const Words& words);
};
constexpr Command Commands[] = {
    {"changes", 3, 3, &ShowChanges},
    {"publish", 4, SIZE_MAX, &Publish},
    {"release", 4, 4, &Release},
    {"released", 3, 3, &ShowReleases},
    {"experiment", 5, SIZE_MAX, &SetExperiment},
};

// Null if no name fits or the number of words is wrong; both look the same to the caller.
const Command* Find(const Words& words)
{
    for (const Command& command : Commands)
        if (!words.empty() && words[0] == command.Name && words.size() >= command.FewestWords
            && words.size() <= command.MostWords)
            return &command;
    return nullptr;
}

} // namespace

bool IsLiveDataCommand(const Words& words)
{
    const Command* command = Find(words);
    // A longer "publish" must have "overlay" as its fifth word. Publish itself only looks at the
    // number of words, so without this test any other word would make an overlay.
    return command && (command->Run != &Publish || words.size() == 4 || words[4] == "overlay");
}

int RunLiveDataCommand(const Words& words)
{
    // Relies on IsLiveDataCommand having accepted the same words, since Find answers null for
    // others.
    return Find(words)->Run(words);
}

} // namespace Corvane
