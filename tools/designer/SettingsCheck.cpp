/*
 * Walks a loaded settings tree, compares each object with the JSON files that it was made from,
 * and gathers mistakes or hints as lines of text that begin with their place. LoadAndCheckSettings
 * listens to the log while the tree loads, then hands what failed to Check, which leaves out what
 * merely follows from it. Check works on one object at a time: its files go into m_Parts first,
 * since the lookups of places and written texts read them. ReferenceCheck gathers the assets and
 * ids of the whole tree beforehand and then judges single texts.
 */
#include "designer/SettingsCheck.h"

#include "engine/assets/AssetLoader.h"
#include "engine/assets/AssetRef.h"
#include "engine/base/Log.h"
#include "engine/data/Curve.h"
#include "engine/data/DescribedJson.h"
#include "engine/data/Files.h"
#include "framework/Condition.h"
#include "framework/commands/BaseCommandSetup.h"
#include "framework/commands/GeneralCommandSetting.h"
#include "inventory/IItemSettings.h"
#include "settings/CheckedClass.h"
#include "settings/CheckedNumbers.h"
#include "settings/GuidReference.h"
#include "settings/SettingsFiles.h"
#include "settings/SettingsManager.h"
#include "ui/LocalizedTermId.h"

#include <map>
#include <unordered_set>

namespace Corvane {

namespace {

const CheckedNumbers<eng::CurveKey> SignedCurve(
    NumberRange::AnySign, {"value", "inTangent", "outTangent", "time"});
const CheckedNumbers<BaseCommandSetup> SignedCommand(NumberRange::AnySign, {"CmdPriority"});
const CheckedClass<ConditionGroup> Checked([](const ConditionGroup& group) {
    return group.m_Operands.empty() ? Mistakes{"has no m_Operands: it always holds"} : Mistakes();
});
const NeededMembers<GeneralCommandSetting> NeededEvents{"m_ScenerySetup"};
const CheckedClass<GeneralCommandSetting> CheckedEvents([](const GeneralCommandSetting& general) {
    Mistakes mistakes;
    // Where two rows have the same SceneryId but different events of one kind, the row whose event
    // isn't the one that GetEvent answers is told. Two equal events pass, and so does an event
    // that isn't valid.
    for (const SceneryEvents& row : general.m_ScenerySetup)
        for (const auto event :
            {&SceneryEvents::FirstShowEvent, &SceneryEvents::ShowEvent, &SceneryEvents::HideEvent})
            if ((row.*event).IsValid() && row.*event != general.GetEvent(row.SceneryId, event))
                mistakes.push_back(
                    "has two events of a kind for " + row.SceneryId.ToString() + ": only the first counts");
    return mistakes;
});

/// By which entries of a list are told apart.
struct EntryId {
    std::string Member, Text;
    bool IsName = false; // others refer to the entry by it, also to a single one
};

// Looks through the entry's own fields and steps into a record called m_ID. Each match assigns
// anew, so the last matching field decides. None comes back for an entry that is no object or has
// no such field, and CheckIds then passes over it.
std::optional<EntryId> IdOf(const SettingsValue& entry)
{
    const eng::TypedObject object = entry.Object();
    if (!object.object)
        return {};
    std::optional<EntryId> id;
    object.type->forEachField(object.object, [&](const eng::Field& field, void* holder) {
        const bool isText = field.type().kind == eng::ValueType::Kind::Text;
        // The cast holds only because the kind was compared first. For other kinds `text` stays
        // null, and the test below goes on to m_ID.
        const auto* text = isText ? &static_cast<const eng::TextValue&>(field.type()) : nullptr;
        if (text && text->type() == typeid(ShortId) && (field.name == "I" || field.name == "ID"))
            id = {std::string(field.name), text->get(field.in(holder)), field.name == "I"};
        else if (field.name == "m_ID") // a record that names the entry
            id = IdOf({field.type(), field.in(holder)});
    });
    return id;
}

const SettingObject* FindSettings(const std::string& idOrPath)
{
    SettingsID<SettingObject> reference;
    reference.setText(idOrPath);
    return SettingsManager::Find(reference.GetGuid());
}

std::string MistakeInId(const std::string& id, std::string wanted, const std::string& written)
{
    // `wanted` is the tail of a template's name, as "Gem>", and must not be empty: pop_back on an
    // empty string is undefined.
    wanted.pop_back(); // ">"
    const SettingObject* found = FindSettings(id); // templates write paths too
    if (!found)
        return "leads nowhere: " + written;
    const eng::Type* type = eng::Type::find(wanted);
    // A class that eng::Type doesn't find can't be compared by isA. IItemSettings is then tested
    // with a cast, and another unknown name counts as fitting.
    const bool fits = type ? eng::typeOf(*found).isA(*type)
                           : wanted != "IItemSettings" || dynamic_cast<const IItemSettings*>(found);
    return fits ? "" : "leads to " + found->GetPath() + ", which is no " + wanted;
}

/// Without what is logged on the way: references that lead nowhere are told at their own place.
Mistakes Silently(const std::function<Mistakes()>& find)
{
    const eng::LogListener before = eng::setLogListener([](eng::LogLevel, const std::string&) { });
    // A shared_ptr made of nullptr and a deleter still runs the deleter, so the former listener
    // comes back even when `find` throws.
    const std::shared_ptr<void> atEnd(nullptr, [&](void*) { eng::setLogListener(before); });
    return find();
}

// Good for one run: Run, RunFor and FindHints all finish in End, which moves the problems out,
// while m_Told still remembers them. A second run on the same object would leave out whatever the
// first one told.
class Check {
public:
    /// `broken`: what didn't load. What follows from it is no mistake of others.
    Check(const SettingsManager& root, std::vector<std::string> broken)
        : m_Objects(AllSettings(root))
        , m_References(root)
        , m_Broken(std::move(broken))
    {
    }

