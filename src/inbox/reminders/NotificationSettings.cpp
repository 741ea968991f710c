/*
 * Picks the texts that a reminder shows and moves its time into the hours between ClampedTimeMin
 * and ClampedTimeMax.
 */
#include "inbox/reminders/NotificationSettings.h"

#include "engine/data/Random.h"
#include "settings/CheckedNumbers.h"

namespace Corvane {

namespace {

const CheckedNumbers<NotificationSetting> Signed(NumberRange::AnySign, {"TimeOffSet"});

} // namespace

TitleDescriptionPair NotificationSetting::GetTitleAndDescription() const
{
    if (!RandomTitleDescriptionPair.empty())
        return RandomTitleDescriptionPair[eng::visualRandom().range(
            size_t(0), RandomTitleDescriptionPair.size())];
    TitleDescriptionPair pair;
    pair.Title = Title;
    pair.Description = Text;
    return pair;
}

eng::DateTime NotificationSetting::WakingTime(eng::DateTime time) const
{
    if (time.timeOfDay() < ClampedTimeMin)
        return time.date() + ClampedTimeMin;
    // Too late means the next day: with 7 and 22 hours, 23:30 on the 4th becomes 7:00 on the 5th,
    // while 3:00 stays on its day.
    if (time.timeOfDay() > ClampedTimeMax)
        return time.date() + eng::TimeSpan::ofDays(1) + ClampedTimeMin;
    return time;
}

} // namespace Corvane
