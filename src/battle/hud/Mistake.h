#pragma once

namespace Corvane {

class IContext;
struct MatchData;

/// What a loser could have done otherwise, with what he had.
enum class Mistake {
    None, // that stands out
    Crew, // left the weapon to it
    Aim, // at nobody
    Heroes, // took none, or too late
};
Mistake FindMistake(IContext& battle, const MatchData& match); // while its figures stand

} // namespace Corvane
