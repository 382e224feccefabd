/*
 * Reduces a scene and the files that it includes to the text that matters for the drawing. Each
 * file is cut into pieces that can only be kept or dropped whole, and each piece knows which names
 * it defines. Starting from the scene itself, pieces are kept as long as kept text mentions their
 * names. The result holds the kept text by path, in its old order.
 */
#include "Content/Tool/SceneSources.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Platform/Base/Text.h"
#include <set>

namespace qd {

namespace {

using Names = std::set<std::string, std::less<>>;

bool IsWord(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

// Returns views into `text`, which must outlive them.
std::vector<std::string_view> WordsOf(std::string_view text) {
    std::vector<std::string_view> words;
    for (size_t at = 0; at < text.size();) {
        const size_t from = at;
        while (at < text.size() && IsWord(text[at])) ++at;
        if (at > from) words.push_back(text.substr(from, at - from));
        else ++at;
    }
    return words;
}

// Lines of a scene that are needed together or not at all.
struct SceneLines {
    std::string Text;
    // The names that these lines define. If there are none, the lines do something else and are always kept.
    std::vector<std::string> Defines;
};

// Two slashes inside quotes don't start a comment: `"a//b" // c` becomes `"a//b"`. Quotes are
// counted anew for each line.
std::string_view WithoutComment(std::string_view line) {
    bool isQuoted = false;
    for (size_t i = 0; i < line.size(); ++i) {
        if (line[i] == '"') isQuoted = !isQuoted;
        if (!isQuoted && line.substr(i).starts_with("//")) return Trimmed(line.substr(0, i));
    }
    return Trimmed(line);
}

// Returns by how much the nesting changes over this line, which can be negative. "#if (A) {" gives
// 2, "#end" gives -1, and "#else" gives 0, since it neither opens nor closes a block.
int DepthOf(std::string_view line) {
    int depth = 0;
    for (char c : line) depth += (c == '{') - (c == '}');
    for (size_t at = line.find('#'); at != line.npos; at = line.find('#', at + 1)) {
        const std::vector<std::string_view> words = WordsOf(line.substr(at + 1, 10));
        const std::string_view word = words.empty() ? "" : words[0];
        if (word == "end") --depth;
        for (std::string_view opens : {"if", "ifdef", "ifndef", "while", "for", "switch", "macro"})
            depth += word == opens;
    }
    return depth;
}

// Returns the names that these lines define, or nothing if the lines must always be kept. Declarations with random
// numbers must be kept, since all later random numbers depend on them.
std::vector<std::string> DefinedBy(std::string_view text) {
    constexpr std::string_view MACRO = "#macro ", DECLARE = "#declare ", SPACE = " ;\n";
    // This test comes before the one for random numbers, so a macro that contains "rand(" can
    // still be dropped if nothing names it.
    if (text.starts_with(MACRO)) return {std::string(WordsOf(text.substr(MACRO.size()))[0])};
    std::vector<std::string> names;
    if (text.find("rand(") != text.npos) return {};
    for (size_t at = text.find_first_not_of(SPACE); at != text.npos; at = text.find_first_not_of(SPACE, at)) {
        // Anything but a declaration makes the whole piece one that is always kept, even if names
        // were found before it.
        if (!text.substr(at).starts_with(DECLARE)) return {};
        names.emplace_back(WordsOf(text.substr(at + DECLARE.size()))[0]);
        // Skips to the end of the declaration: a ";" outside braces, or the "}" that closes the
        // outermost brace. In "#declare A = union { B; C }", the inner ";" is passed over at depth
        // 1.
        for (int depth = 0; at < text.size(); ++at) {
            depth += (text[at] == '{') - (text[at] == '}');
            if (depth == 0 && (text[at] == ';' || text[at] == '}')) break;
        }
        ++at;
    }
    return names;
}

std::vector<SceneLines> PiecesOf(std::string_view text) {
    std::vector<SceneLines> pieces;
    int depth = 0;
    for (std::string_view whole : Split(text, '\n')) {
        const std::string_view line = WithoutComment(whole);
        if (line.empty()) continue;
        // A new piece starts only when all blocks opened so far are closed, so a macro stays in
        // one piece up to its "#end".
        if (depth <= 0) pieces.emplace_back();
        pieces.back().Text += std::string(line) + "\n";
        depth += DepthOf(line);
    }
    // Must wait until the pieces are complete, since their text grows line by line above.
    for (SceneLines& piece : pieces) piece.Defines = DefinedBy(piece.Text);
    return pieces;
}

}  // namespace

ContentJob::Sources SceneSources(
    const std::string& scene, const std::function<std::string(const std::string& path)>& read) {
    constexpr std::string_view INCLUDE = "#include \"";
    std::map<std::string, std::vector<SceneLines>> files;
    std::vector<std::string> paths{scene};
    // The list grows while it is walked, hence the index, and the copy of the path: `push_back`
    // may move the strings.
    for (size_t i = 0; i < paths.size(); ++i) {
        const std::string path = paths[i], text = read(path);
        // A file that was met before is skipped, so files that include each other don't cause an
        // endless loop.
        if (!files.emplace(path, PiecesOf(text)).second) continue;
        for (size_t at = text.find(INCLUDE); at != std::string::npos; at = text.find(INCLUDE, at)) {
            at += INCLUDE.size();
            // Paths are relative to the including file: "b.inc" in "ships/a.pov" becomes
            // "ships/b.inc". Without a slash, `rfind` gives `npos`, and adding 1 makes it 0, so
            // the prefix is empty.
            paths.push_back(path.substr(0, path.rfind('/') + 1) + text.substr(at, text.find('"', at) - at));
        }
    }

    Names used;
    // Holds pointers into `files`, which must not change from here on.
    std::set<const SceneLines*> kept;
    // A kept piece can mention names whose pieces were already passed over, so the passes repeat
    // until one of them adds nothing. Each piece is inserted only once, which ends the loop.
    for (bool isMore = true; isMore;) {
        isMore = false;
        for (const auto& [path, pieces] : files)
            for (const SceneLines& piece : pieces) {
                const bool isUsed = path == scene || piece.Defines.empty()
                    || std::ranges::any_of(piece.Defines, [&](const std::string& name) { return used.contains(name); });
                if (!isUsed || !kept.insert(&piece).second) continue;
                for (std::string_view word : WordsOf(piece.Text)) used.emplace(word);
                isMore = true;
            }
    }
    // `sources[path]` is evaluated before the test, so a file whose pieces are all dropped still
    // gets an entry, with empty text.
    ContentJob::Sources sources;
    for (const auto& [path, pieces] : files)
        for (const SceneLines& piece : pieces)
            if (std::string& text = sources[path]; kept.contains(&piece)) text += piece.Text;
    return sources;
}

}  // namespace qd
