#pragma once

#include "userdata/UserDocument.h"

#include <optional>

namespace Corvane {

/// The saved document on this device. It is written in one step and never half; what can't be read is set
/// aside, not overwritten.
class LocalSave {
public:
    static constexpr std::string_view UserDataKey = "UserDataV2";

    bool Exists() const;
    std::optional<std::string> Read() const;
    /// On a thread, in order; what was asked for is on the disk before the program ends.
    eng::Task<> Write(std::string json) const;
    void SetAside(std::string_view reason) const; // the next save starts a new file
};

} // namespace Corvane
