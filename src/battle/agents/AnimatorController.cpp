/*
 * Turns animation settings into parameter writes on an animator. Play lets the class of a setting
 * decide whether a trigger, bool, float or int is written, while the other controller methods
 * write speeds and the walk offset or take a trigger back. A controller without an animator does
 * nothing.
 */
#include "battle/agents/AnimatorController.h"

#include "battle/agents/AnimationSetting.h"
#include "engine/data/Random.h"

namespace Corvane {

// With 0 or 1 variants the variant is 0 and no random number is drawn.
ValueHolder ValueHolder::RandomVariant(int variants, int element)
{
    return {variants > 1 ? eng::visualRandom().range(0, variants) : 0, element};
}

void AnimatorController::Play(
    const AnimationSettingId& animation, const ValueHolder& values, IfPlaying ifPlaying)
{
    if (!m_Animator || !animation.IsValid(Report::Silent))
        return;
    const AnimationSetting& setting = *animation.GetSettings();
    // A setting that names no clip can't be recognised as playing, so it is played again even with
    // Leave.
    if (ifPlaying == IfPlaying::Leave && !setting.CheckClipIsPlaying.empty()
        && m_Animator->stateName() == setting.CheckClipIsPlaying)
        return;
    if (const auto* trigger = eng::as<const AnimationTriggerSetting>(&setting)) {
        // Both numbers are written before the trigger is set, so that they are in place when it
        // takes effect.
        if (trigger->VariantParameter.IsValid(Report::Silent))
            m_Animator->setInt(trigger->VariantParameter->ParameterNameId(), values.Variant);
        if (trigger->ElementParameter.IsValid(Report::Silent))
            m_Animator->setInt(trigger->ElementParameter->ParameterNameId(), values.Element);
        m_Animator->setTrigger(trigger->ParameterNameId());
    } else if (eng::is<AnimationBoolSetting>(&setting)) {
        // Here the value comes from the caller, and the default ValueHolder switches the bool off;
        // floats and ints take theirs from the setting.
        m_Animator->setBool(setting.ParameterNameId(), values.BoolValue);
    } else if (const auto* fraction = eng::as<const AnimationFloatSetting>(&setting)) {
        m_Animator->setFloat(setting.ParameterNameId(), fraction->Value);
    } else if (const auto* number = eng::as<const AnimationIntSetting>(&setting)) {
        m_Animator->setInt(setting.ParameterNameId(), number->Value);
    }
}

void AnimatorController::ResetTrigger(const AnimationSettingId& animation)
{
    if (m_Animator && animation.IsValid(Report::Silent)
        && eng::is<AnimationTriggerSetting>(animation.GetSettings()))
        m_Animator->resetTrigger(animation->ParameterNameId());
}

void AnimatorController::SetBaseSpeed(EnemyAnimatorSpeedMultiplier kind, float speed)
{
    // Indexed by the enum, so both must keep the same order: Attack is 3 and finds
    // AttackSpeedMultiplier.
    static constexpr eng::AnimatorId Parameters[] = {eng::animatorId("IdleSpeedMultiplier"),
        eng::animatorId("WalkSpeedMultiplier"), eng::animatorId("ChargeSpeedMultiplier"),
        eng::animatorId("AttackSpeedMultiplier"), eng::animatorId("DeathSpeedMultiplier")};
    if (m_Animator)
        m_Animator->setFloat(Parameters[static_cast<size_t>(kind)], speed);
}

void AnimatorController::SetWalkOffset(float share)
{
    if (m_Animator)
        m_Animator->setFloat(eng::animatorId("WalkOffset"), share);
}

void AnimatorController::SetSpeedMultiplier(float multiplier)
{
    if (m_Animator)
        m_Animator->setSpeed(multiplier);
}

} // namespace Corvane
