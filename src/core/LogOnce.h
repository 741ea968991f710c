#pragma once

#include "engine/base/Log.h"

#include <utility>

namespace Corvane {

/// Writes its line into the log when it is first called, and never again: for stand-ins of services that
/// don't exist yet.
class LogOnce {
public:
    explicit LogOnce(const char* text)
        : m_Text(text)
    {
    }
    void operator()() const
    {
        if (!std::exchange(m_WasTold, true))
            eng::logInfo(m_Text);
    }

private:
    const char* m_Text;
    mutable bool m_WasTold = false;
};

} // namespace Corvane
