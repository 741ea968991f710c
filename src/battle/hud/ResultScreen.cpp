/*
 * Presents the outcome of a run: setup fills the page while it is unseen, OnShow adds the stage
 * behind it and starts the animations, and Leave ends the run. m_Rewards is what the slots are
 * built from, so doubling changes it first and then rebuilds them. The match data must be there
 * from setup until Leave, as the stage heroes and the doubling read it without a check. Subclasses
 * add their own part through ShowResult and Present.
 */
#include "battle/hud/ResultScreen.h"

#include "battle/hud/StageHeroes.h"
#include "battle/run/GameplayService.h"
#include "battle/run/IRunHost.h"
#include "battle/run/MatchData.h"
#include "cards/BaseUnitSetting.h"
#include "cards/ICardService.h"
#include "castle/campaign/CampaignMessages.h"
#include "engine/tasks/Join.h"
#include "engine/ui/Tweens.h"
#include "framework/IContext.h"
#include "inventory/widgets/BoosterCardWidget.h"
#include "ui/screens/ScreenHelpers.h"

namespace Corvane {

void ResultScreen::Initialize(IContext& context)
{
    m_GameplayService = context.Services().Require<GameplayService>();
    m_CardService = context.Services().Require<ICardService>();
    m_ClaimButton->SetListener({this, &ResultScreen::OnClaimClicked});
    // Paying is split in two: Double, handed over at each setup, gets the rewards, and ShowDoubled
    // redraws them once the button reports the purchase.
    m_DoubleButton->Bought.add({this, &ResultScreen::ShowDoubled});
}

eng::Task<> ResultScreen::OnSetupBeforeShow(const DependencyLocator& dataDelivery)
{
    const auto* result = dataDelivery.Require<GameFinishData>();
    const MatchData* match = m_GameplayService->GetMatchData();
    if (!match)
        throw eng::Error(eng::ErrorKind::InvalidState, "there is no battle that could have ended");
    m_StageName->SetText(match->Host->GetPlace(*match));

    m_Rewards = result->RewardInfo;
    m_DoubleButton->SetUse(
        {.Give = {this, &ResultScreen::Double}, .Items = match->Host->GetDoubled(m_Rewards)});
    ShowRewards();
    m_Flash->setAlpha(1);
    ShowResult(*result, *match);
    // Makes the next OnShow play the presentation once.
    m_IsNew = true;
    return LoadLeader();
}

/// Before the page is shown, or somebody else would sit there at first. A missing body keeps nobody from it.
eng::Task<> ResultScreen::LoadLeader()
{
    const CharacterSettingId leader = Service<ICharacterService>().GetEquippedCharacter();
    try {
        m_Leader = co_await eng::load<eng::Object>(leader->m_Template, eng::life(*this));
    } catch (...) {
        // Cancelling has to go on to the caller. Other failures are reported and swallowed, so the
        // screen still opens.
        if (eng::isCancelled(std::current_exception()))
            throw;
        eng::reportFailure(std::current_exception());
    }
}

/// In their places, but too small to be seen.
void ResultScreen::ShowRewards()
{
    // Lost rewards come after the gained ones, and the uids are padded with -1 to the same length.
    // With 3 gained and 2 lost there are 5 slots, of which those at index 3 and 4 are marked as
    // lost.
    ItemList rewards = m_Rewards.Rewards;
    rewards.insert(rewards.end(), m_Rewards.LostRewards.begin(), m_Rewards.LostRewards.end());
    std::vector<int> uids = m_Rewards.RewardInventoryUids;
    uids.resize(rewards.size(), -1);
    m_Slots.clear();
    for (ItemSlotWidget* slot :
        PopulateChildWidgets(*m_RewardsContent, *m_RewardSlot, rewards.size(), Widgets(), Surplus::Hide)) {
        // The count of slots stored so far is the index of this one, so it must be read before the
        // slot is added below.
        const size_t i = m_Slots.size();
        slot->SetItem(rewards[i], uids[i]);
        slot->SetLost(i >= m_Rewards.Rewards.size());
        slot->get<BoosterCardWidget>()->SetItem(rewards[i], *m_CardService);
        slot->object().setLocalScale(eng::Vec3(0));
        m_Slots.emplace_back(slot);
    }
    m_Panel->object().setActive(!rewards.empty());
    m_ClaimButton->object().setActive(false);
    m_DoubleGroup->setActive(false);
}

void ResultScreen::OnShow(bool)
{
    // The stage is added once and kept, so coming back from under another screen doesn't build a
    // second one.
    if (!m_OpenStage) {
        m_OpenStage = &AddToWorld(*m_Stage);
        ShowHeroes();
    }
    if (std::exchange(m_IsNew, false)) // else it only comes back from under another screen
        eng::detach(PresentResult());
}

void ResultScreen::ShowHeroes()
{
    auto* heroes = m_OpenStage->get<StageHeroes>();
    if (!heroes)
        return;
    std::vector<eng::AssetAddress> fighters;
    for (const UnitSettingId& hero : m_GameplayService->GetMatchData()->Heroes)
        fighters.push_back(hero->VisualTemplate);
    eng::detach(heroes->ShowHeroes(std::move(fighters)));
    eng::detach(heroes->ShowLeader(Context()));
    eng::detach(heroes->ShowWall(Context()));
    // Let go after ShowLeader was started, which loads the same template for itself. Without a
    // StageHeroes the function has returned above and the asset stays held.
    m_Leader.release();
}

eng::Task<> ResultScreen::PresentResult()
{
    constexpr float Rise = 80;
    constexpr double RiseSeconds = 0.22;
    constexpr double FlashSeconds = 0.4;
    eng::tween::alpha(*m_Flash, 0, FlashSeconds).on(eng::Clock::Real);
    // The place is read before the panel is moved 80 down, as the tween has to end exactly there.
    const eng::Vec2 place = m_Panel->position();
    m_Panel->setPosition(place - eng::Vec2(0, Rise));
    eng::tween::position(*m_Panel, place, RiseSeconds).ease(eng::Ease::OutBack).on(eng::Clock::Real);

    // Both parts run side by side, and the task ends when the slower one has.
    std::vector<eng::Task<>> parts;
    parts.push_back(Present());
    parts.push_back(PresentRewards(Offer::Double));
    return eng::all(std::move(parts));
}

eng::Task<> ResultScreen::PresentRewards(Offer offerAfterwards)
{
    for (size_t i = 0; i < m_Slots.size(); ++i) {
        // Waits before each slot: at 0.25 seconds, the fourth one appears after a full second. The
        // wait is tied to the life of the screen.
        co_await eng::delay(static_cast<double>(m_AnimationDelay), eng::Clock::Real, eng::life(*this));
        PopIn(m_Slots[i]->object(), 0, 0.2);
        m_Slots[i]->get<BoosterCardWidget>()->PlayCount();
    }
    // The buttons come after the last reward. An empty list, or rewards that can't be doubled,
    // leave just the one to go on.
    m_DoubleGroup->setActive(
        offerAfterwards == Offer::Double && !m_Slots.empty() && m_Rewards.CanUserDoubleGolds);
    m_ClaimButton->object().setActive(true);
    PopIn(*m_DoubleGroup, 0, 0.2);
    PopIn(m_ClaimButton->object(), 0, 0.2);
}

void ResultScreen::Double()
{
    const MatchData& match = *m_GameplayService->GetMatchData();
    // The host gets the rewards as they were before the merge. Afterwards m_Rewards holds both
    // shares, which is what ShowRewards then lays out.
    RewardInfo all = match.Host->ClaimDoubled(match, m_Rewards);
    Messages::Publish(CampaignMessages::BATTLE_END_DOUBLE_REWARD);
    all.AddMerge(m_Rewards);
    m_Rewards = std::move(all);
}

void ResultScreen::ShowDoubled()
{
    // Shrinks the slots and hides both buttons again, then plays the rewards anew. Offer::None
    // keeps the offer from coming a second time.
    ShowRewards();
    eng::detach(PresentRewards(Offer::None));
}

void ResultScreen::PopIn(eng::Object& object, float from, double seconds)
{
    // A tween still running on this object would otherwise pull at the same scale as the new one.
    eng::tween::kill(object);
    object.setLocalScale(eng::Vec3(from));
    eng::tween::scale(object, 1, seconds).ease(eng::Ease::OutBack).on(eng::Clock::Real);
}

eng::Task<bool> ResultScreen::OnCanHideScreen(bool)
{
    // Refuses to hide as long as there is match data, so the run has to end first.
    return eng::finished(m_GameplayService->GetMatchData() == nullptr);
}

void ResultScreen::Leave(const ScenerySettingId& showAfterwards, SceneryData data)
{
    m_DoubleGroup->setActive(false); // another finger may be on it, and soon there is nothing to double
    m_GameplayService->ExitGameplay(showAfterwards, std::move(data));
}

} // namespace Corvane
