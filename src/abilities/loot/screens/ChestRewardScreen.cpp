#include "abilities/loot/ChestService.h"
#include "abilities/loot/ChestSetting.h"
#include "abilities/loot/screens/BestPrizeWidget.h"
#include "abilities/loot/screens/ChestStage.h"
#include "cards/ICardService.h"
#include "core/ui/ImageExtensions.h"
#include "device/ISoundService.h"
#include "engine/assets/Asset.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/motion/Tweens.h"
#include "engine/tasks/Join.h"
#include "engine/text/Texts.h"
#include "engine/ui/Canvases.h"
#include "framework/IContext.h"
#include "inventory/CurrencyFlyoverService.h"
#include "inventory/ItemCategory.h"
#include "inventory/ItemSettingsCollection.h"
#include "inventory/widgets/BoosterCardWidget.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/ScreenView.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/PopIn.h"

namespace Corvane {

/// Chests stand side by side until a tap. Then they open one after the other, while the list of what was in
/// them grows; the best thing comes last. It can't be closed before, but another tap opens all at once. Coins
/// without a chest come out of a sack, other things stand there themselves: neither waits.
class ChestRewardScreen final : public ScreenView, public IInitializeWithContext {
    DESCRIBED(ChestRewardScreen, ScreenView)
    FIELD(eng::AssetRef<ChestStage>, m_Stage);
    FIELD(eng::AssetAddress, m_Sack); // its clip "attack" lets them out, as those of chests do
    FIELD(eng::Handle<eng::Image>, m_Picture); // of what comes without chest or sack
    FIELD(eng::Handle<TextHandler>, m_Title);
    FIELD(eng::Handle<eng::Object>, m_RewardsRoot);
    FIELD(eng::Handle<ItemSlotWidget>, m_RewardTemplate);
    FIELD(eng::Handle<GuiButton>, m_Button); // lies under everything: a tap anywhere goes on
    FIELD(eng::Handle<eng::Object>, m_OpenHint); // while closed chests wait for a tap
    FIELD(eng::Handle<eng::Object>, m_ActivateOnOpen); // tells that a tap goes on
    FIELD(eng::Handle<BestPrizeWidget>, m_BestPrize);
    FIELD(AudioActionSettingsId, m_OpenAudio);
    FIELD(float, m_IdleSeconds) = 0.5f; // real seconds, before a sack opens
    FIELD(float, m_LidSeconds) = 0.25f; // until the first thing flies out
    FIELD(float, m_SecondsToNextChest) = 0.75f;
    FIELD(float, m_BestSeconds) = 0.7f; // that the best thing is seen before it joins the others
    FIELD(float, m_Width) = 7.8f; // that they share, in metres

    ISceneryService* m_SceneryService = nullptr;
    std::vector<ChestRewardData::Opened> m_Chests;
    RewardInfo m_Best; // out of one of them; nothing without chests
    RewardInfo m_Found; // what is shown already
    size_t m_Places = 0; // for all that will be shown
    eng::Handle<ChestStage> m_OpenStage;
    bool m_IsOpening = false, m_IsClosed = false, m_IsSkipped = false; // the second waits for a tap
    eng::Tween m_Pause; // before the next chest opens
    std::vector<eng::Handle<BoosterCardWidget>> m_Pieces; // of all slots
    std::vector<eng::Handle<eng::ClipPlayer>> m_Lids;
    size_t m_OpenLids = 0; // the first ones
    bool m_IsNew = false; // they wait for the screen
    CurrencyFlyoverService::Held m_Held;

    void Initialize(IContext& context) override
    {
        m_SceneryService = context.Services().Require<ISceneryService>();
        m_Button->SetListener({this, &ChestRewardScreen::OnTap});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_Chests = dataDelivery.Require<ChestRewardData>()->Chests;
        ItemList all;
        for (const ChestRewardData::Opened& chest : m_Chests)
            all.insert(all.end(), chest.Reward.Rewards.begin(), chest.Reward.Rewards.end());
        m_Held = Service<CurrencyFlyoverService>().Hold(std::move(all));
        m_Picture->object().setActive(false);
        m_RewardsRoot->setActive(false);
        m_OpenHint->setActive(false);
        m_ActivateOnOpen->setActive(false);
        m_BestPrize->object().setActive(false);
        m_Title->SetText("");
        m_IsOpening = m_IsNew = !m_Chests.empty();
        m_IsClosed
            = std::ranges::any_of(m_Chests, [](const auto& opened) { return !opened.Chest.IsEmpty(); });
        m_IsSkipped = false;
        m_OpenLids = 0;
        m_Found = m_Best = {};
        RewardInfo together;
        for (const ChestRewardData::Opened& chest : m_Chests)
            together.AddMerge(chest.Reward);
        m_Places = together.Rewards.size() + together.LostRewards.size();
        if (m_IsClosed)
            FindBest(together);
        return eng::finished();
    }
    void OnShow(bool) override
    {
        if (std::exchange(m_IsNew, false))
            return eng::detach(OpenAll());
        for (size_t i = 0; i < m_OpenLids; ++i) // it comes back from under another screen
            if (m_Lids[i])
                m_Lids[i]->playFrom("attack", m_Lids[i]->state("attack").seconds);
    }
    void OnHide(bool stayOnStack, bool) override
    {
        if (!stayOnStack)
            Service<CurrencyFlyoverService>().LetFly(m_Held, m_RewardsRoot->position());
    }
    void OnCleanUp(bool) override { m_Held = nullptr; } // it may have been closed under another screen
    eng::Task<bool> OnCanHideScreen(bool) override { return eng::finished(!m_IsOpening); }

