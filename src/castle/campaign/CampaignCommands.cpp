#include "castle/campaign/CastleService.h"
#include "castle/campaign/StoryActs.h"
#include "framework/commands/CommandSetting.h"

// What the hub shows by itself when the player comes back from a run.
namespace Corvane {

namespace {

/// Holds while the campaign has that news, if the designers' own condition agrees.
class HasNews final : public Condition {
public:
    using News = bool (*)(const CastleService& castle);
    HasNews(News news, Condition* also)
        : m_News(news)
        , m_Also(also)
    {
    }

private:
    void OnGameContexts(IContext& context) override
    {
        m_CastleService = context.Services().Require<CastleService>();
        if (m_Also)
            m_Also->SetContexts(context);
    }
    void OnPrepare() override
    {
        if (m_Also)
            m_Also->Prepare();
    }
    bool OnIsTrue() const override { return m_News(*m_CastleService) && (!m_Also || m_Also->IsTrue()); }

    News m_News;
    Condition* m_Also;
    CastleService* m_CastleService = nullptr;
};

/// Lets the map show the news.
class CampaignCommand final : public Command {
public:
    using Show = eng::Task<> (*)(CastleService& castle);
    CampaignCommand(const BaseCommandSetup& setup, HasNews::News news, Show show)
        : Command(setup)
        , m_HasNews(news, Condition)
        , m_Show(show)
    {
        Condition = &m_HasNews;
    }

private:
    void OnGameContexts(IContext& context) override
    {
        m_CastleService = context.Services().Require<CastleService>();
    }
    eng::Task<> OnExecuteAsync() override { return m_Show(*m_CastleService); }

    HasNews m_HasNews;
    Show m_Show;
    CastleService* m_CastleService = nullptr;
};

class ScrollToNextStageCommandSetting final : public CommandSetting {
    DESCRIBED(ScrollToNextStageCommandSetting, CommandSetting)

    std::shared_ptr<Command> CreateEventCommand() const override
    {
        return std::make_shared<CampaignCommand>(
            m_StartUpCmdSetup, [](const CastleService& castle) { return castle.DidNewStageUnlocked(); },
            [](CastleService& castle) { return castle.ScrollToNewlyUnlockedStage(); });
    }
};

class AnnounceStageRewardCommandSetting final : public CommandSetting {
    DESCRIBED(AnnounceStageRewardCommandSetting, CommandSetting)

    std::shared_ptr<Command> CreateEventCommand() const override
    {
        return std::make_shared<CampaignCommand>(
            m_StartUpCmdSetup, [](const CastleService& castle) { return castle.DidNewRewardUnlocked(); },
            [](CastleService& castle) { return castle.AnimateRewards(); });
    }
};

class ScrollToNextActCommandSetting final : public CommandSetting {
    DESCRIBED(ScrollToNextActCommandSetting, CommandSetting)

    std::shared_ptr<Command> CreateEventCommand() const override
    {
        return std::make_shared<CampaignCommand>(
            m_StartUpCmdSetup, [](const CastleService& castle) { return castle.Acts().NewActUnlocked(); },
            [](CastleService& castle) { return castle.Acts().ScrollToNewlyUnlockedAct(); });
    }
};

} // namespace

} // namespace Corvane
