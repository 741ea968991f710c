#pragma once

#include "abilities/attributes/AttributeSettings.h"

#include <array>
#include <bitset>

namespace Corvane {

/// The values of some attributes, each found by the index of its settings. Battles ask for them thousands of
/// times a frame, so it is a plain array.
class AttributeSet {
public:
    static constexpr size_t MostAttributes = 192;
    static size_t TakeIndex(); // for the next attribute that is loaded; throws when there are too many
    static void ReturnIndex(); // once all are returned, they count from 0 again

    void Add(const AttributeSettings& attribute, double value)
    {
        m_Values[attribute.Index()] += value;
        m_Has.set(attribute.Index());
    }
    void Add(const AttributeSet& other);
    bool Has(const AttributeSettings& attribute) const { return m_Has[attribute.Index()]; }
    double Get(const AttributeSettings& attribute) const // 0 when absent
    {
        return m_Values[attribute.Index()];
    }
    double Get(const AttributeSettingId& id) const { return id.IsEmpty() ? 0 : Get(*id); }
    void Clear();

private:
    std::array<double, MostAttributes> m_Values{};
    std::bitset<MostAttributes> m_Has;
};

} // namespace Corvane
