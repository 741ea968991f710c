/*
 * Shows one letter, either a message of the message center or a RewardInfo from the cloud, on the
 * same paper. The setup picks the source, fills in texts and gifts and sets the paper's height;
 * OnShow then marks a message as seen. Take claims a message's reward and closes the screen, and
 * OnHide presents whatever gift is in m_Gift. A cloud gift is there from the start, a message's
 * only once it is claimed.
 */
#include "abilities/loot/ClaimedReward.h"
#include "engine/assets/Asset.h"
#include "engine/motion/Tweens.h"
#include "inbox/messages/MessageCenterService.h"
#include "inbox/messages/MessageOnScreen.h"
#include "inbox/messages/screens/MessageDetailWidget.h"
#include "inbox/messages/screens/MessageRowWidget.h"
#include "inventory/CurrencyFlyoverService.h"
#include "inventory/widgets/InventoryRewardsWidget.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/IWidgetProvider.h"
#include "ui/screens/SimpleScreen.h"
#include "userdata/time/ShortDate.h"

namespace Corvane {

/// One letter. With a gift it rises out of an envelope, and drops back once the player has taken that.
class MessageScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(MessageScreen, SimpleScreen)
    FIELD(eng::Handle<MessageRowWidget>, m_Row); // stays lit above the curtain, unless the letter lies on it
    FIELD(eng::Handle<eng::Rectangle>, m_Letter);
    FIELD(eng::Handle<MessageDetailWidget>, m_Detail); // of messages without a page of their own
    FIELD(eng::AssetAddress, m_GiftPicture); // of letters without a picture of their own
    FIELD(eng::Handle<TextHandler>, m_MessageExpireDate);
    FIELD(std::vector<eng::Handle<eng::Object>>, m_GiftGroup); // shown with a gift
    FIELD(eng::Handle<eng::Object>, m_CollectedGroup); // once it was taken
    FIELD(eng::Handle<InventoryRewardsWidget>, m_Rewards);
    FIELD(eng::Handle<GuiButton>, m_ClaimButton);
    FIELD(LocalizedTermId, m_GiftTitle); // of letters from the cloud
    FIELD(LocalizedTermId, m_WaitsText); // {0}: the last day
    FIELD(float, m_GiftHeight) = 1200; // of the paper, whose end is in the envelope
    FIELD(float, m_PlainHeight) = 800;
    FIELD(float, m_Depth) = 900; // of the envelope
    FIELD(float, m_RiseSeconds) = 0.22f;

    MessageSettingId m_Message; // empty: the letter is from the cloud
    // Made from the message's own template, and destroyed when ChooseDetail runs again.
    eng::Handle<MessageDetailWidget> m_OwnDetail;
    RewardInfo m_Gift; // that the player has, and no counter shows yet
    // Kept as long as the gift is unannounced; OnHide lets it go.
    CurrencyFlyoverService::Held m_Held;

