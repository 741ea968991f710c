#pragma once

#include "engine/types/Type.h"

#include <functional>
#include <string>

namespace eng {
class TextValue;
}

namespace Corvane {

class SettingObject;

/// A value in some settings.
struct SettingsValue {
    const eng::ValueType& Type;
    const void* Value;

    eng::TypedObject Object() const; // what a record or an owned object is; none for other values
};

eng::TypedObject ObjectOf(const SettingObject& settings);

/// Calls with all that stands in the object, and where: "Waves[2].Label".
using ValueVisitor = std::function<void(const std::string& path, const SettingsValue& value)>;
void ForEachValue(const SettingObject& settings, const ValueVisitor& call);

/// The same only with ids, addresses, terms and texts.
using TextVisitor
    = std::function<void(const std::string& path, const eng::TextValue& type, const void* value)>;
void ForEachText(const SettingObject& settings, const TextVisitor& call);

} // namespace Corvane
