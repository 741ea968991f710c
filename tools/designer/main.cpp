#include "cards/CardIds.h"
#include "castle/campaign/CastleSetting.h"
#include "designer/CampaignPlay.h"
#include "designer/ConditionTable.h"
#include "designer/SettingsAuthor.h"
#include "designer/StageReport.h"
#include "engine/app/Engine.h"
#include "settings/SettingsCheck.h"

#include <cstdio>

using namespace Corvane;

namespace {

constexpr const char* Help
    = R"(tools/settings create PATH CLASS   a new file with its parent's entry: Items/Gems/Pearl GemSetting
tools/settings explain PATH        all its members, and where each has its value from
tools/settings references PATH     who refers to it
tools/settings check               mistakes in all files
tools/settings conditions          all that settings can ask for, each with an example
tools/settings stage [NUMBER]      what players meet there, or in every stage of the main castle
tools/settings play SAVE STEP...   the campaign on a save of its own: "win 1 70" "open 1" "hard 1" "lose 2 40"
                                   "roll 100000 Stage Drops"
)";

int Print(const std::vector<std::string>& lines)
{
    for (const std::string& line : lines)
        std::puts(line.c_str());
    return lines.empty() ? EXIT_SUCCESS : EXIT_FAILURE;
}

int PrintStages(int number)
{
    const CastleSetting& castle
        = *SettingsManager::Get<CastleSettingCollection>()->MainCastleId.GetSettings();
    for (int i = 1; i <= static_cast<int>(castle.Stages.size()); ++i)
        if (number == 0 || number == i)
            std::puts(DescribeStage(castle, i).c_str());
    return EXIT_SUCCESS;
}

int Run(const std::vector<std::string>& words)
{
    const std::string command = words.empty() ? "" : words[0];
    if (command == "create" && words.size() == 3) {
        eng::DataFolder assets(eng::assetFiles().path());
        std::fputs(CreateSettings(assets, words[1], words[2]).c_str(), stdout);
        return Print(CheckSettings(SettingsManager::LoadSetting()));
    }
    if (command == "explain" && words.size() == 2) {
        std::fputs(Explain(SettingsManager::LoadSetting(), words[1]).c_str(), stdout);
        return EXIT_SUCCESS;
    }
    if (command == "references" && words.size() == 2) {
        Print(ReferencesTo(SettingsManager::LoadSetting(), words[1]));
        return EXIT_SUCCESS;
    }
    if (command == "check" && words.size() == 1)
        return Print(CheckSettings(SettingsManager::LoadSetting()));
    if (command == "conditions" && words.size() == 1) {
        std::fputs(DescribeConditions().c_str(), stdout);
        return EXIT_SUCCESS;
    }
    if (command == "stage" && words.size() <= 2) {
        SettingsManager::LoadSetting();
        return PrintStages(words.size() == 2 ? std::stoi(words[1]) : 0);
    }
    std::fputs(Help, stderr);
    return EXIT_FAILURE;
}

int Play(const std::vector<std::string>& words)
{
    std::fputs(PlayCampaign(words[1], {words.begin() + 2, words.end()}).c_str(), stdout);
    return EXIT_SUCCESS;
}

} // namespace

int main(int count, char** arguments)
{
    const std::vector<std::string> words(arguments + 1, arguments + count);
    try {
        if (words.size() >= 2 && words[0] == "play")
            return Play(words);
        const eng::Engine engine({});
        const int code = Run(words);
        SettingsManager::Unload();
        return code;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return EXIT_FAILURE;
    }
}