    std::vector<std::string> Run()
    {
        for (const SettingObject* settings : m_Objects)
            CheckSettings(*settings);
        // This goes through all files of the folder rather than one object, so RunFor leaves it
        // out.
        CheckParents();
        return End();
    }

    /// Only what stands at that path.
    std::vector<std::string> RunFor(std::string_view path)
    {
        for (const SettingObject* settings : m_Objects)
            if (settings->GetPath() == path)
                CheckSettings(*settings);
        return End();
    }

    std::vector<std::string> FindHints()
    {
        const auto tell = [this](const std::string& path, const eng::TypedObject& object) {
            for (const std::string& hint :
                Silently([&] { return MistakesOf(*object.type, object.object, Verdict::Hint); }))
                Tell(PlaceOf(path), path, hint);
        };
        // A reference may stand anywhere in the tree, so the ids of all objects are gathered
        // before the first one is judged.
        const std::unordered_set<std::string> named = FindNamed();
        for (const SettingObject* settings : m_Objects) {
            // PlaceOf reads m_Parts, so the files of this object must be there before its first
            // hint is told.
            m_Parts = SettingsFiles::PartsOf(settings->GetPath());
            tell("", ObjectOf(*settings));
            if (MustBeNamed(eng::typeOf(*settings)) && !named.contains(settings->GetId()))
                Tell(PlaceOf(""), "", "is named by nothing: it never comes");
            ForEachValue(*settings, [&tell](const std::string& path, const SettingsValue& part) {
                if (const eng::TypedObject record = part.Object(); record.object)
                    tell(path, record);
            });
        }
        return End();
    }

private:
    /// The ids that settings have of each other.
    std::unordered_set<std::string> FindNamed() const
    {
        std::unordered_set<std::string> named;
        for (const SettingObject* settings : m_Objects)
            ForEachText(*settings, [&](const std::string&, const eng::TextValue& type, const void* value) {
                // The object's own id is left out: one that is referred to by nobody but itself
                // still counts as named by nothing.
                if (eng::className(type.type()).starts_with("SettingsID<"))
                    if (const std::string id = type.get(value); id != settings->GetId())
                        named.insert(id);
            });
        return named;
    }

    std::vector<std::string> End()
    {
        SettingsFiles::Forget();
        return std::move(m_Problems);
    }

    void CheckSettings(const SettingObject& settings)
    {
        m_Parts = SettingsFiles::PartsOf(settings.GetPath());
        const eng::Json written = eng::toJson(settings);
        // The last part is the object's own file. `own` points into m_Parts, so no check called
        // below may assign m_Parts anew.
        const SettingsPart& own = m_Parts.back();
        CheckOwnMembers(own, OwnMembersOf(eng::typeOf(settings)));
        CheckClass(own, settings);
        // `written` has the members that the loaded object knows. A name that stands in the file
        // but not in there is told as unknown, which is how misspelt members are found.
        CheckMembers(own, *own.Json, written, "");
        if (const auto* parent = dynamic_cast<const BaseSettingsCollection*>(&settings))
            CheckChildren(own, *parent);
        ForEachValue(
            settings, [this](const std::string& path, const SettingsValue& part) { CheckPart(path, part); });
        CheckObject("", ObjectOf(settings));
    }

