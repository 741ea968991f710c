#include "abilities/loot/ChestService.h"
#include "abilities/loot/ChestSetting.h"
#include "abilities/loot/screens/ChestStage.h"
#include "device/ISoundService.h"
#include "engine/assets/Asset.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/motion/Tweens.h"
#include "engine/tasks/Wait.h"
#include "engine/text/Texts.h"
#include "framework/IContext.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/ScreenView.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Opens chests one after the other, and shows what was in them. It can't be closed before the last one is
/// open. Rewards without a chest come out of a sack.
class ChestRewardScreen final : public ScreenView, public IInitializeWithContext {
    DESCRIBED(ChestRewardScreen, ScreenView)
    FIELD(eng::AssetRef<ChestStage>, m_Stage);
    FIELD(eng::AssetAddress, m_Sack); // its clip "attack" lets them out, as those of chests do
    FIELD(eng::Handle<TextHandler>, m_Title);
    FIELD(eng::Handle<eng::Object>, m_RewardsRoot);
    FIELD(eng::Handle<ItemSlotWidget>, m_RewardTemplate);
    FIELD(eng::Handle<GuiButton>, m_Button); // lies under everything: a tap anywhere goes on
    FIELD(eng::Handle<eng::Object>, m_ActivateOnOpen); // tells so
    FIELD(AudioActionSettingsId, m_OpenAudio);
    FIELD(float, m_IdleSeconds) = 0.5f; // real seconds, before the lid opens
    FIELD(float, m_LidSeconds) = 0.25f; // until the first thing flies out
    FIELD(float, m_SecondsBetween) = 0.09f;

    ISceneryService* m_SceneryService = nullptr;
    std::vector<ChestRewardData::Opened> m_Chests; // that are still to be opened, the next one last
    eng::Handle<ChestStage> m_OpenStage;
    bool m_IsOpening = false;
    bool m_IsNew = false; // the first chest waits for the screen

    void Initialize(IContext& context) override
    {
        m_SceneryService = context.Services().Require<ISceneryService>();
        m_Button->SetListener({this, &ChestRewardScreen::OnTap});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_Chests = dataDelivery.Require<ChestRewardData>()->Chests;
        std::reverse(m_Chests.begin(), m_Chests.end());
        m_RewardsRoot->setActive(false);
        m_ActivateOnOpen->setActive(false);
        m_Title->SetText("");
        m_IsOpening = m_IsNew = !m_Chests.empty();
        return eng::finished();
    }
    void OnShow(bool) override
    {
        if (std::exchange(m_IsNew, false)) // else it only comes back from under another screen
            eng::detach(OpenNext());
    }
    void OnCleanUp(bool) override
    {
        if (m_OpenStage)
            eng::destroy(&m_OpenStage->object());
    }
    eng::Task<bool> OnCanHideScreen(bool) override { return eng::finished(!m_IsOpening && m_Chests.empty()); }

    void OnTap()
    {
        if (m_IsOpening)
            return;
        if (m_Chests.empty())
            eng::detach(m_SceneryService->CloseTopScenery());
        else
            eng::detach(OpenNext());
    }

    eng::Task<> OpenNext()
    {
        if (m_Chests.empty())
            co_return;
        const ChestRewardData::Opened opened = std::move(m_Chests.back());
        m_Chests.pop_back();
        m_IsOpening = true;
        const eng::Subscription untilItIsOpen([screen = eng::Handle<ChestRewardScreen>(this)] {
            if (screen)
                screen->EndOpening();
        });
        m_RewardsRoot->setActive(false);
        m_ActivateOnOpen->setActive(false);
        co_await OpenChest(opened.Chest);
        co_await ShowRewards(opened.Reward.Rewards);
    }
    void EndOpening() // also when something couldn't be shown
    {
        m_ActivateOnOpen->setActive(true);
        m_IsOpening = false;
    }

    eng::Task<> OpenChest(ChestSettingId chestId)
    {
        const eng::CancelToken life = eng::life(*this);
        if (!m_OpenStage)
            m_OpenStage = &eng::copy(*m_Stage);
        const std::vector old(
            m_OpenStage->ChestRoot().children().begin(), m_OpenStage->ChestRoot().children().end());
        const auto* chest = chestId.IsEmpty() ? nullptr : chestId.GetSettings();
        m_Title->SetText(chest ? chest->GetItemName() : eng::translate("REWARD_TITLE"));
        const auto model
            = co_await eng::load<eng::ClipPlayer>(chest ? chest->m_OpenRewardTemplate : m_Sack, life);
        if (!m_OpenStage) // the screen was left
            co_return;
        for (eng::Object* object : old)
            eng::destroy(object);
        const eng::Handle<eng::ClipPlayer> lid(&eng::copy(*model, &m_OpenStage->ChestRoot()));
        eng::tween::punchScale(lid->object(), eng::Vec3(0.08f), static_cast<double>(m_IdleSeconds), 4, 0.5f);
        co_await eng::delay(static_cast<double>(m_IdleSeconds), eng::Clock::Real, life);
        if (lid && lid->isRunning()) // else nobody sees this place any more
            lid->play("attack");
        ISoundService::PlayNow(m_OpenAudio, SoundOf::Interface);
        co_await eng::delay(static_cast<double>(m_LidSeconds), eng::Clock::Real, life);
    }

    eng::Task<> ShowRewards(ItemList rewards)
    {
        const eng::CancelToken life = eng::life(*this);
        MergeStackableItems(rewards);
        m_RewardsRoot->setActive(true);
        const std::vector<ItemSlotWidget*> slots = PopulateChildWidgets(
            *m_RewardsRoot, *m_RewardTemplate, rewards.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < slots.size(); ++i) {
            slots[i]->SetItem(rewards[i]);
            slots[i]->object().setLocalScale(eng::Vec3(0));
            eng::tween::scale(slots[i]->object(), 1, 0.3)
                .delay(static_cast<double>(m_SecondsBetween) * static_cast<double>(i))
                .ease(eng::Ease::OutBack)
                .on(eng::Clock::Real);
        }
        co_await eng::delay(static_cast<double>(m_SecondsBetween) * static_cast<double>(slots.size()) + 0.2,
            eng::Clock::Real, life);
    }
};

} // namespace Corvane
