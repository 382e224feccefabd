// Folders are built and tested alone, and a call of an empty slot does nothing. So this looks in the running game for
// slots that nobody fills, and for managers that nobody updates.
#include "Platform/Base/Slot.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/Support/CalledFunctions.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <regex>
#include <set>

namespace qd {

// The names of all function slots that headers declare, also of those by another name for the type.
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

// "qd::Services::PlayerLevel[abi:cxx11]" is "Services::PlayerLevel".
static std::string PlainName(std::string_view name) {
    name = name.substr(0, name.find("[abi:"));
    return std::string(name.substr(name.starts_with("qd::") ? 4 : 0));
}

static std::string LastName(std::string_view name) {
    const std::string plain = PlainName(name);
    return plain.substr(plain.rfind(':') + 1);
}

// Nobody fills these while a player looks at the base: the class that would fill them doesn't exist yet, or not at that
// time.
static constexpr std::string_view EMPTY_SLOTS[] = {
    // battles
    "doors::RootView::Combat",
    // scripts, while one wants them
    "BaseView::OverridePlacement", "doors::Hud::AreShortcutKeysOff",
    // maps
    "doors::Maps::Shown",
    "Roster",  // of a sample
    // dialogs
    "doors::Popups::IsBlitzOpen",
    "SceneObjectPool::LoadFromResourcesImmediately",  // it finds the templates that come with the client by itself
};

// The managers of the whole program, those that are made by `Singleton`.
static std::set<std::string> Managers() {
    static const std::regex INSTANCE(R"(qd::Singleton<qd::(\w+)>::sInstance)");
    std::set<std::string> names;
    ListProgramSymbols([&](const ProgramSymbol& symbol) {
        if (std::smatch found; std::regex_match(symbol.Name, found, INSTANCE)) names.insert(found[1]);
        return false;
    });
    return names;
}

TEST(Reach, EverySlotIsFilledAndEveryUpdateRunsOnceTheClientIsLive) {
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
    game.RunUntil([&] { return std::ranges::none_of(slots, isEmpty); });  // the chat comes a little later
    for (const ProgramSymbol& slot : slots)
        if (isEmpty(slot)) ADD_FAILURE() << "nobody fills the slot " << PlainName(slot.Name);
    for (const std::string& update : updates.NeverCalled()) ADD_FAILURE() << "nobody calls " << update;
}

}  // namespace qd
