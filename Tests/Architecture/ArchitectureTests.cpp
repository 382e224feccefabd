// Checks rules for all sources of the project by reading them, for example which folder may include which.
#include "Platform/Base/Text.h"
#include "Platform/Base/TypeInfo.h"
#include <filesystem>
#include <fstream>
#include <future>
#include <gtest/gtest.h>

namespace qd {
namespace {

// For each top folder, the other top folders that it may include.
const std::map<std::string_view, std::vector<std::string_view>> MAY_USE = {
    {"Platform", {}},
    {"QDProto", {"Platform/Base"}},
    {"Lib", {"QDProto", "Platform"}},
    {"Game", {"Lib", "QDProto", "Platform"}},
    {"LocalServer", {"QDProto", "Platform"}},
    {"Content",
        {"Game/Doors", "Game/Comms", "Game/Accounts", "Game/Data", "Game/UIControllers/Conditions", "Lib", "QDProto",
            "Platform"}},
    {"Client", {"Game", "Lib", "LocalServer", "QDProto", "Platform"}},
};
// The order of the folders inside a top folder: each may include only those that come before it.
constexpr std::string_view ORDER[] = {
    "Platform/Base",
    "Platform",
    "Lib/Core",
    "Lib/Core/Data",
    "Lib/Engine/GameData",
    "Lib/Engine/ClientSettings",
    "Lib/Engine/Comms",
    "Lib/Engine/Event",
    "Lib/Engine/Audio",
    "Lib/Engine/Graphics",
    "Lib/Engine/Entity",
    "Lib/Engine/UIManagement",
    "Lib/Engine/Components",
    "Lib/Engine/Script",
    "Game/Doors",
    "Game/Comms",
    "Game/Accounts",
    "Game/Data",
    "Game/Utils",
    "Game/Controllers",
    "Game/Controllers/Queries",
    "Game/Controllers/Base",
    "Game/Controllers/Social",
    "Game/Controllers/Meta",
    "Game/Controllers/Combat",
    "Game/Audio",
    "Game/Visual",
    "Game/Entity",
    "Game/Views",
    "Game/UIControllers",
    "Game/Script",
    "Game/Session",
    "Game/Test",
    "LocalServer/Battle",
    "LocalServer/World",
    "LocalServer/Base",
    "LocalServer/Fights",
    "LocalServer/Maps",
    "LocalServer/Social",
    "LocalServer/Events",
    "LocalServer/Store",
    "LocalServer",
};

bool IsIn(std::string_view path, std::string_view folder) {
    return path.starts_with(folder) && path.substr(folder.size()).starts_with('/');
}

std::string_view TopOf(std::string_view path) { return path.substr(0, path.find('/')); }

// Returns the position in `ORDER` of the folder to which a file belongs, or -1.
int PlaceOf(std::string_view path) {
    int place = -1;
    for (int i = 0; i < std::ssize(ORDER); ++i)
        if (IsIn(path, ORDER[i]) && (place < 0 || ORDER[i].size() > ORDER[place].size())) place = i;
    return place;
}

// Returns the folder of a dialog, such as "Game/UIControllers/Chat/". Dialogs may not include each other; what several
// of them use is in the folder `Common`.
std::string_view FamilyOf(std::string_view path) {
    constexpr std::string_view FAMILIES = "Game/UIControllers/";
    return path.starts_with(FAMILIES) ? TopOf(path.substr(FAMILIES.size())) : std::string_view();
}

bool IsAnotherFamily(std::string_view file, std::string_view header) {
    const std::string_view own = FamilyOf(file), other = FamilyOf(header);
    return !own.empty() && !other.empty() && own != other && other != "Common" && other != "Dialogs"
        && other != "Conditions";
}

// Returns why the file may not include the header, or an empty text if it may.
std::string ComplaintAbout(std::string_view file, std::string_view header) {
    const std::string_view top = TopOf(file);
    if (!MAY_USE.contains(TopOf(header))) return {};  // a generated header, or one of a library
    if (top != TopOf(header)) {
        if (std::ranges::any_of(MAY_USE.at(top), [&](std::string_view used) { return IsIn(header, used); })) return {};
        return std::string(top) + " may not use this folder";
    }
    if (top == "QDProto" || top == "Content" || top == "Client") return {};
    const int own = PlaceOf(file), other = PlaceOf(header);
    if (own < 0 || other < 0) return "a folder has no place in the order (Tests/Architecture/ArchitectureTests.cpp)";
    if (IsAnotherFamily(file, header))
        return "families of dialogs don't know each other: open one by its record in Game/Doors, or move what both use to Common";
    return other <= own
        ? ""
        : std::string(ORDER[own]) + " lies below " + std::string(ORDER[other]) + ": raise an event, or use a door";
}

// Calls `call(path, line number, line)` for each line in the folder's sources that begins with `beginning`.
void ForLinesIn(std::string_view folder, std::string_view beginning, auto call) {
    if (!std::filesystem::exists(folder)) return;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        const std::string extension = entry.path().extension().string();
        if (extension != ".h" && extension != ".cpp") continue;
        std::ifstream stream(entry.path());
        std::string line;
        for (int number = 1; std::getline(stream, line); ++number)
            if (line.starts_with(beginning))
                call(entry.path().string(), number, std::string_view(line).substr(beginning.size()));
    }
}

void ForLines(std::string_view beginning, auto call) {  // the same for all of the project's own sources
    for (const auto& [top, used] : MAY_USE) ForLinesIn(top, beginning, call);
}

std::string ContentOf(const std::string& path) {
    std::ifstream stream(path);
    return std::string(std::istreambuf_iterator(stream), {});
}

// Runs a command and returns what it prints. The test fails if the command can't be run.
std::string OutputOf(const std::string& command) {
    std::string output;
    FILE* pipe = popen(command.c_str(), "r");
    for (int next = std::fgetc(pipe); next != EOF; next = std::fgetc(pipe)) output += static_cast<char>(next);
    EXPECT_EQ(pclose(pipe), 0) << command.substr(0, command.find(' '))
                               << " fails; Tools/install Tools/packages brings it";
    return output;
}

std::vector<std::string> TrackedSources() {
    std::vector<std::string> files;
    const std::string list = OutputOf("git ls-files '*.h' '*.cpp'");
    for (const std::string_view file : Split(list, '\n'))
        if (!file.empty() && std::filesystem::exists(file)) files.emplace_back(file);
    EXPECT_GT(files.size(), 100) << "tests run from the top folder";
    return files;
}

// If a string or a comment begins at this place, returns its end, else the place itself.
size_t EndOfWords(std::string_view code, size_t at) {
    const auto after = [&](std::string_view end, size_t from) {
        const size_t found = code.find(end, from);
        return found == code.npos ? code.size() : found + end.size();
    };
    const std::string_view rest = code.substr(at);
    if (rest.starts_with("//")) return std::min(code.find('\n', at), code.size());
    if (rest.starts_with("/*")) return after("*/", at);
    if (rest.starts_with("R\"")) {
        const size_t bracket = code.find('(', at);
        return after(")" + std::string(code.substr(at + 2, bracket - at - 2)) + "\"", bracket);
    }
    const bool isWithinNumber = at > 0 && std::isxdigit(static_cast<unsigned char>(code[at - 1]));  // as in 10'000
    if (rest[0] != '"' && (rest[0] != '\'' || isWithinNumber)) return at;
    size_t end = at + 1;
    while (end < code.size() && code[end] != rest[0]) end += code[end] == '\\' ? 2 : 1;
    return std::min(end + 1, code.size());
}

// Returns the lines on which a `? :` begins inside of another one.
std::vector<int> NestedChoices(std::string_view code) {
    std::vector<int> lines;
    std::vector<int> open;  // for each `? :` that hasn't ended yet, the number of brackets around it
    int line = 1, brackets = 0;
    const auto endFrom = [&](int depth) { std::erase_if(open, [&](int around) { return around >= depth; }); };
    for (size_t at = 0; at < code.size(); ++at) {
        if (const size_t end = EndOfWords(code, at); end > at) {
            line += static_cast<int>(std::ranges::count(code.substr(at, end - at), '\n'));
            at = end - 1;
            continue;
        }
        switch (code[at]) {
            case '\n': ++line; break;
            case '(':
            case '[':
            case '{': ++brackets; break;
            case ')':
            case ']':
            case '}':
                endFrom(brackets);
                --brackets;
                break;
            case ',':
            case ';': endFrom(brackets); break;
            case '?':
                if (!open.empty()) lines.push_back(line);
                open.push_back(brackets);
        }
    }
    return lines;
}

}  // namespace

