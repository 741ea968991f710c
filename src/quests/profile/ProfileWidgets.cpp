#include "castle/campaign/CastleService.h"
#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
#include "quests/profile/ProfileLookWidget.h"

// Who the player is and how far, wherever a screen wants to tell it.
namespace Corvane {

class PlayerProfileWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(PlayerProfileWidget, ScreenWidget)
    FIELD(eng::Handle<ProfileLookWidget>, m_Look);
    FIELD(eng::Handle<eng::Object>, m_Notification); // something new to wear; may be none
    IUserProfileService* m_Profile = nullptr;

    void Initialize(IContext& context) override
    {
        m_Profile = context.Services().Require<IUserProfileService>();
    }
    void OnShow(bool) override
    {
        Refresh();
        m_Profile->Changed.add({this, &PlayerProfileWidget::Refresh});
    }
    void OnHide(bool, bool) override { m_Profile->Changed.remove({this, &PlayerProfileWidget::Refresh}); }

    void Refresh()
    {
        m_Look->Show(m_Profile->GetLook());
        m_Look->ShowName(m_Profile->GetPlayerName());
        if (m_Notification)
            m_Notification->setActive(std::ranges::any_of(
                AllProfileParts, [this](ProfilePart part) { return m_Profile->CountNew(part) > 0; }));
    }
};

/// The last stage that the player has won.
class PlayerStageWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(PlayerStageWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_TextHandler);
    FIELD(LocalizedTermId, m_TermID); // {0}: its number
    const CastleService* m_CastleService = nullptr;

    void Initialize(IContext& context) override
    {
        m_CastleService = context.Services().Require<CastleService>();
    }
    void OnShow(bool) override
    {
        const StageSettingId stage = m_CastleService->GetLastClearedMainCastleStageId();
        m_TextHandler->SetText(
            stage.IsEmpty() ? "" : m_TermID.GetTranslationFormatted(m_CastleService->GetStageNumber(stage)));
    }
};

} // namespace Corvane
