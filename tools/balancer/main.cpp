#include "castle/campaign/CastleSetting.h"
#include "designer/BalanceReport.h"
#include "engine/app/Engine.h"
#include "settings/SettingsManager.h"

#include <cstdio>
#include <cstdlib>
#include <optional>

using namespace Corvane;

namespace {

constexpr const char* Help = R"(tools/balance [STAGE] [--players N] [--hard] [--without-upgrades]
  Simulated players go through the campaign up to that stage, or all of it: the weapon aims by itself, chance
  picks the cards, all rewards go into upgrades. Who loses tries again, five times at most.
  --players N         how many; 100 unless told
  --hard              then they do it again, at the hard difficulty
  --without-upgrades  they keep what they win
)";

struct Wish {
    CareerRules Rules;
    int Players = 100;
};

std::optional<Wish> Read(const std::vector<std::string>& words)
{
    Wish wish;
    for (size_t i = 0; i < words.size(); ++i) {
        if (words[i] == "--without-upgrades")
            wish.Rules.SpendsRewards = false;
        else if (words[i] == "--hard")
            wish.Rules.PlaysHard = true;
        else if (words[i] == "--players" && i + 1 < words.size())
            wish.Players = std::atoi(words[++i].c_str());
        else if (wish.Rules.LastStage = std::atoi(words[i].c_str()); wish.Rules.LastStage < 1)
            return {};
    }
    return wish.Players > 0 ? std::optional(wish) : std::nullopt;
}

std::vector<std::string> StageNames()
{
    const eng::Engine engine({});
    SettingsManager::LoadSetting();
    std::vector<std::string> names;
    for (const StageSettingId& stage : SettingsManager::Get<CastleSettingCollection>()->MainCastleId->Stages)
        names.push_back(stage->GetName());
    SettingsManager::Unload();
    return names;
}

} // namespace

int main(int count, char** words)
{
    const std::optional<Wish> wish = Read({words + 1, words + count});
    if (!wish) {
        std::fputs(Help, stderr);
        return EXIT_FAILURE;
    }
    try {
        const std::vector<CareerBattle> battles = PlayCareers(wish->Rules, wish->Players);
        std::fputs(DescribeBalance(battles, StageNames()).c_str(), stdout);
        return EXIT_SUCCESS;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return EXIT_FAILURE;
    }
}