TEST(Architecture, AllCodeIsFormatted) {
    constexpr size_t CALLS = 6;
    std::string commands[CALLS];
    for (size_t i = 0; const std::string& file : TrackedSources()) {
        // Skips files with wire messages: each field is identified by its line, so their lines can't be changed.
        if (ContentOf(file).find("MESSAGE_END\n") != std::string::npos) continue;
        std::string& command = commands[i % CALLS];
        if (command.empty()) command = "clang-format-19 --dry-run 2>&1";
        command += " " + file;
        ++i;
    }
    std::vector<std::future<std::string>> outputs;
    for (const std::string& command : commands) outputs.push_back(std::async(std::launch::async, OutputOf, command));
    std::set<std::string> told;
    for (auto& output : outputs) {
        const std::string text = output.get();
        for (const std::string_view line : Split(text, '\n')) {
            const std::string file(line.substr(0, line.find(':')));
            if (line.find("warning: code should be clang-formatted") == line.npos || !told.insert(file).second)
                continue;
            ADD_FAILURE() << line.substr(0, line.find(": warning"))
                          << " hasn't the form of .clang-format, which this brings: "
                          << "clang-format-19 -i " << file;
        }
    }
}

TEST(Architecture, FindsNestedConditionalOperators) {
    const struct {
        std::string_view Code;
        std::vector<int> Lines;
    } ROWS[] = {
        {"a ? b : c;\nd ? e : f;", {}},
        {"a ? b\n  : c ? d : e;", {2}},
        {"a ? (b ? c : d) : e;", {1}},
        {"(a ? b : c) + (d ? e : f), g ? h : i;", {}},
        {"a ? \"?\" : U'?'; // b ? c", {}},
        {"a ? R\"(\n?)\" : 10'000 /* ?\n */ + (b ? c : d)", {3}},
    };

    for (const auto& row : ROWS) EXPECT_EQ(NestedChoices(row.Code), row.Lines) << row.Code;
}

