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
    // Whether `Make` uses the data tree. It then runs on the main thread, and runs again whenever a schema of
    // definitions changes.
    bool UsesDataTree = false;
    Sources Given = {};    // sources that aren't files: `Make` gets them, too
    bool IsDrawn = false;  // made by the renderer, a program of its own that takes seconds
    // Whether this machine keeps the result for other builds, since it takes seconds to make: see BuildCache.h.
    bool IsKept = false;
};

// Makes what the client loads of the sources in one folder. What hasn't changed since the last time isn't made again.
class ContentBuilder {
public:
    explicit ContentBuilder(std::string sourceFolder) : mSourceFolder(std::move(sourceFolder)) {}
    // Builds into `targetFolder`, where no other files may be. Returns the mistakes, each of which begins with the
    // file's path. If a file has a mistake, its last version is kept.
    [[nodiscard]] std::vector<std::string> Build(const std::string& targetFolder);
    // Builds, then looks for mistakes that only the whole set shows.
    [[nodiscard]] std::vector<std::string> BuildAndCheck(const std::string& targetFolder);
    int Made() const { return mMade; }  // files written by the last build

    std::vector<ContentJob> FindJobs();

private:
    void AddFamily(const std::string& path, std::vector<ContentJob>& jobs) const;
    std::string mSourceFolder;
    int mMade = 0;
};

// Packs a built set into bundles with their manifests, as the content network serves them. Returns what went wrong.
[[nodiscard]] std::string PublishContent(const std::string& builtFolder, const std::string& targetFolder);

// Draws all pictures whose names hold one of the words side by side, on as many pages "sheet_1.png" … as it takes.
[[nodiscard]] std::string DrawSheet(
    const std::string& sourceFolder, const std::string& targetFolder, const std::vector<std::string>& words);

// Returns which names of a list a built set lacks. Each line of the list has a kind and a name with a tab between, or a
// text's key.
std::string ListMissing(const std::string& builtFolder, const std::string& listFile);

// ---- What makes the files ----

// Runs all functions, as many at a time as there are cores, or as the environment variable JOBS says.
void RunSideBySide(const std::vector<std::function<void()>>& all);

// Draws an SVG file as a picture of the size that it names. "{accent}" in it stands for a colour of the theme.
std::string DrawPicture(const ContentJob::Sources& sources, std::string& problem);
// Makes the model of a shield over buildings.
std::string MakeDome(const ContentJob::Sources& sources, std::string& problem);
// Packs the definitions as the client reads them. `problem` has a line for each mistake.
std::string PackDefinitions(const ContentJob::Sources& sources, std::string& problem);

}  // namespace qd
