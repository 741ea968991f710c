/*
 * Reads the preferences file once into a JSON object, answers from that object, and writes it back
 * whole when something has changed. `m_changed` ties this together: changes set it, `save` clears
 * it once a write is under way, and a failed write sets it again.
 */
#include "engine/data/Preferences.h"

#include "engine/base/Error.h"
#include "engine/base/Log.h"
#include "engine/data/Files.h"

namespace eng {

namespace {

constexpr std::string_view FileName = "preferences.json", DamagedName = "preferences.damaged.json";

} // namespace

Preferences::Preferences(DataFolder& folder)
    : m_folder(folder)
{
    if (folder.path().empty() || !folder.exists(FileName))
        return;
    try {
        Json values = Json::parse(folder.readText(FileName), FileName);
        values.members(); // throws for what is no object
        // Taken over only after both checks, so a damaged file leaves the empty object in place.
        m_values = std::move(values);
    } catch (const Error& error) {
        logError(std::string("the preferences are lost and set aside: ") + error.what());
        guard(nullptr, [&] { folder.rename(FileName, DamagedName); });
    }
}

Preferences::~Preferences()
{
    save();
}

int64_t Preferences::integer(std::string_view name, int64_t fallback) const
{
    const Json* value = m_values.find(name);
    // A value of another kind counts as missing and gives the fallback.
    return value && value->kind() == Json::Kind::Integer ? value->asInteger() : fallback;
}

std::string Preferences::text(std::string_view name, std::string_view fallback) const
{
    const Json* value = m_values.find(name);
    return value && value->isText() ? value->asText() : std::string(fallback);
}

void Preferences::put(std::string_view name, Json value)
{
    Json& present = m_values[name];
    // Compared before the move below; `|=` keeps an earlier change that isn't saved yet.
    m_changed |= present != value;
    present = std::move(value);
}

void Preferences::remove(std::string_view name)
{
    m_changed |= m_values.remove(name);
}

void Preferences::removeAll()
{
    m_changed |= m_values.size() > 0;
    m_values = Json::object();
}

/// On a thread, in order: nobody waits for the disk.
void Preferences::save()
{
    if (!m_changed)
        return;
    guard(nullptr, [this] {
        Task<> write = m_folder.writeLater(FileName, m_values.toText(JsonStyle::Indented));
        // Cleared before the write ends, so that a change made meanwhile counts as new.
        m_changed = false;
        detach(std::move(write), [](const std::exception_ptr& failure) {
            logException(failure);
            // The object may be gone when the failure arrives, so it is looked up instead of
            // captured.
            if (Preferences* preferences = currentOrNone())
                preferences->m_changed = true;
        });
    });
}

} // namespace eng
