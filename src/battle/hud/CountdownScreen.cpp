#include "engine/ui/Button.h"
#include "framework/IContext.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/CountdownWidget.h"

namespace Corvane {

/// Lets players find their way back into a battle that they had left for something else. A tap goes on at
/// once.
class CountdownScreen final : public SimpleScreen {
    DESCRIBED(CountdownScreen, SimpleScreen)
    FIELD(eng::Handle<CountdownWidget>, m_Countdown);
    FIELD(eng::Handle<eng::Button>, m_SkipButton);
    FIELD(eng::TimeSpan, m_Time) = eng::TimeSpan::ofSeconds(3);

    int m_Visit = 0;

    void created() override { m_SkipButton->clicked.add({this, &CountdownScreen::GoOn}); }
    void OnShow(bool) override { eng::detach(Count(++m_Visit)); }
    eng::Task<> Count(int visit)
    {
        co_await m_Countdown->AnimateTime(m_Time);
        if (visit == m_Visit)
            GoOn();
    }
    void GoOn()
    {
        eng::detach(
            Service<ISceneryService>().Close(Settings<GameScenerySettingCollection>().CountdownScreen));
    }
};

} // namespace Corvane
