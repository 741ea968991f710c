#pragma once

#include "settings/SettingsPayload.h"

#include <functional>
#include <map>
#include <set>

namespace Corvane {

/// Changes settings while they load, each just before it's initialised. A payload that can't be read is left
/// out whole, a member that doesn't fit by itself; every such problem is told.
class SettingsLoadPatcher {
public:
    /// By the collections' object ids ("Settings/Enemies setting/Classes"): texts in the order in which they
    /// are applied.
    using Payloads = std::map<std::string, std::vector<std::string>, std::less<>>;
    enum class Problem {
        Skipped, // it was meant for something that isn't there
        Broken
    };
    using Report = std::function<void(Problem, const std::string& text)>;

    static constexpr std::string_view Prefix = "Settings/";

    SettingsLoadPatcher(Payloads payloads, Report report)
        : m_Payloads(std::move(payloads))
        , m_Report(std::move(report))
    {
    }

    /// Collections have one of their own, and so has whatever lies beside them ("Audio"). The others stand in
    /// that of their collection.
    static bool HasPayload(const SettingObject& setting);

    void Patch(SettingObject& setting);
    void Finish(); // tells what no settings took
    int Patched() const { return m_Patched; }

private:
    void PatchCollection(const std::string& objectId, SettingObject& collection);
    void PatchChild(const std::string& collectionId, SettingObject& child);
    void AddItems(const std::string& objectId, std::vector<eng::Json> items);
    void Apply(const std::string& objectId, const eng::Json& item, SettingObject& setting);

    using Items = std::map<std::string, std::vector<eng::Json>, std::less<>>; // by the setting's id
    Payloads m_Payloads;
    Report m_Report;
    std::map<std::string, Items, std::less<>> m_Pending; // by the collection's object id
    int m_Patched = 0;
};

} // namespace Corvane
