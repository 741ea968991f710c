/*
 * Picks a handler by the first word and the number of words, and turns its outcome into an exit
 * code. Handlers that need an engine of their own, or none from here, are tried first; what is
 * left goes to Run, which shares the engine that main makes. Settings are loaded only after an
 * engine exists and are unloaded before it ends. Exceptions become a line of text and a failing
 * exit code, on stdout where the handler has silenced stderr.
 */
#include "cards/CardIds.h"
#include "castle/campaign/CastleSetting.h"
#include "designer/CampaignPlay.h"
#include "designer/ConditionTable.h"
#include "designer/DataCheck.h"
#include "designer/FirstJourney.h"
#include "designer/FormulaTable.h"
#include "designer/LetterWriter.h"
#include "designer/LiveDataCommands.h"
#include "designer/MakersCloud.h"
#include "designer/ScreenCheck.h"
#include "designer/SettingsAuthor.h"
#include "designer/SettingsCheck.h"
#include "designer/StageReport.h"
#include "engine/app/Engine.h"
#include "engine/app/Window.h"
#include "engine/data/DescribedJson.h"
#include "inbox/delivery/InboxSettings.h"

#include <charconv>
#include <cstdio>
#include <fstream>

using namespace Corvane;

namespace {

constexpr const char* Help
    = R"(tools/settings create PATH CLASS   a new file with its parent's entry: Items/Gems/Pearl GemSetting
tools/settings create PATH like PATH   one that has all that the other has, with a name of its own
tools/settings explain PATH        all its members: what each is for, and where it has its value from
tools/settings references PATH     who refers to it
tools/settings check               mistakes in all that stands below data/
tools/settings conditions          all that settings can ask for, each with an example
tools/settings formulas            experience, power, health and armour of levels 1 to 60, to fill tables with
tools/settings stage [NUMBER]      what players meet there, or in every stage of the main castle
tools/settings changes REVISION    what differs from the game that players have: a tag or commit
tools/settings publish REVISION NOTE   uploads these changes, for everybody; answers their number
tools/settings publish REVISION NOTE overlay [VALUE...]
                                   the same for one variant of an experiment, without what everybody has already.
                                   Each VALUE stays in it all the same: "Items/Gems/Pearl: Price"
tools/settings release REVISION NUMBER   players of that version get them at their next start; 0 gives them the
                                   game's own settings
tools/settings experiment REVISION NAME VARIANT=NUMBER... [priority=NUMBER]
                                   begins an experiment, or changes it. Of two that set one value the higher
                                   priority counts. "end" in place of the variants ends it
tools/settings released REVISION   what players of that version have, and had before
                                   The last five need BASTIONFALL_DATABASE (its URL) and BASTIONFALL_TOKEN.
tools/settings letter TO "TEXT" ITEM COUNT...  a gift for "uid:" and a player's cloud id, or for "everybody":
                                               tools/settings letter everybody "Hello!" Items/Currencies/Gems 20
                                   With a rarity, where items have one: Items/Gems/Ruby:Rare 1
                                   Its days, in UTC: from 2026-12-24 until 2027-01-06, or 30 days from now.
tools/settings letter-back TO NUMBER           who hasn't got that letter yet never will
                                   Both need BASTIONFALL_PROJECT too, and BASTIONFALL_INBOX_KEY (a file).
tools/settings letter-key FILE     a new key to sign letters with; answers what services.json says of it
tools/settings play SAVE STEP...   the campaign on a save of its own: "win 1-9" "open 1" "hard 1 70" "lose 10 40"
                                   "roll 100000 Stage Drops"
                                   "live 12" fights until twelve stages are won, and spends all as others do:
                                   as strong as they are there. That takes some seconds a stage
)";

/// Belongs after the engine: loaded settings can't outlive it, also when something throws.
struct SettingsEnd {
    ~SettingsEnd() { SettingsManager::Unload(); }
};

// Takes the lines for mistakes: a single one makes the exit code a failure. Callers that merely
// list something ignore what it returns.
int Print(const std::vector<std::string>& lines)
{
    for (const std::string& line : lines)
        std::puts(line.c_str());
    return lines.empty() ? EXIT_SUCCESS : EXIT_FAILURE;
}

// The whole word has to be the number: "12a" stops at the "a" and throws, and so do an empty word,
// "+3" and a number too large for an int. "-3" is read, so callers check the range themselves.
int ReadNumber(const std::string& word)
{
    int number = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
    if (error != std::errc() || end != word.data() + word.size())
        throw eng::Error(eng::ErrorKind::Argument, "\"" + word + "\" is no number");
    return number;
}

