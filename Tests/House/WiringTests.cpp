// What is defined is wired. An event that nobody hears, a component that nothing makes and a sound that nothing plays
// show no fault of their own: something just doesn't happen.
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Text.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <map>
#include <set>

namespace qd {
namespace {

using Text = std::string_view;
using Names = std::set<std::string, std::less<>>;

bool IsLetter(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

// Reads on from a place: the word there, or nothing.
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

// What waits, and for what.
struct Waiting {
    Text For, Names;
};

Names NamesOf(std::span<const Waiting> rows) {
    Names names;
    for (const Waiting& row : rows) ForWords(row.Names, [&](size_t, Text name) { names.emplace(name); });
    return names;
}

// What names a file says nothing of what is in it.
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
    static const auto CODE = ReadAll({"Client", "Game", "Lib"}, {".h", ".cpp"});
    return CODE;
}

// All that content names, but for samples: they show how, and aren't in the game.
const Names& NamedByContent() {
    static const Names NAMES = [] {
        Names names;
        for (const auto& [path, text] :
            ReadAll({"Content"}, {".template", ".asset", ".json", ".txt", ".family", ".svg"})) {
            if (path.starts_with("Content/Samples/") || path.starts_with("Content/Sounds/")
                || path.ends_with(".sample.json"))
                continue;
            ForWords(text, [&](size_t, Text word) { names.emplace(word); });
        }
        return names;
    }();
    return NAMES;
}

// The names of the events that a header declares: "Event<int> OnCome, OnGo;"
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

// "OnCome.Add<", perhaps on the next line, and "&base.OnCome" for those that are listened to together.
Names HeardEvents() {
    Names heard;
    for (const auto& [path, code] : Code()) {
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

// "Game/Views/Maps/Comet" of both its files: what a class says of itself is no use of it.
Text PairOf(Text path) { return path.substr(0, path.rfind('.')); }

// Whether a word is part of its class's own text: "class Comet", "DESCRIBE(Comet)", "Comet::Fly", "Comet()".
bool IsDefinition(Text code, size_t at, Text word) {
    const Text before = code.substr(0, at), after = code.substr(at + word.size());
    for (const Text beginning : {"class ", "struct ", "DESCRIBED(", "DESCRIBE(", "GetLoggerForClass<", "~"})
        if (before.ends_with(beginning)) return true;
    return after.starts_with("::") || after.starts_with("(");
}

}  // namespace

TEST(Wiring, SomebodyHearsEachEventOfTheGame) {
    static constexpr Waiting WAITING[] = {
        {"campaigns with a time limit",
            "OnTLCCompleted OnTLCMarkedAsSeen OnTLCRunEnded OnTLCRunStarted OnRunthroughCompleted"},
        {"the store's offers and sales",
            "OnMarketCategoryEnabled OnMarketOfferDataDeleted OnMarketOfferDataLoaded "
            "OnSaleNotifIdChanged"},
        {"rifts, markets and outposts on maps",
            "OnMiningOutpostCollapsed OnMiningOutpostCollapsing OnMiningOutpostRecaptureWindow "
            "OnMiningOutpostRecatureExpired OnPlayShareCargo OnTarget"},
        {"pictures of battles, which ask each frame",
            "OnActiveStateChanged OnAggroRadiusUpdated OnHealthUpdated OnRangeChanged "
            "OnSkinChanged OnTargetAdded OnTargetRemoved"},
    };
    const Names heard = HeardEvents(), waiting = NamesOf(WAITING);
    for (const auto& [path, code] : Code())
        if (path.starts_with("Game/"))
            ForEvents(code, [&](Text name) {
                EXPECT_TRUE(heard.contains(name) || waiting.contains(name)) << path << ": nobody hears " << name;
            });
    for (const auto& name : waiting) EXPECT_FALSE(heard.contains(name)) << name << " waits no longer";
}

// Content makes components by their names, code by their classes; others are the base of some.
TEST(Wiring, SomethingMakesEachComponent) {
    static constexpr Waiting WAITING[] = {
        {"looks of fleets, stars and planets on maps", "BasePlanetParams MetaFleetParams MetaStarParams"},
        {"whoever tries out lights on a model", "SHSetup"},
        {"windows whose button stands elsewhere than the name that scripts know", "ScriptContinueRedirectComponent"},
    };
    const Names waiting = NamesOf(WAITING);
    std::map<Text, Text> homes;  // by the component's name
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

TEST(Wiring, SomethingPlaysEachSound) {
    static constexpr Waiting WAITING[] = {
        {"rifts, comets and cargo on maps", "cometmove"},
        {"boxes that are given back", "strongboxrefund"},
    };
    const Names waiting = NamesOf(WAITING);
    std::string text;
    Json sounds;
    ASSERT_TRUE(ReadFile("Content/Sounds/banks.json", text) && ParseJson(text, sounds));
    Names played = NamedByContent();
    for (const auto& [path, code] : Code()) ForWords(code, [&](size_t, Text word) { played.emplace(word); });
    for (const auto& [name, bank] : sounds.at("banks").items()) {
        bool isPlayed = played.contains(name);
        if (const auto events = bank.find("events"); bank.is_object() && events != bank.end())
            for (const auto& [event, clip] : events->items()) isPlayed |= played.contains(event);
        EXPECT_TRUE(isPlayed || waiting.contains(name)) << "nothing plays " << name;
        EXPECT_FALSE(isPlayed && waiting.contains(name)) << name << " waits no longer";
    }
}

}  // namespace qd
