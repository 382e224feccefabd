// Finds parts that aren't connected: events without a listener, components that nothing creates, sounds that nothing
// plays, texts that don't exist. Such a mistake causes no error. Something simply doesn't happen.
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Text.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <map>
#include <set>
#include <unordered_set>

namespace qd {
namespace {

using Text = std::string_view;
using Names = std::set<std::string, std::less<>>;

bool IsLetter(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

// Returns the word that begins at a place, or an empty text.
Text WordAt(Text code, size_t at) {
    size_t end = at;
    while (end < code.size() && IsLetter(code[end])) ++end;
    return code.substr(at, end - at);
}

Text WordBefore(Text code, size_t end) {
    size_t at = end;
    while (at > 0 && IsLetter(code[at - 1])) --at;
    return code.substr(at, end - at);
}

void ForWords(Text text, auto call) {
    for (size_t at = 0; at < text.size(); ++at)
        if (const Text word = WordAt(text, at); !word.empty()) {
            call(at, word);
            at += word.size();
        }
}

// Names that nothing uses yet, and what will use them.
struct Waiting {
    Text For, Names;
};

Names NamesOf(std::span<const Waiting> rows) {
    Names names;
    for (const Waiting& row : rows) ForWords(row.Names, [&](size_t, Text name) { names.emplace(name); });
    return names;
}

// Including a file doesn't count as using it.
std::string WithoutCommentsAndIncludes(const std::string& code) {
    std::string kept;
    for (const Text line : Split(Text(code), '\n')) {
        if (line.starts_with("#include")) continue;
        size_t comment = line.find("//");
        while (comment != line.npos && comment > 0 && line[comment - 1] == ':') comment = line.find("//", comment + 2);
        (kept += line.substr(0, comment)) += '\n';
    }
    return kept;
}

std::map<std::string, std::string> ReadAll(std::initializer_list<Text> folders, std::initializer_list<Text> endings) {
    std::map<std::string, std::string> files;
    for (const Text folder : folders)
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
            const std::string path = entry.path().string();
            const bool isWanted = std::ranges::any_of(endings, [&](Text ending) { return path.ends_with(ending); });
            std::string text;
            if (entry.is_regular_file() && isWanted && ReadFile(path, text))
                files[path] = WithoutCommentsAndIncludes(text);
        }
    return files;
}

const std::map<std::string, std::string>& Code() {
    static const auto CODE = ReadAll({"Client", "Content", "Game", "Lib"}, {".h", ".cpp"});
    return CODE;
}

const std::map<std::string, std::string>& Content() {
    static const auto CONTENT = [] {
        auto files = ReadAll({"Content"}, {".template", ".asset", ".json", ".txt", ".family", ".svg"});
        std::erase_if(files, [](const auto& file) {
            return file.first.starts_with("Content/Sounds/") || file.first.starts_with("Content/text/")
                || file.first.ends_with(".sample.json");
        });
        return files;
    }();
    return CONTENT;
}

// Returns all names that the game's content uses. Samples don't count, since they aren't part of the game.
const Names& NamedByContent() {
    static const Names NAMES = [] {
        Names names;
        for (const auto& [path, text] : Content())
            if (!path.starts_with("Content/Samples/")) ForWords(text, [&](size_t, Text word) { names.emplace(word); });
        return names;
    }();
    return NAMES;
}

const std::map<std::string, std::string>& Servers() {  // they also name texts for the client
    static const auto SERVERS = ReadAll({"LocalServer"}, {".h", ".cpp", ".json"});
    return SERVERS;
}

const std::map<std::string, std::string>& WholeCode() {  // including the folders that `Game` uses
    static const auto CODE = ReadAll({"Client", "Content", "Game", "Lib", "Platform", "QDProto"}, {".h", ".cpp"});
    return CODE;
}

const std::map<std::string, std::string>& TestCode() {
    static const auto CODE = ReadAll({"Tests", "Benchmarks"}, {".h", ".cpp"});
    return CODE;
}

// Names that code puts together from several parts. `Form` has a "*" where a part is inserted. If `Parts` is empty,
// definitions and servers supply the part.
struct Composed {
    Text Form, Parts = {};
};

bool Fits(Text form, Text name) {
    const size_t star = form.find('*');
    return name.size() + 1 >= form.size() && name.starts_with(form.substr(0, star))
        && name.ends_with(form.substr(star + 1));
}

Names NamesOf(const Composed& row) {
    Names names;
    ForWords(row.Parts, [&](size_t, Text part) {
        const size_t star = row.Form.find('*');
        names.insert(std::string(row.Form.substr(0, star)).append(part).append(row.Form.substr(star + 1)));
    });
    return names;
}

bool IsComposed(std::span<const Composed> rows, Text name) {
    return std::ranges::any_of(rows,
        [&](const Composed& row) { return row.Parts.empty() ? Fits(row.Form, name) : NamesOf(row).contains(name); });
}

constexpr Text CAN_BE_CHEAPER =
    "build upgrade repair concomp conship refitship repairfleet remoterepairfleet researchNAL "
    "researchTAL researchWEL researchACA craft name_change relocate max_storage";
constexpr Composed TEXTS[] = {
    {"*",
        "weapons armor shields special cargo hanger upgrade resistance mega lifestealarmor phasescreen spawner skin "
        "consumableweapon experimentalsalvage ward deflector heavyarmor modification base_officer moduleskin pvpweapons "
        "pvparmor pvpshields pvpspecial pvpresistance pvphangar pvplifestealarmor pvpphasescreen pvpspawner"},
    {"*_category_name",
        "battlecruiser battleship carrier corvette cruiser cutter defender destroyer dreadnought flagship "
        "frigate"},
    {"*_name", "alien altairian axis marauder merc zovazuder rebel spectre umbra ivra irmil irsec irspec"},
    {"account_page_status_*", "linked_not_primary linked_primary linked_disabled not_linked"},
    {"alliance_*_about", "announcement tab_notices"},
    {"base_page_ruin_*", "normal repairing"},
    {"base_page_state_*",
        "build concomp conship craft dying idle prod prod_0 prod_0_0 prod_0_1 prod_0_1_0 prod_0_1_1 prod_1 refitship "
        "repair research unpow upgrade"},
    {"base_repair_*", "lost won title_lost title_won"},
    {"battle_advice_*", "base even more out strong time"},
    {"battle_last_words_*", "1 2 3 4 5 6 7 8"},
    {"box_many_*", "0 1 2"},
    {"chart_about_*", "home SECTOR_700 SECTOR_800 SECTOR_900 SECTOR_1000 SECTOR_1100 SECTOR_1200"},
    {"civil_war_*",
        "invalid_sector invalid_alliance no_points pvp_battle_cap pvp_points_cap pvb_battle_cap pvb_points_cap"},
    {"common_combat_keybinds_categories_*", "mdrag mhyb mtap"},
    {"common_compare_*", "EQ GE LE NE"},
    {"context_menu_asteroid_*", "0 1"},
    {"crafting_heading_*", "0 1 none"},
    {"crafting_subtitle_*", "0 1 none"},
    {"dialog_cancel*_visualFullRefund_body_value", "research module moduleupgrade modulecomponents ship"},
    {"dialog_cancel*_visualFullRefund_body2_value", "research module moduleupgrade modulecomponents ship"},
    {"dialog_cancel*_visualNoRefund_body_value", "research module moduleupgrade modulecomponents ship"},
    {"dialog_*_message", "stkc stkmc stkme"},
    {"engine_research_tab_*"},
    {"fleets_details*", "_ship"},
    {"gift_title_*", "0 1 2 3 4 5 6"},
    {"gold_mine_state_*", "0 1"},
    {"hud_build_busy_*", "build upgrade"},
    {"hull_category_*"},
    {"locate_*_failed", "fleet fleet_sector fleet_type fleet_type_sector no_level_fleet no_level_fleet_sector"},
    {"missions_*"},
    {"module_state_*", "0 1"},
    {"workshop_state_*", "0 1"},
    {"month_short_*", "1 2 3 4 5 6 7 8 9 10 11 12"},
    {"*_acquired_upper_multi", "notif_generic notif_ship notif_prefitted_ship"},
    {"*_acquired_lower_multi", "notif_generic notif_ship"},
    {"*_acquired_multi", "feed_generic feed_ship feed_preffited_ship"},
    {"npidesc_*_time", CAN_BE_CHEAPER},
    {"npidesc_*_cost", CAN_BE_CHEAPER},
    {"*desc_other", "npi ps"},
    {"peak_spend_*_details_popup", CAN_BE_CHEAPER},
    {"person_*"},
    {"psdesc_*_increased", "other"},
    {"psdesc_*_time", CAN_BE_CHEAPER},
    {"psdesc_*_cost", CAN_BE_CHEAPER},
    {"psdesc_*_time_increased", CAN_BE_CHEAPER},
    {"psdesc_*_cost_increased", CAN_BE_CHEAPER},
    {"scrap_persistent_*", "confirm_title confirm_message warning_title warning_message"},
    {"sector_map_fleet_*", "orbiting orbiting_two orbiting_many warping warping_two warping_many"},
    {"settings_controls_*", "mdrag mhyb mtap"},
    {"settings_controls_taps_*", "1 2"},
    {"settings_graphics_*", "auto edges pixels fine"},
    {"statinfo_*"},
    {"stats_*"},
    {"tlc_restrictions_*"},
};

const Json& TextTable() {
    static const Json TABLE = [] {
        std::string text;
        Json table;
        EXPECT_TRUE(ReadFile("Content/text/en_US.json", text) && ParseJson(text, table));
        return table;
    }();
    return TABLE;
}

// Calls `call` for each key of a text, such as in "[/s.yes:U]" or "s.yes". If a value follows the name, it is only the
// beginning of a key.
void ForTextsIn(Text text, auto call) {
    for (const auto& [beginning, ends] : {std::pair<Text, Text>("[/s.", "]:@"), {"!/s.", ",)"}, {"\"s.", "\""}})
        for (size_t at = text.find(beginning); at != text.npos; at = text.find(beginning, at + 1)) {
            const Text name = WordAt(text, at + beginning.size());
            const size_t end = at + beginning.size() + name.size();
            if (!name.empty() && !name.ends_with('_') && end < text.size() && ends.find(text[end]) != ends.npos)
                call(name);
        }
}

// Returns the texts in quotes, one a line. A path that a function reads gets brackets, like a placeholder.
std::string Quoted(Text code) {
    static const Names READERS = {
        "Exists", "GetDataNode", "GetNonEmptyStringOrElse", "GetRawValue", "GetValueOrElse", "Item", "TryGetValue"};
    std::string quoted;
    for (size_t at = code.find('"'); at < code.size(); at = code.find('"', at + 1)) {
        if (code[at - 1] == '\'' || code[at - 1] == '\\') continue;  // a single letter
        const size_t before = code.find_last_not_of(" \n", at - 1), begin = at + 1;
        while (++at < code.size() && code[at] != '"') at += code[at] == '\\';
        const bool isRead = code[before] == '(' && READERS.contains(WordBefore(code, before));
        quoted.append(isRead ? "[" : "").append(code.substr(begin, at - begin)).append(isRead ? "]\n" : "\n");
    }
    return quoted;
}

// Calls `call` for each path of the data tree, such as "type.name" in "[/type.name:U]".
void ForPathsIn(Text text, auto call) {
    for (const Text beginning : {"[", "\"path\": \"", "\"Path\": \""})
        for (size_t at = text.find(beginning); at != text.npos; at = text.find(beginning, at + 1)) {
            Text path = text.substr(at + beginning.size());
            if (path.starts_with('/')) path.remove_prefix(1);
            const auto end = std::ranges::find_if_not(path, [](char c) { return IsLetter(c) || c == '.'; });
            if (end != path.begin() && end != path.end() && Text("]:@?[\"").find(*end) != Text::npos)
                call(Text(path.begin(), end));
        }
}

// Calls `call` for each event that a header declares, such as `Event<int> OnCome, OnGo;`.
void ForEvents(Text code, auto call) {
    constexpr Text BEGINNING = "Event<";
    for (size_t at = code.find(BEGINNING); at != code.npos; at = code.find(BEGINNING, at + 1)) {
        size_t end = at + BEGINNING.size();
        for (int open = 1; open > 0 && end < code.size(); ++end) {
            if (code[end] == '<') ++open;
            if (code[end] == '>') --open;
        }
        const Text names = code.substr(end, std::min(code.find_first_of(";({=", end), code.size()) - end);
        if (end + names.size() < code.size() && code[end + names.size()] == ';')
            ForWords(names, [&](size_t, Text name) {
                if (name.starts_with("On")) call(name);
            });
    }
}

// Returns the events that have listeners, as in `OnCome.Add<`. `&base.OnCome` also counts: there, code adds listeners
// to several events together.
Names HeardEvents() {
    Names heard;
    for (const auto& [path, code] : WholeCode()) {
        for (size_t at = code.find(".Add<"); at != code.npos; at = code.find(".Add<", at + 1))
            heard.emplace(WordBefore(code, code.find_last_not_of(" \n", at - 1) + 1));
        ForWords(code, [&](size_t at, Text word) {
            if (!word.starts_with("On") || at < 2) return;
            if (code[at - 1] != '.' && code[at - 1] != '>') return;
            const size_t owner = code[at - 1] == '.' ? at - 1 : at - 2;
            const size_t begin = owner - WordBefore(code, owner).size();
            if (begin > 0 && code[begin - 1] == '&') heard.emplace(word);
        });
    }
    return heard;
}

// Returns the events that are raised, as in `OnCome.Raise(`. `(isNear ? OnCome : OnGo)` and `&Comet::OnCome` also
// count: there, code chooses the event to raise.
Names RaisedEvents() {
    Names raised;
    for (const auto& [path, code] : WholeCode())
        ForWords(code, [&](size_t at, Text word) {
            if (!word.starts_with("On")) return;
            const Text after = Text(code).substr(at + word.size());
            if (after.starts_with(".Raise") || after.starts_with(" :") || after.starts_with(')')
                || Text(code).substr(0, at).ends_with("::"))
                raised.emplace(word);
        });
    return raised;
}

// Whether a function is declared or defined at this place, and not called. Examples are `int Total() const`, and
// `Tally::Total() const` at the beginning of a line.
bool IsDeclaration(Text code, size_t at, Text word) {
    static const Names OTHERS = {
        "and", "case", "class", "co_return", "do", "else", "not", "or", "return", "struct", "throw"};
    if (!code.substr(at + word.size()).starts_with('(')) return false;
    const size_t lineBegin = code.rfind('\n', at) + 1;
    const Text before = code.substr(lineBegin, at - lineBegin);
    if (before.ends_with("::")) return !before.starts_with(' ') && before.find_first_of("=(") == before.npos;
    const size_t end = code.find_last_not_of(" \n", at - 1) + 1;
    if (end == at || end < 2) return false;
    if (const Text type = WordBefore(code, end); !type.empty()) return !OTHERS.contains(type);
    const Text mark = code.substr(
        end - 2, 2);  // true for `Ref<Ship> Find(` and `Ship* Find(`, false for `a > Find(` and `&& Find(`
    return mark[0] != ' ' && mark != "&&" && Text(">*&").find(mark[1]) != Text::npos;
}

// Returns the common part of the names of a header and its source file, such as "Game/Views/Maps/Comet".
Text PairOf(Text path) { return path.substr(0, path.rfind('.')); }

// Whether the word is only the class's own definition, and not a use of it: `class Comet`, `DESCRIBE(Comet)`,
// `Comet::Fly` or `Comet()`.
bool IsDefinition(Text code, size_t at, Text word) {
    const Text before = code.substr(0, at), after = code.substr(at + word.size());
    for (const Text beginning : {"class ", "struct ", "DESCRIBED(", "DESCRIBE(", "DESCRIBED_RECORD(",
             "DESCRIBE_RECORD(", "GetLoggerForClass<", "~"})
        if (before.ends_with(beginning)) return true;
    return after.starts_with("::") || after.starts_with("(");
}

// Whether a field of a component or record is declared at this place, as in `FIELD(int, Level)`.
bool IsField(Text code, size_t at, Text word) {
    const Text before = code.substr(0, at), line = before.substr(before.rfind('\n') + 1);
    return line.find("FIELD(") != line.npos && line.ends_with(", ") && line.find(')') == line.npos
        && code.substr(at + word.size()).starts_with(')');
}

}  // namespace

// Finds functions in headers that neither code nor content uses. Functions that only tests use are allowed in
// `Platform` and `QDProto`. Two functions with the same name count as one.
TEST(Wiring, EveryFunctionIsUsed) {
    constexpr Text LIST = "Tests/Architecture/Uncalled.txt";
    std::string text;
    ASSERT_TRUE(ReadFile(std::string(LIST), text));
    Names promised;
    for (const Text line : Split(Text(text), '\n')) {
        const size_t header = line.find(": ");
        if (!line.starts_with('#'))
            ForWords(line.substr(header == line.npos ? 0 : header), [&](size_t, Text name) { promised.emplace(name); });
    }

    std::map<Text, Text> homes;  // the header of each function, by the function's name
    std::unordered_set<Text> used, tested;
    for (const auto* files : {&WholeCode(), &Servers(), &TestCode()})
        for (const auto& [path, code] : *files)
            ForWords(code, [&](size_t at, Text word) {
                if (!IsDeclaration(code, at, word)) {
                    if (files == &TestCode()) tested.insert(word);
                    else if (!Text(code).substr(0, at).ends_with("METHOD(")) used.insert(word);
                } else if (path.ends_with(".h") && files != &TestCode()) homes.emplace(word, path);
            });
    EXPECT_GT(homes.size(), 1000u);
    const auto isForTests = [&](Text name, Text home) {
        return tested.contains(name) && (home.starts_with("Platform/") || home.starts_with("QDProto/"));
    };
    for (const auto& [name, home] : homes)
        if (!used.contains(name) && !NamedByContent().contains(name) && !promised.contains(name)
            && !isForTests(name, home))
            ADD_FAILURE() << home << ": nothing calls " << name << ". Delete it, or write into " << LIST
                          << " what promises it";
    for (const auto& name : promised)
        EXPECT_TRUE(homes.contains(name) && !used.contains(name))
            << name << (homes.contains(name) ? " is called" : " is gone") << ": take it out of " << LIST;
}

TEST(Wiring, EveryEventHasAListener) {
    // Events without a listener that are allowed, because they complete what their classes offer.
    static constexpr Waiting WAITING[] = {
        {"campaigns with a time limit",
            "OnTLCCompleted OnTLCMarkedAsSeen OnTLCRunEnded OnTLCRunStarted OnRunthroughCompleted"},
        {"the store's offers and sales", "OnMarketCategoryEnabled"},
        {"rifts, markets and outposts on maps",
            "OnMiningOutpostCollapsed OnMiningOutpostCollapsing OnMiningOutpostRecaptureWindow "
            "OnMiningOutpostRecatureExpired"},
        {"pictures of battles, which ask each frame",
            "OnActiveStateChanged OnAggroRadiusUpdated OnHealthUpdated OnTargetAdded OnTargetRemoved"},
        {"dialogs, tables and scripts",
            "OnDialogGainFocus OnDialogLoseFocus OnDialogTagChanged OnItemCustomEvent "
            "OnItemRemoved OnSceneObjectCreated OnSelectedChanged OnEnabledChanged OnActiveScriptsChanged"},
        {"the server's answers and the player's settings", "OnGenericResponse OnRecentHullAdded"},
        {"the window and its widgets, in tests", "OnResized OnFocusChanged OnSubmitted OnDragStarted"},
    };
    const Names heard = HeardEvents(), waiting = NamesOf(WAITING);
    for (const auto& [path, code] : WholeCode())
        ForEvents(code, [&, &path = path](Text name) {
            EXPECT_TRUE(heard.contains(name) || waiting.contains(name)) << path << ": nobody hears " << name;
        });
    for (const auto& name : waiting) EXPECT_FALSE(heard.contains(name)) << name << " waits no longer";
}

TEST(Wiring, EveryEventIsRaised) {
    static constexpr Waiting WAITING[] = {
        {"what owners of accounts and tables may raise", "OnLoginChanged OnItemCustomEvent"},
        {"messages from the phone's own services", "OnToken"},
    };
    const Names raised = RaisedEvents(), waiting = NamesOf(WAITING);
    for (const auto& [path, code] : WholeCode())
        ForEvents(code, [&, &path = path](Text name) {
            EXPECT_TRUE(raised.contains(name) || waiting.contains(name)) << path << ": nothing raises " << name;
        });
    for (const auto& name : waiting) EXPECT_FALSE(raised.contains(name)) << name << " waits no longer";
}

// Without a position, a gun's shots would come out of the ground.
TEST(Wiring, EveryGunOfABuildingHasAPosition) {
    Json looks, modules;
    ASSERT_TRUE(ParseJson(Content().at("Content/GameAssets/Modules/modules.family"), looks));
    ASSERT_TRUE(ParseJson(Content().at("Content/definitions/modules.json"), modules));
    for (const Json& module : modules["root"]["objects"]) {
        const std::string look = module.value("descriptor", ""), slots = module.value("slots", "");
        const Json& name = looks["names"][look.substr(look.rfind('/') + 1)];
        const Json& guns = name.contains("guns") ? name["guns"] : looks["values"]["guns"];
        for (const Text slot : Split(slots, ',')) {
            const bool isGun = slot.starts_with("DC") || slot.starts_with("HA");
            const bool hasPlace = std::ranges::any_of(guns, [&](const Json& gun) { return gun["Name"] == slot; });
            EXPECT_TRUE(!isGun || hasPlace) << look << ": " << slot;
        }
    }
}

// Finds classes that nothing uses. Their own definitions don't count.
TEST(Wiring, EveryClassIsUsed) {
    static constexpr Waiting WAITING[] = {
        {"kinds that stand beside those in use",
            "ConnectionWebSocket ConsoleLogTarget FindFriendsZelTableDataView ParallelWorker SecondsProgressProcess SkipWorker"},
        {"whoever tries out lights on a model", "SHSetup"},
        {"clients that run in a web page", "WebPlatformComms"},
        {"windows whose button stands elsewhere than the name that scripts know", "ScriptContinueRedirectComponent"},
        {"loading ahead, and shadows of whole scenes", "Preloader VolumeShadow"},
        {"a mark for dialogs with records of several kinds", "IPropertyInitialisableDialog"},
        {"friends and news, as the account services tell them", "FrameworkFriendsFullDescr FrameworkReleaseNotesDescr"},
    };
    const Names waiting = NamesOf(WAITING);
    std::map<Text, Text> homes;
    for (const auto& [path, code] : WholeCode())
        if (path.ends_with(".h") && !path.starts_with("Game/Test/"))
            for (const Text line : Split(Text(code), '\n'))
                for (const Text beginning : {"class ", "struct "})
                    if (line.starts_with(beginning) && !line.ends_with(';'))
                        homes.emplace(WordAt(line, beginning.size()), PairOf(path));
    Names used;
    for (const auto* files : {&WholeCode(), &Servers()})
        for (const auto& [path, code] : *files)
            ForWords(code, [&, &path = path, &code = code](size_t at, Text word) {
                const auto home = homes.find(word);
                if (home == homes.end()) return;
                const Text before = Text(code).substr(0, at), after = Text(code).substr(at + word.size());
                const bool isForward = after.starts_with(';') && IsDefinition(code, at, word);
                // `throw Comet()`, or `Comet::Count()` inside of a function
                const bool isCall = before.ends_with("throw ")
                    || (after.starts_with("::") && code[code.rfind('\n', at) + 1] == ' ' && !before.ends_with('&'));
                if (home->second == PairOf(path) ? isCall || !IsDefinition(code, at, word) : !isForward)
                    used.emplace(word);
            });
    EXPECT_GT(homes.size(), 500u);
    for (const auto& [name, home] : homes) {
        const bool isUsed = used.contains(name) || NamedByContent().contains(name);
        EXPECT_TRUE(isUsed || waiting.contains(name)) << home << ": nothing names " << name;
        EXPECT_FALSE(isUsed && waiting.contains(name)) << name << " waits no longer";
    }
}

// Finds fields that content can set but no code reads. Two fields with the same name count as one.
TEST(Wiring, EveryFieldIsRead) {
    static constexpr Waiting WAITING[] = {
        {"files that hold for devices of other kinds as well", "IOS IOSMobile IOSTablet Standalone"},
        {"friends and news, as the account services tell them",
            "eventTime imageButtonText imageLink paging popupDate popupHeading popupTitle previousId youtubeCode"},
        {"documents of trial battles, which people read, too",
            "SpawnerString maxDamageReceived maxTime minDamageReceived minTime stdDeviation"},
    };
    const Names waiting = NamesOf(WAITING);
    std::map<Text, Text> homes;
    std::unordered_set<Text> read;
    for (const auto& [path, code] : WholeCode())
        ForWords(code, [&, &path = path, &code = code](size_t at, Text word) {
            if (IsField(code, at, word)) homes.emplace(word, path);
            else read.insert(word);
        });
    EXPECT_GT(homes.size(), 500u);
    for (const auto& [name, home] : homes)
        EXPECT_TRUE(read.contains(name) || waiting.contains(name)) << home << ": nothing reads " << name;
    for (const auto& name : waiting)
        EXPECT_TRUE(homes.contains(name) && !read.contains(name)) << name << " waits no longer";
}

// Finds misspelled paths of the data tree, which only give an empty text or a fallback. Each key has to be written
// somewhere. What belongs to a dialog has to be written by a class that names its container.
TEST(Wiring, EveryValueThatIsReadIsWritten) {
    static constexpr Waiting WAITING[] = {
        {"what only other servers send",
            "activityNotifType alliance_diplomacy coop_pve_threshold customDisplayName dockedMin featureImageLink "
            "groupDesc hasFactions invData isNameChangeFree lbDisabled leadship linkCivilWar max_range min_range "
            "mission_amber_modifier prodlim range_boost restocks"},
        {"scripts of servers, which lead through lessons", "enableAI enableSelectAll enableStop"},
        {"definitions with more kinds of damage and stats",
            "essenceshield_diffBase exophase massShipPercent munitionsshield_diffBase radiationshield_diffBase "
            "screenDefence"},
        {"keys that code puts together",
            "Alliance cargoHighlight defense_healthHighlight dpsHighlight healthHighlight mapSpeedHighlight"},
        {"nothing, since these brackets are no placeholders",
            "ContextPathException Engine GENERIC_RESPONSE REMOTE SPACE SessionPopups StartSequence UIClick "
            "UITextureLoader WaitingForEntityGridPos socket"},
    };
    constexpr Text RECORD = "a record";
    std::map<std::string, std::set<Text>> writers;        // the classes and files that write each key
    std::map<std::string, std::string> readers, missing;  // what reads each path, and each key without a writer
    const auto findWrites = [&](const std::string& quoted, Text writer) {
        for (const Text line : Split(Text(quoted), '\n'))
            if (line.find_first_of(" [") == line.npos || writer == "Game/Data/SchemaTable.cpp")  // no sentences
                ForWords(line, [&](size_t, Text key) { writers[std::string(key)].insert(PairOf(writer)); });
    };
    const auto findReads = [&](Text text, const std::string& reader) {
        ForPathsIn(text, [&](Text path) { readers.emplace(path, reader); });
    };
    for (const auto& [path, code] : Code()) {
        if (path.starts_with("Game/UIControllers/Conditions/")) continue;  // names conditions of other content
        findWrites(Quoted(code), path);
        findReads(Quoted(code), path);
        ForWords(code, [&, &code = code](size_t at, Text word) {
            if (IsField(code, at, word)) writers[std::string(word)].insert(RECORD);
        });
    }
    for (const auto& [path, text] : Servers()) findWrites(Quoted(text), path);
    for (const auto& [path, text] : Content()) {
        if (path.starts_with("Content/definitions/")) findWrites(Quoted(text), path);
        if (!path.starts_with("Content/Samples/")) findReads(text, path);
    }
    for (const auto& [key, text] : TextTable().items()) findReads(text.get<std::string>(), "the text " + key);
    EXPECT_GT(readers.size(), 2000u);
    for (const auto& [path, reader] : readers) {
        const std::vector<Text> keys = Split(Text(path), '.');
        for (size_t i = 0; i < keys.size() && keys[0] != "s"; ++i) {
            const bool isNumber = keys[i].find_first_of("0123456789") < 2;  // "0", or "s0" for the first of some texts
            const auto writes = [&](Text writer) {
                return keys[0] != "dialog" || i != 2 || writer == RECORD
                    || writers[std::string(keys[1])].contains(writer);
            };
            if (!keys[i].empty() && !isNumber && std::ranges::none_of(writers[std::string(keys[i])], writes))
                missing.emplace(keys[i], reader + " reads " + path);
        }
    }
    const Names waiting = NamesOf(WAITING);
    for (const auto& [key, read] : missing) EXPECT_TRUE(waiting.contains(key)) << read << ": nothing writes " << key;
    for (const auto& key : waiting) EXPECT_TRUE(missing.contains(key)) << key << " waits no longer";
}

// A component must be used by content, by code, or as a base class.
TEST(Wiring, EveryComponentIsUsed) {
    static constexpr Waiting WAITING[] = {
        {"whoever tries out lights on a model", "SHSetup"},
        {"windows whose button stands elsewhere than the name that scripts know", "ScriptContinueRedirectComponent"},
    };
    const Names waiting = NamesOf(WAITING);
    std::map<Text, Text> homes;  // the header of each component, by its name
    constexpr Text BEGINNING = "\nDESCRIBE(";
    for (const auto& [path, code] : Code())
        for (size_t at = code.find(BEGINNING); at != code.npos; at = code.find(BEGINNING, at + 1))
            if (!path.starts_with("Game/Test/")) homes.emplace(WordAt(code, at + BEGINNING.size()), PairOf(path));
    Names used;
    for (const auto& [path, code] : Code())
        ForWords(code, [&](size_t at, Text word) {
            const auto home = homes.find(word);
            if (home != homes.end() && (home->second != PairOf(path) || !IsDefinition(code, at, word)))
                used.emplace(word);
        });
    for (const auto& [name, home] : homes) {
        const bool isUsed = used.contains(name) || NamedByContent().contains(name);
        EXPECT_TRUE(isUsed || waiting.contains(name)) << home << ": nothing makes a " << name;
        EXPECT_FALSE(isUsed && waiting.contains(name)) << name << " waits no longer";
    }
}

TEST(Wiring, EverySoundIsPlayed) {
    std::string text;
    Json sounds;
    ASSERT_TRUE(ReadFile("Content/Sounds/banks.json", text) && ParseJson(text, sounds));
    Names played = NamedByContent();
    for (const auto& [path, code] : Code()) ForWords(code, [&](size_t, Text word) { played.emplace(word); });
    for (const auto& [name, bank] : sounds.at("banks").items()) {
        bool isPlayed = played.contains(name);
        if (const auto events = bank.find("events"); bank.is_object() && events != bank.end())
            for (const auto& [event, clip] : events->items()) isPlayed |= played.contains(event);
        EXPECT_TRUE(isPlayed) << "nothing plays " << name;
    }
}

TEST(Wiring, EveryVoiceLineOfACrewHasASound) {
    std::string banks;
    ASSERT_TRUE(ReadFile("Content/Sounds/banks.json", banks));
    for (const auto& [path, code] : Code())
        ForWords(code, [&, &path = path](size_t, Text word) {
            if (!word.starts_with("vofleet") && !word.starts_with("voship")) return;
            EXPECT_NE(banks.find(fmt::format("\"{}\"", word)), banks.npos) << path << ": there is no sound " << word;
        });
}

TEST(Wiring, EveryTextIsShown) {
    Names named;
    for (const auto* files : {&Code(), &Content(), &Servers()})
        for (const auto& [path, text] : *files) ForWords(text, [&](size_t, Text word) { named.emplace(word); });
    for (const auto& [key, text] : TextTable().items())
        ForTextsIn(text.get_ref<const std::string&>(), [&](Text name) { named.emplace(name); });
    for (const auto& [key, text] : TextTable().items())
        EXPECT_TRUE(named.contains(key) || IsComposed(TEXTS, key)) << "nothing shows the text " << key;
}

TEST(Wiring, EveryUsedTextExists) {
    for (const auto* files : {&Code(), &Content(), &Servers()})
        for (const auto& [path, text] : *files)
            ForTextsIn(text, [&, &path = path](Text name) {
                EXPECT_TRUE(TextTable().contains(name)) << path << ": there is no text " << name;
            });
    for (const Composed& row : TEXTS)
        for (const std::string& name : NamesOf(row))
            EXPECT_TRUE(TextTable().contains(name)) << "there is no text " << name;
}

// Some texts tell players what to press or to look for: "Tap a player, then “Find their base”".
TEST(Wiring, EverythingThatATextNamesExists) {
    constexpr Text OPENING = "“", CLOSING = "”";
    Names shown;
    for (const auto& [key, text] : TextTable().items()) shown.emplace(text.get<std::string>());
    const auto isDefined = [](Text name) {
        return std::ranges::any_of(Content(), [text = fmt::format("\"name\": \"{}\"", name)](const auto& file) {
            return file.second.find(text) != std::string::npos;
        });
    };
    for (const auto& [key, value] : TextTable().items()) {
        const Text text = value.get_ref<const std::string&>();
        for (size_t at = text.find(OPENING); at != text.npos; at = text.find(OPENING, at + 1)) {
            const size_t start = at + OPENING.size();
            const Text name = text.substr(start, text.find(CLOSING, start) - start);
            const bool isName = !name.empty() && std::isupper(static_cast<unsigned char>(name[0]));
            EXPECT_TRUE(!isName || shown.contains(name) || isDefined(name)) << key << ": there is no “" << name << "”";
        }
    }
}

// After a text has changed, a step such as "lacks No answer yet" would never fail. So each text that a step must not
// find has to occur in the game's texts or in another step.
TEST(Wiring, EveryTextThatStepsMustNotFindExists) {
    // texts that the game puts together from several names
    constexpr Text COMPOSED[] = {
        "Ann · At a market", "Ben against", "Hunt points: 450", "Needs 0 purchases", "Pale Owls"};
    constexpr Text LACKS = "lacks ";
    std::string shown;
    Names lacking;
    for (const auto& [path, code] : ReadAll({"Tests/EndToEnd"}, {".h", ".cpp"}))
        for (const Text literal : Split(Text(code), '"'))
            for (const Text step : Split(literal, ';')) {
                const size_t at = step.find(LACKS);
                if (at != step.npos) lacking.emplace(step.substr(at + LACKS.size()));
                (shown += step.substr(0, at)) += '\n';
            }
    const auto texts = ReadAll({"Content/text"}, {".json"});
    for (const auto* files : {&texts, &Content(), &Servers()})
        for (const auto& [path, text] : *files) shown += text;
    const auto isThere = [&](const std::string& text) { return shown.find(text) != shown.npos; };
    // A name or a number can replace a placeholder: "Recycle Lance" is "Recycle [name]".
    const auto isValue = [&](const std::string& text) {
        return (std::isupper(static_cast<unsigned char>(text[0])) || std::isdigit(static_cast<unsigned char>(text[0])))
            && (text.find(' ') == text.npos || isThere(text));
    };
    for (const std::string& text : lacking) {
        bool canBeShown = isThere(text) || std::ranges::count(COMPOSED, text);
        for (size_t space = text.find(' '); space != text.npos && !canBeShown; space = text.find(' ', space + 1)) {
            const std::string head = text.substr(0, space), tail = text.substr(space + 1);
            canBeShown = (isValue(tail) && isThere(head + " [")) || (isValue(head) && isThere("] " + tail));
        }
        const bool hasWords = std::isalpha(static_cast<unsigned char>(text[0])) && text.find(' ') != text.npos;
        EXPECT_TRUE(canBeShown || !hasWords) << "nothing shows \"" << text << "\", so that no test can find it";
    }
}

// Finds templates and effects that no code, content or script uses. Samples and the gallery of effects don't count.
TEST(Wiring, EveryTemplateAndEffectIsShown) {
    static constexpr Waiting WAITING[] = {
        {"scripts of servers, which lead through lessons", "CombatButtons DragHand ScriptedPopup"},
        {"devices on which one may begin without an account", "PlayNowDialog"},
        {"whoever takes a part of those that Docs/WriteADialog.md offers", "ItemTile LargeCard SwitchCategoryList"},
    };
    static constexpr Composed NAMES[] = {{"*NotificationItem", "Campaign CivilWar Event War"}, {"burning_*"},
        {"smoking_*"}, {"repair_*"}, {"welding_*"}, {"warpin_*"}, {"warpout_*"}, {"flagship_*"}, {"*_ally"},
        {"solar_meta_outpost_*"}};
    constexpr Text EFFECTS = "Content/GameAssets/FX/", GALLERY = "Content/GameAssets/FX/Params/Gallery.template";
    const Names waiting = NamesOf(WAITING);
    std::map<Text, Text> users;  // for each word the file that contains it, or an empty text if there are several
    const auto addUsers = [&](const auto& files) {
        for (const auto& [path, text] : files)
            if (path != GALLERY && !path.starts_with("Content/Samples/"))
                ForWords(text, [&, &path = path](size_t, Text word) {
                    const auto [user, isNew] = users.emplace(word, path);
                    if (!isNew && user->second != path) user->second = {};
                });
    };
    addUsers(Code());
    addUsers(Content());
    const auto check = [&](Text path, Text name) {
        const Text word = WordBefore(name, name.size());  // without the folder, which can be written in several ways
        const auto user = users.find(word);
        const bool isNamed = (user != users.end() && user->second != path) || IsComposed(NAMES, word);
        EXPECT_TRUE(isNamed || waiting.contains(word)) << path << ": nothing shows " << name;
        EXPECT_FALSE(isNamed && waiting.contains(word)) << name << " waits no longer";
    };
    for (const auto& [path, text] : Content()) {
        constexpr Text ENDING = ".template";
        if (path.ends_with(ENDING) && !path.starts_with("Content/Samples/") && path != GALLERY)
            check(path, Text(path).substr(0, path.size() - ENDING.size()));
        Json family;
        if (!path.starts_with(EFFECTS) || !path.ends_with(".family") || !ParseJson(text, family)) continue;
        const Json& names = family.value("names", Json::object());
        for (const auto& [key, values] : names.items())
            check(path, names.is_array() ? values.get_ref<const std::string&>() : key);
    }
}

}  // namespace qd
