#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

namespace qd {

// One file that the client loads, and what it is made from.
struct ContentJob {
    using Sources = std::map<std::string, std::string>;  // bytes by path
    using Maker = std::string (*)(const Sources& sources, std::string& problem);
    std::string Output;
    std::vector<std::string> Inputs;
    Maker Make;  // from any thread; the same sources give the same bytes
    // Such a step runs on the main thread, and anew when a schema of definitions changes.
    bool UsesDataTree = false;
    Sources Given = {};    // besides the files
    bool IsDrawn = false;  // by a program of its own, which takes seconds
    // For steps that take seconds: see Finished.h.
    bool IsKept = false;
};

// Makes what the client loads of the sources in one folder. What hasn't changed since the last time isn't made again.
class ContentBuilder {
public:
    explicit ContentBuilder(std::string sourceFolder) : mSourceFolder(std::move(sourceFolder)) {}
    // Into a folder of its own. A file with a problem keeps its last good form; each problem
    // begins with the file's path.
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

// Packs a built set into bundles with their manifests, as the content network serves them. Answers what went wrong.
[[nodiscard]] std::string PublishContent(const std::string& builtFolder, const std::string& targetFolder);

// Shows all drawn pictures whose names hold one of the words, side by side on as many pages "sheet_1.png" … as it
// takes.
[[nodiscard]] std::string DrawSheet(
    const std::string& sourceFolder, const std::string& targetFolder, const std::vector<std::string>& words);

// Which names of a list a built set lacks. Each line of the list has a kind and a name with a tab between, or a text's
// key.
std::string ListMissing(const std::string& builtFolder, const std::string& listFile);

// ---- The makers ----

// Runs all of it, as many at a time as there are cores, or as JOBS allows.
void RunSideBySide(const std::vector<std::function<void()>>& all);

// An SVG drawing as a picture of its own size. "{accent}" stands for a colour of the theme.
std::string DrawPicture(const ContentJob::Sources& sources, std::string& problem);
// A shield over buildings as a model.
std::string MakeDome(const ContentJob::Sources& sources, std::string& problem);
// Packs the definitions as the client reads them. `problem` has a line for each mistake.
std::string PackDefinitions(const ContentJob::Sources& sources, std::string& problem);

}  // namespace qd
