#include "cloud/LiveEdits.h"
#include "harness/Tries.h"

struct ManyLiveEdits : harness::LongTest { };

TEST_P(ManyLiveEdits, GivePlayersWhatANewVersionWould)
{
    Corvane::PublishRandomEdits(100 * GetParam().seed, static_cast<uint32_t>(GetParam().count));
}

RUN_TRIES(ManyLiveEdits, 600, 100);
