#pragma once

#include <optional>
#include <string>
#include <vector>

namespace Corvane {

class IContext;
struct MatchData;
struct UpgradeAdvice;

/// What a loser could have done otherwise, with what he had.
enum class Mistake {
    Crew, // left the weapon to it
    Aim, // at nobody
    Heroes, // took none, or too late
};
/// The worst first. Asked while the battle's figures stand.
std::vector<Mistake> FindMistakes(IContext& battle, const MatchData& match);
/// What a loser hears of them, or how to beat whoever broke the wall; then whatever else would have helped.
std::vector<std::string> GetLessons(IContext& battle, const MatchData& match);
/// What would help most next time. All that speaks of upgrades after a battle asks here.
std::optional<UpgradeAdvice> FindUpgrade(IContext& battle, const MatchData& match);

} // namespace Corvane
