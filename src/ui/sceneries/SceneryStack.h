#pragma once

#include "framework/scenes/SceneIds.h"
#include "ui/screens/OpenScreen.h"

namespace Corvane {

/// A scenery that the player has come through.
struct SceneryStackObject {
    ScenerySettingId SceneryId;
    SceneSettingId CurrentSceneId; // whose screens show it
    ScreenSettingID ScreenId;
    SceneryData Data; // that it was opened with
    bool IsReady = false; // its show has ended
    SceneryVisit Visit{}; // names this entry: a scenery may be there twice
    int Copy = 0; // of the screen

    std::string ToString() const;
};

/// The way back, the top scenery last. Operations change it while they run.
class SceneryStack {
public:
    enum class At { Top, UnderTop };
    /// Answers the entry with its visit. Throws when there is no top to put it under, or nothing below that.
    SceneryStackObject Add(SceneryStackObject entry, At at);
    void Remove(const SceneryVisit& visit);
    void SetReady(const SceneryVisit& visit);
    /// What comes back is set up anew with the data, if there is any.
    void HandToTop(const SceneryData& data);

    bool IsEmpty() const { return m_Entries.empty(); }
    size_t Count() const { return m_Entries.size(); }
    const std::vector<SceneryStackObject>& Entries() const { return m_Entries; }
    void GoBackTo(std::vector<SceneryStackObject> entries) { m_Entries = std::move(entries); }
    const SceneryStackObject* FromTop(size_t position) const; // none beyond the bottom
    ScenerySettingId TopId() const { return IsEmpty() ? ScenerySettingId() : m_Entries.back().SceneryId; }
    const SceneryStackObject* Find(const ScenerySettingId& id) const; // the topmost one
    size_t CountOf(const ScenerySettingId& id) const;

    /// The screens that should be open in a scene, the top one last. There one copy serves all visits without
    /// data.
    std::vector<OpenScreen> ScreensOf(const SceneSettingId& sceneId) const;

    /// Who goes in circles has no longer way back for it: when a scenery is shown a third time, forgets its
    /// oldest visit and what came between that and the next one.
    void ForgetOldVisits(const ScenerySettingId& shown);

private:
    int GetFreeCopy(const SceneryStackObject& entry) const;

    std::vector<SceneryStackObject> m_Entries;
};

} // namespace Corvane
