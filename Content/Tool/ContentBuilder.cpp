/*
 * Turns a folder of source files into the game's content, and remakes only what has changed.
 * `FindJobs` derives jobs from the source paths, each with an output, its sources and a function
 * that makes the file. `Build` hashes the sources of each job, skips a job whose hash matches the
 * last build's index, and runs most others on several threads. Ship icons, ship headings and
 * atlases follow, and the new index is written at the end. `BuildAndCheck` then checks the
 * finished folder, provided that the build reported no problems.
 */
#include "Content/Tool/ContentBuilder.h"
#include "Content/Tool/Atlases.h"
#include "Content/Tool/BuildCache.h"
#include "Content/Tool/Pictures.h"
#include "Content/Tool/Ships/Ships.h"
#include "Content/Tool/Sounds.h"
#include "Content/Tool/TemplateChecks.h"
#include "Content/Tool/Translations.h"
#include "Game/Data/Schema.h"
#include "Lib/Core/Data/BinaryDescriptorPack.h"
#include "Lib/Core/Data/ContentAddress.h"
#include "Platform/Assets/DownloadCache.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Value.h"
#include "Platform/Base/Workers.h"
#include <filesystem>
#include <mutex>
#include <thread>

namespace qd {

namespace fs = std::filesystem;
constexpr std::string_view TOOL_VERSION = "3";         // change it to make all files anew
constexpr std::string_view DEFINITIONS_VERSION = "2";  // change it to pack the definitions anew
// `INDEX` lies in the target folder, the other two in the source folder.
constexpr std::string_view INDEX = ".built", THEME = "Theme.json", PICTURES = "Pictures/pictures.json";

// ---- Rules: which file is made from which source ----

static std::string CopyFile(const ContentJob::Sources& sources, std::string&) { return sources.begin()->second; }

// Parsing only tests the file. The output is the source text itself, with its layout unchanged.
static std::string CheckAndCopy(const ContentJob::Sources& sources, std::string& problem) {
    Json json;
    return ParseJson(sources.begin()->second, json, &problem) ? sources.begin()->second : std::string();
}

// Lets one entry of a JSON object stand for several. In an object with "for": ["a", "b"], the entry "size_*" becomes
// the entries "size_a" and "size_b" with the same value.
static Json Repeated(const Json& object) {
    // Only objects are expanded, so a list is returned as it is, with any objects inside it. A
    // nested object needs a "for" of its own, as the words of the outer one don't reach it.
    if (!object.is_object()) return object;
    Json whole = Json::object();
    const auto words = object.find("for");
    for (const auto& [name, value] : object.items()) {
        const size_t star = name.find('*');
        if (name == "for") continue;
        // Without "for", a star is an ordinary character of the name. With it, only the first star
        // is replaced.
        if (star == std::string::npos || words == object.end()) whole[name] = Repeated(value);
        else
            for (const Json& word : *words)
                whole[std::string(name).replace(star, 1, word.get<std::string>())] = Repeated(value);
    }
    return whole;
}

// Texts that begin with "{" must be valid JSON and are expanded by `Repeated`; others are packed
// unchanged. One broken file stops the whole pack, so the problem names its path.
static std::string PackDocuments(const ContentJob::Sources& sources, std::string& problem) {
    ContentJob::Sources documents;
    for (const auto& [path, text] : sources) {
        Json json;
        std::string why;
        const bool isJson = text.starts_with('{');
        if (isJson && !ParseJson(text, json, &why)) return problem = path + ": " + why, std::string();
        documents[path] = isJson ? WriteJson(Repeated(json)) : text;
    }
    return BinaryDescriptorPack::Write(documents);
}

// One row of the table below. A row without a `Make` function means that files with this ending
// are left out of the content.
struct ContentRule {
    std::string_view Ending, Output;  // how the names of the source and of the made file end
    ContentJob::Maker Make;
    bool UsesTheme = false;
};

// The order matters: the empty ending in the last row fits every name, so the search in `FindJobs`
// always finds a row, and a new row must stand above it.
constexpr ContentRule RULES[] = {
    // Each source uses the first row whose `Ending` fits its name.
    {".svg", ".png", DrawPicture, true},
    {".dome", ".glb", MakeDome},
    {".json", ".json", CheckAndCopy},
    {".template", ".template", CheckAndCopy},
    {".asset", ".asset", CheckAndCopy},
    {".mat", ".mat", CheckAndCopy},
    {".md", "", nullptr},
    {"", "", CopyFile},
};

std::vector<ContentJob> ContentBuilder::FindJobs() {
    std::vector<std::string> paths;
    for (const auto& entry : fs::recursive_directory_iterator(mSourceFolder))
        if (entry.is_regular_file()) paths.push_back(entry.path().lexically_relative(mSourceFolder).generic_string());
    // Directory iterators promise no order. Sorting gives the same jobs on every machine, and both
    // the binary search for `PICTURES` and the test of `definitions.Inputs[0]` below depend on it.
    std::ranges::sort(paths);

    std::vector<ContentJob> jobs = FindShips(paths);
    ContentJob config{"descriptors/config/config_.bytes", {}, PackDocuments};
    ContentJob definitions{"descriptors/gamestate_en_US/gamestate_en_US_.bytes", {}, PackDefinitions, true};
    std::vector<std::string> translations;
    for (const std::string& path : paths) {
        // Files in these folders get no job of their own here. Ships, pictures and sounds get
        // theirs from `FindShips`, `FindDrawnPictures` and `FindSounds`.
        if (path.starts_with("Tool/") || path.starts_with("Pictures/") || path.starts_with("Ships/")
            || path.starts_with("Sounds/") || path.starts_with("BuildCache/"))
            continue;
        // Texts in "text/boot/" aren't packed with the others. They go on to the rules below and
        // become separate files.
        const bool isText = path.starts_with("text/") && !path.starts_with("text/boot/");
        if (path.starts_with("definitions/") || isText) {
            // The English texts go into the main definitions, while every other language is set
            // aside for a pack of its own. Files that aren't JSON are skipped.
            if (path.ends_with(".json"))
                (isText && path != ENGLISH_TEXTS ? translations : definitions.Inputs).push_back(path);
            continue;
        }
        // All files of config/ become one pack, in which the client finds each by its path.
        if (path.starts_with("config/")) {
            config.Inputs.push_back(path);
            continue;
        }
        if (path.ends_with(".family")) {
            AddFamily(path, jobs);
            continue;
        }
        const ContentRule& rule = *std::ranges::find_if(
            RULES, [&](const ContentRule& rule) { return path.ends_with(rule.Ending); });
        if (!rule.Make) continue;
        // The ending is cut off and replaced, so "ui/a.svg" becomes "ui/a.png".
        ContentJob& job = jobs.emplace_back(
            path.substr(0, path.size() - rule.Ending.size()) + std::string(rule.Output), std::vector{path}, rule.Make);
        // As an input, the theme is part of the job's hash, so a change of the theme redraws these
        // pictures.
        if (rule.UsesTheme) job.Inputs.emplace_back(THEME);
    }
    const auto read = [this](const std::string& path) {
        std::string text;
        (void)ReadFile(mSourceFolder + "/" + path, text);
        return text;
    };
    if (std::ranges::binary_search(paths, PICTURES))
        std::ranges::move(FindDrawnPictures(std::string(PICTURES), read), std::back_inserter(jobs));
    std::ranges::move(FindSounds(paths, read), std::back_inserter(jobs));
    if (!config.Inputs.empty()) jobs.push_back(std::move(config));
    // "definitions/" sorts before "text/", so the first input shows whether there are any
    // definitions at all. English texts alone don't make a pack.
    if (!definitions.Inputs.empty() && definitions.Inputs[0].starts_with("definitions/")) {
        // The client reads this small file first, to check whether it can use the definitions.
        ContentJob schemas = definitions;
        // It keeps the inputs of the definitions, so it is remade whenever they are, although its
        // content is only the hash of the schemas.
        schemas.Output = "descriptors/gamestate_en_US/schemas.bytes";
        schemas.Make = [](const ContentJob::Sources&, std::string&) { return Schema::HashOfAll(); };
        for (const std::string& path : translations) {
            // "text/de_DE.json" gives "descriptors/gamestate_de_DE/gamestate_de_DE_.bytes".
            const std::string pack = "gamestate_" + fs::path(path).stem().string();
            // Each language copies the whole job, so its pack also depends on all definitions and
            // the English texts. The copies must be made before `definitions` is moved away below.
            ContentJob& job = jobs.emplace_back(definitions);
            job.Output = "descriptors/" + pack + "/" + pack + "_.bytes";
            job.Inputs.push_back(path);
            job.Make = PackTranslation;
        }
        jobs.push_back(std::move(definitions));
        jobs.push_back(std::move(schemas));
    }
    return jobs;
}

// The search goes on behind the inserted text, so a filling that contains the placeholder itself
// can't cause an endless loop.
static void Fill(std::string& text, const std::string& place, std::string_view filling) {
    for (size_t at = text.find(place); at != std::string::npos; at = text.find(place, at + filling.size()))
        text.replace(at, place.size(), filling);
}

// Replaces "{size}" by a value. If "{size}" stands alone between quotes, the quotes go, too, so a number stays a
// number. "{size*0.5}" becomes half of the number.
static void FillValue(std::string& record, const std::string& name, const Json& value) {
    // The quoted form must come first, otherwise the next line would leave the quotes around a
    // number. With size 3, "{size}" in quotes becomes 3, while "box_{size}" becomes "box_3".
    Fill(record, "\"{" + name + "}\"", WriteJson(value));
    Fill(record, "{" + name + "}", ToText(ToValue(value)));
    const std::string start = "\"{" + name + "*", end = "}\"";
    if (!value.is_number()) return;
    // For the value 3, "{size*0.5}" with its quotes becomes 1.5. `strtod` stops at the brace, and
    // `at` needn't move on, since the inserted number can't contain the placeholder.
    for (size_t at = record.find(start); at != std::string::npos; at = record.find(start, at)) {
        const size_t to = record.find(end, at);
        if (to == std::string::npos) return;
        const double part = std::strtod(record.c_str() + at + start.size(), nullptr);
        record.replace(at, to + end.size() - at, WriteJson(Json(value.get<double>() * part)));
    }
}

// The job has two sources, the ".family" file and the finished record. The record is the one whose
// path doesn't end with ".family".
static std::string CopyRecord(const ContentJob::Sources& sources, std::string&) {
    return std::ranges::find_if(sources, [](const auto& source) { return !source.first.ends_with(".family"); })->second;
}

// Adds a job for each of the similar files that a ".family" file describes. The ".family" file contains one drawing or
// record with placeholders, such as "{name}", and for each file the values that replace them.
void ContentBuilder::AddFamily(const std::string& path, std::vector<ContentJob>& jobs) const {
    Json family;
    std::string text, drawing;
    const std::string folder = path.substr(0, path.rfind('/') + 1);
    // Two forms are possible: "record" with "names" makes text files, and "drawing" with
    // "pictures" makes images. Anything else ends in a job that reports the problem.
    if (ReadFile(mSourceFolder + "/" + path, text) && ParseJson(text, family) && family.is_object()
        && family["record"].is_object() && (family["names"].is_array() || family["names"].is_object())) {
        // `names` is a list of names, or an object with a value for each name. A value such as "ocean_1" replaces
        // "{picture}" in the record. A value such as {"size": 3} replaces "{size}" by 3.
        const bool hasPictures = family["names"].is_object();
        const Json shared = family.value("values", Json::object());
        for (const auto& [key, value] : family["names"].items()) {
            const std::string name = hasPictures ? key : ToText(ToValue(value));
            std::string file = folder + family.value("file", "{name}.template"), record = WriteJson(family["record"]);
            if (hasPictures && !value.is_object()) Fill(record, "{picture}", ToText(ToValue(value)));
            else if (hasPictures)
                for (const auto& [place, filling] : value.items()) FillValue(record, place, filling);
            // Shared values come after those of the single name, which therefore win: their
            // placeholders are already replaced.
            for (const auto& [place, filling] : shared.items()) FillValue(record, place, filling);
            // These come last, so the values filled in above may themselves contain "{name}" or
            // "{kind}". For "ocean_1" the kind is "ocean"; a name without "_" is its own kind.
            for (std::string* filled : {&file, &record}) {
                Fill(*filled, "{name}", name);
                Fill(*filled, "{kind}", name.substr(0, name.rfind('_')));  // the name without its level, "_1"
            }
            // The ".family" file is an input, so any change to it remakes all its records, and
            // problems are reported under its path.
            jobs.push_back({file, {path}, CopyRecord, false, {{file, record}}});
        }
        return;
    }
    if (!ReadFile(mSourceFolder + "/" + path, text) || !ParseJson(text, family) || !family.is_object()
        || !family["drawing"].is_array() || !family["pictures"].is_object()) {
        // There is no list of problems here, so a job that always fails carries the message to
        // `Build`. Its output is never written.
        const auto fail = [](const ContentJob::Sources& sources, std::string& problem) {
            Json json;
            if (ParseJson(sources.begin()->second, json, &problem))
                problem = "it needs a list \"drawing\" and \"pictures\"";
            return std::string();
        };
        return jobs.push_back({path, {path}, fail});
    }
    for (const Json& line : family["drawing"]) drawing += ToText(ToValue(line)) + "\n";
    for (const auto& [name, values] : family["pictures"].items()) {
        std::string picture = drawing;
        for (const auto& [key, value] : values.items()) {
            Fill(picture, "{" + key + "}", ToText(ToValue(value)));
        }
        const std::string file = folder + name;
        // The filled drawing is an extra source and the ".family" file is no input, so a change to
        // one picture's values redraws that picture alone.
        jobs.push_back({file + ".png", {std::string(THEME)}, DrawPicture, false, {{file + ".svg", picture}}});
    }
}

// ---- Building ----

// Reads the index of the last build. Each of its lines has a hash of a built file's sources, and the path of that file.
// Returns the hashes by path.
static std::map<std::string, std::string> ReadIndex(const std::string& folder) {
    std::string text;
    std::map<std::string, std::string> index;
    // Without an index the map is empty, so every job counts as changed.
    if (!ReadFile(folder + "/" + std::string(INDEX), text)) return index;
    // The line is split at its first space, so paths may contain spaces.
    for (std::string_view line : Split(text, '\n'))
        if (const size_t space = line.find(' '); space != std::string_view::npos)
            index.emplace(line.substr(space + 1), line.substr(0, space));
    return index;
}

void RunInParallel(const std::vector<std::function<void()>>& all) {
    const char* jobs = std::getenv("JOBS");
    // The variable JOBS limits the threads. If it isn't a number, or if the number of processors
    // is unknown, the limit is 0 and becomes 1 below. There are never more threads than functions:
    // 3 functions with a limit of 8 start 3.
    const size_t limit = jobs ? std::strtoul(jobs, nullptr, 10) : std::thread::hardware_concurrency();
    std::atomic<size_t> next = 0;
    // The threads take the next function from a shared counter until none is left. The vector's
    // destructor joins them, so this function returns after all work is done. `threads` must be
    // declared after `next`, so that it is destroyed first.
    std::vector<std::jthread> threads;
    while (threads.size() < std::min(std::max<size_t>(limit, 1), all.size()))
        threads.emplace_back([&] {
            for (size_t i; (i = next++) < all.size();) all[i]();
        });
}

std::vector<std::string> ContentBuilder::Build(const std::string& targetFolder) {
    const std::vector<ContentJob> jobs = FindJobs();
    // Each input is read once, even if many jobs share it, as they do the theme.
    std::map<std::string, std::string> texts;
    for (const ContentJob& job : jobs)
        for (const std::string& input : job.Inputs)
            if (!texts.contains(input)) (void)ReadFile(mSourceFolder + "/" + input, texts[input]);

    const auto old = ReadIndex(targetFolder);
    std::map<std::string, std::string> index;
    std::vector<std::string> problems;
    std::vector<std::function<void()>> work;
    std::mutex lock;  // protects `index`, `problems` and `mMade`
    mMade = 0;
    for (const ContentJob& job : jobs) {
        ContentJob::Sources sources = job.ExtraSources;
        std::string all(TOOL_VERSION);
        for (const auto& [path, text] : job.ExtraSources) AppendSizedText(all, text);
        // The layout of the data is defined in the program, not in the source files, so its hash
        // must count as a source, too.
        if (job.UsesDataTree) all.append(DEFINITIONS_VERSION).append(Schema::HashOfAll());
        for (const std::string& input : job.Inputs) {
            sources.emplace(input, texts[input]);
            AppendSizedText(all, input);
            AppendSizedText(all, texts[input]);
        }
        const std::string digest = DigestOf(all), output = targetFolder + "/" + job.Output;
        const auto before = old.find(job.Output);
        // The file must also still exist, so deleting a made file is enough to have it made again.
        if (before != old.end() && before->second == digest && fs::exists(output)) {
            std::lock_guard guard(lock);
            index.insert(*before);
            continue;
        }
        // `job`, the sources and both strings are captured by value, because they belong to this
        // pass of the loop and the function may run after it. The rest is captured by reference
        // and outlives the threads.
        const auto make = [&, job, sources = std::move(sources), digest, output] {
            std::string problem, bytes;
            try {
                // Jobs with the same sources have the same digest, as the definitions and
                // "schemas.bytes" do, so the output's path is added to tell their files apart.
                const std::string kept = DigestOf(digest + job.Output);
                if (!job.IsKept || !buildcache::FindOnMachine(kept, bytes)) {
                    bytes = job.Make(sources, problem);
                    if (job.IsKept && problem.empty()) buildcache::Keep(kept, bytes);
                }
                if (problem.empty()) (void)WriteFile(output, bytes, &problem);
            } catch (const std::exception& error) {
                problem = error.what();
            }
            std::lock_guard guard(lock);
            if (!problem.empty()) {
                problems.push_back((job.Inputs.size() == 1 ? job.Inputs[0] : job.Output) + ": " + problem);
                // Keeps the last good file: with an entry in the index it isn't removed below.
                // "broken" matches no digest, so the next build tries again.
                if (old.contains(job.Output)) index.emplace(job.Output, "broken");
            } else if (index.emplace(job.Output, digest).second) ++mMade;
            else problems.push_back(job.Output + ": two sources make this file");
        };
        // Jobs that use the data tree run here one after the other, before any thread starts, so
        // they never overlap.
        if (job.UsesDataTree) make();
        else work.emplace_back(make);
    }
    RunInParallel(work);
    mMade += DrawShipIcons(targetFolder, problems) + DrawShipHeadings(targetFolder, old, index, problems);
    // Must follow the jobs above, since it finds the drawn pictures through `index` and reads
    // their files from the target folder.
    std::ranges::move(PackAtlases(targetFolder, old, index, mMade), std::back_inserter(problems));
    // Threads finish in any order; sorting gives the same list each time.
    std::ranges::sort(problems);

    std::string text;
    for (const auto& [path, digest] : index) text += digest + " " + path + "\n";
    // Removes files whose source is gone. Only paths from the last index are touched, so other
    // files in the folder stay.
    for (const auto& [path, digest] : old)
        if (!index.contains(path)) fs::remove(targetFolder + "/" + path);
    std::string problem;
    // The sizes differ if files were only removed: 10 old entries and 9 new ones rewrite the index
    // although nothing was made.
    if (mMade || index.size() != old.size())
        if (!WriteFile(targetFolder + "/" + std::string(INDEX), text, &problem)) problems.push_back(problem);
    return problems;
}

std::vector<std::string> ContentBuilder::BuildAndCheck(const std::string& targetFolder) {
    std::vector<std::string> problems = Build(targetFolder);
    if (problems.empty()) problems = CheckTemplates(mSourceFolder, targetFolder);
    // Each check runs only if the earlier ones found nothing, so the problems returned come from a
    // single stage.
    for (const auto check : {CheckEffects, CheckReferences})
        if (problems.empty()) problems = check(targetFolder);
    if (problems.empty()) return {};
    // If a broken file was made from a ".family" file, its problem begins with the path of the ".family" file.
    std::map<std::string, std::string> families;
    // The jobs are searched again to learn which outputs came from a ".family" file. This happens
    // only after a problem, so a good build doesn't pay for it.
    for (const ContentJob& job : FindJobs())
        if (job.Inputs.size() == 1 && job.Inputs[0].ends_with(".family")) families.emplace(job.Output, job.Inputs[0]);
    for (std::string& problem : problems)
        if (const auto family = families.find(problem.substr(0, problem.find(':'))); family != families.end())
            problem.insert(0, family->second + ": ");
    return problems;
}

}  // namespace qd
