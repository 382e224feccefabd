// Finds slots that nothing sets, and managers that nothing updates, in the running game. Other tests can't find them:
// an empty slot does nothing, so each folder also works alone.
#include "Platform/Base/Slot.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/Support/CalledFunctions.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <regex>
#include <set>

namespace qd {

// Returns the names of all slots in headers, including those declared with another name for the type.
static std::set<std::string> DeclaredSlots() {
    std::set<std::string> names;
    for (const char* room : {"Game", "Lib", "Platform"})
        for (const auto& file : std::filesystem::recursive_directory_iterator(room)) {
            if (file.path().extension() != ".h") continue;
            std::ifstream stream(file.path());
            std::string kinds = "Slot<[^;]*>";
            for (std::string line; std::getline(stream, line);) {
                std::smatch found;
                if (std::regex_search(line, found, std::regex(R"(using (\w+) = Slot<)"))) kinds += "|" + found[1].str();
                else if (std::regex_search(line, found,
                             std::regex("^ *(?:inline |static |extern )*(?:" + kinds + R"() (\w+(?:, \w+)*);)"))) {
                    const std::string list = found[1].str();
                    for (std::string_view name : Split(list, ','))
                        names.emplace(name.substr(name.find_first_not_of(' ')));
                }
            }
        }
    return names;
}

// Returns "Services::PlayerLevel" for "qd::Services::PlayerLevel[abi:cxx11]".
static std::string PlainName(std::string_view name) {
    name = name.substr(0, name.find("[abi:"));
    return std::string(name.substr(name.starts_with("qd::") ? 4 : 0));
}

static std::string LastName(std::string_view name) {
    const std::string plain = PlainName(name);
    return plain.substr(plain.rfind(':') + 1);
}

// Slots that are empty while the player looks at the base, because their class doesn't exist yet or isn't needed there.
static constexpr std::string_view EMPTY_SLOTS[] = {
    // only set in battles
    "doors::RootView::Combat",
    // only set while a script needs them
    "BaseView::OverridePlacement",
    "doors::Hud::AreShortcutKeysOff",
    // only set on maps
    "doors::Maps::Shown",
    "Roster",  // only in a sample
    // only set while a dialog is open
    "doors::Popups::IsBlitzOpen",
    // may be empty: the class finds the client's own templates itself
    "SceneObjectPool::LoadFromResourcesImmediately",
};

// Returns the names of all classes that exist once in the program, created by `Singleton`.
static std::set<std::string> Managers() {
    static const std::regex INSTANCE(R"(qd::Singleton<qd::(\w+)>::sInstance)");
    std::set<std::string> names;
    ListProgramSymbols([&](const ProgramSymbol& symbol) {
        if (std::smatch found; std::regex_match(symbol.Name, found, INSTANCE)) names.insert(found[1]);
        return false;
    });
    return names;
}

TEST(LiveClient, FillsAllSlotsAndRunsAllUpdates) {
    const std::set<std::string> declared = DeclaredSlots();
    EXPECT_GT(declared.size(), 50u);
    const auto slots = ListProgramSymbols([&](const ProgramSymbol& symbol) {
        return !symbol.IsFunction && symbol.Size == sizeof(Slot<void()>) && declared.contains(LastName(symbol.Name));
    });
    EXPECT_GT(slots.size(), 50u);
    static const std::regex UPDATE(R"(qd::(\w+)::Update\((float|double|)\))");
    const CalledFunctions updates(ListProgramSymbols([managers = Managers()](const ProgramSymbol& symbol) {
        std::smatch found;
        return symbol.IsFunction && std::regex_match(symbol.Name, found, UPDATE) && managers.contains(found[1]);
    }));
    EXPECT_GT(updates.Count(), 5u);

    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    game.RunFrames(30);
    const auto isEmpty = [](const ProgramSymbol& slot) {
        return !*static_cast<const Slot<void()>*>(slot.Address)
            && std::ranges::find(EMPTY_SLOTS, PlainName(slot.Name)) == std::end(EMPTY_SLOTS);
    };
    // waits, since the chat is created a little later
    game.RunUntil([&] { return std::ranges::none_of(slots, isEmpty); });
    for (const ProgramSymbol& slot : slots)
        if (isEmpty(slot)) ADD_FAILURE() << "nobody fills the slot " << PlainName(slot.Name);
    for (const std::string& update : updates.NeverCalled()) ADD_FAILURE() << "nobody calls " << update;
}

}  // namespace qd