    void CheckPart(const std::string& path, const SettingsValue& part)
    {
        if (part.Type.kind == eng::ValueType::Kind::Text)
            CheckText(path, static_cast<const eng::TextValue&>(part.Type), part.Value);
        if (part.Type.kind == eng::ValueType::Kind::List)
            CheckIds(path, static_cast<const eng::ListValue&>(part.Type), part.Value);
        if (const eng::TypedObject record = part.Object(); record.object)
            CheckObject(path, record);
    }

    void CheckObject(const std::string& path, const eng::TypedObject& object)
    {
        for (const NumberCheck::Mistake& mistake : m_Numbers.MistakesIn(object)) {
            // For the object itself `path` is empty and the member stands alone, as "Price"; for
            // an entry of a list it becomes "Waves[2].Price".
            const std::string member = path + (path.empty() ? "" : ".") + mistake.Member;
            Tell(PlaceOf(member), member, mistake.Text);
        }
        for (const std::string& mistake : Silently([&] { return MistakesOf(*object.type, object.object); }))
            Tell(PlaceOf(path), path, mistake);
    }

    void CheckText(const std::string& path, const eng::TextValue& type, const void* value)
    {
        const std::string text = type.get(value), written = WrittenAt(path);
        const std::string mistake = IsEmptyReference(path, type)
            ? "is empty: leave it out"
            : m_References.MistakeIn(type, text, written.empty() ? text : written);
        // With `written` empty, no file has a text for this member, so a dead reference came from
        // somewhere else. The test hangs on the wording in MistakeIn and MistakeInId, which begin
        // such messages with "leads": whoever rewords them has to change this too.
        const bool isDerived = written.empty() && mistake.starts_with("leads"); // told at its source
        if (!mistake.empty() && !isDerived && !IsBroken(written))
            Tell(PlaceOf(path), path, mistake);
    }

    /// Who copies an entry copies its id, and the game would take the first one for both.
    void CheckIds(const std::string& path, const eng::ListValue& list, const void* value)
    {
        std::set<std::string> known;
        for (size_t i = 0; i < list.size(value); ++i) {
            const std::string entry = path + "[" + std::to_string(i) + "]";
            const std::optional<EntryId> id = IdOf({list.element(), list.at(value, i)});
            // A lone entry with an empty id has nothing to be told apart from and passes. If
            // others refer to it by that id, it is told even when alone.
            if (!id || (id->Text.empty() && !id->IsName && list.size(value) == 1))
                continue;
            // The first entry with an id passes, and insert fails for the next one with the same:
            // of the ids a, b, a the third is told. Empty ids get past this line and are told as
            // well.
            if (!id->Text.empty() && known.insert(id->Text).second)
                continue;
            const std::string place = PlaceOf(entry);
            // The proposed id is random, so it is kept by place. Many objects may have the entry
            // from the same file; with a new id each time their messages would differ, and Tell
            // couldn't drop the repeats.
            const std::string& fresh
                = m_FreshIds.try_emplace(place, ShortId{eng::Guid::random()}.toText()).first->second;
            Tell(place, entry,
                (id->Text.empty() ? "has no id of its own" : "has the id of another entry")
                    + (": write \"" + id->Member + "\": \"" + fresh + "\""));
        }
    }

    /// Once, though many may have it from the same place.
    void Tell(const std::string& place, const std::string& member, const std::string& message)
    {
        std::string problem = place + ": " + member + (member.empty() ? "" : " ") + message;
        // The set takes a copy, so the line can still be moved into m_Problems, which keeps the
        // order in which things were told.
        if (m_Told.insert(problem).second)
            m_Problems.push_back(std::move(problem));
    }

