/*
 * Checks that a save keeps its references to settings through a start that lacks those settings.
 * Filler walks the modules by reflection and puts an entry into each empty list that could hold a
 * reference, so new modules are covered without a change here. The save then goes through a usual
 * start, one with the classes' default settings and a usual one again. RecordsOf turns the saves
 * before and after into comparable texts, and none of the earlier ones may be missing.
 */
#include "core/Deadline.h"
#include "core/ZipHelper.h"
#include "designer/SettingsCheck.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "play/Player.h"
#include "userdata/IUser.h"
#include "userdata/LocalSave.h"
#include "userdata/time/ITimeService.h"

#include <fstream>
#include <set>

namespace Corvane {
namespace {

using eng::ValueType;

/// Puts something into each list that could name settings, whatever the modules are.
class Filler {
public:
    explicit Filler(eng::DateTime tomorrow)
        : m_Tomorrow(tomorrow)
    {
        // Needs the settings loaded, as FillLists later takes its IDs from these pointers.
        for (const SettingObject* settings : AllSettings(SettingsManager::LoadSetting()))
            m_Settings.push_back(settings);
    }

    // The cast to void* gives the start of the whole object, whichever base the reference names;
    // the fields are found from there.
    void FillLists(DataModule& module) const { FillLists(eng::typeOf(module), dynamic_cast<void*>(&module)); }

private:
    void FillLists(const eng::Type& type, void* object) const
    {
        type.forEachField(object, [&](const eng::Field& field, void* part) {
            const ValueType& value = field.type();
            if (value.kind == ValueType::Kind::Record)
                return FillLists(static_cast<const eng::RecordValue&>(value).type(), field.in(part));
            if (value.kind != ValueType::Kind::List)
                return;
            const auto& list = static_cast<const eng::ListValue&>(value);
            // Lists that the game has filled stay as they are, and so do those whose entries can't
            // refer to settings.
            if (list.size(field.in(part)) > 0 || !NamesSettings(list.element()))
                return;
            // The entry must exist before Fill can write into it.
            list.resize(field.in(part), 1);
            Fill(list.element(), list.at(field.in(part), 0));
        });
    }

    // Goes down through records and lists until it meets plain values. Kinds that aren't handled
    // keep what they were made with.
    void Fill(const ValueType& type, void* value) const
    {
        if (type.kind == ValueType::Kind::Record) {
            static_cast<const eng::RecordValue&>(type).type().forEachField(
                value, [&](const eng::Field& field, void* part) { Fill(field.type(), field.in(part)); });
        } else if (type.kind == ValueType::Kind::List) {
            const auto& list = static_cast<const eng::ListValue&>(type);
            list.resize(value, 1);
            Fill(list.element(), list.at(value, 0));
        } else if (&type == &eng::valueType<eng::DateTime>() || &type == &eng::valueType<Deadline>()) {
            // Dates and deadlines are integers too, so they are asked for before the general case,
            // which would set them to 1. With tomorrow's date the entry hasn't run out when the
            // game starts.
            static_cast<const eng::IntegerValue&>(type).set(value, m_Tomorrow.toInteger());
        } else if (type.kind == ValueType::Kind::Integer) {
            static_cast<const eng::IntegerValue&>(type).set(value, 1);
        } else if (const eng::Type* settings = SettingsOf(type)) {
            // The first settings of that class or a derived one will do. If there are none, the
            // reference stays as it was made.
            for (const SettingObject* candidate : m_Settings)
                if (eng::typeOf(*candidate).isA(*settings))
                    return static_cast<const eng::TextValue&>(type).set(value, candidate->GetId());
        }
    }

    // Looks into records within records, but not into lists within them: a list is neither a
    // record nor a text, so it gives false.
    static bool NamesSettings(const ValueType& type)
    {
        if (type.kind != ValueType::Kind::Record)
            return SettingsOf(type) != nullptr;
        const eng::Type& record = static_cast<const eng::RecordValue&>(type).type();
        return std::ranges::any_of(
            record.fields, [](const eng::Field& field) { return NamesSettings(field.type()); });
    }

