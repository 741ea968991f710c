#pragma once

#include "abilities/attributes/AttributeProvider.h"
#include "framework/UsesContext.h"

#include <unordered_map>

namespace Corvane {

class BonusAbilityAttributes;

/// The bonuses of the cards that this run has taken, for the attribute service.
class BonusAbilityAttributesProvider : public UsesContext {
public:
    void Add(const BonusAbilityAttributes& card, int upgradeTier);
    /// Once others give the same groups something else: reductions take their share of that as well.
    void Update();
    void Clear();

private:
    struct Bonus {
        eng::Guid Group; // a unit, a group or an attack
        const AttributeSettings* Attribute;
        double Power; // as the card says
    };
    void AddBonus(const Bonus& bonus);

    std::vector<Bonus> m_Bonuses;
    std::unordered_map<eng::Guid, AttributeProvider> m_GroupAttributes;
};

} // namespace Corvane
