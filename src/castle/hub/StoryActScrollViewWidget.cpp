#include "castle/hub/StoryActScrollViewWidget.h"

#include "battle/run/MatchMakingService.h"
#include "castle/campaign/CampaignNews.h"
#include "castle/campaign/StageRewards.h"
#include "castle/campaign/StoryActs.h"
#include "castle/hub/StoryActScrollViewCell.h"
#include "engine/motion/Tweens.h"
#include "engine/tasks/Wait.h"
#include "engine/text/Texts.h"
#include "framework/IContext.h"
#include "inventory/ItemSettingsCollection.h"
#include "settings/SettingsManager.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/widgets/SpendingButton.h"

namespace Corvane {

namespace {

constexpr float ScrollSeconds = 0.4f, FoldSeconds = 0.35f;

void Show(const eng::Handle<GuiButton>& button, bool isShown)
{
    if (button)
        button->object().setActive(isShown);
}

/// For a stage that is locked at the selected difficulty.
std::string WhatOpens(const StageSettingId& stage, const CastleService& castle, const StoryActs& acts)
{
    const int before = castle.GetStageNumber(stage) - 1;
    if (castle.GetSelectedDifficulty() == StageDifficulty::Common)
        return LocalizedTermId("STAGE_LOCKED").GetTranslationFormatted(before);
    if (!castle.IsStageCleared(stage, StageDifficulty::Common))
        return acts.GetHardStageCondition(stage);
    if (!castle.IsNormalDone(stage))
        return eng::translate("STAGE_LOCKED_STARS");
    const EpicDifficultyRule& rule = stage->EpicDifficultyRule;
    return rule.IsFirstStage
        ? LocalizedTermId("STAGE_LOCKED").GetTranslationFormatted(castle.GetStageNumber(rule.OpensAfter))
        : LocalizedTermId("STAGE_LOCKED_HARD").GetTranslationFormatted(before);
}

} // namespace

void StoryActScrollViewWidget::Initialize(IContext& context)
{
    m_Inventory = context.Services().Require<IInventoryController>();

    eng::Texts::current().languageChanged.add({this, &StoryActScrollViewWidget::OnLanguageChanged});
    m_CostColour = m_StageCost->GetColor();
    m_View->context().Game = &context;
    m_View->moved.add({this, &StoryActScrollViewWidget::OnUpdatePosition});
    m_View->selectedChanged.add({this, &StoryActScrollViewWidget::OnItemSelected});
    m_PlayButton->SetListener({this, &StoryActScrollViewWidget::OnPlayButton});
    m_PlayButton->object().getOrAdd<SpendingButton>();
    m_OpenActButton->SetListener({this, &StoryActScrollViewWidget::OnOpenActButton});
    if (m_StaticHeader)
        m_StaticHeader->SetListeners({this, &StoryActScrollViewWidget::OnOpenStoryButton},
            {this, &StoryActScrollViewWidget::OnCollapseActButton});
    if (m_ActHardToggle)
        m_ActHardToggle->changed.add({this, &StoryActScrollViewWidget::OnHardToggle});
    for (const eng::Handle<GuiButton>& button : {m_ScrollToLastLeftButton, m_ScrollToLastRightButton})
        if (button)
            button->SetListener({this, &StoryActScrollViewWidget::ScrollToLast});
}

void StoryActScrollViewWidget::OnShow(bool)
{
    const bool isFirstLook = Service<CampaignList>().GetLastScrollIndex() < 0; // since the game was started
    SetDifficulty(Difficulty());
    if (m_LeadsOn)
        LeadOn();
    if (const StageSettingId hard = GetHardStage();
        isFirstLook && !hard.IsEmpty() && !hard->EpicDifficultyRule.IsFirstStage) // the player has begun them
        GoToHardStage(hard);
    m_Inventory->RegisterItemChange(
        Settings<ItemSettingsCollection>().EnergyID, {this, &StoryActScrollViewWidget::OnEnergyChanged});
}

void StoryActScrollViewWidget::LeadOn()
{
    const StoryActPair& entry = SelectedPair();
    auto& list = Service<CampaignList>();
    const StageSettingId chosen = list.GetChosenStage(); // none: an act rested here
    const bool hasOnlyLooked
        = !chosen.IsEmpty() && (entry.IsActShown() || entry.StageSettingId == list.GetSeenStage());
    list.SetSeenStage({});
    if (!hasOnlyLooked && HasMoreToDo(entry))
        return;
    if (!entry.IsActShown() && Service<CampaignNews>().IsDoneWith(entry.StageSettingId))
        Service<CampaignNews>().SetLedOn();
    const StageSettingId stage = hasOnlyLooked && HasMoreToDo({{}, chosen})
        ? chosen
        : Service<StoryActs>().GetNewestStage(Difficulty());
    Unfold(stage);
    JumpTo(stage.GetGuid());
}

void StoryActScrollViewWidget::GoToHardStage(const StageSettingId& stage)
{
    ChooseDifficulty(StageDifficulty::Epic);
    Unfold(stage);
    JumpTo(stage.GetGuid());
}

void StoryActScrollViewWidget::OnBeforeHide(bool, bool)
{
    if (m_LeadsOn)
        Service<CampaignList>().SetChosenStage(SelectedPair().StageSettingId);
    // Who leaves while it scrolls comes back to where it was going.
    Service<CampaignList>().SetScrollInitialized(m_View->isMoving() ? m_View->selected() : m_SelectedIndex);
}

void StoryActScrollViewWidget::OnHide(bool, bool)
{
    m_Inventory->UnRegisterItemChange(
        Settings<ItemSettingsCollection>().EnergyID, {this, &StoryActScrollViewWidget::OnEnergyChanged});
}

// --- the list

const StoryActPair& StoryActScrollViewWidget::SelectedPair() const
{
    const std::vector<StoryActPair>& entries = m_View->entries();
    if (entries.empty())
        throw eng::Error(eng::ErrorKind::InvalidState, "the campaign has no act with stages");
    return entries[static_cast<size_t>(std::clamp(m_SelectedIndex, 0, m_View->count() - 1))];
}

void StoryActScrollViewWidget::UpdateData()
{
    std::vector<StoryActPair> entries = Service<CampaignList>().GetStoryActPair();
    Filling.tell(entries);
    m_View->setEntries(std::move(entries));
}

void StoryActScrollViewWidget::OnLanguageChanged()
{
    if (m_View->count() == 0)
        return;
    m_View->refresh();
    Update();
}

void StoryActScrollViewWidget::OnUpdatePosition(float position)
{
    const int last = std::max(m_View->count() - 1, 0);
    const int nearest = std::clamp(eng::nearestInt(static_cast<double>(position)), 0, last);
    if (nearest != m_SelectedIndex)
        OnItemSelected(nearest);
}

void StoryActScrollViewWidget::OnItemSelected(int index)
{
    m_SelectedIndex = index;
    Update();
}

void StoryActScrollViewWidget::JumpTo(eng::Guid actOrStage)
{
    UpdateData();
    m_View->jump(Service<CampaignList>().GetStageScrollIndex(actOrStage));
}

void StoryActScrollViewWidget::ScrollTo(eng::Guid actOrStage)
{
    UpdateData();
    m_View->scrollTo(Service<CampaignList>().GetStageScrollIndex(actOrStage), ScrollSeconds);
}

eng::Task<> StoryActScrollViewWidget::SetFolded(StoryActSettingId act, bool folded)
{
    const eng::Handle<StoryActScrollViewWidget> self(this);
    const eng::Subscription blocker = Service<IInputBlockingService>().Block();
    m_View->context().Folding = act;
    if (folded)
        co_await Spread(1, 0);
    if (!self)
        co_return;
    m_View->context().Spread = folded ? 1 : 0;
    Service<CampaignList>().SetStoryActShown(act, folded);
    JumpTo(folded ? act.GetGuid() : Service<StoryActs>().GetHighestAvailableStage(act).GetGuid());
    if (!folded)
        co_await Spread(0, 1);
}

eng::Task<> StoryActScrollViewWidget::Spread(float from, float to)
{
    const eng::Handle<StoryActScrollView> view = m_View;
    return eng::tween::value(from, to, FoldSeconds,
        [view](float spread) {
            view->context().Spread = spread;
            view->setPosition(view->position()); // its cells find their places anew
        })
        .ease(eng::Ease::InOutQuad)
        .on(eng::Clock::Real)
        .bindTo(*view)
        .ended();
}

eng::Task<> StoryActScrollViewWidget::ScrollToNext()
{
    if (IsScrolling() || SelectedPair().StageSettingId != Service<CampaignNews>().LastWin().Stage)
        co_return; // the player has gone elsewhere meanwhile
    Service<CampaignNews>().SetLedOn();
    m_View->scrollTo(m_SelectedIndex + 1, ScrollSeconds);
    co_await eng::delay(ScrollSeconds + 0.1, eng::Clock::Real, eng::life(*this));
}

eng::Task<> StoryActScrollViewWidget::ScrollToNextAct()
{
    const auto& acts = Service<StoryActs>();
    for (const StoryActSettingId& act : acts.GetActs(Difficulty()))
        Service<CampaignList>().SetStoryActShown(act, true);
    JumpTo(acts.GetHighestUnlockedAct(Difficulty()).GetGuid());
    co_await eng::delay(0.5, eng::Clock::Real, eng::life(*this));
}

eng::Task<eng::Handle<eng::Object>> StoryActScrollViewWidget::ShowThing(eng::Guid stage)
{
    const StageSettingId id(stage);
    if (!id.IsValid(Report::Silent) || !Service<CastleService>().IsStageUnlocked(id, Difficulty()))
        co_return nullptr;
    const StoryActSettingId act = Service<StoryActs>().GetActFromStage(id, Difficulty());
    if (act.IsEmpty() || !Service<StoryActs>().IsStoryActUnlocked(act))
        co_return nullptr; // its first stage may be won to, but stars are missing
    const eng::Handle<StoryActScrollViewWidget> self(this);
    Unfold(id);
    ScrollTo(stage);
    co_await eng::until([self] { return !self || !self->IsScrolling(); });
    co_return self ? &self->m_PlayButton->object() : nullptr;
}

eng::Task<> StoryActScrollViewWidget::AnimateRewards(StageSettingId stage)
{
    Unfold(stage);
    JumpTo(stage.GetGuid());
    if (StoryStageWidget* shown = SelectedStage())
        co_await shown->AnimateRewards();
}

StageDifficulty StoryActScrollViewWidget::Difficulty() const
{
    return Service<CastleService>().GetSelectedDifficulty();
}

void StoryActScrollViewWidget::Unfold(const StageSettingId& stage)
{
    Service<CampaignList>().SetStoryActShown(
        Service<StoryActs>().GetActFromStage(stage, Difficulty()), false);
}

StoryStageWidget* StoryActScrollViewWidget::SelectedStage() const
{
    std::vector<StoryActScrollViewCell*> cells;
    m_View->object().below(cells);
    for (const StoryActScrollViewCell* cell : cells)
        if (cell->entry() == m_SelectedIndex)
            return &cell->Stage();
    return nullptr;
}

// --- the entry in the middle

void StoryActScrollViewWidget::Update()
{
    const StoryActPair& entry = SelectedPair();
    const bool isStage = !entry.IsActShown(), isOpen = IsOpen(entry);
    Show(m_PlayButton, isStage && isOpen);
    ShowWhetherWon(entry.StageSettingId);
    Show(m_OpenActButton, !isStage && isOpen);
    m_LockedGroup->setActive(!isOpen);
    if (!isOpen) {
        const std::string why = isStage
            ? WhatOpens(entry.StageSettingId, Service<CastleService>(), Service<StoryActs>())
            : Service<StoryActs>().GetConditionText(entry.StoryActSettingId);
        m_LockedText->SetText(why);
        m_LockedText->object().setActive(!why.empty()); // of an act that is only announced nobody knows
    }
    UpdatePlayCost();
    if (m_StaticHeader)
        m_StaticHeader->SetData(entry.StoryActSettingId, Context());
    UpdateScrollButtons();
    Changed.tell();
}

StageSettingId StoryActScrollViewWidget::GetHardStage() const
{
    const auto& castle = Service<CastleService>();
    const auto& acts = Service<StoryActs>();
    const StageSettingId& stage = SelectedPair().StageSettingId;
    if (!m_LeadsOn || Difficulty() != StageDifficulty::Common || stage.IsEmpty()
        || stage != acts.GetLastStage(StageDifficulty::Common)
        || !castle.IsStageCleared(stage, StageDifficulty::Common))
        return {};
    const StageSettingId hard = acts.GetNewestStage(StageDifficulty::Epic);
    const bool isNext = !hard.IsEmpty() && castle.IsStageUnlocked(hard, StageDifficulty::Epic)
        && !castle.IsStageCleared(hard, StageDifficulty::Epic);
    return isNext ? hard : StageSettingId();
}

StageSettingId StoryActScrollViewWidget::GetOpenedStage() const
{
    const auto& news = Service<CampaignNews>();
    const std::vector<StoryActPair>& entries = m_View->entries();
    const int next = m_SelectedIndex + 1;
    const bool isOnTheWay = m_View->isMoving() && m_View->selected() == next;
    if (!m_LeadsOn || !(news.HasStage() || isOnTheWay) || next >= m_View->count()
        || SelectedPair().StageSettingId != news.LastWin().Stage)
        return {};
    const StoryActPair& opened = entries[static_cast<size_t>(next)];
    if (!IsOpen(opened))
        return {};
    return opened.IsActShown() ? Service<StoryActs>().GetHighestAvailableStage(opened.StoryActSettingId)
                               : opened.StageSettingId;
}

void StoryActScrollViewWidget::ShowWhetherWon(const StageSettingId& stage)
{
    const auto& castle = Service<CastleService>();
    const bool isWon = !stage.IsEmpty() && castle.IsStageCleared(stage, Difficulty());
    if (m_ReplayGroup)
        m_ReplayGroup->setActive(isWon);
    if (m_FirstTimeGroup)
        m_FirstTimeGroup->setActive(!isWon);
    if (!m_ReplayText || !isWon)
        return;
    if (const StageSettingId opened = GetOpenedStage(); !opened.IsEmpty())
        return m_ReplayText->SetText(castle.GetStageName(opened));
    const StageSettingId hard = GetHardStage();
    m_ReplayText->SetText(LocalizedTermId(hard.IsEmpty() ? "HUB_REPLAY" : "HUB_HARD")
            .GetTranslationFormatted(castle.GetStageNumber(hard.IsEmpty() ? stage : hard)));
}

void StoryActScrollViewWidget::UpdatePlayCost()
{
    const StageSettingId opened = GetOpenedStage(), hard = GetHardStage();
    const StageSettingId& stage = !opened.IsEmpty() ? opened
        : !hard.IsEmpty()                           ? hard
                                                    : SelectedPair().StageSettingId;
    if (!stage.IsEmpty())
        m_StageCost->SetText(std::to_string(Service<CastleService>().GetStageCost(stage)),
            Service<CastleService>().HasEnergyForStage(stage) ? m_CostColour : m_TooExpensive);
}

int StoryActScrollViewWidget::NewestIndex() const
{
    const auto& list = Service<CampaignList>();
    const StageSettingId stage = Service<StoryActs>().GetNewestStage(Difficulty());
    const StoryActSettingId act = Service<StoryActs>().GetActFromStage(stage, Difficulty());
    const bool isFolded = !act.IsEmpty() && list.IsStoryActShown(act);
    return list.GetStageScrollIndex(isFolded ? act.GetGuid() : stage.GetGuid());
}

void StoryActScrollViewWidget::UpdateScrollButtons()
{
    if (!m_ScrollToLastLeftButton && !m_ScrollToLastRightButton)
        return;
    const int last = NewestIndex();
    Show(m_ScrollToLastLeftButton, last < m_SelectedIndex);
    Show(m_ScrollToLastRightButton, last > m_SelectedIndex);
    const StageSettingId newest = Service<StoryActs>().GetNewestStage(Difficulty());
    for (const eng::Handle<TextHandler>& text : m_LastStageTexts)
        text->SetText(Service<CastleService>().GetStageName(newest));
}

// --- what the player does

void StoryActScrollViewWidget::SetDifficulty(StageDifficulty difficulty)
{
    Service<CastleService>().SetDifficulty(difficulty);
    if (m_ActNormalToggle && m_ActHardToggle)
        (difficulty == StageDifficulty::Epic ? m_ActHardToggle : m_ActNormalToggle)->setSilently(true);
    if (Service<CampaignList>().GetLastScrollIndex() < 0) // nobody has been there yet
        Unfold(Service<StoryActs>().GetNewestStage(difficulty));
    UpdateData();
    m_View->jump(StartIndex());
}

bool StoryActScrollViewWidget::IsOpen(const StoryActPair& entry) const
{
    return entry.IsActShown() ? Service<StoryActs>().IsStoryActUnlocked(entry.StoryActSettingId)
                              : Service<CastleService>().IsStageUnlocked(entry.StageSettingId, Difficulty());
}

int StoryActScrollViewWidget::StartIndex() const
{
    const int left = Service<CampaignList>().GetLastScrollIndex();
    return left < 0 || left >= m_View->count() ? NewestIndex() : left;
}

bool StoryActScrollViewWidget::HasMoreToDo(const StoryActPair& entry) const
{
    if (!IsOpen(entry))
        return false;
    if (!entry.IsActShown())
        return !Service<CampaignNews>().IsDoneWith(entry.StageSettingId);
    return std::ranges::any_of(AllChests, [&](StageClearRewardType chest) { // its panel opens all of them
        return Service<StageRewards>().GetNumberOfUncollectedRewards(entry.StoryActSettingId, chest) > 0;
    });
}

void StoryActScrollViewWidget::ChooseDifficulty(StageDifficulty difficulty)
{
    if (difficulty != Difficulty())
        Service<CampaignList>().SetScrollInitialized(m_SelectedIndex);
    SetDifficulty(difficulty);
}

eng::Task<> StoryActScrollViewWidget::Play()
{
    if (IsScrolling() && !(m_View->isLed() && m_View->selected() == m_SelectedIndex)) // it passes this one
        co_return;
    if (const StageSettingId hard = GetHardStage(); !hard.IsEmpty())
        GoToHardStage(hard);
    StageSettingId stage = SelectedPair().StageSettingId;
    if (const StageSettingId opened = GetOpenedStage(); !opened.IsEmpty()) {
        stage = opened;
        eng::detach(Service<CampaignNews>().ShowStage());
    }
    Service<CampaignList>().SetSeenStage({}); // he has chosen it
    const eng::Handle<GuiButton> button = m_PlayButton;
    button->setInteractable(false);
    const eng::Subscription untilItIsOver([button] {
        if (button.exists())
            button->setInteractable(true);
    });
    co_await Service<MatchMakingService>().StartGameplay(stage);
}

void StoryActScrollViewWidget::OnOpenActButton()
{
    if (!IsScrolling())
        eng::detach(SetFolded(SelectedPair().StoryActSettingId, false));
}

void StoryActScrollViewWidget::OnCollapseActButton()
{
    if (!IsScrolling())
        eng::detach(SetFolded(SelectedPair().StoryActSettingId, true));
}

void StoryActScrollViewWidget::OnOpenStoryButton()
{
    if (!IsScrolling())
        Service<StoryActs>().OpenStoryActBook(SelectedPair().StoryActSettingId);
}

void StoryActScrollViewWidget::ScrollToLast()
{
    const StageSettingId stage = Service<StoryActs>().GetNewestStage(Difficulty());
    Unfold(stage);
    ScrollTo(stage.GetGuid());
}

} // namespace Corvane
