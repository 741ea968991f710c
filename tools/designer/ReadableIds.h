#pragma once

#include "engine/data/Json.h"

#include <map>

namespace Corvane {

/// Writes settings as people do: other settings by their paths, entries of their lists as "Path#Name".
class ReadableIds {
public:
    /// `fields`: the object as JSON.
    void Add(const std::string& id, const std::string& path, const eng::Json& fields);
    /// An id as it is when nobody knows it.
    std::string operator()(const std::string& id) const;
    eng::Json In(eng::Json json) const;

private:
    void AddRecords(const std::string& path, const eng::Json& json);
    std::map<std::string, std::string, std::less<>> m_Paths;
};

} // namespace Corvane
