#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

namespace qd {

// One file that the client loads, and what it is made from.
struct ContentJob {
    using Sources = std::map<std::string, std::string>;  // the bytes of the source files, by path
    using Maker = std::string (*)(const Sources& sources, std::string& problem);
    std::string Output;
    std::vector<std::string> Inputs;
    // Makes the file's bytes, on any thread. The same sources must always give the same bytes.
    Maker Make;
    // Whether `Make` uses the data tree. If so, it runs on the main thread, and runs again whenever a `Schema` changes.
    bool UsesDataTree = false;
    Sources ExtraSources = {};  // further sources for `Make`, which aren't files
    bool IsSceneDrawn = false;  // whether the file is a picture that is drawn from a 3D scene
    // Whether this machine keeps the result for other builds, since it takes seconds to make: see BuildCache.h.
    bool IsKept = false;
};

// Makes the files that the client loads. Their sources are all in one folder. Only what has changed is made again.
class ContentBuilder {
public:
    explicit ContentBuilder(std::string sourceFolder) : mSourceFolder(std::move(sourceFolder)) {}
    // Builds into `targetFolder`, which must hold no other files. Returns error texts, each of which begins with the
    // path of a file. If a source has an error, the file from the last build is kept.
    [[nodiscard]] std::vector<std::string> Build(const std::string& targetFolder);
    // Also looks for errors that only show when all files are there, such as names of missing files.
    [[nodiscard]] std::vector<std::string> BuildAndCheck(const std::string& targetFolder);
    int Made() const { return mMade; }  // how many files the last build has written

    std::vector<ContentJob> FindJobs();

private:
    void AddFamily(const std::string& path, std::vector<ContentJob>& jobs) const;
    std::string mSourceFolder;
    int mMade = 0;
};

// Packs a built folder into the bundles that players download, with their manifests. Returns an error text, empty on
// success.
[[nodiscard]] std::string PublishContent(const std::string& builtFolder, const std::string& targetFolder);

// Draws all pictures whose names contain one of the words, side by side on pages "sheet_1.png", "sheet_2.png" and so
// on.
[[nodiscard]] std::string DrawSheet(
    const std::string& sourceFolder, const std::string& targetFolder, const std::vector<std::string>& words);

// Checks a list of names that a built folder should contain, and returns those that are missing. A line of the list has
// a kind such as "sprite", a tab and a name. A line without a tab is the key of a text.
std::string ListMissing(const std::string& builtFolder, const std::string& listFile);

// ---- Functions that make the files ----

// Runs all functions on as many threads as there are cores, or as the environment variable JOBS says.
void RunInParallel(const std::vector<std::function<void()>>& all);

// Draws an SVG file at the size that it states. "{accent}" in the file is replaced by a colour of the theme.
std::string DrawPicture(const ContentJob::Sources& sources, std::string& problem);
// Makes the model of the dome-shaped shield over buildings.
std::string MakeDome(const ContentJob::Sources& sources, std::string& problem);
// Packs the definitions as the client reads them. `problem` has a line for each mistake.
std::string PackDefinitions(const ContentJob::Sources& sources, std::string& problem);

}  // namespace qd
