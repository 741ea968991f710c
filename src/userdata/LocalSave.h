#pragma once

#include "userdata/UserDocument.h"

#include <optional>

namespace Corvane {

/// The saved document on this device. It is written in one step and never half; what can't be read is set
/// aside, not overwritten. Beside it lies the last one that is known to be good.
class LocalSave {
public:
    static constexpr std::string_view UserDataKey = "UserDataV2", LastGoodKey = "UserDataV2-good";

    bool Exists() const;
    /// Empty without one; none while the disk doesn't give it out, until that looks like damage.
    std::optional<std::string> Read() const;
    std::string ReadLastGood() const; // empty without one
    /// On a thread, in order; what was asked for is on the disk before the program ends.
    eng::Task<> Write(std::string json) const;
    void WriteNow(std::string_view json) const; // this is the last good one, too
    eng::Task<> WriteLastGood(std::string json) const;
    void SetAside(std::string_view reason) const; // the next save takes its place
};

} // namespace Corvane