    /// Where the member has its value from, or what holds it.
    std::string PlaceOf(std::string member) const
    {
        // Goes up until some part has the member: "Waves[2].Label", then "Waves[2]", then "Waves".
        // On each level the object's own file is asked first, as the last part. If nothing is
        // found, the place is that of the own file's whole object, so m_Parts must not be empty.
        while (!member.empty()) {
            for (auto part = m_Parts.rbegin(); part != m_Parts.rend(); ++part)
                if (const eng::Json* value = FindMember(*part->Json, member))
                    return part->PlaceOf(*value);
            const size_t last = member.find_last_of(".[");
            member.resize(last == member.npos ? 0 : last);
        }
        return m_Parts.back().PlaceOf(*m_Parts.back().Json);
    }
    /// The text there: people write paths where the game has ids. Empty for what no file says.
    std::string WrittenAt(const std::string& member) const
    {
        // The first part that has the member decides, from the own file backwards. If its value is
        // no text, the answer is empty and the earlier parts aren't asked.
        for (auto part = m_Parts.rbegin(); part != m_Parts.rend(); ++part)
            if (const eng::Json* value = FindMember(*part->Json, member))
                return value->isText() ? value->asText() : "";
        return "";
    }
    /// It could only take away what the settings have from elsewhere.
    bool IsEmptyReference(const std::string& member, const eng::TextValue& type) const
    {
        // With a single part there is nothing elsewhere to take away. With two or more, an empty
        // text can have a purpose and isn't told.
        const eng::Json* value = m_Parts.size() == 1 ? FindMember(*m_Parts.front().Json, member) : nullptr;
        return value && value->isText() && value->asText().empty()
            && eng::className(type.type()).starts_with("SettingsID<");
    }
    bool IsTold(const std::string& file) const
    {
        // A file counts as told when its name stands anywhere in a line of m_Broken.
        // FindMistakesIn and FindHints pass no such lines, so there this finds nothing.
        return std::ranges::any_of(
            m_Broken, [&](const std::string& mistake) { return mistake.find(file) != std::string::npos; });
    }
    /// Also what is like something broken.
    bool IsBroken(std::string_view path) const
    {
        try {
            for (const SettingsPart& part : SettingsFiles::PartsOf(path))
                if (IsTold(part.File))
                    return true;
        } catch (const eng::Error&) {
            // Parts that can't be put together make the object a broken one; the error must not
            // end the whole check.
            return true;
        }
        // After the parts come the file's own name and its parents, one step at a time:
        // "Items/Units/Mage", "Items/Units", "Items". A path without "/" ends the search.
        return IsTold("settings/" + std::string(path) + ".json")
            || (path.find('/') != path.npos && IsBroken(SettingsFiles::ParentOf(path)));
    }

    void CheckChildren(const SettingsPart& own, const BaseSettingsCollection& parent)
    {
        if (parent.GetChildCount() == 0)
            Tell(own.PlaceOf(*own.Json), "", "is a collection of nothing");
        // A child of the root has its bare name as path, any other follows its parent's: "Gems" in
        // "Items" is looked for as settings/Items/Gems.json. Broken ones are left out, as their
        // own mistake is told already.
        if (const eng::Json* children = own.Json->find("Children"))
            for (const auto& [name, child] : children->members())
                if (const std::string path
                    = (&parent == m_Objects.front() ? "" : parent.GetPath() + "/") + name;
                    !IsBroken(path) && !SettingsFiles::Exists(path))
                    Tell(own.PlaceOf(child), "",
                        "lists " + name + ", but there is no settings/" + path + ".json");
        // Defaults are held against each child in turn, so a member that even one child doesn't
        // know is told. Tell keeps it to one line if several children don't know it.
        if (const eng::Json* defaults = own.Json->find("Defaults"))
            for (size_t i = 0; i < parent.GetChildCount(); ++i)
                CheckMembers(own, *defaults, eng::toJson(parent.GetChild(i)), "");
    }

    /// What is "Like" something else has these of its own, or says that it shares the other's.
    void CheckOwnMembers(const SettingsPart& own, const std::vector<std::string_view>& names)
    {
        for (const std::string_view name : names) {
            SettingsPart part = own;
            std::string path;
            // Follows "Like" from file to file until one has the member or has no "Like". If the
            // own file has it, the loop doesn't start and `path` stays empty.
            for (const eng::Json* like = part.Json->find("Like"); like && !part.Json->find(name);
                like = part.Json->find("Like")) {
                path = like->asText();
                part = SettingsFiles::PartsOf(path).back();
            }
            // The chain may also end without the member, and then there is nothing to share and
            // nothing to tell.
            if (!path.empty() && part.Json->find(name))
                Tell(own.PlaceOf(*own.Json->find("Like")), std::string(name),
                    "is that of " + path + ": write its own");
        }
    }

