#include "core/ui/TextHandler.h"
#include "device/BuilderData.h"
#include "engine/app/App.h"
#include "engine/data/Format.h"
#include "engine/data/Random.h"
#include "engine/tasks/Time.h"
#include "framework/IActivate.h"
#include "framework/UsesContext.h"
#include "framework/scenes/ILoadingOperation.h"
#include "game/scenes/GameScene.h"
#include "game/scenes/MessagesSystemSetting.h"
#include "platform/IContentDeliveryService.h"
#include "ui/LocalizedTermId.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/ProgressBarWidget.h"
#include "userdata/IUser.h"

#include <cmath>

namespace Corvane {

/// Covers the start of the game, and any load that names it.
class LoadingScene final : public GameScene {
    DESCRIBED(LoadingScene, GameScene)
    std::span<const std::string_view> Services() const override
    {
        static constexpr std::string_view services[] = {"LoadingPresentation"};
        return services;
    }
};

struct FailureLocalization {
    DESCRIBED(FailureLocalization)
    FIELD(ContentDeliveryFailure, Failure) = ContentDeliveryFailure::Unknown;
    FIELD(LocalizedTermId, Term);
    FIELD(LocalizedTermId, Button);
};

/// What players see of it: how far the download or the load is, what went wrong with it, and a tip to read.
/// Who starts the game is greeted first.
class LoadingPresentation final : public eng::Component,
                                  public IInitializeWithContext,
                                  public IActivate,
                                  public UsesContext {
    DESCRIBED(LoadingPresentation, eng::Component)
    FIELD(eng::Handle<ProgressBarWidget>, m_ProgressBar);
    FIELD(eng::Handle<eng::Object>, m_WaitSpinner); // while there is nothing to measure
    FIELD(eng::Handle<eng::Object>, m_LoadingText);
    FIELD(eng::Handle<eng::Object>, m_DownloadingText);
    FIELD(eng::Handle<TextHandler>, m_Version);
    FIELD(eng::Handle<TextHandler>, m_DownloadSizeText);
    FIELD(std::string, m_DownloadSizeFormat) = "{0:0.0} / {1:0.0} MB";
    FIELD(eng::Handle<eng::Object>, m_ContentErrorDialog);
    FIELD(eng::Handle<TextHandler>, m_ContentErrorText);
    FIELD(eng::Handle<GuiButton>, m_ContentErrorButton);
    FIELD(eng::Handle<TextHandler>, m_ContentErrorButtonText);
    FIELD(eng::Handle<GuiButton>, m_WaitButton); // puts the question about mobile data away
    FIELD(std::vector<FailureLocalization>, m_ErrorLocalizations); // the first one for those not listed
    FIELD(eng::Handle<TextHandler>, m_LoadingTipText);
    FIELD(std::vector<LocalizedTermId>, m_LoadingTips);
    FIELD(float, m_LoadingTipIntervalSeconds) = 6; // real seconds

    const ILoadingOperation* m_LoadingOperation = nullptr; // none while the game starts
    bool m_IsActive = false;
    std::optional<ContentDeliveryFailure> m_ShownFailure;
    size_t m_LoadingTipIndex = 0;
    double m_NextTipTime = 0;

    void Initialize(IContext&) override
    {
        m_ContentErrorButton->SetListener({this, &LoadingPresentation::OnRetry});
        m_WaitButton->SetListener({this, &LoadingPresentation::OnWait});
        eng::App::current().focused.add({this, &LoadingPresentation::OnFocus});
    }

    eng::Task<> SetupBeforeActivate(const DependencyLocator& dataDelivery) override
    {
        m_LoadingOperation = dataDelivery.Get<ILoadingOperation>();
        m_Version->SetText(BuilderData::GetInstance().GetFullVersionText());
        if (!m_LoadingTips.empty())
            m_LoadingTipIndex
                = static_cast<size_t>(eng::visualRandom().range(0, static_cast<int>(m_LoadingTips.size())));
        ShowTip();
        if (!m_LoadingOperation)
            Greet();
        ShowProgress();
        return eng::finished();
    }
    void Activate() override { m_IsActive = true; }
    void DeActivate() override
    {
        m_IsActive = false;
        m_LoadingOperation = nullptr; // it ends with the load
    }

    void update() override
    {
        if (!m_IsActive)
            return;
        ShowProgress();
        ShowFailure();
        if (m_LoadingTips.size() > 1 && eng::sinceStart() >= m_NextTipTime) {
            m_LoadingTipIndex = (m_LoadingTipIndex + 1) % m_LoadingTips.size();
            ShowTip();
        }
    }

    void ShowTip()
    {
        constexpr double Usual = 6; // seconds: nobody can read faster than in one
        const auto wanted = static_cast<double>(m_LoadingTipIntervalSeconds);
        m_NextTipTime = eng::sinceStart() + (std::isfinite(wanted) && wanted >= 1 ? wanted : Usual);
        if (!m_LoadingTips.empty())
            m_LoadingTipText->SetText(m_LoadingTips[m_LoadingTipIndex].GetTranslation());
    }

    void Greet() const
    {
        const bool isNew = !Service<IUser>().HasLocalUserData();
        m_LoadingTipText->SetText(Settings<MessagesSystemSetting>().GetMessage(isNew).GetTranslation());
    }

    void ShowProgress()
    {
        const bool isDownloading = !Service<IContentDeliveryService>().IsComplete();
        const bool isMeasured = isDownloading ? Service<IContentDeliveryService>().HasDeterminateProgress()
                                              : m_LoadingOperation != nullptr;
        m_LoadingText->setActive(!isDownloading || !isMeasured);
        m_DownloadingText->setActive(isDownloading && isMeasured);
        m_WaitSpinner->setActive(!isMeasured && !Service<IContentDeliveryService>().LastFailure());
        m_ProgressBar->object().setActive(isMeasured);
        if (isMeasured)
            m_ProgressBar->SetProgress(isDownloading ? Service<IContentDeliveryService>().Progress()
                                                     : m_LoadingOperation->GetProgress());

        const std::string size = isDownloading ? DescribeSize() : "";
        m_DownloadSizeText->object().setActive(!size.empty());
        m_DownloadSizeText->SetText(size);
    }
    std::string DescribeSize() // empty while nobody knows it
    {
        const auto all = Service<IContentDeliveryService>().TotalBytes(),
                   there = Service<IContentDeliveryService>().DownloadedBytes();
        if (!there || all.value_or(0) == 0)
            return "";
        const auto megabytes = [](uint64_t bytes) { return static_cast<double>(bytes) / 1e6; };
        try {
            return eng::format(m_DownloadSizeFormat, megabytes(std::min(*there, *all)), megabytes(*all));
        } catch (const eng::Error& error) { // players must still hear what goes wrong with the download
            eng::logError("Invalid download-size format: " + std::string(error.what()), this);
            m_DownloadSizeFormat.clear();
            return "";
        }
    }

    void ShowFailure()
    {
        const std::optional<ContentDeliveryFailure> failure
            = Service<IContentDeliveryService>().LastFailure();
        if (failure == m_ShownFailure)
            return;
        m_ShownFailure = failure;
        m_ContentErrorDialog->setActive(failure.has_value());
        m_ContentErrorButton->object().setActive(failure != ContentDeliveryFailure::Fatal);
        m_WaitButton->object().setActive(failure == ContentDeliveryFailure::NeedsMobileData);
        if (!failure)
            return;
        const FailureLocalization texts = TextsOf(*failure);
        m_ContentErrorText->SetText(texts.Term.GetTranslation());
        m_ContentErrorButtonText->SetText(texts.Button.GetTranslation());
    }
    FailureLocalization TextsOf(ContentDeliveryFailure failure) const
    {
        if (m_ErrorLocalizations.empty()) {
            eng::logError("there is no text for failed downloads", this);
            return {};
        }
        const auto found = std::ranges::find(m_ErrorLocalizations, failure, &FailureLocalization::Failure);
        return found == m_ErrorLocalizations.end() ? m_ErrorLocalizations.front() : *found;
    }

    void OnRetry()
    {
        Service<IContentDeliveryService>().RequestMobileData();
        Service<IContentDeliveryService>().RetryNow();
    }
    void OnWait() { m_ContentErrorDialog->setActive(false); }
    void OnFocus(bool hasFocus)
    {
        if (!hasFocus)
            return;
        m_ShownFailure.reset(); // who waits for Wi-Fi and comes back is asked again
        m_ContentErrorDialog->setActive(false); // unless it has ended meanwhile
    }
};

} // namespace Corvane
