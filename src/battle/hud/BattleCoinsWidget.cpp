/*
 * Keeps a fixed pool of coin objects and flies one to the target whenever an enemy worth coins
 * falls. An object's active flag is the only record of whether its coin is in flight: a fall
 * claims an inactive one, and the update or hiding the widget gives it back. Until the visual has
 * loaded the pool is empty, and falls show nothing.
 */
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/hud/OverField.h"
#include "engine/assets/Asset.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// What fallen enemies add to the next choice of cards flies from them to its bar.
class BattleCoinsWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(BattleCoinsWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_CoinTarget); // hidden while no card will come
    FIELD(float, m_FlightTime) = 0.6f; // seconds

    struct Coin {
        eng::Rectangle* Place;
        eng::Vec3 From{0};
        float Time = 0; // that it flies
    };
    std::vector<Coin> m_Coins; // all that are ever seen at once

    void Initialize(IContext& context) override
    {
        context.Service<AgentService>().EnemyFell.add({this, &BattleCoinsWidget::OnEnemyFell});
        eng::detach(MakeCoins());
    }

    eng::Task<> MakeCoins()
    {
        const auto& common = Settings<GameplayCommonSetting>();
        if (common.CoinVisual.isEmpty())
            co_return;
        const auto visual = co_await eng::load<eng::Object>(common.CoinVisual, eng::life(*this));
        for (int i = 0; i < common.CoinVisualCacheCount; ++i)
            m_Coins.push_back({&eng::Rectangle::require(eng::copy(*visual, &object()))});
        // A copy left active would count as in flight and set off from the origin.
        for (const Coin& coin : m_Coins)
            coin.Place->object().setActive(false);
    }

    void OnEnemyFell(const EnemyBase& enemy)
    {
        const auto isFree = [](const Coin& coin) { return !coin.Place->object().isActive(); };
        const auto coin = std::ranges::find_if(m_Coins, isFree);
        // With every coin in flight, the fall simply gets none; nothing waits in a queue.
        if (enemy.EnemySetting().DiedEvent.BattleCoins <= 0 || coin == m_Coins.end()
            || !m_CoinTarget->isActive())
            return;
        coin->Place->object().setActive(true);
        PutOverField(*coin->Place, enemy.GetPosition());
        // Read only after the placing above, which decides where the flight starts.
        coin->From = coin->Place->object().position();
        coin->Time = 0;
    }

    void OnUpdate(float time, bool) override
    {
        for (Coin& coin : m_Coins) {
            eng::Object& object = coin.Place->object();
            if (!object.isActive())
                continue;
            coin.Time += time;
            const float share = coin.Time / m_FlightTime;
            // Squaring makes the coin speed up: after 0.3 of 0.6 seconds it has gone a quarter of
            // the way. The target is read anew each time, so the coin follows it if it moves.
            object.setPosition(eng::mix(coin.From, m_CoinTarget->position(), share * share));
            // Reaching the full time frees the coin for the next fall.
            object.setActive(share < 1);
        }
    }

    void OnHide(bool, bool) override
    {
        // Otherwise coins caught in mid-flight would go on from there at the next show.
        for (const Coin& coin : m_Coins)
            coin.Place->object().setActive(false);
    }
};

} // namespace Corvane
