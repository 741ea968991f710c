#pragma once

#include "cloud/live/FirebaseCloudService.h"
#include "engine/data/Json.h"
#include "settings/SettingsManager.h"

#include <map>

namespace Corvane {

/// All settings of one version as live data sees them. It outlives their tree.
struct SettingsSnapshot {
    struct Entry {
        std::string Path, Collection; // the object id of the payload that it belongs to
        bool IsCollection = false;
        eng::Json Fields;
    };
    std::map<std::string, Entry> ById;

    static SettingsSnapshot Take(const SettingsManager& root);
};

/// What players would get.
struct SettingsChanges {
    std::vector<std::string> Lines; // "Enemies setting/Classes/Troll: AttributeData.Health 100 -> 120"
    std::vector<std::string> OnlyWithABuild; // settings that are new or gone: no payload can bring those
    std::map<std::string, std::string> Payloads; // by object ids

    static SettingsChanges Between(const SettingsSnapshot& released, const SettingsSnapshot& now);
};

/// Uploads them as a new changelist, and answers its number. Nobody gets it before it's released.
eng::Task<int> PublishSettings(FirebaseCloudService cloud, SettingsChanges changes, ChangelistNote note);

} // namespace Corvane
