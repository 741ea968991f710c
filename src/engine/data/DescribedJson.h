#pragma once

#include "engine/data/Json.h"
#include "engine/types/Type.h"

namespace eng {

class JsonConverter;

struct JsonProblem {
    std::string path; // of the member: "Waves[2].Amount"
    std::string message;
};

enum class EnumerationForm { Number, Name }; // for writing; both can be read

/// How described classes are written as JSON and read back.
struct JsonOptions {
    bool savedOnly = false; // leaves out the fields that are marked as not saved, on both ways
    bool ownFieldsFirst = false; // else those of the base class
    bool namesClass = false; // also the outermost object tells its class
    EnumerationForm enumerations = EnumerationForm::Number;
    NameMatch names = NameMatch::Exact;
    std::string_view source{}; // the file's name, for errors
    /// When given, members that don't fit keep their values, elements of lists and maps are left out, and
    /// both are told here; else the first one throws.
    std::vector<JsonProblem>* problems = nullptr;
    /// The first one that takes a value reads and writes it.
    std::vector<const JsonConverter*> converters{};
};

// The forms: one member for each field, in order; vectors {"x","y",...}; dates, spans and masks as whole
// numbers; ids as text; objects behind pointers tell their class in "$type". References into scenes aren't
// written.
Json toJson(const Type& type, const void* object, const JsonOptions& options = {});
Json toJson(const ValueType& type, const void* value, const JsonOptions& options = {});
/// Over what is there: absent members keep their values, unknown ones are ignored, lists are replaced.
void fromJson(const Json& json, const Type& type, void* object, const JsonOptions& options = {});
void fromJson(const Json& json, const ValueType& type, void* value, const JsonOptions& options = {});
/// A new object of the class that "$type" names (bare, or with namespace and module), or of `base` without
/// it. The caller owns it.
TypedObject makeFromJson(const Json& json, const Type& base, const JsonOptions& options = {});

/// Any object of a described class, with all fields of its concrete class.
template <class T> Json toJson(const T& object, const JsonOptions& options = {})
{
    if constexpr (std::is_polymorphic_v<T>)
        return toJson(typeOf(object), dynamic_cast<const void*>(&object), options);
    else
        return toJson(typeOf<T>(), &object, options);
}
template <class T> void fromJson(const Json& json, T& object, const JsonOptions& options = {})
{
    if constexpr (std::is_polymorphic_v<T>)
        fromJson(json, typeOf(object), dynamic_cast<void*>(&object), options);
    else
        fromJson(json, typeOf<T>(), &object, options);
}
template <class T> T fromJson(const Json& json, const JsonOptions& options = {})
{
    T object{};
    fromJson(json, object, options);
    return object;
}
template <class Base> std::unique_ptr<Base> makeFromJson(const Json& json, const JsonOptions& options = {})
{
    const TypedObject made = makeFromJson(json, typeOf<Base>(), options);
    return std::unique_ptr<Base>(static_cast<Base*>(made.type->upTo(typeOf<Base>(), made.object)));
}

} // namespace eng