TEST(Architecture, CodeHasNoNestedConditionalOperators) {
    for (const std::string& file : TrackedSources()) {
        for (const int line : NestedChoices(ContentOf(file)))
            ADD_FAILURE_AT(file.c_str(), line)
                << "a `? :` holds another one: take it apart with an if, a switch, a table or a function with a name";
    }
}

TEST(Architecture, AppliesTheRulesForIncludes) {
    const struct {
        std::string_view File, Header;
        bool IsAllowed;
    } ROWS[] = {
        {"Lib/Core/Logger.cpp", "Platform/Base/Text.h", true},
        {"Lib/Core/Logger.cpp", "Lib/Core/Data/Serializer.h", false},
        {"Lib/Core/Data/Serializer.cpp", "Lib/Core/Logger.h", true},
        {"QDProto/Codec.cpp", "Platform/Scene/World.h", false},
        {"Platform/Base/Text.cpp", "Platform/Math/Vector.h", false},
        {"Game/Controllers/Meta/Map.cpp", "Game/Controllers/Combat/Battle.h", false},
        {"Game/Controllers/Meta/Map.cpp", "Game/Doors/Views.h", true},
        {"LocalServer/World/World.cpp", "Lib/Core/Logger.h", false},
        {"LocalServer/Maps/Maps.cpp", "LocalServer/Fights/Battles.h", true},
        {"LocalServer/Maps/Maps.cpp", "LocalServer/Social/Community.h", false},
        {"LocalServer/Maps/Maps.cpp", "LocalServer/LocalServer.h", false},
        {"LocalServer/LocalServer.cpp", "LocalServer/Maps/Maps.h", true},
        {"Game/Kitchen/Stove.cpp", "Game/Doors/Views.h", false},
        {"Client/Main.cpp", "Commit.h", true},
        {"Game/UIControllers/Hud/Dock.cpp", "Game/UIControllers/Common/Tally/Tally.h", true},
        {"Game/UIControllers/Common/Tally/Tally.cpp", "Game/UIControllers/Hud/Dock.h", false},
    };

    for (const auto& row : ROWS)
        EXPECT_EQ(ComplaintAbout(row.File, row.Header).empty(), row.IsAllowed) << row.File << " " << row.Header;
}