    void Initialize(IContext&) override { m_ClaimButton->SetListener({this, &MessageScreen::Take}); }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_Row->object().setActive(false);
        // A cloud letter goes before a message. If neither was handed over, the first letter of
        // the list is shown, provided there is one.
        if (const auto* gift = dataDelivery.Get<RewardInfo>())
            return ShowGift(*gift);
        const std::vector<MessageSettingId> letters = Service<MessageCenterService>().GetMessages();
        if (!dataDelivery.Get<MessageOnScreen>() && !letters.empty())
            return ShowMessage(MessageOnScreen(letters.front()));
        return ShowMessage(*dataDelivery.Require<MessageOnScreen>());
    }

    // Takes its argument by value: this is a coroutine, and the temporary that OnSetupBeforeShow
    // passes would be gone after the first wait.
    eng::Task<> ShowMessage(MessageOnScreen shown)
    {
        const auto& messages = Service<MessageCenterService>();
        m_Message = shown.Id;
        // The lit row has the standard look, so it can't stand in for a message with a row
        // template of its own.
        if (shown.Row && m_Message->OverviewItemTemplate.isEmpty()) {
            m_Row->object().setActive(true);
            m_Row->object().setPosition(*shown.Row);
            m_Row->Show(m_Message);
        }
        const bool hasReward = messages.HasReward(m_Message);
        // Half a day back gives the last day to name: an end at 00:00 on 31 March becomes noon on
        // 30 March, and one at 03:00 becomes 15:00 on that same day.
        const std::string end = ShortDate(messages.GetExpiryUtc(m_Message) - eng::TimeSpan::ofHours(12),
            Service<ITimeService>()); // it may end in the morning: clocks differ, and move
        ShowGifts(hasReward ? messages.GetRewards(m_Message) : ItemList(),
            m_WaitsText.GetTranslationFormatted(end));
        const MessageData* data = UserData<MessagesData>().Find(m_Message);
        // There is no data for a message that has never arrived, and then nothing was collected
        // either.
        m_CollectedGroup->setActive(data && data->Data.IsCollected == 1);
        const eng::Handle<MessageDetailWidget> detail
            = co_await ChooseDetail(m_Message->m_DetailWidgetTemplate);
        const eng::AssetAddress& picture = m_Message->m_BackgroundImage;
        co_await detail->Show(m_Message->m_Title.GetTranslation(), m_Message->m_Description.GetTranslation(),
            picture.isEmpty() ? m_GiftPicture : picture);
    }
    eng::Task<eng::Handle<MessageDetailWidget>> ChooseDetail(eng::AssetAddress own)
    {
        // The page of an earlier message goes first, so that it doesn't stay beside the next one.
        if (m_OwnDetail)
            Widgets().DestroyWidget(m_OwnDetail->object());
        m_Detail->object().setActive(own.isEmpty());
        if (own.isEmpty())
            co_return m_Detail;
        const auto loaded = co_await eng::load<MessageDetailWidget>(own, eng::life(*this));
        // Gets the same parent as the standard page, whose place it takes.
        m_OwnDetail = co_await Widgets().InstantiateWidgetAsync(*loaded, *m_Detail->object().parent());
        co_return m_OwnDetail;
    }
    eng::Task<> ShowGift(RewardInfo gift)
    {
        // The empty id keeps OnShow and Take from asking MessageCenterService about a letter that
        // it doesn't have.
        m_Message = {};
        m_Gift = std::move(gift);
        m_Held = Service<CurrencyFlyoverService>().Hold(m_Gift.Rewards);
        ShowGifts(m_Gift.Rewards, "");
        m_CollectedGroup->setActive(false);
        const eng::Handle<MessageDetailWidget> detail = co_await ChooseDetail({});
        co_await detail->Show(m_GiftTitle.GetTranslation(), m_Gift.Message, m_GiftPicture);
    }
    // An empty list means a letter without a gift: the gift's parts are hidden and the paper gets
    // its plain height.
    void ShowGifts(const ItemList& rewards, const std::string& end)
    {
        m_MessageExpireDate->SetText(end);
        m_Rewards->LoadRewards(rewards);
        for (const eng::Handle<eng::Object>& part : m_GiftGroup)
            part->setActive(!rewards.empty());
        m_Letter->setSize(eng::Axis::Vertical, rewards.empty() ? m_PlainHeight : m_GiftHeight);
    }

    void OnShow(bool) override
    {
        constexpr size_t Bottom = 0, Top = 1;
        // The row goes if its lower edge is below the paper's upper one: with the paper's top at
        // 620, a row that ends at 500 is hidden and one that ends at 700 stays. The height must be
        // set by then, which ShowGifts did during the setup.
        if (eng::Rectangle::require(m_Row->object()).corners()[Bottom].y < m_Letter->corners()[Top].y)
            m_Row->object().setActive(false);
        if (!m_Message.IsEmpty())
            Service<MessageCenterService>().MarkAsSeen(m_Message);
    }
    eng::Task<> OnFadeIn() override
    {
        Slide(-m_Depth, 0);
        return SimpleScreen::OnFadeIn();
    }
    eng::Task<> OnFadeOut() override
    {
        Slide(0, -m_Depth);
        return SimpleScreen::OnFadeOut();
    }
    void Slide(float from, float to)
    {
        // Ends a slide that is still under way, so that rising and dropping don't both move the
        // paper. With a depth of 900 it rises from 900 below its place to 0, and drops the other
        // way.
        eng::tween::kill(*m_Letter);
        eng::tween::value(from, to, static_cast<double>(m_RiseSeconds),
            [letter = m_Letter](float height) { letter->setSunk({0, -height}); })
            .on(eng::Clock::Real)
            .bindTo(*m_Letter);
    }
    /// Also under the page that a link in its text has opened: the player may never come back.
    void OnHide(bool, bool) override
    {
        m_Held = nullptr;
        // The exchange empties m_Gift, so hiding the screen again doesn't present the same gift
        // twice.
        if (!m_Gift.Rewards.empty())
            ShowClaimed(
                Context(), std::exchange(m_Gift, {}), m_Rewards->object().position(), Uncounted::InNotice);
    }

    // A cloud letter has nothing to claim, so the button only closes it. For a message the reward
    // goes into m_Gift before the screen closes, because OnHide presents it from there.
    void Take()
    {
        if (!m_Message.IsEmpty())
            if (const auto reward = Service<MessageCenterService>().ClaimReward(m_Message)) {
                m_Gift = *reward;
                m_Held = Service<CurrencyFlyoverService>().Hold(m_Gift.Rewards);
            }
        eng::detach(Service<ISceneryService>().CloseTopScenery());
    }
};

} // namespace Corvane
