#pragma once

#include "abilities/attributes/AttributeAgent.h"
#include "abilities/buffs/Buff.h"
#include "core/Lifecycle.h"

#include <memory>
#include <span>

namespace Corvane {

class AttributeSystemService;
class BuffAgent;

/// Makes the buffs of attacks, and rolls which of them stay on a target. Buffs are lent and given back, so
/// that a battle allocates none.
class BuffSystemService final : public IInitializeWithContext {
public:
    void Initialize(IContext& context) override;

    /// Adds one buff for each item. Give them back when the attack is over.
    void CreateAttackInfo(BuffAttackInfo& info, std::span<const BuffItem> items, AttributeAgent& owner,
        const AttributeGroupList& groups);
    /// Each buff has its own chance.
    void ApplyDamage(const BuffAttackInfo& info, BuffAgent& target, const AttackMetaData& attack);

    void ReturnBuffAction(BuffAttackInfo& info); // it is empty afterwards
    void ReturnBuff(Buff& buff);

private:
    Buff& TakeBuff();
    Buff& CreateBuff(const BuffItem& item, AttributeAgent& owner, const AttributeGroupList& groups);

    AttributeSystemService* m_AttributeSystemService = nullptr;
    std::vector<std::unique_ptr<Buff>> m_Buffs;
    std::vector<Buff*> m_FreeBuffs;
};

} // namespace Corvane
