// Compares the list in `Docs/ServerLines.md` with the tables that handle the lines. `./test --update ServerLines`
// writes the list anew.
#include "Platform/Base/Files.h"
#include "Platform/Base/Text.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <map>
#include <regex>

namespace qd {
namespace {

using Text = std::string_view;
using Sources = std::map<std::string, std::string>;

// The headings of the page. A table belongs to the first one whose folder or file is a part of the table's path.
constexpr struct {
    Text Heading, Place;
    bool HasKinds = true;  // whether the lines are grouped by the objects that understand them
} PARTS[] = {
    {"All objects", "Controllers/GameController", false},
    {"The session", "Game/Session/", false},
    {"The base as a whole", "Base/BaseLineHandler", false},
    {"Buildings", "Base/Modules/"},
    {"Ships and fleets", "Base/Ships/"},
    {"Battles", "BattleResults/"},
    {"Stores, gifts and discounts", "Base/Store/"},
    {"Events", "Base/Events/"},
    {"Other objects of the base", "Controllers/Base/"},
    {"Alliances and private messages", "Controllers/Social/"},
    {"Maps", "Controllers/Meta/"},
    {"Scripts that lead through lessons", "Lib/Engine/Script/", false},
};

// "ResponseOnSectorTimes" becomes "sector times", or "SECTOR_TIMES" if `between` is '_'.
std::string WordsOf(const std::string& name, char between) {
    static const std::regex BEGINNING("^(ResponseOn(Instance)?|On|Set|Init|Inform)(?=[A-Z])"), END("([a-z])(?=[A-Z])");
    std::string words = std::regex_replace(std::regex_replace(name, BEGINNING, ""), END, std::string("$1") + between);
    for (char& c : words) c = static_cast<char>(between == '_' ? std::toupper(c) : std::tolower(c));
    return words;
}

// Returns the comment at the end of the line that begins here, or else the one above it.
std::string CommentOn(Text code, size_t at) {
    const Text line = code.substr(at, code.find('\n', at) - at);
    if (const size_t own = line.find("  // "); own != line.npos) return std::string(line.substr(own + 5));
    std::string comment;
    for (size_t end = at - 1, begin = 0; end > 0 && end != code.npos; end = begin) {
        begin = code.rfind('\n', end - 1);
        const Text above = code.substr(begin + 1, end - begin - 1);
        const size_t words = std::min(above.find("//"), above.size());
        if (above.find_first_not_of(' ') != words || above.substr(words).starts_with("// clang-format")) break;
        comment.insert(0, above.substr(words + 2));
    }
    return comment.substr(std::min<size_t>(comment.size(), 1));
}

std::string CodeOf(const Sources& files, const std::string& name, std::string& about) {
    for (const auto& [path, code] : files)
        if (const size_t at = code.find("\nclass " + name + " "); at != code.npos && path.ends_with(".h")) {
            about = CommentOn(code, at + 1);
            about.resize(std::min(about.find(". "), about.size() - 1));
            return code.substr(at, code.find("\n};", at) - at);
        }
    return ADD_FAILURE() << "there is no class " << name, "";
}

// Returns the line as a server sends it, such as "v,OBJECT,wgc,int SECONDS_LEFT". `before` is the number of words
// before the code.
std::string LineOf(const std::string& code, int before, std::string subject, const std::string& parameters) {
    static const std::regex PARAMETER(R"((?:const )?(std::optional<)?([\w:]+)>?&?\s*(?:/\*)?(\w*)(?:\*/)?)");
    static const std::map<Text, Text> TYPES = {{"float", "float "}, {"double", "float "}, {"bool", "bool "},
        {"int", "int "}, {"int64_t", "int "}, {"AllianceInfo", "alliance "}};
    bool hasSubject = before == 2;
    std::string fields;
    for (std::sregex_iterator each(parameters.begin(), parameters.end(), PARAMETER), end; each != end; ++each) {
        const std::string type = (*each)[2], name = WordsOf((*each)[3], '_');
        const auto shown = TYPES.find(type);
        std::string field = std::string(shown == TYPES.end() ? Text() : shown->second) + name;
        if (type == "RestOfLine") field += "…";
        if (type == "SkippedToken") field = "-";
        if (type == "LineSubject") hasSubject = true;
        if (type == "LineSubject" && !name.empty()) subject = name;
        if (type != "LineSubject" && type != "Tokens") fields += "," + ((*each)[1].matched ? "[" + field + "]" : field);
    }
    if (before == 2) return "v," + subject + "," + code + fields;
    return (before == 1 ? "esd," : "") + code + (hasSubject ? "," + subject : "") + fields;
}

void AddRow(std::string& list, const std::string& line, const std::string& about) {
    static const std::regex BAR("\\|");
    if (!list.ends_with("|\n")) list += "\n| line | what it says |\n|---|---|\n";
    list += "| `" + std::regex_replace(line, BAR, "\\|") + "` | " + std::regex_replace(about, BAR, "\\|") + " |\n";
}

// Some classes listen to certain lines of all maps: `connections.On("pli").Add<…>`. If no table has such a line, a
// comment there has its form. `tables` are the rows of all tables.
std::string LinesOfWholeMaps(const Sources& files, const std::string& tables) {
    static const std::regex LISTENER(R"(\.On\("(\w+)\"\)\.Add<)"), FORM("\"(.*)\": (.*)");
    std::string list;
    for (const auto& [path, code] : files)
        for (std::sregex_iterator each(code.begin(), code.end(), LISTENER), end; each != end; ++each) {
            const std::string about = CommentOn(code, code.rfind('\n', static_cast<size_t>(each->position())) + 1);
            const bool isListed = tables.find("| `" + (*each)[1].str() + ",") != tables.npos
                || tables.find("| `" + (*each)[1].str() + "`") != tables.npos;
            if (std::smatch found; std::regex_match(about, found, FORM)) AddRow(list, found[1], found[2]);
            else EXPECT_TRUE(isListed) << path << ": a comment has to say what \"" << (*each)[1] << "\" means";
        }
    return list;
}

std::string ListOfLines(const Sources& files) {
    static const std::regex ROW(
        R"((PROPERTIES\))?::(?:template )?On<&(\w+)::(\w+)(?:<(\w+)>)?>\((?:\"([^"]+)\"|(\w+)\)))"),
        FORM("\"(.*)\": (.*)"), TYPE("\\bT\\b");  // `FORM`: a comment that also has the line's form
    std::map<size_t, std::map<std::string, std::string>> parts;
    for (const auto& [path, code] : files) {
        const auto isHere = [&path = path](const auto& part) { return path.find(part.Place) != path.npos; };
        const auto* const part = std::ranges::find_if(PARTS, isHere);
        if (!path.ends_with(".cpp") || path.starts_with("Game/Test/")) continue;
        for (std::sregex_iterator row(code.begin(), code.end(), ROW), end; row != end; ++row) {
            if (part == std::end(PARTS)) {
                ADD_FAILURE() << path << " handles lines, but `PARTS` has no heading for it";
                break;
            }
            const std::string owner = (*row)[2], method = (*row)[3];
            if ((*row)[1].matched || method.starts_with("Dispatch")) continue;  // another table has the line
            std::string kind;
            std::smatch found;
            const std::string handler = CodeOf(files, owner, kind);
            std::regex_search(handler, found, std::regex("\\b" + method + R"(\(([^()]*)\))"));
            const std::string parameters = std::regex_replace(found[1].str(), TYPE, (*row)[4].str());
            const auto at = static_cast<size_t>(row->position());
            // Behind the rows is the number of words before the code, unless it is 0.
            const char last = code[std::min(code.find(");", at), code.find("};", at)) - 1];
            const int before = last == '1' ? 1 : 2 * (last == '2' || last == 't');
            std::string event = (*row)[5];
            if ((*row)[6].matched && std::regex_search(handler, found, std::regex((*row)[6].str() + " = \"(.*?)\"")))
                event = found[1];  // the row has a constant of the class
            EXPECT_FALSE(event.empty()) << path << ": " << owner << " has no constant " << (*row)[6];
            std::string line = LineOf(event, before, part->HasKinds ? "OBJECT" : "-1", parameters),
                        about = CommentOn(code, code.rfind('\n', at) + 1);
            if (about.empty()) about = method == "Dispose" ? "the object is gone" : WordsOf(method, ' ');
            if (const std::string comment = about; std::regex_match(comment, found, FORM))
                line = found[1], about = found[2];
            std::string& list = parts[static_cast<size_t>(part - PARTS)][part->HasKinds ? owner : ""];
            if (list.empty() && part->HasKinds) list = "\n### " + kind + " (`" + owner + "`)\n";
            AddRow(list, line, about);
        }
    }
    std::string page;
    for (const auto& [part, tables] : parts) {
        page += "\n## " + std::string(PARTS[part].Heading) + "\n";
        for (const auto& [owner, table] : tables) page += table;
    }
    return page + "\n## Maps as a whole\n" + LinesOfWholeMaps(files, page);
}

}  // namespace

TEST(ServerLines, PageListsThoseOfTheCode) {
    const std::string path = "Docs/ServerLines.md";
    Sources files;
    for (const char* folder : {"Game", "Lib/Engine/Script"})
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (entry.is_regular_file()) (void)ReadFile(entry.path().string(), files[entry.path().string()]);
    std::string page;
    ASSERT_TRUE(ReadFile(path, page));
    const std::string list = ListOfLines(files), now = page.substr(0, page.find("\n## ")) + list;
    const bool isNew = std::getenv("UPDATE_PICTURES") && WriteFile(path, now);
    EXPECT_TRUE(isNew || page == now) << path << " is out of date: ./test --update ServerLines";
}

}  // namespace qd