    void OnTap()
    {
        if (!m_IsOpening)
            return eng::detach(m_SceneryService->CloseTopScenery());
        if (!std::exchange(m_IsClosed, false))
            m_IsSkipped = true;
        m_Pause.complete();
    }

    /// The rarest; of equals what one keeps rather than what one spends.
    void FindBest(const RewardInfo& all)
    {
        const auto worth = [](const InventoryItemCreateData& item) {
            const RaritySettingId rarity = item.Rid.IsEmpty() ? item.Sid->GetItemRarity() : item.Rid;
            return std::pair(
                rarity.IsValid() ? rarity->SortOrder : 0, item.Sid->Category() != ItemCategory::Currency);
        };
        if (all.Rewards.empty())
            return;
        const auto best = std::ranges::max_element(all.Rewards, {}, worth);
        m_Best.Rewards = {*best};
        m_Best.RewardInventoryUids
            = {all.RewardInventoryUids[static_cast<size_t>(best - all.Rewards.begin())]};
    }
    /// Without the best thing, which comes at the end.
    void AddFound(const RewardInfo& reward)
    {
        m_Found.AddMerge(reward);
        for (size_t i = 0; i < m_Found.Rewards.size() && !m_Best.Rewards.empty(); ++i)
            if (m_Found.Rewards[i].Sid == m_Best.Rewards.front().Sid
                && m_Found.RewardInventoryUids[i] == m_Best.GetFirstRewardUid()) {
                m_Found.Rewards.erase(m_Found.Rewards.begin() + static_cast<ptrdiff_t>(i));
                m_Found.RewardInventoryUids.erase(
                    m_Found.RewardInventoryUids.begin() + static_cast<ptrdiff_t>(i));
            }
    }

    eng::Task<> Pause(double seconds) // until a tap
    {
        m_Pause = eng::tween::sequence().interval(seconds).on(eng::Clock::Real).bindTo(*this);
        if (m_IsSkipped)
            m_Pause.complete();
        return eng::attach(m_Pause.ended(), eng::life(*this)); // a run may begin in the middle of it
    }

    eng::Task<> OpenAll()
    {
        const eng::Subscription untilTheyAreOpen([screen = eng::Handle<ChestRewardScreen>(this)] {
            if (screen)
                screen->EndOpening();
        });
        co_await PlaceChests();
        co_await WaitForTap();
        m_Title->SetText(GetTitle());
        for (size_t i = 0; i < m_Lids.size(); ++i) {
            if (i > 0)
                co_await Pause(static_cast<double>(m_SecondsToNextChest));
            if (m_Lids[i] && m_Lids[i]->isRunning()) // else another screen hides it
                m_Lids[i]->play("attack");
            m_OpenLids = i + 1;
            ISoundService::PlayNow(m_OpenAudio, SoundOf::Interface);
            co_await Pause(static_cast<double>(m_LidSeconds));
            const size_t before = m_Found.Rewards.size();
            AddFound(m_Chests[i].Reward);
            ShowRewards(before, {});
        }
        if (!m_Best.Rewards.empty())
            co_await ShowBest();
        ShowRewards(m_Found.Rewards.size(), m_Found.LostRewards);
        for (const eng::Handle<BoosterCardWidget>& pieces : m_Pieces)
            pieces->PlayCount();
        co_await Pause(SecondsBetweenPops * static_cast<double>(m_Found.Rewards.size()) + 0.2);
        if (m_IsSkipped)
            for (const eng::Handle<BoosterCardWidget>& pieces : m_Pieces)
                eng::tween::complete(*pieces);
    }
    eng::Task<> WaitForTap()
    {
        constexpr double SecondsToShake = 2.2;
        if (!m_IsClosed)
            co_return co_await Pause(static_cast<double>(m_IdleSeconds));
        m_OpenHint->setActive(true);
        while (m_IsClosed) {
            co_await Pause(SecondsToShake);
            for (const eng::Handle<eng::ClipPlayer>& lid : m_Lids)
                if (lid && m_IsClosed)
                    Shake(lid->object());
        }
        m_OpenHint->setActive(false);
    }
    eng::Task<> ShowBest()
    {
        m_OpenStage->Celebrate();
        const bool isSeen = !m_IsSkipped;
        if (isSeen) {
            m_BestPrize->Appear(m_Best.Rewards.front(), m_Best.GetFirstRewardUid());
            co_await Pause(static_cast<double>(m_BestSeconds));
        }
        const size_t place = m_Found.Rewards.size();
        m_Found.AddMerge(m_Best);
        constexpr size_t PopsUntilItLands = 2;
        ShowRewards(place, {}, isSeen ? PopsUntilItLands : 0);
        eng::Canvases::current().layoutNow(&eng::Rectangle::require(*m_RewardsRoot));
        if (isSeen)
            m_BestPrize->FlyInto(m_Pieces[place]->object());
    }
    void EndOpening() // also when something couldn't be shown
    {
        m_ActivateOnOpen->setActive(true);
        m_IsOpening = false;
    }

