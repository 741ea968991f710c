#pragma once

#include "battle/BattleIds.h"
#include "engine/motion/AnimatorPlan.h"
#include "settings/SettingsCollection.h"

namespace Corvane {

/// A parameter of the animators, so that designers choose animations by id.
class AnimationSetting : public SettingObject {
    DESCRIBED(AnimationSetting, SettingObject)
public:
    FIELD(std::string, ParameterName);
    FIELD(std::string, CheckClipIsPlaying); // the state in which the animation plays already

    eng::AnimatorId ParameterNameId() const { return m_ParameterNameId; }
    void Initialize() override { m_ParameterNameId = eng::animatorId(ParameterName); }

private:
    eng::AnimatorId m_ParameterNameId = 0;
};

class AnimationTriggerSetting final : public AnimationSetting {
    DESCRIBED(AnimationTriggerSetting, AnimationSetting)
public:
    FIELD(AnimationSettingId, VariantParameter); // whole numbers that are set before it fires; may be none
    FIELD(AnimationSettingId, ElementParameter);
};

class AnimationBoolSetting final : public AnimationSetting {
    DESCRIBED(AnimationBoolSetting, AnimationSetting)
};

class AnimationFloatSetting final : public AnimationSetting {
    DESCRIBED(AnimationFloatSetting, AnimationSetting)
public:
    FIELD(float, Value) = 0;
};

class AnimationIntSetting final : public AnimationSetting {
    DESCRIBED(AnimationIntSetting, AnimationSetting)
public:
    FIELD(int, Value) = 0;
};

class AnimationSettingCollection final : public SettingsCollection<AnimationSetting> {
    DESCRIBED(AnimationSettingCollection, SettingsCollection<AnimationSetting>)
};

} // namespace Corvane
