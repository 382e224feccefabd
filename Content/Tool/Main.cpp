/*
 * Runs the command line of the content builder. Commands that only publish, list, draw or measure
 * are answered first, and each returns at once. What remains is `build`, `check` and `save-cache`,
 * which share one path: set up the thread and the cache, build into a folder, then print problems
 * and hints. The last two build into a temporary folder, which is deleted at the end.
 */
#include "Content/Tool/BuildCache.h"
#include "Content/Tool/ContentBuilder.h"
#include "Content/Tool/Ships/Ships.h"
#include "Content/Tool/Sounds.h"
#include "Content/Tool/Translations.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Base/SkipFsync.h"
#include "Platform/Base/Workers.h"
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <span>
#include <string_view>

constexpr const char* HELP =
    "contentbuild build SOURCES FOLDER     builds the files that the client loads\n"
    "contentbuild check SOURCES            the same, but deletes the files afterwards\n"
    "contentbuild save-cache SOURCES       copies drawn pictures and rendered sounds to SOURCES/BuildCache, so that nobody\n"
    "                                      else has to make them\n"
    "contentbuild texts SOURCES            prints all texts in English, as the beginning of a translation\n"
    "contentbuild sheet SOURCES FOLDER [WORD…]   draws all pictures side by side, or those whose names contain one of the words\n"
    "contentbuild sounds SOURCES [WORD…]   renders and measures all sounds, and prints what is wrong with each\n"
    "contentbuild ships BUILT PICTURE [NAME…]   draws ships as the game does: all, or those whose names begin with NAME\n"
    "contentbuild publish BUILT FOLDER     packs the built files for the content network\n"
    "contentbuild list-missing BUILT LIST  prints which names of a list are missing; its lines have a kind, a name and anything else,\n"
    "                                      separated by tabs\n";

// The exit code is 0 for success, 1 for a problem and 2 for words that fit no command. `texts` and
// `list-missing` return 0 whatever they print, so scripts have to read their output.
int main(int argc, char** argv) {
    using namespace qd;
    const std::vector<std::string> words(argv + 1, argv + argc);
    const bool builds = words.size() == 3 && words[0] == "build";
    const bool saves = words.size() == 2 && words[0] == "save-cache";
    // `save-cache` counts as a check too, so it gets the temporary folder and its removal.
    const bool checks = saves || (words.size() == 2 && words[0] == "check");
    if (words.size() == 3 && words[0] == "publish") {
        const std::string problem = PublishContent(words[1], words[2]);
        return std::fputs(problem.c_str(), stderr), problem.empty() ? 0 : 1;
    }
    if (words.size() == 2 && words[0] == "texts") return std::fputs(ListTexts(words[1]).c_str(), stdout), 0;
    if (words.size() >= 3 && words[0] == "sheet") {
        // The words after the first three are the filter; without them the list is empty.
        const std::string problem = DrawSheet(words[1], words[2], {words.begin() + 3, words.end()});
        return std::fputs(problem.c_str(), stderr), problem.empty() ? 0 : 1;
    }
    if (words.size() >= 2 && words[0] == "sounds") {
        std::string report;
        const bool isGood = CheckSounds(words[1], {words.begin() + 2, words.end()}, report);
        return std::fputs(report.c_str(), stdout), isGood ? 0 : 1;
    }
    if (words.size() >= 3 && words[0] == "ships") {
        MainThread::SetHere();
        const std::string problem = DrawShips(words[1], words[2], {words.begin() + 3, words.end()});
        Workers::Cancel();
        return std::fputs(problem.c_str(), stderr), problem.empty() ? 0 : 1;
    }
    if (words.size() == 3 && words[0] == "list-missing")
        return std::fputs(ListMissing(words[1], words[2]).c_str(), stdout), 0;
    if (!builds && !checks) return std::fputs(HELP, stderr), 2;
    MainThread::SetHere();
    SkipFsync();
    // The cache has to know the project before the builder starts, since drawing asks the cache
    // first.
    buildcache::SetProjectFolder(words[1]);
    ContentBuilder builder(words[1]);
    std::string target = builds ? words[2] : (std::filesystem::temp_directory_path() / "contentXXXXXX").string();
    // `mkdtemp` replaces the six X in `target` itself, so from here on `target` is the real
    // folder.
    if (checks && !mkdtemp(target.data())) return std::fputs("no folder to build in\n", stderr), 1;
    auto problems = builder.BuildAndCheck(target);
    // Only a build without problems is saved. A failure to save becomes a problem as well, and so
    // changes the exit code.
    if (saves && problems.empty())
        if (const std::string problem = buildcache::SaveInProject(); !problem.empty()) problems.push_back(problem);
    for (const std::string& problem : problems) std::fprintf(stderr, "%s/%s\n", words[1].c_str(), problem.c_str());
    // What the translations lack goes to the normal output and leaves the exit code alone.
    if (problems.empty())
        for (const std::string& line : CheckTranslations(words[1]))
            std::printf("%s/%s\n", words[1].c_str(), line.c_str());
    // This has to wait until the cache is saved and the translations are checked.
    if (checks) std::filesystem::remove_all(target);
    if (builds && builder.Made()) std::printf("%d files of content made\n", builder.Made());
    if (const int missing = buildcache::CountMissing(); missing && problems.empty())
        std::printf("%d drawn pictures and sounds aren't in the project yet: contentbuild save-cache %s\n", missing,
            words[1].c_str());
    Workers::Cancel();
    return problems.empty() ? 0 : 1;
}
