#pragma once

#include <exception>
#include <stdexcept>
#include <string>
#include <vector>

namespace eng {

enum class ErrorKind {
    Cancelled,
    MissingAsset,
    InputOutput,
    TimeOut,
    Network,
    InvalidData,
    Argument,
    InvalidState,
    Cryptographic,
};

/// Every failure that the engine reports. `causes` are the other failures behind a joint one.
class Error : public std::runtime_error {
public:
    Error(ErrorKind kind, const std::string& message, std::vector<std::exception_ptr> causes = {})
        : std::runtime_error(message)
        , m_kind(kind)
        , m_causes(std::move(causes))
    {
    }

    ErrorKind kind() const { return m_kind; }
    const std::vector<std::exception_ptr>& causes() const { return m_causes; }

private:
    ErrorKind m_kind;
    std::vector<std::exception_ptr> m_causes;
};

/// The message of any exception, that of its causes included.
std::string describe(const std::exception_ptr& failure);

bool isCancelled(const std::exception_ptr& failure);

} // namespace eng
