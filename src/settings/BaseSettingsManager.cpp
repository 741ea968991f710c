/*
 * Holds the one settings tree of the program, with its index by ID and its locator, and leads it
 * through its phases. LoadSetting makes the root and initializes it; meanwhile the collections
 * call back for the group, the paths, the index and the locator. Then the tree is marked ready and
 * started. Lookups by ID work from that mark until Unload.
 */
#include "settings/BaseSettingsManager.h"

#include "engine/base/Log.h"
#include "settings/SettingsFiles.h"

#include <unordered_map>

namespace Corvane {

namespace {

constexpr std::string_view RootPath = "SettingsManager";

/// One loaded tree and what is found in it.
struct Tree {
    // Declared first and so destroyed last: the index with its plain pointers goes before the
    // settings do.
    std::unique_ptr<BaseSettingsManager> Root;
    DependencyLocator Locator;
    std::unordered_map<eng::Guid, SettingObject*> ById;
    uint32_t Group = 0;
    bool UsesDefaults = false;
    bool IsReady = false;
};

std::unique_ptr<Tree> s_Tree;

const eng::Type& RootType()
{
    const auto roots = eng::Type::heirsOf(eng::typeOf<BaseSettingsManager>());
    // The root's class is found by its base alone, so with none or two there would be nothing to
    // choose by.
    if (roots.size() != 1)
        throw eng::Error(eng::ErrorKind::InvalidState,
            "SettingsManagerBase has none or more game implementations! This is not supported!");
    return *roots.front();
}

std::unique_ptr<SettingObject> MakeRoot(BaseSettingsManager::Source source)
{
    if (source == BaseSettingsManager::Source::Files) {
        if (auto root = SettingsFiles::Load(RootPath, RootType()))
            return root;
        eng::logError("SettingsManager asset doesn't exist! Creating new!");
    }
    // Reached for defaults, and also when the root has no file. Its ID is new in each run.
    auto root = eng::make<SettingObject>(RootType().name);
    root->SetGuid(eng::Guid::random());
    root->SetPath(RootPath);
    return root;
}

} // namespace

BaseSettingsManager& BaseSettingsManager::LoadSetting(uint32_t settingsGroup, Source source)
{
    // A ready tree is returned as it is, whatever group or source is asked for, until Unload. If
    // Initialize threw, the tree never became ready, and the next call replaces it.
    if (IsReady())
        return *s_Tree->Root;
    s_Tree = std::make_unique<Tree>();
    // Set before Initialize, because the children's file names depend on the group.
    s_Tree->Group = settingsGroup;
    s_Tree->UsesDefaults = source == Source::Defaults;
    s_Tree->Root.reset(dynamic_cast<BaseSettingsManager*>(MakeRoot(source).release()));
    s_Tree->Root->Initialize();
    SettingsFiles::Forget();
    // Ready before OnStart, so that Find works in there. During Initialize it still logs an error
    // and returns null.
    s_Tree->IsReady = true;
    BeforeOnStart().tell();
    s_Tree->Root->OnStart();
    return *s_Tree->Root;
}

// Ends the life of all settings: pointers from Find and the reference from LoadSetting dangle
// afterwards.
void BaseSettingsManager::Unload() { s_Tree.reset(); }

bool BaseSettingsManager::IsReady() { return s_Tree && s_Tree->IsReady; }

bool BaseSettingsManager::RequireLoaded()
{
    if (IsReady())
        return true;
    eng::logError("BUG: Somebody wants settings data before settings load!!! Fix it!!! All settings are loaded before "
                  "service start so first settings get should be in OnStart(IContext context)!");
    return false;
}

DependencyLocator& BaseSettingsManager::Locator()
{
    // Asks for a tree, not for a ready one, since collections register their children while it
    // still loads.
    if (!s_Tree)
        throw eng::Error(eng::ErrorKind::InvalidState, "the settings aren't loaded");
    return s_Tree->Locator;
}

const SettingObject* BaseSettingsManager::Find(const eng::Guid& guid)
{
    if (!RequireLoaded())
        return nullptr;
    const auto found = s_Tree->ById.find(guid);
    return found == s_Tree->ById.end() ? nullptr : found->second;
}

void BaseSettingsManager::Enter(SettingObject& settings)
{
    // The first owner keeps the ID. A duplicate is reported but stays in the tree, and Find
    // returns the first.
    const auto [known, isNew] = s_Tree->ById.try_emplace(settings.GetGuid(), &settings);
    if (!isNew)
        eng::logError(settings.GetPath() + " has the same ID as " + known->second->GetPath());
    BeforeInitialize().tell(settings);
}

std::string BaseSettingsManager::ChildPath(const SettingObject& parent, std::string_view name)
{
    // The root's name stays out of all paths: "Shop" right below it is just "Shop", while "Weekly"
    // in a parent at "Shop" becomes "Shop/Weekly".
    const bool isTop = &parent == s_Tree->Root.get();
    return isTop ? std::string(name) : parent.GetPath() + "/" + std::string(name);
}

uint32_t BaseSettingsManager::Group() { return s_Tree->Group; }

bool BaseSettingsManager::UsesDefaults() { return s_Tree->UsesDefaults; }

SettingObject& BaseSettingsManager::AddMade(std::string_view name, const eng::Type& type)
{
    auto made = eng::make<SettingObject>(type.name);
    made->SetGuid(eng::Guid::random());
    made->SetPath(name);
    SettingObject& added = s_Tree->Root->AddChild(std::move(made));
    // AddChild enters and initializes the new settings but leaves the locator to its caller.
    // OnStart isn't called here.
    if (dynamic_cast<const ILocatorSettings*>(&added))
        Locator().Register(added);
    return added;
}

eng::Notice<SettingObject&>& BaseSettingsManager::BeforeInitialize()
{
    static eng::Notice<SettingObject&> notice;
    return notice;
}

eng::Notice<>& BaseSettingsManager::BeforeOnStart()
{
    static eng::Notice<> notice;
    return notice;
}

} // namespace Corvane
