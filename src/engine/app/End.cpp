/*
 * Counts who still holds the end of the program; letting go of the subscription gives the hold
 * back.
 */
#include "engine/app/End.h"

#include "engine/app/App.h"
#include "engine/tasks/PerEngine.h"
#include "engine/tasks/Time.h"

namespace eng {

namespace {

constexpr double Patience = 3; // real seconds

struct Holders {
    int count = 0;
    double since = 0; // the last one came
};
PerEngine<Holders> s_Holders;

} // namespace

Subscription holdEnd()
{
    ++(*s_Holders).count;
    (*s_Holders).since = sinceStart();
    return Subscription([] { --(*s_Holders).count; });
}

bool hasEnded()
{
    const Holders& holders = *s_Holders;
    // The patience counts from the newest hold: with holds taken at 10 s and 12 s, the end waits
    // until 15 s at the latest.
    return App::current().isQuitting() && (holders.count == 0 || sinceStart() >= holders.since + Patience);
}

} // namespace eng
