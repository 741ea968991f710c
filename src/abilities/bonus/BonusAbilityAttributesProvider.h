#pragma once

#include "abilities/attributes/AttributeProvider.h"
#include "framework/IContext.h"

#include <unordered_map>

namespace Corvane {

class AttributeSystemService;
class BonusAbilityAttributes;

/// The bonuses of the cards that this run has taken, for the attribute service.
class BonusAbilityAttributesProvider {
public:
    void Initialize(IContext& context);
    void Add(const BonusAbilityAttributes& card, int upgradeTier);
    void Clear();

private:
    IContext* m_Context = nullptr;
    AttributeSystemService* m_AttributeSystemService = nullptr;
    std::unordered_map<eng::Guid, AttributeProvider> m_GroupAttributes; // by unit, group or attack
};

} // namespace Corvane
