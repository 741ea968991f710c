#include "settings/SettingsManager.h"

#include "engine/base/Log.h"
#include "engine/data/Format.h"
#include "engine/data/Json.h"
#include "settings/SettingsFiles.h"

#include <unordered_map>

namespace Corvane {

namespace {

constexpr std::string_view RootPath = "SettingsManager";

/// One loaded tree and what is found in it.
struct Tree {
    std::unique_ptr<SettingsManager> Root;
    DependencyLocator Locator;
    std::unordered_map<eng::Guid, SettingObject*> ById;
    uint32_t Group = 0;
    uint32_t MadeCount = 0; // without files
    bool IsReady = false;
};

std::unique_ptr<Tree> s_Tree;

/// Its id is the same in each run, so that a test's next game finds what the last one has saved.
std::unique_ptr<SettingObject> MakeDefault(const eng::Type& type, std::string_view path)
{
    auto made = eng::make<SettingObject>(type.name);
    made->SetGuid(*eng::Guid::parse(eng::format("00000000-0000-4000-8000-{0:D12}", ++s_Tree->MadeCount)));
    made->SetPath(path);
    return made;
}

/// The file and line of its ID.
std::string PlaceOfId(const SettingObject& settings)
{
    const std::vector<SettingsPart> parts = SettingsFiles::PartsOf(settings.GetPath());
    return parts.empty() ? settings.GetPath() : parts.back().PlaceOf((*parts.back().Json)["ID"]);
}

} // namespace

SettingsManager& SettingsManager::LoadSetting(uint32_t settingsGroup, Source source)
{
    if (IsReady())
        return *s_Tree->Root;
    const std::shared_ptr<void> atEnd(nullptr, [](void*) {
        SettingsFiles::Forget();
        if (!IsReady())
            Unload(); // half a tree would outlive the engine
    });
    s_Tree = std::make_unique<Tree>();
    s_Tree->Group = settingsGroup;
    if (source == Source::Files)
        SettingsFiles::ReadAll();
    auto root = source == Source::Files ? SettingsFiles::Load(RootPath, eng::typeOf<SettingsManager>())
                                        : MakeDefault(eng::typeOf<SettingsManager>(), RootPath);
    if (!root)
        throw eng::Error(eng::ErrorKind::MissingAsset, "data/settings/SettingsManager.json is missing");
    s_Tree->Root.reset(dynamic_cast<SettingsManager*>(root.release()));
    s_Tree->Root->Initialize();
    if (source == Source::Defaults)
        s_Tree->Root->AddDefaults();
    s_Tree->IsReady = true;
    BeforeOnStart().tell();
    s_Tree->Root->OnStart();
    return *s_Tree->Root;
}

void SettingsManager::Unload()
{
    s_Tree.reset();
    SettingsFiles::Forget(); // the next tree may come from another folder
}

bool SettingsManager::IsReady()
{
    return s_Tree && s_Tree->IsReady;
}

bool SettingsManager::RequireLoaded()
{
    if (IsReady())
        return true;
    eng::logError(
        "BUG: Somebody wants settings data before settings load!!! Fix it!!! All settings are loaded before "
        "service start so first settings get should be in OnStart(IContext context)!");
    return false;
}

DependencyLocator& SettingsManager::Locator()
{
    if (!s_Tree)
        throw eng::Error(eng::ErrorKind::InvalidState, "the settings aren't loaded");
    return s_Tree->Locator;
}

const SettingObject* SettingsManager::Find(const eng::Guid& guid)
{
    if (!RequireLoaded())
        return nullptr;
    const auto found = s_Tree->ById.find(guid);
    return found == s_Tree->ById.end() ? nullptr : found->second;
}

void SettingsManager::Enter(SettingObject& settings)
{
    const auto [known, isNew] = s_Tree->ById.try_emplace(settings.GetGuid(), &settings);
    if (!isNew)
        eng::logError(PlaceOfId(settings) + ": has the same ID as " + PlaceOfId(*known->second));
    BeforeInitialize().tell(settings);
}

std::string SettingsManager::ChildPath(const SettingObject& parent, std::string_view name)
{
    const bool isTop = &parent == s_Tree->Root.get();
    return isTop ? std::string(name) : parent.GetPath() + "/" + std::string(name);
}

uint32_t SettingsManager::Group()
{
    return s_Tree->Group;
}

void SettingsManager::AddDefaults()
{
    for (const eng::Type* type : eng::Type::heirsOf(eng::typeOf<SettingObject>()))
        if (type != &eng::typeOf<SettingsManager>() && type != &eng::typeOf<SettingsContainer>())
            if (const auto probe = eng::make<SettingObject>(type->name);
                dynamic_cast<ILocatorSettings*>(probe.get()))
                AddMade(type->name, *type, nullptr);
}

SettingObject& SettingsManager::AddMade(
    std::string_view name, const eng::Type& type, BaseSettingsCollection* parent)
{
    SettingObject& added = (parent ? *parent : *s_Tree->Root).AddChild(MakeDefault(type, name));
    if (dynamic_cast<const ILocatorSettings*>(&added))
        Locator().Register(added);
    return added;
}

eng::Notice<SettingObject&>& SettingsManager::BeforeInitialize()
{
    static eng::Notice<SettingObject&> notice;
    return notice;
}

eng::Notice<>& SettingsManager::BeforeOnStart()
{
    static eng::Notice<> notice;
    return notice;
}

} // namespace Corvane
