#pragma once

#include "cards/IUpgradeAdvisor.h"

namespace Corvane {

class IContext;
struct MatchData;

/// What a loser could have done otherwise, with what he had.
enum class Mistake {
    Crew, // left the weapon to it
    Aim, // at nobody
    Heroes, // took none, or too late
};
/// His coins would have paid for many upgrades.
bool HasSavings(const std::optional<UpgradeAdvice>& advice);
/// The worst first. Asked while the battle's figures stand.
std::vector<Mistake> FindMistakes(IContext& battle, const MatchData& match);

} // namespace Corvane
