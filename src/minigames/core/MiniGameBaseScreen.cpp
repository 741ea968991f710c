#include "minigames/core/MiniGameBaseScreen.h"

#include "abilities/loot/ChestService.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Palette.h"
#include "engine/tasks/Join.h"
#include "engine/text/Texts.h"
#include "engine/ui/Tweens.h"
#include "inventory/RaritySetting.h"
#include "minigames/core/RewardSlot.h"
#include "quests/system/QuestSystemService.h"
#include "ui/dialogs/InfoScreenData.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

void MiniGameBaseScreen::Initialize(IContext&)
{
    m_QuestButton->SetListener({this, &MiniGameBaseScreen::OpenQuests});
    m_InfoButton->SetListener({this, &MiniGameBaseScreen::OpenInfo});
    m_SkipButton->SetListener({this, &MiniGameBaseScreen::OnSkip});
}

eng::Task<> MiniGameBaseScreen::OnSetupBeforeShow(const DependencyLocator& dataDelivery)
{
    const auto* data = dataDelivery.Get<EventData>();
    m_Event = data ? data->Event : EventeryEventSettingId();
    m_IsClosing = m_IsOnTop = false;
    if (m_Model && !m_OpenModel)
        m_OpenModel = &AddToWorld(*m_Model);
    m_SkipButton->object().setActive(false);
    m_Prize->object().setActive(false);
    m_BigWord->object().setActive(false);
    if (BaseMiniGameBehaviour* game = Game()) {
        m_Event = game->EventId();
        game->SetScreenOpenData();
        game->OpenBoard();
    }
    m_Head->SetGame(m_Event);
    return eng::finished();
}

void MiniGameBaseScreen::OnShow(bool)
{
    if (Game())
        ShowBoard();
    Follow(Service<QuestSystemService>().Changed, {this, &MiniGameBaseScreen::ShowQuestNews});
}

void MiniGameBaseScreen::OnUpdate(float, bool isTopScreen)
{
    m_IsOnTop &= isTopScreen;
    if (!isTopScreen || m_IsPlaying || m_IsClosing)
        return;
    if (Game()) {
        if (!std::exchange(m_IsOnTop, true))
            OnComeToTop();
        return;
    }
    m_IsClosing = true;
    Service<IFlyOverManager>().Hint(eng::translate("GAME_OVER"));
    eng::detach(Service<ISceneryService>().CloseTopScenery());
}

void MiniGameBaseScreen::PutAt(eng::Object& element, eng::Vec2 pixel)
{
    if (const std::optional<eng::Vec2> at = eng::Rectangle::require(*element.parent()).toLocal(pixel))
        eng::Rectangle::require(element).setPosition(*at);
}

// --- the way to other screens

void MiniGameBaseScreen::ShowQuestNews()
{
    const BaseMiniGameBehaviour* game = Game();
    const int count = game ? game->GetClaimableQuestCount() : 0;
    m_QuestNotifyGroup->setActive(count > 0);
    m_QuestNotifyCount->SetText(std::to_string(count));
}

void MiniGameBaseScreen::OpenQuests()
{
    Service<ISceneryService>().Show(m_QuestScenery, {EventData(m_Event)});
}

void MiniGameBaseScreen::OpenInfo()
{
    if (const BaseMiniGameBehaviour* game = Game())
        Service<ISceneryService>().Show(
            m_InfoScenery, {InfoScreenData(game->BaseSettings().m_DescriptionTermId)});
}

// --- showing a move

eng::Subscription MiniGameBaseScreen::StartPlaying()
{
    m_IsPlaying = true;
    m_IsSkipped = false;
    m_SkipButton->object().setActive(true);
    m_BackBlock = Service<IInputBlockingService>().Block(IInputBlockingService::Blocks::BackOnly);
    return eng::Subscription([screen = eng::Handle<MiniGameBaseScreen>(this)] {
        if (screen)
            screen->StopPlaying();
    });
}

void MiniGameBaseScreen::StopPlaying()
{
    m_IsPlaying = false;
    m_SkipButton->object().setActive(false);
    m_BackBlock.end();
}

void MiniGameBaseScreen::OnSkip()
{
    m_IsSkipped = true;
    m_Motion.complete();
}

eng::Task<> MiniGameBaseScreen::Play(eng::Tween motion)
{
    m_Motion = motion;
    if (m_IsSkipped)
        motion.complete();
    return eng::attach(motion.ended(), eng::life(*this));
}

eng::Task<> MiniGameBaseScreen::Pause(double seconds)
{
    return Play(eng::tween::sequence().interval(seconds).bindTo(*this));
}

void MiniGameBaseScreen::ShowPrize(
    const InventoryItemCreateData& prize, eng::Vec3 from, const RaritySettingId& rarity)
{
    m_PrizeRarity->object().setActive(!rarity.IsEmpty());
    if (!rarity.IsEmpty())
        m_PrizeRarity->SetText(
            rarity->RarityName.GetTranslation(), eng::paletteColour(rarity->Hue.toText() + "-light"));
    eng::Object& shown = m_Prize->object();
    eng::tween::kill(shown);
    ShowReward(*m_Prize, prize);
    shown.setActive(true);
    shown.setPosition(from);
    shown.setLocalScale(eng::Vec3(0.3f));
    auto& group = *shown.get<eng::Group>();
    group.setAlpha(1);
    const eng::Vec3 up = shown.localPosition() + eng::Vec3(0, 190, 0);
    eng::tween::sequence()
        .append(eng::tween::scale(shown, 1.25f, 0.25).ease(eng::Ease::OutBack))
        .interval(0.45)
        .append(eng::tween::moveLocal(shown, up, 0.5).ease(eng::Ease::InQuad))
        .join(eng::tween::alpha(group, 0, 0.5).ease(eng::Ease::InQuad))
        .onEnded([prize = eng::Handle<eng::Object>(&shown)] {
            if (prize)
                prize->setActive(false);
        });
}

void MiniGameBaseScreen::ShowBigWord(const char* term)
{
    eng::Object& word = m_BigWord->object();
    eng::tween::kill(word);
    m_BigWord->SetText(eng::translate(term));
    word.setActive(true);
    word.setLocalScale(eng::Vec3(0));
    eng::tween::sequence()
        .append(eng::tween::scale(word, 1, 0.35).ease(eng::Ease::OutBack))
        .interval(0.9)
        .append(eng::tween::scale(word, 0, 0.2).ease(eng::Ease::InBack))
        .onEnded([word = eng::Handle<eng::Object>(&word)] {
            if (word)
                word->setActive(false);
        });
}

eng::Task<> MiniGameBaseScreen::EndMove()
{
    m_Head->UpdateProgress();
    if (!Service<ChestService>().HasChestInInventory())
        co_return;
    co_await Pause(0.7); // the chests' page will cover it
    if (Game()) // else this page closes, and they open at the hub
        eng::detach(Service<ChestService>().CollectAllChestFromInventory({}));
}

} // namespace Corvane
