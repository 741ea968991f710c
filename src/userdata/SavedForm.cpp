#include "userdata/SavedForm.h"

#include "engine/data/JsonConverter.h"

#include <unordered_map>

namespace Corvane {

namespace {

class IdConverter final : public eng::JsonConverter {
    bool takes(const eng::ValueType& type, const eng::Field*) const override
    {
        if (type.kind != eng::ValueType::Kind::Text)
            return false;
        const auto [known, isNew] = m_IsId.try_emplace(&type);
        if (isNew) {
            const std::string name = eng::className(static_cast<const eng::TextValue&>(type).type());
            known->second = name.starts_with("SettingsID<") || name.starts_with("GuidReference<");
        }
        return known->second;
    }
    eng::Json write(const eng::ValueType& type, const void* value, eng::JsonWriter&) const override
    {
        return eng::Json::object({{"I", static_cast<const eng::TextValue&>(type).get(value)}});
    }
    void read(const eng::Json& json, const eng::ValueType& type, void* value, eng::JsonReader&) const override
    {
        const eng::Json& id = json.isObject() ? json["I"] : json;
        static_cast<const eng::TextValue&>(type).set(value, id.isNull() ? "" : id.asText());
    }

    mutable std::unordered_map<const eng::ValueType*, bool> m_IsId; // class names are slow to make
};

} // namespace

eng::JsonOptions SavedForm(std::string_view source)
{
    static const IdConverter ids;
    eng::JsonOptions options;
    options.savedOnly = true;
    options.source = source;
    options.converters = {&ids};
    return options;
}

} // namespace Corvane
