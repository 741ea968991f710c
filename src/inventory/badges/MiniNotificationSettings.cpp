/*
 * Checks the badge settings and returns one mistake for each kind whose m_ID is 0 or was already
 * taken by an earlier kind.
 */
#include "inventory/badges/MiniNotificationSettings.h"

#include "settings/CheckedClass.h"

#include <set>

namespace Corvane {

namespace {

const CheckedClass<MiniNotificationSettings> Checked([](const MiniNotificationSettings& badges) {
    Mistakes mistakes;
    std::set<int> known;
    // IDs 3, 0 and 3 give two mistakes, for the second and the third.
    for (const MiniNotification& kind : badges.m_MiniNotifications)
        if (kind.m_ID == 0 || !known.insert(kind.m_ID).second)
            mistakes.push_back("needs an m_ID of its own for each kind: "
                + (kind.m_ID == 0 ? std::string("one has none")
                                  : std::to_string(kind.m_ID) + " is there twice"));
    return mistakes;
});

} // namespace

} // namespace Corvane
