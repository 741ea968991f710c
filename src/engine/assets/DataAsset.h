#pragma once

#include "engine/types/Described.h"

#include <string>

namespace eng {

/// A described object that has a JSON file of its own, which names its class in "$type": settings, above all.
class DataAsset {
    DESCRIBED(DataAsset)

public:
    DataAsset(const DataAsset&) = delete;
    DataAsset& operator=(const DataAsset&) = delete;
    virtual ~DataAsset() = default;

    const std::string& name() const { return m_name; } // at first the file's, without its ending
    void setName(std::string_view name) { m_name = name; }

protected:
    DataAsset() = default;

private:
    std::string m_name;
};

} // namespace eng
