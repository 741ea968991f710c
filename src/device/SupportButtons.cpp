#include "castle/campaign/CastleService.h"
#include "device/BuilderData.h"
#include "game/GameSettings.h"
#include "offers/segments/IUserSegmentation.h"
#include "platform/IPlatformUtilities.h"
#include "ui/widgets/ActionButtonWidget.h"
#include "userdata/ICloud.h"

namespace Corvane {

/// Opens a web page: that of the players' community, unless another one is given.
class OpenExternalLinkButton final : public ActionButtonWidget {
    DESCRIBED(OpenExternalLinkButton, ActionButtonWidget)
    FIELD(std::string, m_Link);

    std::string Link() const { return m_Link.empty() ? Settings<GameSettings>().m_DiscordLink : m_Link; }
    void Initialize(IContext& context) override
    {
        ActionButtonWidget::Initialize(context);
        object().setActive(!Link().empty());
    }
    eng::Task<> Act() override
    {
        Service<IPlatformUtilities>().OpenLink(Link());
        return eng::finished();
    }
};

/// Begins a mail to the game's support, unless another address is given. Its subject tells what they ask for
/// anyway.
class OpenMailButton final : public ActionButtonWidget {
    DESCRIBED(OpenMailButton, ActionButtonWidget)
    FIELD(std::string, m_MailAddress);
    FIELD(LocalizedTermId, m_Subject);
    FIELD(LocalizedTermId, m_Body);

    std::string Address() const
    {
        return m_MailAddress.empty() ? Settings<GameSettings>().m_SupportMail : m_MailAddress;
    }
    void Initialize(IContext& context) override
    {
        ActionButtonWidget::Initialize(context);
        object().setActive(!Address().empty());
    }
    eng::Task<> Act() override
    {
        const auto& cloud = Service<IUserDatabaseProvider>();
        const std::string stage = Service<CastleService>().GetLastStageName();
        Mail mail;
        mail.Subject = "Bastionfall_" + Service<IUserSegmentation>().GetUserSuperSegment() + " "
            + m_Subject.GetTranslation() + " " + BuilderData::GetInstance().GetFullVersionText() + " "
            + (cloud.IsSigned() ? cloud.GetUserId() : "") + " " + (stage.empty() ? "N/A" : stage) + " "
            + Service<IPlatformUtilities>().GetPlatformName();
        mail.Body = m_Body.GetTranslation();
        mail.To = {Address()};
        Service<IPlatformUtilities>().ShareMail(mail);
        return eng::finished();
    }
};

} // namespace Corvane
