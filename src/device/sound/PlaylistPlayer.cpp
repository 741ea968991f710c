#include "device/ISoundService.h"
#include "engine/objects/Component.h"

namespace Corvane {

/// Gives a place or a fight music of its own, as long as its object is switched on.
class PlaylistPlayer final : public eng::Component {
    DESCRIBED(PlaylistPlayer, eng::Component)
    FIELD(AudioActionSettingsId, m_Action);
    eng::Subscription m_Music;

    void enabled() override
    {
        if (ISoundService::Current)
            m_Music = ISoundService::Current->PlayMusic(m_Action);
    }
    void disabled() override { m_Music = {}; }
};

} // namespace Corvane
