#pragma once

#include "engine/data/Json.h"
#include "web/TestServer.h"

#include <map>
#include <span>

namespace Corvane {

/// A database of JSON over HTTP with all that the real one's documentation warns of: nothing isn't kept, keys
/// in a row come back as a list, large numbers lose their last digits, and some keys are refused.
class CloudDatabase {
public:
    /// A value for a place; a null deletes what is there.
    struct Change {
        std::string Path;
        eng::Json Value;
    };

    eng::Json Get(const std::string& path) const; // "users/..."; without lists
    void Set(const std::string& path, const eng::Json& value);

    /// What a request would write. Throws for what the database doesn't take.
    static std::vector<Change> ReadChanges(const TestServer::Request& request, const std::string& path);
    TestServer::Response Answer(
        const TestServer::Request& request, const std::string& path, const std::vector<Change>& changes);

private:
    struct NumbersFirst {
        bool operator()(const std::string& left, const std::string& right) const;
    };
    struct Node {
        eng::Json Value; // of one without children
        std::map<std::string, Node, NumbersFirst> Children;

        bool IsNothing() const { return Value.isNull() && Children.empty(); }
    };
    enum class Lists { None, WhereKeysAreInARow };
    static Node Read(const eng::Json& value, int depth);
    static void Put(Node& node, std::span<const std::string> path, Node value);
    static eng::Json Write(const Node& node, Lists lists);
    static Node Select(const Node& all, const TestServer::Request& request);
    static std::string BodyOf(const TestServer::Request& request, const Node& node);
    static std::string TagOf(const Node& node);
    const Node& Find(const std::string& path) const;

    Node m_Root;
};

} // namespace Corvane
