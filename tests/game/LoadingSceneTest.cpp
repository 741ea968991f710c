#include "core/Lifecycle.h"
#include "engine/app/Engine.h"
#include "engine/data/DescribedJson.h"
#include "engine/objects/Scene.h"
#include "engine/templates/SceneFile.h"
#include "engine/ui/Label.h"
#include "framework/Context.h"
#include "framework/IActivate.h"
#include "framework/UsesContext.h"
#include "framework/scenes/ILoadingOperation.h"
#include "platform/IContentDeliveryService.h"
#include "ui/widgets/ProgressBarWidget.h"

#include <gtest/gtest.h>

using namespace Corvane;

namespace {

struct Download final : IContentDeliveryService {
    eng::Task<> EnsureContentAsync() override { return eng::finished(); }
    bool IsComplete() const override { return false; }
    bool HasDeterminateProgress() const override { return IsMeasured; }
    float Progress() const override { return 0.25f; }
    std::optional<uint64_t> DownloadedBytes() const override { return 3'040'000; }
    std::optional<uint64_t> TotalBytes() const override { return 12'100'000; }
    std::optional<ContentDeliveryFailure> LastFailure() const override { return Failure; }
    void RequestMobileData() override { }
    void RetryNow() override { }

    std::optional<ContentDeliveryFailure> Failure;
    bool IsMeasured = true;
};

template <class T> T& Find()
{
    std::vector<eng::Component*> all;
    for (const eng::Object* root : eng::Scenes::current().active().roots())
        root->below(all, eng::Inactive::Include);
    for (eng::Component* component : all)
        if (T* found = dynamic_cast<T*>(component))
            return *found;
    throw eng::Error(eng::ErrorKind::InvalidState, "it isn't there");
}

bool Shows(std::string_view text)
{
    std::vector<eng::Label*> labels;
    for (const eng::Object* root : eng::Scenes::current().active().roots())
        root->below(labels);
    return std::any_of(
        labels.begin(), labels.end(), [&](const eng::Label* label) { return label->text() == text; });
}

} // namespace

TEST(LoadingScene, TellsHowTheDownloadGoes)
{
    eng::Engine engine{{}};
    Download download;
    DependencyLocator services;
    services.Register(download);
    Context context;
    context.SetServices(&services);
    const auto scene = eng::loadScene("LoadingScene", eng::SceneMode::Add);
    for (int i = 0; i < 100 && scene.pending(); ++i)
        engine.advance(0.02);
    eng::Scenes::current().setActive(*eng::Scenes::current().find("LoadingScene"));

    auto& picture = Find<IActivate>();
    dynamic_cast<UsesContext&>(picture).SetContext(context);
    dynamic_cast<IInitializeWithContext&>(picture).Initialize(context);
    LoadingOperation load;
    RuntimeDataDelivery data;
    data.Register(load);
    eng::detach(picture.SetupBeforeActivate(data));
    picture.Activate();
    engine.advance(0.02);
    EXPECT_TRUE(Shows("Fetching the rest of the castle"));
    EXPECT_TRUE(Shows("3.0 / 12.1 MB"));
    EXPECT_TRUE(Find<ProgressBarWidget>().object().isActive());

    download.Failure = ContentDeliveryFailure::Storage;
    engine.advance(0.02);
    EXPECT_TRUE(Shows("Your device is full. Make some room, then try again."));
    EXPECT_TRUE(Shows("Try again"));
    download.Failure = ContentDeliveryFailure::Fatal;
    engine.advance(0.02);
    EXPECT_FALSE(Shows("Try again"));
    download.Failure.reset();
    engine.advance(0.02);
    EXPECT_FALSE(Shows("Your device is full. Make some room, then try again."));

    eng::fromJson(eng::Json::parse(R"({"m_DownloadSizeFormat": "{2} MB"})"),
        dynamic_cast<eng::Component&>(picture)); // a slip of its makers
    download.Failure = ContentDeliveryFailure::Network;
    engine.advance(0.02);
    EXPECT_TRUE(Shows("Try again"));
    EXPECT_FALSE(Shows("3.0 / 12.1 MB"));

    download.IsMeasured = false;
    engine.advance(0.02);
    EXPECT_FALSE(Shows("Fetching the rest of the castle")) << "nobody knows how much that is";
    EXPECT_FALSE(Find<ProgressBarWidget>().object().isActive());
}
