#pragma once

#include "engine/base/Error.h"
#include "engine/base/Maths.h"
#include "engine/types/Described.h"

#include <memory>
#include <vector>

namespace pugi {
class xml_document;
struct xml_node_struct;
}

namespace eng {

class XmlFile;

// As files write them; all of these throw for anything else.
std::vector<float> parseNumbers(std::string_view text); // with blanks between
int64_t parseWhole(std::string_view text);
bool parseBool(std::string_view text);
Vec4 parseValue(std::string_view text); // up to four numbers, a colour, true or false

/// An element of a file. Whatever is wrong with it is told with file and line.
class XmlPlace {
public:
    XmlPlace(const XmlFile& file, pugi::xml_node_struct* node)
        : m_file(file)
        , m_node(node)
    {
    }

    std::string_view name() const;
    bool has(const char* attribute) const;
    std::string text(const char* attribute) const; // empty when absent
    std::string required(const char* name) const; // not empty
    float number(const char* name, float absent) const;
    Vec4 value(const char* name) const; // there must be one; see `parseValue`
    template <class Enumeration> Enumeration enumeration(const char* name, Enumeration absent) const
    {
        int64_t value = static_cast<int64_t>(absent);
        if (has(name))
            attempt([&] { value = namesOf<Enumeration>().valueOf(text(name)); });
        return static_cast<Enumeration>(value);
    }

    std::vector<XmlPlace> children(std::string_view name = {}) const; // of that name, or all
    std::vector<std::pair<std::string_view, std::string_view>> attributes() const; // names and values
    /// Fails for anything else: a mistyped name would be left out in silence.
    void allow(std::initializer_list<std::string_view> attributes,
        std::initializer_list<std::string_view> elements) const;

    [[noreturn]] void fail(const std::string& reason) const;
    template <class Call> void attempt(Call&& call) const
    {
        try {
            call();
        } catch (const Error& error) {
            fail(error.what());
        }
    }

private:
    const XmlFile& m_file;
    pugi::xml_node_struct* m_node;
};

class XmlFile {
public:
    XmlFile(std::string path, std::string text); // throws when it can't be read
    ~XmlFile();

    XmlPlace root() const;
    XmlPlace root(const char* name) const; // throws when it is called otherwise
    std::string place(ptrdiff_t offset) const; // "clips/open.xml:12"

private:
    std::string m_path, m_text;
    std::unique_ptr<pugi::xml_document> m_document;
};

} // namespace eng