    eng::Task<> PlaceChests()
    {
        const eng::CancelToken life = eng::life(*this);
        if (!m_OpenStage)
            m_OpenStage = &AddToWorld(*m_Stage);
        m_Title->SetText(GetTitle());
        const auto count = static_cast<float>(m_Chests.size());
        m_Lids.clear();
        for (size_t i = 0; i < m_Chests.size(); ++i) {
            const ChestSettingId& chest = m_Chests[i].Chest;
            if (chest.IsEmpty() && !FillsSack(m_Chests[i].Reward.Rewards)) {
                ShowPicture(m_Chests[i].Reward.Rewards.front().Sid);
                m_Lids.emplace_back();
                continue;
            }
            const auto model = co_await eng::load<eng::ClipPlayer>(
                chest.IsEmpty() ? m_Sack : chest->m_OpenRewardTemplate, life);
            if (!m_OpenStage) // the screen was left
                eng::throwCancelled();
            eng::ClipPlayer& lid = eng::copy(*model, &m_OpenStage->ChestRoot());
            lid.object().setLocalScale(lid.object().localScale() * (count > 1 ? 1.35f / count : 1));
            const float place = (static_cast<float>(i) + 0.5f) / count - 0.5f;
            lid.object().setPosition(m_OpenStage->ChestRoot().position() + eng::Vec3(place * m_Width, 0, 0));
            Shake(lid.object());
            m_Lids.emplace_back(&lid);
        }
    }

    bool FillsSack(const ItemList& rewards) const
    {
        const ItemSettingsID& coins = Settings<ItemSettingsCollection>().CoinID;
        return rewards.empty()
            || std::ranges::find(rewards, coins, &InventoryItemCreateData::Sid) != rewards.end();
    }
    void ShowPicture(const ItemSettingsID& item) const
    {
        m_Picture->object().setActive(true);
        eng::detach(LoadSprite(m_Picture, item->ItemIcon()));
        Shake(m_Picture->object());
    }
    void Shake(eng::Object& thing) const
    {
        eng::tween::complete(thing);
        eng::tween::punchScale(thing, thing.localScale() * 0.08f, static_cast<double>(m_IdleSeconds), 4, 0.5f)
            .on(eng::Clock::Real);
    }

    std::string GetTitle() const
    {
        const ChestRewardData::Opened& first = m_Chests.front();
        if (m_Chests.size() == 1 && !first.Chest.IsEmpty())
            return first.Count > 1
                ? eng::format(eng::translate("CARD_COPIES"), first.Count, first.Chest->GetItemName())
                : first.Chest->GetItemName();
        if (m_Chests.size() == 1 && first.Reward.Rewards.size() == 1)
            return first.Reward.Rewards.front().Sid->GetItemName();
        return eng::translate(m_IsClosed ? "SHOP_CHESTS" : "REWARD_TITLE");
    }

    /// The first ones lie there already. Those that were lost come last. All that is still to come has its
    /// place from the start.
    void ShowRewards(size_t before, const ItemList& lost, size_t popsBefore = 0)
    {
        m_RewardsRoot->setActive(true);
        const size_t kept = m_Found.Rewards.size(), known = kept + lost.size();
        const std::vector<ItemSlotWidget*> slots = PopulateChildWidgets(
            *m_RewardsRoot, *m_RewardTemplate, std::max(known, m_Places), Widgets(), Surplus::Hide);
        m_Pieces.clear();
        for (size_t i = 0; i < known; ++i) {
            m_Pieces.emplace_back(slots[i]->get<BoosterCardWidget>());
            m_Pieces.back()->SetItem(i < kept ? m_Found.Rewards[i] : lost[i - kept], Service<ICardService>());
            if (i < kept)
                slots[i]->SetItem(m_Found.Rewards[i], m_Found.RewardInventoryUids[i]);
            else
                slots[i]->SetItem(lost[i - kept]);
            slots[i]->SetLost(i >= kept);
        }
        for (size_t i = before; i < slots.size(); ++i) {
            if (i < known)
                PopIn(slots[i]->object(), popsBefore + i - before);
            else
                slots[i]->object().setLocalScale(eng::Vec3(0));
        }
    }
};

} // namespace Corvane
