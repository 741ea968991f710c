/*
 * Maps a key to a file, "player" to "player.json". What runs inside Try turns an exception into a
 * log entry and a false or empty answer. LoadObject goes through LoadJson, which gets its text
 * from LoadText, and then through Read; when one step yields nothing, the next isn't tried.
 */
#include "core/LocalDataUtility.h"

#include "engine/base/Log.h"
#include "engine/data/Files.h"

#include <algorithm>

namespace Corvane {

namespace {

constexpr std::string_view ByteOrderMark = "\xEF\xBB\xBF";

std::string FileOf(std::string_view dataKey)
{
    return std::string(dataKey) + ".json";
}

template <class Call> bool Try(Call&& call)
{
    try {
        call();
        return true;
    } catch (...) {
        eng::logException(std::current_exception());
        return false;
    }
}

} // namespace

bool LocalDataUtility::DataExists(std::string_view dataKey)
{
    return eng::dataFiles().exists(FileOf(dataKey));
}

void LocalDataUtility::Save(std::string_view json, std::string_view dataKey)
{
    Try([&] {
        eng::detach(
            eng::dataFiles().writeLater(FileOf(dataKey), std::string(ByteOrderMark) + std::string(json)));
    });
}

std::optional<std::string> LocalDataUtility::LoadText(std::string_view dataKey)
{
    std::optional<std::string> text;
    // A missing file is no failure and leaves no log entry; a read that throws does.
    if (DataExists(dataKey))
        Try([&] { text = eng::dataFiles().readText(FileOf(dataKey)); });
    return text;
}

bool LocalDataUtility::Delete(std::string_view dataKey)
{
    return Try([&] { eng::dataFiles().remove(FileOf(dataKey)); });
}

std::vector<std::string> LocalDataUtility::DeleteAll(const std::vector<std::string>& kept)
{
    std::vector<std::string> files = eng::dataFiles().list("*.json");
    // The names are compared as list() returns them, without FileOf, so `kept` takes file names,
    // not keys: "player.json" rather than "player".
    std::erase_if(files, [&](const std::string& file) { return std::ranges::count(kept, file) > 0; });
    return eng::dataFiles().removeAll(files);
}

std::optional<eng::Json> LocalDataUtility::LoadJson(std::string_view dataKey)
{
    std::optional<eng::Json> json;
    // An empty file counts as no data. It isn't parsed, so it doesn't get logged as broken JSON.
    if (const auto text = LoadText(dataKey); text && !text->empty())
        Try([&] { json = eng::Json::parse(*text, FileOf(dataKey)); });
    return json;
}

bool LocalDataUtility::Read(
    const eng::Json& json, const eng::Type& type, void* object, std::string_view dataKey)
{
    const std::string file = FileOf(dataKey);
    eng::JsonOptions options;
    options.source = file;
    return Try([&] { eng::fromJson(json, type, object, options); });
}

} // namespace Corvane
