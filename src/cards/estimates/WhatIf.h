#pragma once

#include "abilities/bonus/BonusAbilityAttributesProvider.h"

#include <list>

namespace Corvane {

/// Bonuses that nobody has: they count while this lives, so that one can ask what they would change.
class WhatIf {
public:
    explicit WhatIf(IContext& context);
    WhatIf(IContext& context, const AttributeProvider& bonus)
        : WhatIf(context)
    {
        Add(bonus);
    }
    WhatIf(const WhatIf&) = delete;
    ~WhatIf();

    void Add(const AttributeProvider& bonus); // nothing for one without a group
    void Add(const BasicAttributeProviderSetting& setting, int level, double times = 1); // below 0: lost
    void Take(const BonusAbilityAttributes& card); // in the present run

private:
    IContext& m_Context;
    std::list<AttributeProvider> m_Bonuses;
    BonusAbilityAttributesProvider m_Cards;
};

} // namespace Corvane
