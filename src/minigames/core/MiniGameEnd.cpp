#include "core/ui/TextHandler.h"
#include "engine/motion/Tweens.h"
#include "framework/commands/CommandSetting.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "minigames/core/MiniGamesService.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// Shows what became of the tickets that were left.
class MiniGameConversionScreen final : public SimpleScreen {
    DESCRIBED(MiniGameConversionScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_TitleText);
    FIELD(eng::Handle<ItemSlotWidget>, m_Ticket);
    FIELD(eng::Handle<ItemSlotWidget>, m_Coins);
    FIELD(float, m_TransferDuration) = 1.5f; // seconds in which they are counted
    InventoryItemCreateData m_Replacement;

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const auto& conversion = *dataDelivery.Require<MiniGameConversion>();
        m_TitleText->SetText(conversion.Leftover.Sid->GetItemName()); // several festivals share theirs
        m_Ticket->SetItem(conversion.Leftover);
        m_Replacement = conversion.Replacement;
        m_Coins->SetItem(m_Replacement);
        return eng::finished();
    }
    void OnShow(bool) override
    {
        eng::tween::kill(*this);
        eng::tween::value<float>(0, static_cast<float>(m_Replacement.Count),
            static_cast<double>(m_TransferDuration),
            [this](float count) { m_Coins->SetCount(static_cast<int>(std::lround(count))); })
            .ease(eng::Ease::Linear)
            .bindTo(*this);
    }
};

/// Clears up after minigames that are over. The player has everything before the first screen shows it.
class MiniGameEndCommand final : public Command {
public:
    MiniGameEndCommand(const BaseCommandSetup& setup, const ScenerySettingId& scenery)
        : Command(setup)
        , m_Scenery(scenery)
    {
    }

private:
    eng::Task<> OnExecuteAsync() override
    {
        for (const MiniGameConversion& conversion : Service<MiniGamesService>().ConvertLeftovers())
            co_await Service<ISceneryService>().Show(m_Scenery, {conversion}).WaitForHide();
    }

    const ScenerySettingId m_Scenery;
};

class MiniGameEndCommandSetting final : public CommandSetting {
    DESCRIBED(MiniGameEndCommandSetting, CommandSetting)
    FIELD(ScenerySettingId, m_SceneryId);

    std::shared_ptr<Command> CreateEventCommand() const override
    {
        return std::make_shared<MiniGameEndCommand>(m_StartUpCmdSetup, m_SceneryId);
    }
};

/// Whether a game that is over has left anything.
class ConditionHasNonActiveMiniGameCurrency final : public Condition {
    DESCRIBED(ConditionHasNonActiveMiniGameCurrency, Condition)

    bool Holds(const IContext& context) const override
    {
        return context.Service<MiniGamesService>().HasLeftovers();
    }
};

} // namespace Corvane