    /// The class of settings that it refers to; none for other values.
    static const eng::Type* SettingsOf(const ValueType& type)
    {
        constexpr std::string_view Reference = "SettingsID<";
        if (type.kind != ValueType::Kind::Text)
            return nullptr;
        const std::string name = eng::className(static_cast<const eng::TextValue&>(type).type());
        if (!name.starts_with(Reference))
            return nullptr;
        // Takes off the prefix and the closing bracket, then any namespace:
        // "SettingsID<Corvane::CardData>" would give "CardData". Without a colon, rfind gives
        // npos, and npos + 1 is 0, so the whole name stays.
        std::string settings = name.substr(Reference.size(), name.size() - Reference.size() - 1);
        settings = settings.substr(settings.rfind(':') + 1);
        const eng::Type* found = eng::Type::find(settings);
        return found ? found : eng::Type::find(settings.substr(1)); // IItemSettings
    }

    const eng::DateTime m_Tomorrow;
    std::vector<const SettingObject*> m_Settings;
};

/// All that names settings, alone and with the list entries that it stands in: "TempleData.Slots {...}".
std::multiset<std::string> RecordsOf(const std::string& save)
{
    std::multiset<std::string> records;
    const std::function<void(const std::string&, const eng::Json&)> visit
        = [&](const std::string& path, const eng::Json& value) {
              // An object with the single text member "I" is a written reference. Other objects
              // are searched member by member, and the path grows with each name.
              if (value.isObject() && value.size() == 1 && value["I"].isText())
                  records.insert(path + " " + value["I"].asText());
              else if (value.isObject())
                  for (const auto& [name, member] : value.members())
                      visit(path + "." + name, member);
              if (!value.isList())
                  return;
              // A list entry is recorded whole, so a change to a field beside the reference shows
              // as a loss too.
              for (const eng::Json& item : value.items())
                  if (const std::string text = item.toText(); text.find(R"({"I":")") != std::string::npos)
                      records.insert(path + " " + text);
          };
    const eng::Json document = eng::Json::parse(save);
    for (const auto& [name, module] : document.members())
        if (module["D"].isText() && !module["D"].asText().empty())
            visit(name, eng::Json::parse(ZipHelper::Decompress(module["D"].asText())));
    return records;
}

/// Live settings that haven't come yet, or an evening on a device with an older version, and all is as
/// before.
TEST(KnownRecords, OutliveAStartWithoutTheirSettings)
{
    Player player;
    player.HasWon(20);
    const Filler filler(player.Service<ITimeService>().Now() + eng::TimeSpan::ofDays(1));
    for (DataModule* module : player.Context().UserData().GetAll<DataModule>()) {
        filler.FillLists(*module);
        // The lists were filled behind the module's back, so it must be told that it has something
        // to save.
        module->MarkAsDirty();
    }
    player.CloseGame();
    const auto playOn = [&] {
        player.OpenGame();
        player.WaitForFirstScenery();
        player.Wait(5);
        player.CloseGame();
        return eng::Folder(player.Folder.Path()).readText("UserDataV2.json");
    };
    const std::string before = playOn();
    {
        TestGame older; // with settings as their classes make them
        LocalSave().WriteNow(before);
        auto& user = older.Context.Service<IUser>();
        older.Run(user.Load(true));
        older.Context.SetUserData(&user.GetDataLocator());
        older.Start();
        older.Advance(10);
        older.Context.Service<IUserSave>().SaveNow();
        older.Advance(0.1);
        // The stream is a temporary and closes at the end of this statement, so the file is
        // complete when the player starts again.
        std::ofstream(player.Folder.Path() + "/UserDataV2.json")
            << eng::Folder(older.Folder.Path()).readText("UserDataV2.json");
    }
    // The comparison begins after one usual start, so what the game itself drops from the made-up
    // entries there isn't counted as lost.
    const std::multiset<std::string> was = RecordsOf(before), is = RecordsOf(playOn());
    std::string lost;
    for (const std::string& record : was)
        if (!is.contains(record))
            lost += record + "\n";
    EXPECT_EQ(lost, "");
}

} // namespace
} // namespace Corvane
