#pragma once

#include "settings/SettingsID.h"

namespace Corvane {

/// The id of settings of the game's own data, by their path below data/settings.
template <class Id> Id Named(std::string_view path)
{
    Id id;
    id.setText(path);
    return id;
}

/// Settings that one game changes; they are loaded anew for the next.
template <class T> T& Change(const SettingsID<T>& id)
{
    return const_cast<T&>(*id.GetSettings());
}

} // namespace Corvane
