#pragma once

#include "abilities/attributes/AttributeAttackInfo.h"
#include "abilities/attributes/AttributeProvider.h"
#include "core/Lifecycle.h"

#include <unordered_map>

namespace Corvane {

class AttributeCommonSetting;

/// Computes what attributes are worth, and turns attacks into damage. A battle allocates nothing here: attack
/// infos are lent and given back.
class AttributeSystemService final : public IStarteableWithContext {
public:
    void OnStart(IContext& context) override;
    ResourceGroupId GetHeathResourceId() const;

    void RegisterProvider(const AttributeProvider& provider);
    void UnRegisterProvider(const AttributeProvider& provider);

    /// The value with all effects of its owner and of the groups; every effect acts on the same base.
    double GetAttributePower(const AttributeSettings& attribute, const AttributeAgent& agent) const;
    double GetAttributePower(const AttributeSettings& attribute, double baseValue,
        const AttributeSet& attributes, const AttributeGroupList& groups) const;
    /// From the groups alone; here each group's effects act on the result of the one before.
    double GetGroupsAttributePower(
        const AttributeSettings& attribute, const AttributeGroupList& groups) const;

    /// Into a record of the caller's own.
    void FillAttackInfo(AttributeAttackInfo& info, AttributeAgent& owner, const AttackItem& item,
        const AttributeGroupList& groups, float damageMultiplier = 1) const;
    /// The same, lent. Give it back when the attack is over.
    AttributeAttackInfo& CreateAttackInfo(AttributeAgent& owner, const AttackItem& item,
        const AttributeGroupList& groups, float damageMultiplier = 1);
    AttributeAttackInfo& DuplicateAttackInfo(const AttributeAttackInfo& copy);
    void ReturnAttackInfo(AttributeAttackInfo& info);

    void ApplyDamage(AttributeAttackInfo& info, AttributeAgent& target) const;
    /// What the attack would do, critical hits aside: a negative number for damage.
    double GetDamagePower(const AttributeAttackInfo& info, const AttributeAgent& target) const;
    /// Rolls a chance of the defender, such as dodging, against an attack.
    bool ChanceOfDefendingAttr(const AttributeSettings& chance, const AttributeAgent& defender,
        const AttributeAttackInfo& info) const;

private:
    enum class Criticals { Roll, None };
    AttributeAttackInfo& TakeInfo();
    double GroupEffects(const AttributeSettings& attribute, const AttributeGroupId& group, double baseValue,
        double share) const;
    static ResourceDamage Compute(const AttributeAttackInfo& info, const AttributeAttackInfo::Attack& attack,
        const AttributeAgent& defender, Criticals criticals);

    const AttributeCommonSetting* m_AttributeCommonSetting = nullptr;
    std::unordered_map<AttributeGroupId, std::vector<const AttributeProvider*>> m_Providers;
    std::vector<std::unique_ptr<AttributeAttackInfo>> m_AttackInfos;
    std::vector<AttributeAttackInfo*> m_FreeInfos;
};

} // namespace Corvane
