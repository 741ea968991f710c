#pragma once

#include "abilities/attributes/IAttributeSource.h"
#include "castle/CastleIds.h"
#include "castle/wall/ISkills.h"
#include "core/Lifecycle.h"
#include "framework/UsesContext.h"

namespace Corvane {

class CastleSkillSettingCollection;
class WallData;

/// What the castle teaches the player's side, level by level and without an end.
class CastleSkillService final : public ISkills,
                                 public IAttributeSource,
                                 public IStarteableWithContext,
                                 public UsesContext {
public:
    void OnStart(IContext& context) override;

    std::vector<CastleSkillSettingId> GetAllSkills() const;
    SkillLook GetLook(const eng::Guid& skill) const override;
    bool Upgrade(const eng::Guid& skill) override;
    void Unlock(int castleLevel); // those that this level opens; for good
    bool AreSkillsUnlocked() const;

private:
    void AddAttributes(IRegisterGroupAttributes& player) const override;

    const CastleSkillSettingCollection* m_Skills = nullptr;
    WallData* m_CastleData = nullptr;
};

} // namespace Corvane