    /// Of another class it would lose what only the other's has.
    void CheckClass(const SettingsPart& own, const SettingObject& settings)
    {
        const eng::Json* like = own.Json->find("Like");
        const SettingObject* other = like ? FindSettings(like->asText()) : nullptr;
        // A "Like" that finds no object isn't told here; only a found one can be compared. A class
        // derived from the other's fits as well.
        if (other && !eng::typeOf(settings).isA(eng::typeOf(*other)))
            Tell(own.PlaceOf(*like), "",
                "is no " + eng::className(*other) + ", as " + other->GetPath() + " is");
    }

    /// What the object writes has all members that it knows.
    void CheckMembers(
        const SettingsPart& part, const eng::Json& json, const eng::Json& written, const std::string& path)
    {
        // Entries are compared by index as far as both lists reach, so a difference in length is
        // no mistake here.
        if (json.isList() && written.isList())
            for (size_t i = 0; i < std::min(json.size(), written.size()); ++i)
                CheckMembers(part, json.at(i), written.at(i), path + "[" + std::to_string(i) + "]");
        // Plain values end the descent: this looks for unknown names, not for wrong values.
        if (!json.isObject() || !written.isObject())
            return;
        for (const auto& [name, value] : json.members()) {
            const std::string member = path.empty() ? name : path + "." + name;
            if (name == "$type" || (path.empty() && (name == "Like" || name == "Children")))
                continue; // they belong to the files
            if (path.empty() && name == "Defaults" && written.find("K"))
                continue;
            if (const eng::Json* known = written.find(name))
                CheckMembers(part, value, *known, member);
            else
                Tell(part.PlaceOf(value), member, "is unknown there");
        }
    }

    void CheckParents()
    {
        std::set<std::string> paths;
        for (const SettingObject* settings : m_Objects)
            paths.insert(settings->GetPath());
        for (const std::string& file : eng::assetFiles().list("settings/**/*.json")) {
            // Cuts off "settings/" with its 9 characters and ".json" with its 5:
            // "settings/Items/Gems.json" has 24, and the 10 from the ninth on are "Items/Gems".
            // Without a "-" in it, `usual` below is the same as `path`.
            const std::string path = file.substr(9, file.size() - 14);
            // "Coins-Test" and "Coins-2" stand in for "Coins" in an environment or a settings group.
            const std::string usual = path.substr(0, path.rfind('-'));
            if (!paths.contains(path) && !paths.contains(usual) && !IsBroken(path) && !IsBroken(usual))
                Tell(file, "",
                    "is no child of settings/" + std::string(SettingsFiles::ParentOf(path)) + ".json");
        }
    }

