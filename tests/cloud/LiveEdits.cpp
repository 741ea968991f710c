/*
 * Edits a copy of the game's data at random, publishes the differences to a test server, and
 * compares two readings of all settings: those a headless game fetches and those an engine loads
 * straight from the edited folder. Each round starts again from the released settings with a seed
 * of its own, and tries edits until the folder loads without mistakes. The server and the phone's
 * folder live through all rounds, so a later publication has to replace what an earlier one left.
 */
#include "cloud/LiveEdits.h"

#include "cloud/CloudServer.h"
#include "cloud/Device.h"
#include "designer/SettingsAuthor.h"
#include "designer/SettingsCheck.h"
#include "designer/SettingsPublisher.h"
#include "engine/assets/AssetRef.h"
#include "engine/data/DescribedJson.h"
#include "engine/data/Files.h"
#include "engine/data/Random.h"
#include "ui/LocalizedTermId.h"

#include <filesystem>

namespace Corvane {
namespace {

using eng::Json;
using Kind = eng::ValueType::Kind;

/// Makes values a little different, and still such as their type takes.
class Chance {
public:
    Chance(const SettingsSnapshot& settings, uint32_t seed)
        : m_Settings(settings)
        , m_Random(seed)
    {
    }

    template <class List> auto& OneOf(List& list)
    {
        // The list must not be empty, as there would be no element to refer to. The result is a
        // reference into the list, so callers can change the element in place.
        return *std::next(list.begin(), m_Random.range(ptrdiff_t(0), std::ssize(list)));
    }
    bool Says(double share) { return m_Random.share() < share; }

    Json Change(const eng::ValueType& type, const Json& value)
    {
        switch (type.kind) {
        case Kind::Bool:
            return !value.asBool();
        case Kind::Integer:
            return value.asInteger() + m_Random.range(1, 4);
        case Kind::Float:
            // The 0.1 moves a zero too: 0 becomes 0.1, and 2 becomes 2.6. The sum is made in
            // double and then rounded to a number that a float can hold.
            return static_cast<float>(value.asFloat() * 1.25 + 0.1);
        case Kind::Enumeration:
            return OneOf(static_cast<const eng::EnumerationValue&>(type).names().entries).second;
        case Kind::Text:
            return ChangeText(static_cast<const eng::TextValue&>(type), value.asText());
        case Kind::Numbers: {
            Json numbers = value;
            Json& one = OneOf(numbers.members()).value;
            one = one.kind() == Json::Kind::Integer ? Json(one.asInteger() + 1) : Json(one.asFloat() + 0.5);
            return numbers;
        }
        case Kind::Record:
            return ChangeFields(static_cast<const eng::RecordValue&>(type).type(), value);
        case Kind::Owned:
            // Null has no fields to change. Otherwise the object names its own class in $type, and
            // that class is looked up, because the declared base lacks the fields that a derived
            // one adds.
            return value.isNull() ? value
                                  : ChangeFields(eng::Type::require(value["$type"].asText(),
                                                     static_cast<const eng::OwnedValue&>(type).base()),
                                        value);
        case Kind::List:
            return ChangeList(static_cast<const eng::ListValue&>(type), value);
        default:
            return value;
        }
    }
    Json ChangeFields(const eng::Type& type, Json record)
    {
        auto& [name, value] = OneOf(record.members());
        // Walks up the base types, as the picked member may be inherited. ID is left alone, and so
        // is a member without a field of its name; the record then comes back unchanged.
        for (const eng::Type* part = &type; part; part = part->base)
            for (const eng::Field& field : part->fields)
                if (field.name == name && name != "ID")
                    value = Change(field.type(), value);
        return record;
    }

private:
    Json ChangeList(const eng::ListValue& type, Json list)
    {
        Json::List& items = list.items();
        if (items.empty())
            return list;
        const Json& one = OneOf(items);
        // Each draw happens only if the one before failed: a copy is added in 20% of cases, an
        // element removed in 16%, the order shuffled in 12.8%, and one element changed in the
        // remaining 51.2%.
        if (Says(0.2))
            items.push_back(Json(one));
        else if (Says(0.2))
            items.erase(items.begin() + (&one - items.data()));
        else if (Says(0.2))
            m_Random.shuffle(items);
        else
            items[static_cast<size_t>(&one - items.data())] = Change(type.element(), one);
        return list;
    }