TEST(Architecture, NoFolderIncludesOneAbove) {
    int includes = 0;
    ForLines("#include \"", [&](const std::string& file, int line, std::string_view rest) {
        ++includes;
        const std::string_view header = rest.substr(0, rest.find('"'));
        if (const std::string complaint = ComplaintAbout(file, header); !complaint.empty())
            ADD_FAILURE_AT(file.c_str(), line) << "includes " << header << ", but " << complaint;
    });
    EXPECT_GT(includes, 100) << "tests run from the top folder";
}

// The compiler only checks a header that another file includes.
TEST(Architecture, EveryHeaderIsIncluded) {
    // included by the build, not by a file
    std::set<std::string, std::less<>> included{"Platform/Base/Precompiled.h"};
    const auto take = [&](const std::string&, int, std::string_view rest) {
        included.emplace(rest.substr(0, rest.find('"')));
    };
    for (const std::string_view top : {"Tests", "Benchmarks"}) ForLinesIn(top, "#include \"", take);
    ForLines("#include \"", take);
    for (const std::string& file : TrackedSources())
        if (file.ends_with(".h") && !included.contains(file)) ADD_FAILURE() << "nothing includes " << file;
}

TEST(Architecture, ControllersAreTestedWithoutTheFoldersAbove) {
    ForLinesIn("Tests/Game/Controllers", "#include \"", [](const std::string& file, int line, std::string_view rest) {
        const std::string_view header = rest.substr(0, rest.find('"'));
        if (const std::string complaint = ComplaintAbout("Game/Controllers/Combat/Test.cpp", header);
            !complaint.empty())
            ADD_FAILURE_AT(file.c_str(), line) << "includes " << header << ", but " << complaint;
    });
}

// Functions that handle a server's message and may open a dialog at once: the player has asked for it, or it belongs to
// the permanent display.
constexpr std::string_view ASKED_FOR[] = {"ResponseOnInitialDataLoaded", "ResponseOnView", "ResponseOnBattleReport",
    "ResponseOnRecycleModule", "ResponseOnRecycleConsumable", "ResponseOnInfo", "ResponseOnDirectPurchaseFail",
    "ResponseOnCoinStoreEvent"};

TEST(Architecture, DialogsThatOpenByThemselvesAreScheduled) {
    std::string_view name;
    std::string function;
    int opened = 0;
    ForLinesIn("Game", "", [&](const std::string& file, int line, std::string_view text) {
        if (!text.empty() && std::isalpha(static_cast<unsigned char>(text[0])) && text.find('(') != text.npos) {
            function = text.substr(0, text.find('('));
            name = std::string_view(function).substr(function.find_last_of(": ") + 1);
        }
        const bool opens = text.find("QueueDialog(") != text.npos || text.find("OpenDialog<") != text.npos;
        if (!opens || text.find("Call::Make") != text.npos) return;
        ++opened;
        if ((name.starts_with("ResponseOn") || name == "OnPropertySet" || name == "Update")
            && std::ranges::find(ASKED_FOR, name) == std::end(ASKED_FOR))
            ADD_FAILURE_AT(file.c_str(), line)
                << name
                << " opens a dialog: give it to DialogScheduler::Schedule, or name it above if it answers a press";
    });
    EXPECT_GT(opened, 50);
}

