#pragma once

#include "core/Locatable.h"

#include <concepts>
#include <memory>
#include <vector>

namespace Corvane {

/// Records handed to the screen of a scenery, which takes them out by type: `Show(id,
/// {OkDialogData{"..."}})`.
class SceneryData {
public:
    SceneryData() = default;
    template <std::derived_from<Locatable>... T>
    SceneryData(T... records)
        : m_Records{std::make_shared<T>(std::move(records))...}
    {
    }

    void Add(std::shared_ptr<Locatable> record) { m_Records.push_back(std::move(record)); }
    bool IsEmpty() const { return m_Records.empty(); }
    const std::vector<std::shared_ptr<Locatable>>& Records() const { return m_Records; }
    bool operator==(const SceneryData&) const = default; // the same records, not equal ones

private:
    std::vector<std::shared_ptr<Locatable>> m_Records;
};

} // namespace Corvane
