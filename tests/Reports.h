/*
 * Puts its own log listener in place, gathers each text that isn't Info on a line of its own, and
 * restores the former listener at the end.
 */
#pragma once

#include "engine/base/Log.h"

/// Collects what is logged while it lives, without mere information.
class Reports {
public:
    Reports()
        : m_before(eng::setLogListener([this](eng::LogLevel level, const std::string& text) {
            if (level != eng::LogLevel::Info)
                m_text += text + "\n";
        }))
    {
    }
    // The listener holds this object's address, which a copy wouldn't have.
    Reports(const Reports&) = delete;
    Reports& operator=(const Reports&) = delete;
    ~Reports() { eng::setLogListener(m_before); }

    bool tell(std::string_view part) const { return m_text.find(part) != std::string::npos; }
    const std::string& text() const { return m_text; }

private:
    std::string m_text;
    eng::LogListener m_before;
};