// Stages count from 1, and 0 stands for all of them. With 40 stages, 41 and -1 throw, while 40
// prints the last one alone. Settings must be loaded before.
int PrintStages(int number)
{
    const CastleSetting& castle
        = *SettingsManager::Get<CastleSettingCollection>()->MainCastleId.GetSettings();
    const int count = static_cast<int>(castle.Stages.size());
    if (number < 0 || number > count)
        throw eng::Error(eng::ErrorKind::Argument,
            "no act names a stage " + std::to_string(number) + ": there are " + std::to_string(count));
    for (int i = 1; i <= count; ++i)
        if (number == 0 || number == i)
            std::puts(DescribeStage(castle, i).c_str());
    return EXIT_SUCCESS;
}

// Needs a living engine. Each command loads the settings itself if it uses them, so "conditions"
// and "formulas" do without. A known command with the wrong number of words ends at the help text,
// like an unknown one.
int Run(const std::vector<std::string>& words)
{
    const std::string command = words.empty() ? "" : words[0];
    // "create A like B" copies from B, while "create A B" takes B for a class. Four words without
    // "like" in the third place match neither.
    const bool isLike = words.size() == 4 && words[2] == "like";
    if (command == "create" && (words.size() == 3 || isLike)) {
        eng::DataFolder assets(eng::assetFiles().path());
        std::fputs(
            (isLike ? CreateLike(assets, words[1], words[3]) : CreateSettings(assets, words[1], words[2]))
                .c_str(),
            stdout);
        // The file is written before the settings are loaded, so that the new entry is among them
        // when its mistakes are sought. Those don't make the command fail.
        Print(FindMistakesIn(SettingsManager::LoadSetting(), words[1])); // what is left to write
        return EXIT_SUCCESS;
    }
    if (command == "explain" && words.size() == 2) {
        std::fputs(
            Explain(SettingsManager::LoadSetting(), words[1], FieldNotes::Read("src")).c_str(), stdout);
        return EXIT_SUCCESS;
    }
    if (command == "references" && words.size() == 2) {
        Print(ReferencesTo(SettingsManager::LoadSetting(), words[1]));
        return EXIT_SUCCESS;
    }
    if (command == "conditions" && words.size() == 1) {
        std::fputs(DescribeConditions().c_str(), stdout);
        return EXIT_SUCCESS;
    }
    if (command == "formulas" && words.size() == 1) {
        std::fputs(DescribeFormulas().c_str(), stdout);
        return EXIT_SUCCESS;
    }
    if (command == "stage" && words.size() <= 2) {
        // PrintStages reads the castle from the loaded settings, so this has to come first.
        SettingsManager::LoadSetting();
        return PrintStages(words.size() == 2 ? ReadNumber(words[1]) : 0);
    }
    std::fputs(Help, stderr);
    return EXIT_FAILURE;
}

/// Mistakes first. What follows them keeps nobody from playing.
int Check()
{
    static_cast<void>(std::freopen("/dev/null", "w", stderr)); // what is logged is among the mistakes
    try {
        std::vector<std::string> mistakes, hints;
        const auto addHints = [&hints](const std::vector<std::string>& more) {
            hints.insert(hints.end(), more.begin(), more.end());
        };
        {
            // The block ends the settings and this engine before the journey below begins.
            eng::Engine engine({});
            const SettingsEnd end;
            mistakes = CheckData(engine);
            addHints(FindUntranslated());
            // Mistakes in the data leave out these searches and the journey too. Missing
            // translations are told in either case.
            if (mistakes.empty()) {
                addHints(FindPastLetters(eng::DateTime(eng::systemUtcTicks())));
                addHints(FindHints(SettingsManager::LoadSetting()));
                addHints(FindOutsideScreens(engine));
            }
        }
        if (mistakes.empty()) {
            FirstJourney journey = FirstJourney::Play();
            // Replaces nothing, since the list is empty whenever the journey is played.
            mistakes = std::move(journey.Mistakes);
            addHints(journey.Hints);
        }
        // The exit code is settled by the mistakes alone: no mistakes and three hints print three
        // lines and still succeed.
        const int result = Print(mistakes);
        Print(hints);
        return result;
    } catch (const std::exception& error) {
        // Goes to stdout, since stderr leads nowhere by now. One line is enough for Print to
        // return a failure.
        return Print({error.what()});
    }
}