// If the Back key can close a dialog, the dialog must also have a button for that, since not everybody has a keyboard.
TEST(Architecture, DialogsThatTheBackKeyClosesHaveACloseButton) {
    static constexpr std::string_view CLOSING[] = {"OnClose", "BackButtonClose", "OnLater", "OnBack", "OnDone",
        "OnCancel", "OnLeave", "OnUserClose"},
                                      // dialogs in which another tap closes them
        OTHERS[] = {"PlayNowDialog", "MultiObjectSelect"};
    int count = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator("Content")) {
        if (entry.path().extension() != ".template") continue;
        const std::string text = ContentOf(entry.path());
        if (text.find("\"IsDismissable\": true") == text.npos) continue;
        ++count;
        const bool isOther = std::ranges::find(OTHERS, entry.path().stem().string()) != std::end(OTHERS);
        const bool hasButton = std::ranges::any_of(
            CLOSING, [&](std::string_view method) { return text.find("." + std::string(method)) != text.npos; });
        EXPECT_TRUE(hasButton || isOther) << entry.path() << " has no button that closes it";
    }
    EXPECT_GT(count, 50);
}

// `Pointer` calls "OnClick" of every component on a clicked object. If a button on the same object also names that
// method as its handler, it would be called twice.
TEST(Architecture, NoButtonCallsOnClickTwice) {
    constexpr std::string_view METHOD = ".OnClick\"";
    int count = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator("Content")) {
        if (entry.path().extension() != ".template") continue;
        const std::string text = ContentOf(entry.path());
        for (size_t end = text.find(METHOD); end != text.npos; end = text.find(METHOD, end + 1), ++count) {
            const size_t name = text.find_last_of(":#", end) + 1, list = text.rfind('[', end);
            const std::string_view before = std::string_view(text).substr(list, end - list);
            const std::string beside = "\"is\": \"" + text.substr(name, end - name) + "\"";
            EXPECT_TRUE(before.find(beside) == before.npos && before.find("\"click\"") == before.npos)
                << entry.path() << ": give " << text.substr(name, end - name) << "'s method another name";
        }
    }
    EXPECT_GT(count, 3);
}

// Content creates objects by the names of their classes. So the linker must keep these classes, even if no code uses
// them.
TEST(Architecture, EveryDescribedClassCanBeFoundByName) {
    ForLines("DESCRIBE(", [](const std::string& file, int line, std::string_view rest) {
        const std::string_view name = rest.substr(0, rest.find(')'));
        if (!TypeInfo::FindByName(name)) ADD_FAILURE_AT(file.c_str(), line) << name << " isn't in the program";
    });
}

TEST(Architecture, EveryFolderHasAReadme) {
    std::set<std::filesystem::path> folders;
    for (const std::string& file : TrackedSources())
        if (MAY_USE.contains(TopOf(file))) folders.insert(std::filesystem::path(file).parent_path());
    for (const auto& folder : folders)
        EXPECT_TRUE(std::filesystem::exists(folder / "README.md"))
            << folder << " needs a README.md of a few lines: what it is, what it uses, where to start reading";
}

// Code on the pages must also be in a test, word for word. So it is known to compile and to work.
TEST(Architecture, CodeOnPagesIsAlsoInTests) {
    constexpr std::string_view BEGINNING = "```cpp\n", END = "```";
    for (const auto& [pageFile, testFile] :
        {std::pair("Docs/WriteAController.md", "Tests/Game/Controllers/Base/BeaconTests.cpp"),
            {"Docs/WriteADialog.md", "Tests/Game/UIControllers/RenameShipTests.cpp"},
            {"Docs/WriteAView.md", "Tests/EndToEnd/ReefViewTests.cpp"}}) {
        const std::string page = ContentOf(pageFile), test = ContentOf(testFile);
        int blocks = 0;
        for (size_t at = page.find(BEGINNING); at != page.npos; at = page.find(BEGINNING, at)) {
            at += BEGINNING.size();
            for (const std::string_view line : Split(std::string_view(page).substr(at, page.find(END, at) - at), '\n'))
                EXPECT_NE(test.find(line), test.npos) << pageFile << " has a line that isn't in the test: " << line;
            ++blocks;
        }
        EXPECT_GE(blocks, 3) << pageFile;
    }
}

}  // namespace qd
