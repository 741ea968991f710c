#include "core/ui/TextHandler.h"
#include "quests/LevelUpInfo.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// Names the level that the player has reached. Its template shows what that brings.
class LevelUpScreen final : public SimpleScreen {
    DESCRIBED(LevelUpScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_Title);
    FIELD(LocalizedTermId, m_TitleText); // {0}: the level

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        if (const auto* info = dataDelivery.Get<LevelUpInfo>())
            m_Title->SetText(m_TitleText.GetTranslationFormatted(info->LevelToAnnounce));
        return eng::finished();
    }
};

} // namespace Corvane
