#include "battle/GameplayCommonSetting.h"

#include "abilities/attributes/ElementSetting.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "engine/base/Log.h"
#include "settings/CheckedClass.h"
#include "settings/SettingsManager.h"

namespace Corvane {

namespace {

/// So that templates can name them.
const bool LayersNamed = [] {
    std::vector<std::string> names(32);
    for (const BattleLayer layer :
        {BattleLayer::Enemies, BattleLayer::Flammable, BattleLayer::Defence, BattleLayer::Environment})
        names[static_cast<size_t>(layer)] = eng::nameOf(layer);
    eng::setLayerNames(std::move(names));
    return true;
}();

const CheckedClass<GameplayCommonSetting> Checked([](const GameplayCommonSetting& common) {
    Mistakes mistakes;
    const auto* elements = SettingsManager::Get<ElementSettingCollection>();
    for (const ElementSettingId& element :
        elements ? elements->GetAllSettingIds() : std::vector<ElementSettingId>()) {
        const auto isOf = [&](const AttrPerElement& each) { return each.Element == element; };
        if (std::ranges::none_of(common.CooldownPerElement, isOf))
            mistakes.push_back("has no CooldownPerElement for " + element->GetPath());
        if (std::ranges::none_of(common.AttackPerElement, isOf))
            mistakes.push_back("has no AttackPerElement for " + element->GetPath());
    }
    return mistakes;
});

} // namespace

const AttributeSettingId& GameplayCommonSetting::GetCooldownAttrByElement(
    const ElementSettingId& element) const
{
    if (element.IsEmpty())
        return CooldownAttributeId;
    for (const AttrPerElement& each : CooldownPerElement)
        if (each.Element == element)
            return each.Attr;
    eng::logError("Element " + element.ToString()
        + " does not have cooldown attribute defined! Using default CooldownAttributeId.");
    return CooldownAttributeId;
}

AttributeSettingId GameplayCommonSetting::GetAttackAttrByElement(const ElementSettingId& element) const
{
    if (element.IsEmpty())
        return {};
    for (const AttrPerElement& each : AttackPerElement)
        if (each.Element == element)
            return each.Attr;
    eng::logError("Element " + element.ToString() + " does not have attack attribute defined!");
    return {};
}

ElementSettingId GameplayCommonSetting::GetElementByAttackAttrId(const eng::Guid& attribute) const
{
    for (const AttrPerElement& each : AttackPerElement)
        if (each.Attr.GetGuid() == attribute)
            return each.Element;
    return {};
}

const AttackActionSetupAttributes& GameplayCommonSetting::GetActionAttributes(
    const AttackActionSettingId& attack) const
{
    const auto* setting = attack.IsEmpty()
        ? nullptr
        : dynamic_cast<const ProjectileAttackActionSetting*>(attack.GetSettings());
    return setting && setting->m_HasAttributesOverride ? setting->Attributes : ActionAttributes;
}

} // namespace Corvane
