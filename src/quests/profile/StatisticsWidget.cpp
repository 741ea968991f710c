#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "engine/text/PlayerFormat.h"
#include "framework/IContext.h"
#include "quests/IStatisticService.h"
#include "ui/screens/ScreenWidget.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// One number out of the player's life.
class StatisticsWidget final : public ScreenWidget {
    DESCRIBED(StatisticsWidget, ScreenWidget)
    FIELD(SettingsID<StatisticsSetting>, m_StatisticsSettingId);
    FIELD(eng::Handle<eng::Image>, m_Image);
    FIELD(eng::Handle<TextHandler>, m_StatisticName);
    FIELD(eng::Handle<TextHandler>, m_StatisticValue);

    void OnShow(bool) override
    {
        const StatisticsSetting& setting = *m_StatisticsSettingId;
        const auto value
            = static_cast<double>(Service<IStatisticService>().GetData(setting.StatisticsCategory));
        m_StatisticName->SetText(setting.StatName.GetTranslation());
        eng::detach(LoadSprite(m_Image, setting.Icon));
        if (setting.StatisticsDataType == StatisticsDataType::INTEGER)
            m_StatisticValue->SetText(
                setting.m_Description.GetTranslationFormatted(eng::countForPlayer(value)));
        if (setting.StatisticsDataType == StatisticsDataType::TIME)
            m_StatisticValue->SetText(setting.m_Description.GetTranslationFormatted(
                Service<ITimeService>().GetLocalizedTime(eng::TimeSpan::ofSeconds(value), false)));
    }
};

} // namespace Corvane
