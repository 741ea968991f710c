#include "cloud/CloudDatabase.h"

#include "engine/base/Error.h"
#include "engine/data/Crypto.h"
#include "engine/data/Text.h"

#include <algorithm>
#include <charconv>
#include <cstring>
#include <optional>

namespace Corvane {

namespace {

using Request = TestServer::Request;
using Response = TestServer::Response;

constexpr size_t LongestKey = 768, LongestText = 10 * 1024 * 1024;
constexpr int Deepest = 32;

[[noreturn]] void Refuse(const std::string& reason)
{
    throw eng::Error(eng::ErrorKind::InvalidData, reason);
}

void CheckKey(const std::string& key)
{
    const bool isFine = !key.empty() && key.size() <= LongestKey
        && std::ranges::none_of(
            key, [](unsigned char c) { return c < ' ' || c == 127 || std::strchr(".#$[]/", c); });
    if (!isFine)
        Refuse("Invalid data; couldn't parse key. Key value can't be empty or contain $ # [ ] / or .");
}

std::vector<std::string> Split(const std::string& path)
{
    std::vector<std::string> keys;
    for (size_t at = 0; at < path.size();) {
        const size_t end = std::min(path.find('/', at), path.size());
        if (end > at)
            CheckKey(keys.emplace_back(path.substr(at, end - at)));
        at = end + 1;
    }
    return keys;
}

/// None for "007" too.
std::optional<int> NumberOf(const std::string& key)
{
    int number = 0;
    std::from_chars(key.data(), key.data() + key.size(), number);
    return std::to_string(number) == key ? std::optional(number) : std::nullopt;
}

/// A key as queries name it: a text with its quotes.
int BoundOf(const Request& request, const char* name)
{
    const eng::Json bound = eng::Json::parse(request.Parameter(name));
    return NumberOf(bound.asText()).value_or(INT32_MAX);
}

} // namespace

bool CloudDatabase::NumbersFirst::operator()(const std::string& left, const std::string& right) const
{
    const std::optional<int> first = NumberOf(left), second = NumberOf(right);
    if (first && second)
        return *first < *second;
    return first || second ? first.has_value() : left < right;
}

CloudDatabase::Node CloudDatabase::Read(const eng::Json& value, int depth)
{
    if (depth > Deepest || (value.isText() && value.asText().size() > LongestText))
        Refuse("Data is too deep or too large.");
    Node node;
    const auto add = [&](const std::string& key, const eng::Json& child) {
        CheckKey(key);
        if (Node next = Read(child, depth + 1); !next.IsNothing())
            node.Children.insert_or_assign(key, std::move(next));
    };
    if (value.isObject())
        for (const auto& [key, child] : value.members())
            add(key, child);
    else if (value.isList())
        for (size_t i = 0; i < value.size(); ++i)
            add(std::to_string(i), value.at(i));
    else if (value.kind() == eng::Json::Kind::Integer)
        node.Value = static_cast<int64_t>(static_cast<double>(value.asInteger())); // it knows no others
    else
        node.Value = value;
    return node;
}

void CloudDatabase::Put(Node& node, std::span<const std::string> path, Node value)
{
    if (path.empty()) {
        node = std::move(value);
        return;
    }
    Node& child = node.Children[path.front()];
    Put(child, path.subspan(1), std::move(value));
    if (child.IsNothing())
        node.Children.erase(path.front());
    if (!node.Children.empty())
        node.Value = {};
}

eng::Json CloudDatabase::Write(const Node& node, Lists lists)
{
    if (node.Children.empty())
        return node.Value;
    const std::optional<int> last = NumberOf(node.Children.rbegin()->first);
    const auto count = static_cast<int>(node.Children.size());
    if (lists == Lists::WhereKeysAreInARow && last && *last < 2 * count
        && NumberOf(node.Children.begin()->first) >= 0) {
        eng::Json list = eng::Json::list();
        for (const auto& [key, child] : node.Children) {
            while (list.size() < static_cast<size_t>(*NumberOf(key)))
                list.add({});
            list.add(Write(child, lists));
        }
        return list;
    }
    eng::Json object = eng::Json::object();
    for (const auto& [key, child] : node.Children)
        object.members().push_back({key, Write(child, lists)});
    return object;
}

/// The members whose keys, as whole numbers, lie in the span that was asked for.
CloudDatabase::Node CloudDatabase::Select(const Node& all, const Request& request)
{
    if (request.Parameter("orderBy") != "\"$key\"" || !request.Parameter("shallow").empty())
        Refuse("orderBy must be a valid JSON encoded path");
    const int first = BoundOf(request, "startAt"), last = BoundOf(request, "endAt");
    size_t left = std::stoul(request.Parameter("limitToFirst"));
    Node found;
    for (const auto& [key, child] : all.Children) {
        const std::optional<int> number = NumberOf(key);
        if (number >= first && number <= last && left > 0) {
            found.Children.emplace(key, child);
            --left;
        }
    }
    return found;
}

std::string CloudDatabase::TagOf(const Node& node)
{
    return node.IsNothing() ? "null_etag"
                            : eng::toBase64(eng::sha1(eng::bytesOf(Write(node, Lists::None).toText())));
}

const CloudDatabase::Node& CloudDatabase::Find(const std::string& path) const
{
    static const Node nothing;
    const Node* node = &m_Root;
    for (const std::string& key : Split(path)) {
        const auto child = node->Children.find(key);
        if (child == node->Children.end())
            return nothing;
        node = &child->second;
    }
    return *node;
}

eng::Json CloudDatabase::Get(const std::string& path) const
{
    return Write(Find(path), Lists::None);
}

void CloudDatabase::Set(const std::string& path, const eng::Json& value)
{
    const std::vector<std::string> keys = Split(path);
    Put(m_Root, keys, Read(value, static_cast<int>(keys.size())));
}

std::vector<CloudDatabase::Change> CloudDatabase::ReadChanges(const Request& request, const std::string& path)
{
    if (request.Method == "GET")
        return {};
    if (request.Method == "DELETE")
        return {{path, {}}};
    const eng::Json body = eng::Json::parse(request.Body);
    if (request.Method == "PUT")
        return {{path, body}};
    std::vector<Change> changes;
    for (const auto& [name, value] : body.members())
        changes.push_back({path + "/" + name, value});
    for (const Change& one : changes)
        for (const Change& other : changes)
            if (other.Path.starts_with(one.Path + "/"))
                Refuse("Path '" + one.Path + "' is an ancestor of '" + other.Path + "'");
    return changes;
}

std::string CloudDatabase::BodyOf(const Request& request, const Node& node)
{
    if (request.Method == "PATCH")
        return request.Body; // what was sent, not what is there
    if (!request.Parameter("orderBy").empty())
        return Write(Select(node, request), Lists::WhereKeysAreInARow).toText();
    if (request.Parameter("shallow") != "true" || node.Children.empty())
        return Write(node, Lists::WhereKeysAreInARow).toText();
    eng::Json names = eng::Json::object();
    for (const auto& [name, child] : node.Children)
        names.members().push_back({name, true});
    return names.toText();
}

Response CloudDatabase::Answer(
    const Request& request, const std::string& path, const std::vector<Change>& changes)
{
    const std::string tag = request.Header("if-match");
    if (const Node& there = Find(path); !tag.empty() && tag != TagOf(there))
        return {412, Write(there, Lists::WhereKeysAreInARow).toText(), {{"ETag", TagOf(there)}}};
    std::vector<std::pair<std::vector<std::string>, Node>> next; // all of them, or none
    for (const auto& [place, value] : changes) {
        std::vector<std::string> keys = Split(place);
        Node node = Read(value, static_cast<int>(keys.size()));
        next.emplace_back(std::move(keys), std::move(node));
    }
    for (auto& [keys, node] : next)
        Put(m_Root, keys, std::move(node));

    Response response{200, BodyOf(request, Find(path))};
    if (!request.Header("X-Firebase-ETag").empty())
        response.Headers.push_back({"ETag", TagOf(Find(path))});
    if (request.Parameter("print") == "silent")
        response = {204, "", response.Headers};
    return response;
}

} // namespace Corvane