    /// Settings give way to others of their class, assets and texts to their neighbours.
    Json ChangeText(const eng::TextValue& type, const std::string& text)
    {
        if (type.type() == typeid(std::string))
            return text + "x";
        const auto target = m_Settings.ById.find(text);
        if (target != m_Settings.ById.end()) {
            std::vector<std::string> others;
            for (const auto& [id, entry] : m_Settings.ById)
                if (entry.Class == target->second.Class)
                    others.push_back(id);
            // The list contains the current target too, so it is never empty, and the draw may
            // leave the text as it was.
            return OneOf(others);
        }
        const auto known = m_Settings.TextsAndAssets.find(text);
        const bool isName
            = type.type() == typeid(LocalizedTermId) || dynamic_cast<const eng::AssetAddressValue*>(&type);
        if (!isName || known == m_Settings.TextsAndAssets.end())
            return text;
        const auto next = std::next(known);
        return next == m_Settings.TextsAndAssets.end() ? text : *next;
    }

    const SettingsSnapshot& m_Settings;
    eng::Generator m_Random;
};

/// The makers' copy of the data.
class Workshop {
public:
    explicit Workshop(const SettingsSnapshot& released)
        : m_Released(released)
    {
        std::filesystem::copy("data", m_Folder.Path(), std::filesystem::copy_options::recursive);
    }

    const std::string& Path() const { return m_Folder.Path(); }
    std::string Edits; // what was done, one line each
    bool NeedsAVersion = false;

    /// Some edits that together leave no mistake.
    SettingsSnapshot Edit(uint32_t seed)
    {
        // The generator is made once, outside the tries. Made anew from the same seed for each
        // try, it would repeat the same rejected edits for ever.
        for (Chance chance(m_Released, seed);;) {
            Restore();
            // Adding is rare: at 3% a time, about 91 of 100 tries (0.97 cubed) consist of changes
            // alone.
            for (int i = 0; i < 3; ++i)
                if (chance.Says(0.03))
                    Add(chance);
                else
                    Change(chance);
            SettingsSnapshot now = SettingsSnapshot::Load(Path());
            // Without a line in Edits the draws hit only values that stayed the same, or
            // collections in Add, and there would be nothing to publish.
            if (now.Mistakes.empty() && !Edits.empty())
                return now;
        }
    }

private:
    void Restore()
    {
        constexpr auto Over = std::filesystem::copy_options::recursive;
        // Removed first, because copying over the folder would leave the files of added settings
        // in place.
        std::filesystem::remove_all(Path() + "/settings");
        std::filesystem::copy("data/settings", Path() + "/settings", Over);
        Edits.clear();
        NeedsAVersion = false;
    }
    void Change(Chance& chance)
    {
        const SettingsSnapshot::Entry& entry = chance.OneOf(m_Released.ById).second;
        const eng::Type& type = eng::Type::require(entry.Class, eng::typeOf<SettingObject>());
        const Json changed = chance.ChangeFields(type, entry.Fields);
        eng::DataFolder assets(Path());
        AuthoredFile file(assets, entry.Path);
        // Compared with the release, not with the folder, and only differing fields are written.
        // If two edits hit the same setting, an earlier change to another field survives; on the
        // same field the later one wins.
        for (const auto& [name, value] : changed.members())
            if (value != entry.Fields[name]) {
                file.Object()[name] = value;
                Edits += entry.Path + ": " + name + " " + entry.Fields[name].toText() + " -> "
                    + value.toText() + "\n";
            }
        file.Write();
    }
    /// One more of a kind.
    void Add(Chance& chance)
    {
        const SettingsSnapshot::Entry& like = chance.OneOf(m_Released.ById).second;
        if (like.IsCollection)
            return;
        eng::DataFolder assets(Path());
        const std::string path = like.Path + " Anew";
        CreateSettings(assets, path, like.Class);
        AuthoredFile file(assets, path);
        file.Object()["Like"] = like.Path;
        file.Write();
        NeedsAVersion = true;
        Edits += path + " is new\n";
    }

