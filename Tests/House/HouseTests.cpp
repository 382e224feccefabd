// What holds for the house as a whole, read from its sources.
#include "Platform/Base/Text.h"
#include "Platform/Base/TypeInfo.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

namespace qd {
namespace {

// What a top folder may use besides itself.
const std::map<std::string_view, std::vector<std::string_view>> MAY_USE = {
    {"Platform", {}},
    {"QDProto", {"Platform/Base"}},
    {"Lib", {"QDProto", "Platform"}},
    {"Game", {"Lib", "QDProto", "Platform"}},
    {"LocalServer", {"QDProto", "Platform"}},
    {"Content", {"Game/Doors", "Game/Comms", "Game/Accounts", "Game/Data", "Lib", "QDProto", "Platform"}},
    {"Client", {"Game", "Lib", "LocalServer", "QDProto", "Platform"}},
};
// Rooms of one top folder, low to high: each may use those before it.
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
};

bool IsIn(std::string_view path, std::string_view folder) {
    return path.starts_with(folder) && path.substr(folder.size()).starts_with('/');
}

std::string_view TopOf(std::string_view path) { return path.substr(0, path.find('/')); }

// The place of a file's room in the order, or -1.
int PlaceOf(std::string_view path) {
    int place = -1;
    for (int i = 0; i < std::ssize(ORDER); ++i)
        if (IsIn(path, ORDER[i]) && (place < 0 || ORDER[i].size() > ORDER[place].size())) place = i;
    return place;
}

// Dialogs open each other by records, so a family needs no other one. What two of them use is in `Common`.
std::string_view FamilyOf(std::string_view path) {
    constexpr std::string_view FAMILIES = "Game/UIControllers/";
    return path.starts_with(FAMILIES) ? TopOf(path.substr(FAMILIES.size())) : std::string_view();
}

bool IsAnotherFamily(std::string_view file, std::string_view header) {
    const std::string_view own = FamilyOf(file), other = FamilyOf(header);
    return !own.empty() && !other.empty() && own != other && other != "Common" && other != "Dialogs"
        && other != "Conditions";
}

// Empty when the file may include the header.
std::string ComplaintAbout(std::string_view file, std::string_view header) {
    const std::string_view top = TopOf(file);
    if (!MAY_USE.contains(TopOf(header))) return {};  // generated, or a library's
    if (top != TopOf(header)) {
        if (std::ranges::any_of(MAY_USE.at(top), [&](std::string_view used) { return IsIn(header, used); })) return {};
        return std::string(top) + " may not use this room";
    }
    if (top != "Lib" && top != "Game" && top != "Platform") return {};
    const int own = PlaceOf(file), other = PlaceOf(header);
    if (own < 0 || other < 0) return "a room without a place in the order (Tests/House/HouseTests.cpp)";
    if (IsAnotherFamily(file, header))
        return "families of dialogs don't know each other: open one by its record in Game/Doors, or move what both use to Common";
    return other <= own
        ? ""
        : std::string(ORDER[own]) + " lies below " + std::string(ORDER[other]) + ": raise an event, or use a door";
}

// Calls `call(path, line number, line)` for the lines of the folder's sources that begin so.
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

void ForLines(std::string_view beginning, auto call) {  // of all our own sources
    for (const auto& [top, used] : MAY_USE) ForLinesIn(top, beginning, call);
}

}  // namespace

TEST(House, KnowsWhichRoomsLieBelow) {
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
        {"LocalServer/World.cpp", "Lib/Core/Logger.h", false},
        {"Game/Kitchen/Stove.cpp", "Game/Doors/Views.h", false},
        {"Client/Main.cpp", "Commit.h", true},
        {"Game/UIControllers/Hud/Dock.cpp", "Game/UIControllers/Common/Tally/Tally.h", true},
        {"Game/UIControllers/Common/Tally/Tally.cpp", "Game/UIControllers/Hud/Dock.h", false},
    };

    for (const auto& row : ROWS)
        EXPECT_EQ(ComplaintAbout(row.File, row.Header).empty(), row.IsAllowed) << row.File << " " << row.Header;
}

TEST(House, NoRoomUsesOneAbove) {
    int includes = 0;
    ForLines("#include \"", [&](const std::string& file, int line, std::string_view rest) {
        ++includes;
        const std::string_view header = rest.substr(0, rest.find('"'));
        if (const std::string complaint = ComplaintAbout(file, header); !complaint.empty())
            ADD_FAILURE_AT(file.c_str(), line) << "includes " << header << ", but " << complaint;
    });
    EXPECT_GT(includes, 100) << "tests run from the top folder";
}

TEST(House, ControllersAreTestedWithoutTheRoomsAbove) {
    ForLinesIn("Tests/Game/Controllers", "#include \"", [](const std::string& file, int line, std::string_view rest) {
        const std::string_view header = rest.substr(0, rest.find('"'));
        if (const std::string complaint = ComplaintAbout("Game/Controllers/Combat/Test.cpp", header);
            !complaint.empty())
            ADD_FAILURE_AT(file.c_str(), line) << "includes " << header << ", but " << complaint;
    });
}

// Content makes objects by the names of their classes, so the linker must keep classes that no code mentions.
TEST(House, FindsEveryDescribedClassByName) {
    ForLines("DESCRIBE(", [](const std::string& file, int line, std::string_view rest) {
        const std::string_view name = rest.substr(0, rest.find(')'));
        if (!TypeInfo::FindByName(name)) ADD_FAILURE_AT(file.c_str(), line) << name << " isn't in the program";
    });
}

// So that the code of a page is compiled and tested: all of it stands in a test, word for word.
TEST(House, ThePagesCodeIsTheTestsCode) {
    const auto read = [](const char* path) {
        std::ifstream stream(path);
        return std::string(std::istreambuf_iterator(stream), {});
    };
    constexpr std::string_view BEGINNING = "```cpp\n", END = "```";
    for (const auto& [pageFile, testFile] :
        {std::pair("Docs/WriteAController.md", "Tests/Game/Controllers/Base/BeaconTests.cpp"),
            {"Docs/WriteAView.md", "Tests/EndToEnd/ReefViewTests.cpp"}}) {
        const std::string page = read(pageFile), test = read(testFile);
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
