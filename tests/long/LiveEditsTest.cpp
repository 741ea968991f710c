#include "cloud/LiveEdits.h"
#include "harness/Tries.h"

struct ManyLiveEdits : harness::LongTest { };

TEST_P(ManyLiveEdits, GivePlayersWhatANewVersionWould)
{
    Corvane::PublishRandomEdits(GetParam().count, GetParam().seed);
}

RUN_TRIES(ManyLiveEdits, 600, 100);
