#pragma once

#include "abilities/attributes/ItemAttribute.h"

namespace Corvane {

/// Collects what makes the player's side stronger.
class IRegisterGroupAttributes {
public:
    /// `level`: of whatever has the attributes; some grow with it. Without a group nothing happens.
    virtual void RegisterGroupAttributes(
        const AttributeGroupId& group, const ItemAttributes& attributes, int level)
        = 0;
    void RegisterGroupAttributes(const BasicAttributeProviderSetting& setting, int level)
    {
        RegisterGroupAttributes(setting.AttributeGroupId, setting.Attributes, level);
    }

protected:
    ~IRegisterGroupAttributes() = default;
};

/// For services whose things strengthen the player's side outside of runs: gear, a castle's skin, blessings.
/// They are asked before every run, and whenever somebody has the player's power computed again.
class IAttributeSource : public virtual Locatable {
public:
    virtual void AddAttributes(IRegisterGroupAttributes& player) const = 0;
};

} // namespace Corvane
