#pragma once

#include "abilities/attributes/AttributeUpgrades.h"
#include "abilities/attributes/ElementSetting.h"
#include "battle/BattleIds.h"
#include "battle/agents/projectiles/ProjectileSetup.h"
#include "settings/SettingsCollection.h"

#include <memory>

namespace Corvane {

class BaseAttackFeature;

/// An attack that a character gives the wall which he defends.
class AttackFeatureSetting : public SettingObject {
    DESCRIBED(AttackFeatureSetting, SettingObject)
public:
    FIELD(AttackActionSettingId, MainAttackAction);
    FIELD(ElementSettingId, ElementType); // whose cooldown counts
    FIELD(AttributeAgentSetting, AttributeData);
    FIELD(AttackOwner, OwnerType) = AttackOwner::Player;
    FIELD(AttributeUpgradeOverride, AttrUpgrades); // by the player's level

    virtual std::unique_ptr<BaseAttackFeature> ConstructAttackFeature() const = 0;
    virtual AttackActionSettingId GetSecondAttackAction() const { return {}; } // may be none
};

class AttackFeatureSettingCollection final : public SettingsCollection<AttackFeatureSetting> {
    DESCRIBED(AttackFeatureSettingCollection, SettingsCollection<AttackFeatureSetting>)
};

} // namespace Corvane
