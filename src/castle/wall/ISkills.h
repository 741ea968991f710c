#pragma once

#include "core/Locatable.h"
#include "engine/data/Guid.h"
#include "engine/objects/Callback.h"
#include "inventory/InventoryItemCreateData.h"

namespace Corvane {

/// A skill as players see it.
struct SkillLook {
    eng::AssetAddress Icon;
    std::string Name;
    std::string Now, Next; // what it does, and what it will do
    eng::AssetAddress ValueIcon;
    std::string Value; // the same in short: "+4%"
    int Level = 0;
    int UnlockLevel = 0; // of the wall or the castle
    bool IsUnlocked = false;
    ItemList Price; // of its next level; empty at the highest one
    bool CanPay = false;
    std::string Needs{}; // what has to be bought first; until then it can be read, and not raised
};

/// What the wall or the castle has learned. Both show it on the same pages.
class ISkills : public virtual Locatable {
public:
    virtual SkillLook GetLook(const eng::Guid& skill) const = 0;
    virtual bool Upgrade(const eng::Guid& skill) = 0; // false: nothing has changed
    eng::Notice<> Changed;
};

/// The skill whose page is opened.
struct SkillSelectionData final : Locatable {
    SkillSelectionData(ISkills& skills, const eng::Guid& skill)
        : Skills(&skills)
        , Skill(skill)
    {
    }
    ISkills* Skills;
    eng::Guid Skill;
};

} // namespace Corvane
