#pragma once

#include "cloud/live/FirebaseCloudService.h"
#include "designer/Declarations.h"
#include "designer/ReadableIds.h"
#include "engine/render/Palette.h"
#include "settings/SettingsPayload.h"

#include <set>

namespace Corvane {

class SettingObject;

/// All settings of one version of the game as live data finds them on players' devices. It outlives their
/// tree.
struct SettingsSnapshot {
    struct Entry {
        std::string Path, Class;
        std::string ObjectId; // of the payload that it belongs to
        bool IsCollection = false;
        eng::Json Fields;
        std::map<std::string, std::string> Names; // settings, texts, assets and hues, by their members
    };
    std::map<std::string, Entry> ById;
    std::map<std::string, std::vector<std::string>> Children; // ids in their order, by the parent's path
    std::set<std::string> TextsAndAssets;
    eng::Colours Palette;
    ReadableIds Ids;
    Declarations Code; // unknown until somebody sets it
    std::string Version; // of the game: "1.2.0"
    std::vector<std::string> Mistakes;

    /// Reads a folder of assets, with an engine of its own. Each object is taken before it's initialised:
    /// what the game makes of its settings afterwards is no change of theirs.
    static SettingsSnapshot Load(const std::string& assets);

private:
    void Add(SettingObject& setting);
};

/// What a changelist says, by object ids.
using PayloadsById = std::map<std::string, SettingsPayload>;
eng::Task<PayloadsById> FetchPayloads(FirebaseCloudService cloud, int changelist); // 0: none

/// What an experiment lies on, and what it holds on to though everybody has it, too.
struct ExperimentGround {
    PayloadsById Everybody;
    KeptPaths Kept;
};
/// From texts like "Items/Gems/Pearl: Price.Low". Throws for what isn't there.
KeptPaths FindKeptPaths(const SettingsSnapshot& settings, const std::vector<std::string>& values);

/// What players would get.
struct SettingsChanges {
    std::vector<std::string> Lines; // "Enemies setting/Classes/Troll: AttributeData.Health 100 -> 120"
    /// What no payload can bring to their version, each with its reason. Half of a change may be worse than
    /// none: with any of these nothing is published.
    std::vector<std::string> OnlyWithAVersion;
    /// Lists that the experiment and everybody have changed: they travel whole, so it holds both changes.
    std::vector<std::string> SharedLists;
    std::map<std::string, std::string> Payloads; // by object ids

    /// `ground`: of an experiment; for everybody it's empty.
    static SettingsChanges Between(
        const SettingsSnapshot& released, const SettingsSnapshot& now, const ExperimentGround& ground = {});
};

/// What is different for the players of `released` when they get one changelist after the other, and how many
/// settings stay.
struct ChangelistComparison {
    std::vector<std::string> Lines;
    int SameCount = 0;
};
ChangelistComparison CompareChangelists(
    const SettingsSnapshot& released, const PayloadsById& before, const PayloadsById& now);

/// Uploads them as a new changelist, and answers its number. Nobody gets it before it's released. Throws when
/// a new version is needed.
eng::Task<int> PublishSettings(FirebaseCloudService cloud, SettingsChanges changes, ChangelistNote note);

} // namespace Corvane
