#pragma once

#include "engine/data/DescribedJson.h"

namespace eng {

class JsonReader;
class JsonWriter;

/// Gives some values a form of their own. `field` is none for elements of lists and maps.
/// Use `reader.read` and `writer.write` for what lies inside.
class JsonConverter {
public:
    virtual ~JsonConverter() = default;
    virtual bool takes(const ValueType& type, const Field* field) const = 0;
    virtual Json write(const ValueType& type, const void* value, JsonWriter& writer) const = 0;
    virtual void read(const Json& json, const ValueType& type, void* value, JsonReader& reader) const = 0;
};

/// Keeps the way from the outermost value to the present one, for messages.
class JsonPath {
public:
    class Step {
    public:
        Step(JsonPath& path, std::string_view member)
            : m_path(path)
            , m_length(path.m_text.size())
        {
            if (m_length > 0)
                path.m_text += '.';
            path.m_text += member;
        }
        Step(JsonPath& path, size_t index)
            : m_path(path)
            , m_length(path.m_text.size())
        {
            path.m_text += '[';
            path.m_text += std::to_string(index);
            path.m_text += ']';
        }
        Step(const Step&) = delete;
        Step& operator=(const Step&) = delete;
        ~Step() { m_path.m_text.resize(m_length); }

    private:
        JsonPath& m_path;
        size_t m_length;
    };
    const std::string& text() const { return m_text; }

private:
    std::string m_text;
};

/// One writing of a value and all that is in it.
class JsonWriter {
public:
    explicit JsonWriter(const JsonOptions& options)
        : m_options(options)
    {
    }
    enum class Naming { Bare, WithClass };
    Json write(const Type& type, const void* object, Naming naming);
    Json write(const ValueType& type, const void* value, const Field* field = nullptr);

private:
    void addFields(const Type& type, const void* part, Json::Object& members);
    Json writeInteger(const IntegerValue& type, const void* value) const;

    const JsonOptions& m_options;
};

/// One reading. Whatever a value throws gets its path, file and line.
class JsonReader {
public:
    explicit JsonReader(const JsonOptions& options)
        : m_options(options)
    {
    }
    void read(const Json& json, const Type& type, void* object);
    void read(const Json& json, const ValueType& type, void* value, const Field* field = nullptr);
    /// The class that "$type" names; `other` without it.
    const Type& classOf(const Json& json, const Type& base, const Type& other) const;
    [[noreturn]] void fail(const Json& json, std::string_view message) const;

private:
    void readPlain(const Json& json, const ValueType& type, void* value);
    void readNumbers(const Json& json, const NumbersValue& type, void* value);
    void readList(const Json& json, const ListValue& type, void* list);
    void readMap(const Json& json, const MapValue& type, void* map);
    void* insertKey(const Json& json, const MapValue& type, void* map, std::string_view key) const;
    void readOptional(const Json& json, const OptionalValue& type, void* optional);
    void readOwned(const Json& json, const OwnedValue& type, void* pointer);
    void runHook(const Json& json, const Type& type, void* object);
    std::string placed(const Json& json, std::string_view message) const;
    /// False when the call failed and that was noted as a problem.
    template <class Call> bool attempt(Call&& call);

    const JsonOptions& m_options;
    JsonPath m_path;
};

} // namespace eng
