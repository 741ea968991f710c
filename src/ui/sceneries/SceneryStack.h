#pragma once

#include "framework/scenes/SceneIds.h"
#include "ui/UiIds.h"

#include <vector>

namespace Corvane {

/// A scenery that the player has come through.
struct SceneryStackObject {
    ScenerySettingId SceneryId;
    SceneSettingId CurrentSceneId; // whose screens show it
    bool IsReady = false; // its show has ended
    uint64_t Number = 0; // names this entry: a scenery may be there twice

    std::string ToString() const;
};

/// The way back, the top scenery last. Operations change it while they run.
class SceneryStack {
public:
    enum class At { Top, UnderTop };
    /// Answers the new entry's number. Throws when there is no top to put it under, or nothing below that.
    uint64_t Add(const ScenerySettingId& id, const SceneSettingId& sceneId, At at);
    void Remove(uint64_t number);
    void SetReady(uint64_t number);

    bool IsEmpty() const { return m_Entries.empty(); }
    size_t Count() const { return m_Entries.size(); }
    const std::vector<SceneryStackObject>& Entries() const { return m_Entries; }
    const SceneryStackObject* FromTop(size_t position) const; // none beyond the bottom
    ScenerySettingId TopId() const { return IsEmpty() ? ScenerySettingId() : m_Entries.back().SceneryId; }
    const SceneryStackObject* Find(const ScenerySettingId& id) const; // the topmost one
    size_t CountOf(const ScenerySettingId& id) const;

    /// Where a scenery's screen belongs among the screens of its scene, counted from the top: there one
    /// screen serves all entries of a scenery. -1 when none is left.
    int PositionInScene(const SceneryStackObject& entry) const;

    /// A scenery that is shown a third time doesn't make the way back longer: forgets its oldest visit and
    /// what came between that and the next one. Answers what was forgotten.
    std::vector<SceneryStackObject> ForgetOldVisits(const ScenerySettingId& shown);

private:
    std::vector<SceneryStackObject> m_Entries;
    uint64_t m_LastNumber = 0;
};

} // namespace Corvane