    std::vector<const SettingObject*> m_Objects;
    ReferenceCheck m_References;
    NumberCheck m_Numbers;
    // Whole lines as they were told while loading, searched for file names by IsTold.
    std::vector<std::string> m_Broken;
    std::vector<SettingsPart> m_Parts; // of the present object
    std::vector<std::string> m_Problems;
    // The same lines as in m_Problems, to find repeats quickly.
    std::unordered_set<std::string> m_Told;
    std::map<std::string, std::string> m_FreshIds; // by place, which many may share
};

/// Whoever needs a broken file tells of it, and names the file last.
std::string CauseOf(const std::string& mistake)
{
    // "Items: can't load: settings/Items/Gems.json: bad number" becomes "settings/Items/Gems.json:
    // bad number". Many objects may fail over one file, and once cut down like this their lines
    // are equal and count as one. A line that names no file in this way stays whole.
    const size_t file = mistake.rfind(": settings/");
    const bool hasCause = file != mistake.npos && mistake.find(".json:", file) != mistake.npos;
    return hasCause ? mistake.substr(file + 2) : mistake;
}

void Collect(const SettingObject& settings, std::vector<const SettingObject*>& all)
{
    // The object goes in before its children, so the root comes first. CheckChildren relies on
    // that when it takes m_Objects.front() for the root.
    all.push_back(&settings);
    if (const auto* parent = dynamic_cast<const BaseSettingsCollection*>(&settings))
        for (size_t i = 0; i < parent->GetChildCount(); ++i)
            Collect(parent->GetChild(i), all);
}

} // namespace

const eng::Json* FindMember(const eng::Json& json, std::string_view path)
{
    const eng::Json* value = &json;
    while (value && !path.empty()) {
        // The search starts at 1 to pass the separator that a step begins with: "Waves[2].Label"
        // falls into "Waves", "[2]" and ".Label". An empty path answers `json` itself.
        const size_t end = std::min(path.find_first_of(".[", 1), path.size());
        const std::string_view step = path.substr(0, end);
        path.remove_prefix(end);
        if (step.starts_with('[')) {
            // stoul stops at the closing bracket, and throws if no digits follow the opening one.
            // An index past the end gives null.
            const size_t index = std::stoul(std::string(step.substr(1)));
            value = value->isList() && index < value->size() ? &value->at(index) : nullptr;
        } else {
            // starts_with counts as 1 for ".Label" and as 0 for "Waves", so nothing but a leading
            // dot is cut off.
            value = value->isObject() ? value->find(step.substr(step.starts_with('.'))) : nullptr;
        }
    }
    return value;
}

std::set<std::string> AssetAddresses()
{
    std::set<std::string> addresses;
    for (const eng::AssetKind& kind : eng::AssetKind::all())
        for (const eng::AssetPlace& place : kind.places)
            for (const std::string& file : eng::assetFiles().list(place.folder + "**/*" + place.ending))
                addresses.insert(file.substr(0, file.size() - place.ending.size()));
    // The folder stays part of an address and just the ending goes. Files that differ in nothing
    // but the ending become one address.
    return addresses;
}

ReferenceCheck::ReferenceCheck(const SettingsManager& root)
    : m_Assets(AssetAddresses())
{
    // Goes through the whole tree at once, since a GuidReference in one object may mean a record
    // in another.
    for (const SettingObject* settings : AllSettings(root))
        ForEachText(*settings, [this](const std::string&, const eng::TextValue& type, const void* value) {
            if (type.type() == typeid(ShortId)) // also those of named records
                m_Ids.insert(type.get(value));
        });
}

std::string ReferenceCheck::MistakeIn(
    const eng::TextValue& type, const std::string& text, const std::string& written) const
{
    // An empty text is no mistake here; CheckText asks IsEmptyReference about it before it comes
    // to this.
    if (text.empty())
        return "";
    const std::string kind = eng::className(type.type());
    if (kind.starts_with("SettingsID<"))
        return MistakeInId(text, kind.substr(kind.rfind(':') + 1), written);
    // The id is brought into the form that ShortId gives its texts, because m_Ids holds them in
    // that form and compares them as strings.
    if (kind.starts_with("GuidReference<"))
        return m_Ids.contains(ShortId{ReadRecordId(text)}.toText()) ? "" : "leads nowhere: " + written;
    if (type.type() == typeid(LocalizedTermId))
        return LocalizedTermId(text).HasValidTermId() ? "" : "has no text: " + text;
    if (dynamic_cast<const eng::AssetAddressValue*>(&type) && !m_Assets.contains(text))
        return "names no asset: " + text;
    return "";
}

std::vector<const SettingObject*> AllSettings(const SettingsManager& root)
{
    std::vector<const SettingObject*> all;
    Collect(root, all);
    return all;
}

std::vector<std::string> LoadAndCheckSettings()
{
    std::vector<std::string> mistakes;
    const auto add = [&mistakes](const std::string& told) {
        if (const std::string cause = CauseOf(told); std::ranges::find(mistakes, cause) == mistakes.end())
            mistakes.push_back(cause);
    };
    // Errors that are logged become mistakes; lower levels are dropped. The one about a collection
    // is left out because CheckChildren tells it with its place in the file.
    const eng::LogListener before = eng::setLogListener([&](eng::LogLevel level, const std::string& text) {
        const bool isToldBetter = text.find(" is missing in collection ") != text.npos;
        if (level >= eng::LogLevel::Error && !isToldBetter)
            add(text);
    });
    const std::shared_ptr<void> atEnd(nullptr, [&](void*) { eng::setLogListener(before); });
    try {
        const SettingsManager& root = SettingsManager::LoadSetting();
        // Check gets a copy of what was told up to here, so its findings can be added to
        // `mistakes` without changing what it takes for broken.
        for (const std::string& mistake : Check(root, mistakes).Run())
            add(mistake);
    } catch (...) {
        // A load that throws ends the checks, but what was gathered before stays, with the cause
        // added to it.
        add(eng::describe(std::current_exception()));
    }
    return mistakes;
}

std::vector<std::string> FindMistakesIn(const SettingsManager& root, std::string_view path)
{
    return Check(root, {}).RunFor(path);
}

std::vector<std::string> FindHints(const SettingsManager& root)
{
    return Check(root, {}).FindHints();
}

} // namespace Corvane
