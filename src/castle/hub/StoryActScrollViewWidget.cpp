#include "castle/hub/StoryActScrollViewWidget.h"

#include "battle/run/MatchMakingService.h"
#include "castle/campaign/CastleService.h"
#include "castle/hub/StoryActScrollViewCell.h"
#include "engine/motion/Tweens.h"
#include "engine/tasks/Wait.h"
#include "engine/text/Texts.h"
#include "framework/IContext.h"
#include "inventory/ItemSettingsCollection.h"
#include "settings/SettingsManager.h"
#include "shop/IShopService.h"
#include "ui/sceneries/IInputBlockingService.h"

namespace Corvane {

namespace {

constexpr float ScrollSeconds = 0.4f, FoldSeconds = 0.35f;

void Show(const eng::Handle<GuiButton>& button, bool isShown)
{
    if (button)
        button->object().setActive(isShown);
}

/// For a stage that is locked at the selected difficulty.
std::string WhatOpens(const StageSettingId& stage, const CastleService& castle)
{
    const bool isHard = castle.GetSelectedDifficulty() == StageDifficulty::Epic;
    if (isHard && !castle.IsStageCleared(stage, StageDifficulty::Common))
        return castle.Acts().GetHardStageCondition(stage);
    return LocalizedTermId(isHard ? "STAGE_LOCKED_HARD" : "STAGE_LOCKED")
        .GetTranslationFormatted(castle.GetStageNumber(stage) - 1);
}

} // namespace

void StoryActScrollViewWidget::Initialize(IContext& context)
{
    m_CastleService = context.Services().Require<CastleService>();
    m_MatchMakingService = context.Services().Require<MatchMakingService>();
    m_Inventory = context.Services().Require<IInventoryController>();
    m_ShopService = context.Services().Require<IShopService>();

    m_Language = eng::Texts::current().languageChanged.subscribe(
        {this, &StoryActScrollViewWidget::OnLanguageChanged});
    m_CostColour = m_StageCost->GetColor();
    m_View->context().Game = &context;
    m_View->moved.add({this, &StoryActScrollViewWidget::OnUpdatePosition});
    m_View->selectedChanged.add({this, &StoryActScrollViewWidget::OnItemSelected});
    m_PlayButton->SetListener({this, &StoryActScrollViewWidget::OnPlayButton});
    m_OpenActButton->SetListener({this, &StoryActScrollViewWidget::OnOpenActButton});
    if (m_StaticHeader)
        m_StaticHeader->SetListeners({this, &StoryActScrollViewWidget::OnOpenStoryButton},
            {this, &StoryActScrollViewWidget::OnCollapseActButton});
    if (m_ActNormalToggle && m_ActHardToggle) {
        m_ActNormalToggle->changed.add({this, &StoryActScrollViewWidget::OnNormalToggle});
        m_ActHardToggle->changed.add({this, &StoryActScrollViewWidget::OnHardToggle});
    }
    for (const eng::Handle<GuiButton>& button : {m_ScrollToLastLeftButton, m_ScrollToLastRightButton})
        if (button)
            button->SetListener({this, &StoryActScrollViewWidget::ScrollToLast});
}

void StoryActScrollViewWidget::OnShow(bool)
{
    SetDifficulty(m_CastleService->GetSelectedDifficulty());
    m_Inventory->RegisterItemChange(SettingsManager::Get<ItemSettingsCollection>()->EnergyID,
        {this, &StoryActScrollViewWidget::OnEnergyChanged});
}

void StoryActScrollViewWidget::OnBeforeHide(bool, bool)
{
    // Who leaves while it scrolls comes back to where it was going.
    m_CastleService->Acts().SetScrollInitialized(m_View->isMoving() ? m_View->selected() : m_SelectedIndex);
}

void StoryActScrollViewWidget::OnHide(bool, bool)
{
    m_Inventory->UnRegisterItemChange(SettingsManager::Get<ItemSettingsCollection>()->EnergyID,
        {this, &StoryActScrollViewWidget::OnEnergyChanged});
}

// --- the list

const StoryActPair& StoryActScrollViewWidget::SelectedPair() const
{
    const std::vector<StoryActPair>& entries = m_View->entries();
    return entries[static_cast<size_t>(std::clamp(m_SelectedIndex, 0, m_View->count() - 1))];
}

void StoryActScrollViewWidget::UpdateData()
{
    std::vector<StoryActPair> entries = m_CastleService->Acts().GetStoryActPair();
    Filling.tell(entries);
    m_View->setEntries(std::move(entries));
}

std::vector<StoryActSettingId> StoryActScrollViewWidget::AllActs() const
{
    return m_CastleService->Acts().GetAllActs();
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
    const int nearest = std::clamp(eng::nearestInt(static_cast<double>(position)), 0, m_View->count() - 1);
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
    m_View->jump(m_CastleService->Acts().GetStageScrollIndex(actOrStage));
}

void StoryActScrollViewWidget::ScrollTo(eng::Guid actOrStage)
{
    UpdateData();
    m_View->scrollTo(m_CastleService->Acts().GetStageScrollIndex(actOrStage), ScrollSeconds);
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
    StoryActs& acts = m_CastleService->Acts();
    acts.SetStoryActShown(act, folded);
    JumpTo(folded ? act.GetGuid() : acts.GetHighestAvailableStage(act).GetGuid());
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
    m_View->scrollTo(m_SelectedIndex + 1, ScrollSeconds);
    co_await eng::delay(ScrollSeconds + 0.1, eng::Clock::Real, eng::life(*this));
}

eng::Task<> StoryActScrollViewWidget::ScrollToNextAct()
{
    StoryActs& acts = m_CastleService->Acts();
    for (const StoryActSettingId& act : acts.GetAllCurrentActs())
        acts.SetStoryActShown(act, true);
    JumpTo(acts.GetHighestUnlockedAct(StoryActs::Among::Current).GetGuid());
    co_await eng::delay(0.5, eng::Clock::Real, eng::life(*this));
}

eng::Task<> StoryActScrollViewWidget::AnimateRewards(StageSettingId stage)
{
    m_CastleService->Acts().SetStoryActShown(m_CastleService->Acts().GetActFromStage(stage), false);
    JumpTo(stage.GetGuid());
    if (StoryStageWidget* shown = SelectedStage())
        co_await shown->AnimateRewards();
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
    if (m_ReplayGroup)
        m_ReplayGroup->setActive(isStage
            && m_CastleService->IsStageCleared(
                entry.StageSettingId, m_CastleService->GetSelectedDifficulty()));
    Show(m_OpenActButton, !isStage && isOpen);
    m_LockedGroup->setActive(!isOpen);
    if (!isOpen)
        m_LockedText->SetText(isStage ? WhatOpens(entry.StageSettingId, *m_CastleService)
                                      : entry.StoryActSettingId->GetConditionText());
    UpdatePlayCost();
    if (m_StaticHeader)
        m_StaticHeader->SetData(entry.StoryActSettingId, Context());
    UpdateScrollButtons();
    Changed.tell();
}

void StoryActScrollViewWidget::UpdatePlayCost()
{
    const StageSettingId& stage = SelectedPair().StageSettingId;
    if (!stage.IsEmpty())
        m_StageCost->SetText(std::to_string(m_CastleService->GetStageCost(stage)),
            m_CastleService->HasEnergyForStage(stage) ? m_CostColour : m_TooExpensive);
}

int StoryActScrollViewWidget::NewestIndex() const
{
    StoryActs& acts = m_CastleService->Acts();
    const StageSettingId stage = acts.GetNewestStage();
    const StoryActSettingId act = acts.GetActFromStage(stage);
    const bool isFolded = !act.IsEmpty() && acts.IsStoryActShown(act);
    return acts.GetStageScrollIndex(isFolded ? act.GetGuid() : stage.GetGuid());
}

void StoryActScrollViewWidget::UpdateScrollButtons()
{
    if (!m_ScrollToLastLeftButton && !m_ScrollToLastRightButton)
        return;
    const int last = NewestIndex();
    Show(m_ScrollToLastLeftButton, last < m_SelectedIndex);
    Show(m_ScrollToLastRightButton, last > m_SelectedIndex);
}

// --- what the player does

void StoryActScrollViewWidget::SetDifficulty(StageDifficulty difficulty)
{
    m_CastleService->SetDifficulty(difficulty);
    if (m_ActNormalToggle && m_ActHardToggle) {
        m_ActNormalToggle->setSilently(difficulty == StageDifficulty::Common);
        m_ActHardToggle->setSilently(difficulty == StageDifficulty::Epic);
    }
    UpdateData();
    m_View->jump(StartIndex());
}

bool StoryActScrollViewWidget::IsOpen(const StoryActPair& entry) const
{
    return entry.IsActShown()
        ? m_CastleService->Acts().IsStoryActUnlocked(entry.StoryActSettingId)
        : m_CastleService->IsStageUnlocked(entry.StageSettingId, m_CastleService->GetSelectedDifficulty());
}

int StoryActScrollViewWidget::StartIndex() const
{
    const int left = m_CastleService->Acts().GetLastScrollIndex();
    if (left < 0 || left >= m_View->count())
        return NewestIndex();
    const StoryActPair& entry = m_View->entries()[static_cast<size_t>(left)];
    const bool isDone = !entry.IsActShown() && m_CastleService->IsDoneWith(entry.StageSettingId);
    return m_LeadsOn && (isDone || !IsOpen(entry)) ? NewestIndex() : left;
}

void StoryActScrollViewWidget::ChooseDifficulty(StageDifficulty difficulty)
{
    if (difficulty != m_CastleService->GetSelectedDifficulty())
        m_CastleService->Acts().SetScrollInitialized(m_SelectedIndex);
    SetDifficulty(difficulty);
}

eng::Task<> StoryActScrollViewWidget::Play()
{
    if (IsScrolling())
        co_return;
    const eng::Handle<GuiButton> button = m_PlayButton;
    IShopService& shop = *m_ShopService;
    button->setInteractable(false);
    const eng::Subscription untilItIsOver([button] {
        if (button.exists())
            button->setInteractable(true);
    });
    const MatchStart start = co_await m_MatchMakingService->StartGameplay(SelectedPair().StageSettingId);
    if (!button.exists())
        co_return; // the hub was closed during the run
    if (start == MatchStart::NotEnoughEnergy)
        shop.OpenShop(ShopVisit::For(SettingsManager::Get<ItemSettingsCollection>()->EnergyID));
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
        m_CastleService->Acts().OpenStoryActBook(SelectedPair().StoryActSettingId);
}

void StoryActScrollViewWidget::ScrollToLast()
{
    const StageSettingId stage = m_CastleService->Acts().GetNewestStage();
    m_CastleService->Acts().SetStoryActShown(m_CastleService->Acts().GetActFromStage(stage), false);
    ScrollTo(stage.GetGuid());
}

} // namespace Corvane
