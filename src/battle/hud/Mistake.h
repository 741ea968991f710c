#pragma once

#include <string>
#include <vector>

namespace Corvane {

class IContext;
struct MatchData;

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

} // namespace Corvane
