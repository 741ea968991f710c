#include "castle/campaign/CastleService.h"
#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
#include "quests/profile/ProfileLookWidget.h"

// Who the player is and how far, wherever a screen wants to tell it.
namespace Corvane {

class PlayerProfileWidget final : public ScreenWidget {
    DESCRIBED(PlayerProfileWidget, ScreenWidget)
    FIELD(eng::Handle<ProfileLookWidget>, m_Look);
    FIELD(eng::Handle<eng::Object>, m_Notification); // something new to wear; may be none

    void OnShow(bool) override
    {
        Follow(Service<IUserProfileService>().Changed, {this, &PlayerProfileWidget::Refresh});
    }

    void Refresh()
    {
        m_Look->Show(Service<IUserProfileService>().GetLook());
        m_Look->ShowName(Service<IUserProfileService>().GetPlayerName());
        if (m_Notification)
            m_Notification->setActive(Service<IUserProfileService>().HasNew());
    }
};

/// The last stage that the player has won.
class PlayerStageWidget final : public ScreenWidget {
    DESCRIBED(PlayerStageWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_TextHandler);
    FIELD(LocalizedTermId, m_TermID); // {0}: its number

    void OnShow(bool) override
    {
        const StageSettingId stage = Service<CastleService>().GetLastClearedMainCastleStageId();
        m_TextHandler->SetText(stage.IsEmpty()
                ? ""
                : m_TermID.GetTranslationFormatted(Service<CastleService>().GetStageNumber(stage)));
    }
};

} // namespace Corvane
