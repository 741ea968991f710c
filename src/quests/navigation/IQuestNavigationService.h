#pragma once

#include "engine/data/Guid.h"
#include "engine/objects/Object.h"
#include "quests/system/QuestIds.h"

namespace Corvane {

/// Points at what the player should press next, until the next press.
class INavigationPointer {
public:
    virtual void PointAt(const eng::Object& target) = 0;
    virtual void HidePointer() = 0;

protected:
    ~INavigationPointer() = default;
};

/// Leads the player to where a quest can be done, or something can be earned.
class IQuestNavigationService : public virtual Locatable {
public:
    virtual bool CanNavigate(const QuestNavigationSettingId& way) const = 0;
    /// In place of where it led before. The thing is what it's all about, such as a stage; may be none.
    virtual void Navigate(const QuestNavigationSettingId& way, const eng::Guid& thing = {}) = 0;
    void Navigate(const QuestSettings& quest);

    // Each scene has its own pointer; the one that came last is used.
    virtual void RegisterPointer(INavigationPointer& pointer) = 0;
    virtual void UnregisterPointer(INavigationPointer& pointer) = 0;
};

} // namespace Corvane
