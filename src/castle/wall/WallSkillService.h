#pragma once

#include "abilities/attributes/IAttributeSource.h"
#include "battle/run/BetweenRuns.h"
#include "castle/wall/ISkills.h"
#include "castle/wall/WallSkinSetting.h"

namespace Corvane {

class WallCommonSetting;
class WallData;

/// What the player's wall has learned. A wall brings the skills that belong to it, from their levels on.
class WallSkillService final : public ISkills, public IAttributeSource, public BetweenRuns {
public:
    void OnStart(IContext& context) override;

    std::vector<WallSkillSettingId> GetAllSkills() const;
    int GetSkillLevel(const WallSkillSettingId& skill) const; // from 1
    SkillLook GetLook(const eng::Guid& skill) const override;
    bool Upgrade(const eng::Guid& skill) override;
    bool AreSkillsUnlocked() const;

    ItemAttributes GetAttributes(const WallSkinSettingsId& skin, int wallLevel) const; // of the wall itself
    std::vector<BasicAttributeProviderSetting> GetGroupAttributes(
        const WallSkinSettingsId& skin, int wallLevel) const; // of those who stand on it
    std::vector<WallAttackSetup> GetAttacks(const WallSkinSettingsId& skin, int wallLevel) const;

private:
    std::string DescribeMissingWall(const WallSkillSettingId& skill) const; // empty: the player has one
    void AddAttributes(IRegisterGroupAttributes& player) const override;
    void UpdateBetweenRuns() override;
    template <class Call>
    void ForEachActiveSkill(const WallSkinSettingsId& skin, int wallLevel, Call&& call) const;

    const WallCommonSetting* m_Common = nullptr;
    const WallSkillSettingCollection* m_Skills = nullptr;
    WallData* m_WallData = nullptr;
};

} // namespace Corvane