// The key's variable names a file, whose text is read whole; the other three variables hold the
// values themselves. It's called only after the recipient has been checked.
LetterWriter OpenLetters()
{
    std::ifstream file(FromEnvironment("BASTIONFALL_INBOX_KEY"));
    return {FirebaseRestClient({.ServiceUri = FromEnvironment("BASTIONFALL_DATABASE"),
                .AccessToken = FromEnvironment("BASTIONFALL_TOKEN")}),
        FromEnvironment("BASTIONFALL_PROJECT"),
        InboxSigner::Read({std::istreambuf_iterator<char>(file), {}})};
}

/// `words`: "letter" TO TEXT ITEM COUNT... ["from" DAY] ["until" DAY], or "letter-back" TO NUMBER.
int SendLetter(const std::vector<std::string>& words)
{
    // Unlike the other engines here, this one gets the present time and a reach beyond the
    // machine, as the letter has to be sent.
    eng::Engine engine({.utcTicks = eng::systemUtcTicks(), .reach = eng::Reach::Everywhere});
    const SettingsEnd end;
    SettingsManager::LoadSetting();
    const std::string &to = words[1], &everybody = SettingsManager::Get<InboxSettings>()->GlobalInbox;
    // Checked before anything is sent: a bare cloud id without "uid:" is refused here.
    if (to != everybody && !to.starts_with("uid:"))
        throw eng::Error(eng::ErrorKind::Argument,
            "nobody reads letters to \"" + to + "\": write \"" + everybody
                + "\", or \"uid:\" and a player's cloud id");
    if (words[0] == "letter-back") {
        // The request is a task, which WaitFor sees through to its end, so the line below is
        // printed only if it didn't throw.
        WaitFor(engine, OpenLetters().Retire(to, ReadNumber(words[2])));
        std::printf("Letter %s is taken back. Players who have it keep it.\n", words[2].c_str());
        return EXIT_SUCCESS;
    }
    // Leaves out the command and the recipient: of "letter everybody Hello! Items/Currencies/Gems
    // 20" it gets the last three words. The time is passed in because the letter's days may be
    // counted from now.
    const eng::Json letter
        = MakeLetter({words.begin() + 2, words.end()}, eng::DateTime(eng::systemUtcTicks()));
    // The number comes from publishing and is the one that "letter-back" asks for.
    std::printf(
        "Letter %d is on its way.\n", static_cast<int>(WaitFor(engine, OpenLetters().Publish(to, letter))));
    return EXIT_SUCCESS;
}

int MakeLetterKey(const std::string& path)
{
    const InboxSigner signer = InboxSigner::Create();
    // Written before the public half is printed: if writing throws, no public key is given out for
    // a signer that wasn't kept.
    signer.Write(path);
    std::printf("\"InboxKey\": %s\n", eng::toJson(signer.PublicKey()).toText().c_str());
    return EXIT_SUCCESS;
}

// All words after the save are steps, and there may be none. Errors are caught here rather than in
// main, because main would print them to the silenced stderr.
int Play(const std::vector<std::string>& words)
{
    static_cast<void>(std::freopen("/dev/null", "w", stderr)); // the game logs thousands of lines
    const eng::DateTime today(eng::systemUtcTicks());
    try {
        std::fputs(PlayCampaign(words[1], {words.begin() + 2, words.end()}, today).c_str(), stdout);
        return EXIT_SUCCESS;
    } catch (const std::exception& error) {
        return Print({error.what()});
    }
}

} // namespace

int main(int count, char** arguments)
{
    const std::vector<std::string> words(arguments + 1, arguments + count);
    try {
        if (words.size() >= 2 && words[0] == "play")
            return Play(words);
        if (IsLiveDataCommand(words))
            return RunLiveDataCommand(words);
        // Five words are the least a letter needs: the command, recipient, text, one item and its
        // count. With fewer it falls through to Run and its help.
        if ((words.size() >= 5 && words[0] == "letter") || (words.size() == 3 && words[0] == "letter-back"))
            return SendLetter(words);
        if (words.size() == 2 && words[0] == "letter-key")
            return MakeLetterKey(words[1]);
        // Compares the whole list, so "check" with another word behind it isn't taken for this
        // command.
        if (words == std::vector<std::string>{"check"})
            return Check();
        // The order of these two matters: locals are destroyed last to first, so the settings are
        // unloaded while the engine still lives.
        const eng::Engine engine({});
        const SettingsEnd end;
        return Run(words);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return EXIT_FAILURE;
    }
}