    const SettingsSnapshot& m_Released;
    const TemporaryFolder m_Folder;
};

/// All fields of all settings, as the game has them.
std::map<std::string, std::string> ReadSettings()
{
    std::map<std::string, std::string> texts;
    for (const SettingObject* setting : AllSettings(SettingsManager::LoadSetting()))
        texts[setting->GetPath()] = eng::toJson(*setting).toText();
    return texts;
}

std::map<std::string, std::string> ReadSettingsOf(const std::string& assets, const TemporaryFolder& device)
{
    const eng::Engine engine({.files = {.assetFolder = assets, .dataFolder = device.Path()}});
    // A shared_ptr runs its deleter even for a null pointer. Declared after the engine, it unloads
    // the settings before the engine ends, also when reading throws, and after the returned map is
    // built.
    const std::shared_ptr<void> end(nullptr, [](void*) { SettingsManager::Unload(); });
    return ReadSettings();
}

std::map<std::string, std::string> FetchSettings(const TemporaryFolder& device)
{
    HeadlessGame game({.NeedsTutorials = true, // else their settings change
        .SaveFolder = device.Path(),
        .Reach = eng::Reach::ThisMachine,
        .BeforeFrame = &TestServer::LetAnswersCome});
    game.WaitUntil([] { return SettingsManager::IsReady(); }, "the settings");
    return ReadSettings();
}

void Publish(const CloudServer& server, const SettingsChanges& changes, const std::string& version)
{
    eng::Engine engine({.reach = eng::Reach::ThisMachine});
    // Runs a task to its end from code that is no coroutine: each turn lets the server answer and
    // advances the engine, and the finished task then hands out its result as co_await would.
    const auto wait = [&engine](const auto& task) {
        for (; task.pending(); engine.advance(0.02))
            TestServer::LetAnswersCome();
        return task.operator co_await().await_resume();
    };
    const FirebaseCloudService cloud({.ServiceUri = server.Url(),
        .RootPath = FirebaseCloudService::RootPath,
        .AppVersion = version,
        .AccessToken = CloudServer::MakersToken});
    wait(cloud.Release(wait(PublishSettings(cloud, changes, {}))));
}

} // namespace

void PublishRandomEdits(int count, uint32_t firstSeed)
{
    CloudServer server;
    server.SetBootstrap(R"({"featureFlags": {"versioned_data": true}})");
    const TemporaryFolder phone;
    server.Join(phone.Path(), "anna-of-the-wall");
    {
        const Device hearsOfTheFlag(phone);
    }
    const SettingsSnapshot released = SettingsSnapshot::Load("data");
    Workshop workshop(released);
    for (int i = 0; i < count; ++i) {
        const uint32_t seed = firstSeed + static_cast<uint32_t>(i);
        // The changes are counted from the release, not from the round before, though the phone
        // may still hold that round's settings. A field edited then and untouched now must return
        // to its released value.
        const SettingsChanges changes = SettingsChanges::Between(released, workshop.Edit(seed));
        SCOPED_TRACE("Only this one: ./test long LiveEdits seed=" + std::to_string(seed) + " tries=1\n"
            + workshop.Edits);
        EXPECT_EQ(!changes.OnlyWithAVersion.empty(), workshop.NeedsAVersion)
            << testing::PrintToString(changes.OnlyWithAVersion);
        if (!changes.OnlyWithAVersion.empty())
            continue;
        Publish(server, changes, released.Version);
        // The two are initialised from left to right, so the game is gone before the engine starts
        // on the same phone folder.
        const auto fetched = FetchSettings(phone), wanted = ReadSettingsOf(workshop.Path(), phone);
        ASSERT_EQ(fetched.size(), wanted.size());
        // With equal sizes, finding each wanted path means that the game has no extra setting
        // either; at() throws if one is missing.
        for (const auto& [path, text] : wanted)
            EXPECT_EQ(fetched.at(path), text) << path;
    }
}

} // namespace Corvane
