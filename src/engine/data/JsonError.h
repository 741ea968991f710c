#pragma once

#include "engine/base/Error.h"

namespace eng {

/// A JSON value of the wrong kind. Readers that know the whole way to it tell the reason in their own words.
class JsonError final : public Error {
public:
    JsonError(int line, const std::string& reason)
        : Error(ErrorKind::InvalidData, (line > 0 ? "line " + std::to_string(line) + ": " : "") + reason)
        , m_reason(reason)
    {
    }
    const std::string& reason() const { return m_reason; }

private:
    std::string m_reason;
};

} // namespace eng
