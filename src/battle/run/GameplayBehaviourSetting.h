#pragma once

#include "abilities/bonus/BonusRollBehaviourSetting.h"
#include "ads/AdIds.h"
#include "battle/field/FieldLayout.h"

namespace Corvane {

class BaseState;

/// A kind of run: its phases, and where the player is during and after it.
class GameplayBehaviourSetting : public SettingObject {
    DESCRIBED(GameplayBehaviourSetting, SettingObject)
public:
    FIELD(Corvane::FieldType, FieldType) = Corvane::FieldType::Basic;
    FIELD(BonusRollBehaviourSettingId, BonusRollBehaviourId); // how cards are offered
    FIELD(BonusRollBehaviourSettingId, BossRollBehaviourId); // none: bosses leave no cards
    FIELD(ScenerySettingId, GameplaySceneryId); // the field with its screen
    FIELD(AdvertisementActionSettingId, GameplayWinInterstitialActionId); // before the result; may be empty
    FIELD(AdvertisementActionSettingId, GameplayLoseInterstitialActionId);
    FIELD(ScenerySettingId, ReviveSceneryId); // sells a second chance after the wall's fall; may be empty
    FIELD(ScenerySettingId, WinSceneryId); // without one the player goes back at once
    FIELD(ScenerySettingId, LoseSceneryId);
    FIELD(ScenerySettingId, OverrideLoseSceneryId); // instead, while the condition holds
    FIELD(std::shared_ptr<Condition>, OverrideLoseScreenCondition); // none: never

    /// In their order; a run begins with the first.
    virtual std::vector<std::unique_ptr<BaseState>> GetMatchStates() const = 0;
    const ScenerySettingId& GetLoseScreen(IContext& context) const;
};

class GameplayBehaviourSettingCollection final : public SettingsCollection<GameplayBehaviourSetting> {
    DESCRIBED(GameplayBehaviourSettingCollection, SettingsCollection<GameplayBehaviourSetting>)
};

/// The campaign.
class BasicGameplayBehaviourSetting final : public GameplayBehaviourSetting {
    DESCRIBED(BasicGameplayBehaviourSetting, GameplayBehaviourSetting)
public:
    std::vector<std::unique_ptr<BaseState>> GetMatchStates() const override;
};

} // namespace Corvane
