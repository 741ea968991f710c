#include "settings/SettingsWalk.h"

#include "settings/SettingObject.h"

namespace Corvane {

namespace {

void Visit(const SettingsValue& value, const std::string& path, const ValueVisitor& call);

void Visit(const eng::TypedObject& object, const std::string& path, const ValueVisitor& call)
{
    object.type->forEachField(object.object, [&](const eng::Field& field, void* holder) {
        const std::string name = path.empty() ? "" : path + ".";
        Visit({field.type(), field.in(holder)}, name + std::string(field.name), call);
    });
}

void Visit(const SettingsValue& value, const std::string& path, const ValueVisitor& call)
{
    call(path, value);
    if (const eng::TypedObject object = value.Object(); object.object)
        return Visit(object, path, call);
    switch (value.Type.kind) {
    case eng::ValueType::Kind::List: {
        const auto& list = static_cast<const eng::ListValue&>(value.Type);
        for (size_t i = 0; i < list.size(value.Value); ++i)
            Visit({list.element(), list.at(value.Value, i)}, path + "[" + std::to_string(i) + "]", call);
        return;
    }
    case eng::ValueType::Kind::Map: {
        const auto& map = static_cast<const eng::MapValue&>(value.Type);
        return map.forEach(value.Value, [&](const std::string& key, const void* element) {
            Visit({map.element(), element}, path + "." + key, call);
        });
    }
    case eng::ValueType::Kind::Optional: {
        const auto& optional = static_cast<const eng::OptionalValue&>(value.Type);
        if (const void* element = optional.get(value.Value))
            Visit({optional.element(), element}, path, call);
        return;
    }
    default:
        return;
    }
}

} // namespace

eng::TypedObject SettingsValue::Object() const
{
    if (Type.kind == eng::ValueType::Kind::Record)
        return {&static_cast<const eng::RecordValue&>(Type).type(), const_cast<void*>(Value)};
    if (Type.kind == eng::ValueType::Kind::Owned)
        return static_cast<const eng::OwnedValue&>(Type).get(Value);
    return {};
}

eng::TypedObject ObjectOf(const SettingObject& settings)
{
    return {&eng::typeOf(settings), const_cast<void*>(dynamic_cast<const void*>(&settings))};
}

void ForEachValue(const SettingObject& settings, const ValueVisitor& call)
{
    Visit(ObjectOf(settings), "", call);
}

void ForEachText(const SettingObject& settings, const TextVisitor& call)
{
    ForEachValue(settings, [&](const std::string& path, const SettingsValue& value) {
        if (value.Type.kind == eng::ValueType::Kind::Text)
            call(path, static_cast<const eng::TextValue&>(value.Type), value.Value);
    });
}

} // namespace Corvane
