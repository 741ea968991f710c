#pragma once

#include <functional>
#include <string>
#include <vector>

// Live data: settings that the makers have changed since this version of the game was built. They are
// published as numbered changelists. One is released for everybody, others lie over it for those who take
// part in an experiment.
namespace Corvane {

/// Tells of what players have to do without. Makers see how much it was.
using WarnMakers = std::function<void(const std::string& problem)>;

/// One object of a changelist.
struct DataNode {
    std::string FullId; // "Settings/Enemies setting/Classes"
    std::string Hash; // SHA-1 of its payload: 40 lower-case digits
    bool operator==(const DataNode&) const = default;
};

/// Whom a changelist is for: everybody, or one variant of an experiment.
struct LayerId {
    static constexpr std::string_view Control = "control"; // the variant that changes nothing

    std::string Experiment{}, Variant{}; // both empty for everybody
    int Changelist = 0; // 0: none is released, or the variant has none

    bool IsBase() const { return Experiment.empty(); }
    bool IsControl() const { return Variant == Control; }
    std::string Key() const { return IsBase() ? "base" : Experiment + "/" + Variant; }
    bool operator==(const LayerId&) const = default;
};

struct DataLayer {
    LayerId Id;
    std::vector<DataNode> Nodes;
    bool IsWhole = true; // else some of its objects are missing on this device
};

/// The base first, then the experiments by their precedence.
using DataLayers = std::vector<DataLayer>;

/// An experiment as its makers have set it up.
struct ExperimentInfo {
    std::string Key;
    bool Disabled = false;
    int Priority = 0; // higher ones come first, and win
    std::string MinAppVersion{}, MaxAppVersion{}; // empty: no limit
    std::vector<std::pair<std::string, int>> VariantChangelists{};

    int ChangelistOf(std::string_view variant) const; // 0: none
};

/// Throws for anything but a registry; what is no experiment is left out.
std::vector<ExperimentInfo> ParseExperiments(std::string_view json);

/// -1, 0 or 1. With `prefix` only as many numbers count as `b` has: 1.2.7 is then no later than 1.2.
int CompareAppVersions(std::string_view a, std::string_view b, bool prefix = false);
bool IsAppVersionInRange(std::string_view version, std::string_view min, std::string_view max);

} // namespace Corvane
