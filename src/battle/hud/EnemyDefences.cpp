#include "battle/hud/EnemyDefences.h"

#include "abilities/attributes/BonusAttributeSetting.h"
#include "battle/agents/enemies/BaseEnemySetting.h"

namespace Corvane {

std::string DescribeDefences(
    const BaseEnemySetting& enemy, const char* between, const std::optional<DefenceColours>& others)
{
    struct Defence {
        const AttributeSettings* Attribute;
        double Power;
        int Order() const { return Attribute->SortOrder; }
    };
    std::vector<Defence> defences;
    for (const ItemAttribute& item : enemy.AttributeData.Attributes) {
        const auto* defence = eng::as<const DefenseEffectAttributeSetting>(item.Sid.GetSettings());
        const double power = defence ? defence->GeneratePower(1, item.V) : 0;
        if (std::abs(power) > 0) // false for what is no number, too
            defences.insert(std::ranges::upper_bound(defences, defence->SortOrder, {}, &Defence::Order),
                {defence, power});
    }
    std::string text;
    for (const auto& [attribute, power] : defences) {
        const eng::Colour colour = !others ? attribute->GetColor(power)
            : power < 0                    ? others->Hurts
                                           : others->Protects;
        text += (text.empty() ? "" : between) + ("<color=" + colour.toText() + ">")
            + attribute->GetDescription(power, 1) + "</color>";
    }
    return text;
}

} // namespace Corvane
