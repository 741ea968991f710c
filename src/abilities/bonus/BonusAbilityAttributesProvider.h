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
    void Clear();

private:
    std::unordered_map<eng::Guid, AttributeProvider> m_GroupAttributes; // by unit, group or attack
};

} // namespace Corvane
