/*
 * Turns the sound descriptions in one folder into content jobs, and checks the sounds that these
 * jobs make. `SoundSources` reads the descriptions, and `SoundJobs` goes from banks to events to
 * clips and adds a job for each file to write. A clip's job carries the JSON it needs as text, so
 * it can run without these objects, and the same text gives its key in the build cache. Errors
 * found while listing become jobs that fail with a message. `CheckSounds` takes the same list,
 * makes the clips again or finds them in the cache, and compares them with their targets and with
 * each other.
 */
#include "Content/Tool/Sounds.h"
#include "Content/Tool/BuildCache.h"
#include "Content/Tool/Pictures.h"
#include "Content/Tool/Sound/Measure.h"
#include "Content/Tool/Sound/Score.h"
#include "Lib/Core/Data/ContentAddress.h"
#include "Platform/Assets/DownloadCache.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Text.h"
#include <filesystem>
#include <mutex>

namespace qd {

constexpr std::string_view SOUND_FOLDER = "Sounds/", RECORDS = "GameAssets/Audio/", CLIPS = "Audio/Clips/";
constexpr std::string_view SOUND_VERSION = "1";  // change it to make all sounds anew
constexpr int LEAST_DISTANCE = 100;              // in the map's units; the listener is never nearer to a map

// ---- The sources ----

struct SoundSources {
    Json Recipes = Json::object(), Banks = Json::object(), Instruments = Json::object(), Targets = Json::object(),
         Theme = Json::object();
    std::string Problem;

    // The order of `paths` matters: if two `.recipes` files have a recipe of the same name, the
    // later one wins. A `.music` file is a single recipe, named after its file. JSON with a name
    // that isn't listed here becomes the theme.
    SoundSources(const std::vector<std::string>& paths, const std::function<std::string(const std::string&)>& read) {
        for (const std::string& path : paths) {
            if (!path.starts_with(SOUND_FOLDER) || path.ends_with(".md")) continue;
            const std::string name = path.substr(SOUND_FOLDER.size(), path.rfind('.') - SOUND_FOLDER.size());
            Json json;
            std::string problem;
            if (!ParseJson(read(path), json, &problem)) Problem = path + ": " + problem;
            else if (path.ends_with(".recipes")) Recipes.update(json);
            else if (path.ends_with(".music")) Recipes[name] = json;
            else if (name == "banks") Banks = json;
            else if (name == "instruments") Instruments = json;
            else if (name == "targets") Targets = json;
            else Theme = json;
        }
    }

    // Returns a recipe with all its values. If the recipe names another one as "like", it takes over that recipe's
    // values, unless it sets them itself. A "tune" replaces the notes of the first instrument.
    Json CompleteRecipe(const std::string& name) const {
        const auto found = Recipes.find(name);
        if (found == Recipes.end()) throw std::runtime_error("there is no sound \"" + name + "\"");
        Json recipe = *found;
        if (recipe.contains("like")) {
            // The other recipe is completed first, so its own "like" and "tune" are already worked
            // in. `merge_patch` merges objects value by value but replaces arrays as a whole: a
            // recipe that sets "layers" keeps none of the other's layers. A null removes a value.
            Json other = CompleteRecipe(recipe["like"].get<std::string>());
            recipe.erase("like");
            other.merge_patch(recipe);
            recipe = std::move(other);
        }
        if (recipe.contains("tune")) {
            for (Json& layer : recipe["layers"])
                if (layer.contains("use")) {
                    layer["notes"] = recipe["tune"];
                    break;
                }
            recipe.erase("tune");
        }
        return recipe;
    }
};

// ---- Making a clip ----

// Packs a sound in the best quality that takes at most `most` bytes. A loop's end is blended with its beginning, and
// several starting points are tried, since a packed loop may click where it begins again.
static std::string PackToSize(const sound::Stereo& sound, double most) {
    using namespace sound;
    std::string best;
    double quality = 0.3;
    // Goes from the best quality down and stops at the first file that fits. If none does, the
    // lowest quality remains, even if it takes more than `most`.
    for (double next : {0.3, 0.1, 0.0, -0.1}) {
        quality = next;
        best = WriteVorbis(sound, quality);
        if (static_cast<double>(best.size()) <= most) break;
    }
    double smallest = 1e9;
    std::string joined = best;
    Stereo bent = sound;
    // Twelve rounds are four starting points with three rounds each. The first of the three
    // measures the joint as it is, and the other two pack the sound again with the corrections
    // made so far. A step of 0.001 or less ends the search early.
    for (int i = 0; i < 12 && smallest > 0.001; ++i) {
        if (i > 0 && i % 3 == 0) {
            bent = Stereo(sound.Size());
            bent.Add(sound, Frames(0.007 * i / 3), 1, true);
        }
        const std::string file = i ? WriteVorbis(bent, quality) : best;
        const Stereo heard = ReadVorbis(file);
        double worst = 0;
        for (auto [from, to] : {std::pair(&heard.Left, &bent.Left), std::pair(&heard.Right, &bent.Right)}) {
            const auto& wave = *from;
            const size_t size = wave.size();
            // The jump from the last sample to the first, less the mean slope on both sides, so
            // that a wave that simply goes on counts as 0. If it ends with 0.1, 0.2 and begins
            // with 0.5, 0.6, the jump is 0.3 and the slope 0.1, which leaves a step of 0.2.
            const float step = wave[0] - wave[size - 1] - ((wave[1] - wave[0]) + (wave[size - 1] - wave[size - 2])) / 2;
            worst = std::max(worst, static_cast<double>(std::abs(step)));
            // The correction goes into the wave that is packed next, not into the unpacked one.
            // Half of the step is taken from the beginning and half is added to the end, fading
            // out over 480 samples: 0.5 and 0.2 become 0.4 and 0.3. The sound must have at least
            // 480 samples.
            for (size_t k = 0; k < 480; ++k) {
                const float share = step * 0.5f
                    * (0.5f + 0.5f * std::cos(std::numbers::pi_v<float> * static_cast<float>(k) / 480));
                (*to)[k] -= share;
                (*to)[size - 1 - k] += share;
            }
        }
        // A corrected sound may take more bytes than the first one, so its size is checked again.
        // The first file counts whatever its size, as there must be a result.
        if (worst < smallest && (i == 0 || static_cast<double>(file.size()) <= most)) {
            smallest = worst;
            joined = file;
        }
    }
    return joined;
}

static Json JsonOf(const ContentJob::Sources& sources, const std::string& name) {
    Json json;
    std::string problem;
    if (!ParseJson(sources.at(name), json, &problem)) throw std::runtime_error(name + ": " + problem);
    return json;
}

// A recipe with "tracks" is music, which is played from a score and always packed. Other recipes
// are made from layers, and the target says whether they are packed. Only music sets `faults`.
// Throws if a source is missing or can't be read.
static std::string SynthesizeSound(const ContentJob::Sources& sources, std::vector<std::string>& faults) {
    using namespace sound;
    const Json recipe = JsonOf(sources, "recipe"), words = JsonOf(sources, "instruments");
    const Target target(JsonOf(sources, "target"));
    Instruments instruments;
    for (const auto& [name, json] : words.items()) instruments[name] = std::make_unique<Instrument>(json);
    const double most = target.All.value("size", 600.0) * 1000;
    if (!recipe.contains("tracks")) {
        const Stereo sound = MakeSound(
            recipe, instruments, target, static_cast<uint32_t>(std::stoul(sources.at("variant"))));
        if (!target.All.value("vorbis", false)) return WriteWav(sound, target.Mono);
        return target.Loops ? PackToSize(sound, most) : WriteVorbis(sound, 0.3);
    }
    std::string report;
    const Score score(recipe, JsonOf(sources, "theme"));
    faults = CheckComposition(score, target.All.value("craft", Json::object()), report);
    return PackToSize(PlayScore(score, instruments, target, 1, report, faults), most);
}

static std::string FindOrMakeClip(const ContentJob::Sources& sources, std::string& problem) {
    // The key covers the sources but not the code that makes the sound: after a change there,
    // `SOUND_VERSION` must change, or the old clips are found again. Clips with equal sources
    // share one entry, whatever their names are.
    std::string all(SOUND_VERSION), bytes;
    for (const auto& [name, text] : sources) AppendSizedText(all, text);
    const std::string name = DigestOf(all) + ".sound";
    if (buildcache::Find(name, bytes)) return bytes;
    try {
        // These faults are dropped, since a job can only return a problem. `CheckSounds` calls
        // `SynthesizeSound` itself to get them for music.
        std::vector<std::string> faults;
        bytes = SynthesizeSound(sources, faults);
        buildcache::Keep(name, bytes);
    } catch (const std::exception& error) {
        problem = error.what();
    }
    return bytes;
}

// ---- Jobs ----

static std::string CopyText(const ContentJob::Sources& sources, std::string&) { return sources.begin()->second; }

// Hands on an error that was found while the jobs were listed, as the job's only source.
// `CheckSounds` compares `Make` with this function to recognise such jobs.
static std::string FailWithProblem(const ContentJob::Sources& sources, std::string& problem) {
    return problem = sources.begin()->second, std::string();
}

// Collects the jobs while it walks through the banks. Call `AddAll` first, then `Take`, which
// moves the list out. The sources must outlive this object, as it keeps a reference to them.
class SoundJobs {
public:
    explicit SoundJobs(const SoundSources& sources) : mSources(sources) {}

    std::vector<ContentJob> Take() { return std::move(mJobs); }

    void AddAll() {
        const Json& banks = mSources.Banks;
        for (const auto& [name, fields] : banks.at("categories").items())
            AddRecord("Categories", name, "AudioCategoryParams", {{"Category", name}}, fields);
        for (const auto& [name, channels] : banks.at("pools").items())
            AddRecord("Pools", name, "AudioPoolParams", {{"Pool", name}}, {{"Channels32", channels}});
        for (const auto& [name, words] : banks.at("banks").items()) {
            // Each bank has its own `try`, so that an error in one bank doesn't stop the others.
            // An error in the categories or pools leaves `AddAll` and is caught in `FindSounds`.
            try {
                AddBank(name, words);
            } catch (const std::exception& error) {
                mJobs.push_back({std::string(SOUND_FOLDER) + "banks.json, " + name, {}, FailWithProblem, false,
                    {{"problem", error.what()}}});
            }
        }
    }

private:
    // If a key is in both, `more` replaces the value from `fields`.
    void AddRecord(
        const std::string& folder, const std::string& name, const char* type, Json fields, const Json& more) {
        Json record{{"is", type}};
        record.update(fields);
        record.update(more);
        const std::string text = WriteJson(Json{{"components", Json::array({record})}});
        mJobs.push_back(
            {std::string(RECORDS) + folder + "/" + name + ".template", {}, CopyText, false, {{"record", text}}});
    }

    // `words` is either just a clip's name or an object. If it names no clip, the clip has the
    // bank's name. The kind of this one clip gives the bank its category, pool and priority, even
    // if other events of the bank play other clips.
    void AddBank(const std::string& name, const Json& words) {
        const bool isPlain = words.is_string();
        std::string clip = isPlain ? words.get<std::string>() : words.value("clip", "");
        if (clip.empty()) clip = name;
        const Json& kind = KindOf(clip);
        Json lookups = Json::array();
        const auto choose = [&](const std::string& event, const std::string& key, const Json& values) {
            lookups.push_back({{"Event", event}, {"Lookup", Json::array({key})}, {"Value", values}});
        };
        Json event = kind.value("event", Json::object());
        if (!isPlain && words.contains("event")) event.update(words["event"]);

        const Json& speakers = mSources.Banks.at("speakers");
        const auto& pitches = speakers.at("pitches");
        // All speakers use the same recordings, but at different pitches. The event `name` has the first pitch. Each
        // round of this loop adds an event with another pitch, and chooses the speakers who use it.
        for (size_t i = 1; kind.at("Category") == "Voice" && i < pitches.size(); ++i) {
            Json actors = Json::array();
            // With 3 pitches and 7 speakers, the first round takes the speakers 2 and 5, the
            // second 3 and 6. The speakers 1, 4 and 7 are left for the events that are chosen
            // below.
            for (size_t actor = i + 1; actor <= speakers.at("count").get<size_t>(); actor += pitches.size())
                actors.push_back(ToText(actor));
            const std::string own = name + "." + ToText(i + 1);
            choose(own, speakers.at("key").get<std::string>(), actors);
            Json higher = event;
            higher["Pitch"] = pitches[i];
            AddEvent(own, name, clip, higher);
        }
        const Json others = isPlain ? Json::object() : words.value("events", Json::object());
        const std::string property = isPlain ? "" : words.value("by", ""),
                          start = isPlain ? "" : words.value("named", name + ".");
        const auto addOthers = [&] {
            for (const auto& [other, itsClip] : others.items()) {
                // If "by" is "weapon", the bank "hit" gets an event "hit.sword" for the value
                // "sword", unless "named" sets another beginning. Without "by", the event is just
                // "sword".
                const std::string own = property.empty() ? other : start + other;
                choose(own, property.empty() ? "event" : property, Json::array({other}));
                AddEvent(own, name, itsClip.get<std::string>(), event);
            }
        };
        // The client takes the first event whose condition is met. The default event has no condition, so it comes
        // after the events that depend on a property.
        if (!property.empty()) addOthers();
        choose(name, "default", Json::array());
        AddEvent(name, name, clip, event);
        // without a property, the game asks for the other events by name, so their order doesn't matter
        if (property.empty()) addOthers();
        AddRecord("Banks", name, "AudioBankParams",
            {{"Bank", name}, {"Category", kind.at("Category")}, {"Pool", kind.at("Pool")},
                {"Priority", kind.at("Priority")}},
            {{"Lookups", lookups}});
    }

    void AddEvent(const std::string& name, const std::string& bank, const std::string& clip, const Json& fields) {
        // A missing `DistanceMin` counts as 1, so a sound in space has to set it: 99 fails, 100
        // passes.
        if (fields.value("SplatialBlend", 0.0) > 0 && fields.value("DistanceMin", 1) < LEAST_DISTANCE)
            throw std::runtime_error(
                "a sound in space needs a DistanceMin of " + ToText(LEAST_DISTANCE) + " or more, or nobody hears it");
        Json clips = Json::array();
        // One event gets all variants of the clip. Their addresses leave out "GameAssets/" and
        // ".wav", which the job's path has.
        for (const std::string& file : AddClip(clip)) clips.push_back(std::string(CLIPS) + file);
        AddRecord(
            "Events", name, "AudioEventParams", {{"Name", name}, {"BankName", bank}, {"AssetURLS", clips}}, fields);
    }

    // Only the part before the first dot counts here, so "Voice.short" has the kind "Voice".
    // `AddClip` looks up the target by the whole name, so that sounds of one kind can have
    // different targets.
    const Json& KindOf(const std::string& clip) const {
        const std::string kind = mSources.CompleteRecipe(clip).at("kind").get<std::string>();
        return mSources.Banks.at("kinds").at(kind.substr(0, kind.find('.')));
    }

    // Adds a clip if it isn't there yet. Returns the names of its files: there may be several variants.
    const std::vector<std::string>& AddClip(const std::string& name) {
        // Several events may use the same clip, but its jobs are added only once. The returned
        // reference stays valid, since a map doesn't move its entries when others are added.
        auto [found, isNew] = mClips.try_emplace(name);
        if (!isNew) return found->second;
        const Json recipe = mSources.CompleteRecipe(name);
        Json target = mSources.Targets.at(recipe.at("kind").get<std::string>());
        // A loudness of -20 with a "louder" of 3 becomes -17. The job carries the changed target,
        // so the check expects this, too.
        if (const double louder = recipe.value("louder", 0.0); louder != 0)
            target["loudness"] = target["loudness"].get<double>() + louder;
        Json instruments = Json::object();
        const bool isMusic = recipe.contains("tracks");
        // Only the instruments that the recipe uses go into the job. Since the sources make the
        // cache key, a change to one instrument makes only those clips anew that play it.
        for (const Json& part : recipe.at(isMusic ? "tracks" : "layers")) {
            const auto used = part.find(isMusic ? "instrument" : "use");
            if (used != part.end())
                instruments[used->get<std::string>()] = mSources.Instruments.at(used->get<std::string>());
        }
        // Packed clips end with ".wav", too: the client recognises the format by the file's first bytes.
        for (int variant = 0; variant < recipe.value("variants", 1); ++variant) {
            // Three variants of "hit" are the files "hit", "hit.2" and "hit.3".
            const std::string file = variant ? name + "." + ToText(variant + 1) : name;
            ContentJob::Sources given{{"instruments", WriteJson(instruments)}, {"recipe", WriteJson(recipe)},
                {"target", WriteJson(target)}, {"variant", ToText(variant)}};
            // `CheckSounds` recognises music by this source, so other clips must not have it.
            if (isMusic) given.emplace("theme", WriteJson(mSources.Theme));
            mJobs.push_back({"GameAssets/" + std::string(CLIPS) + file + ".wav", {}, FindOrMakeClip, false,
                std::move(given), true});
            found->second.push_back(file);
        }
        return found->second;
    }

    const SoundSources& mSources;
    std::vector<ContentJob> mJobs;
    std::map<std::string, std::vector<std::string>> mClips;
};

std::vector<ContentJob> FindSounds(
    const std::vector<std::string>& paths, const std::function<std::string(const std::string& path)>& read) {
    const SoundSources sources(paths, read);
    if (sources.Banks.empty() && sources.Problem.empty()) return {};
    std::string problem = sources.Problem;
    SoundJobs jobs(sources);
    try {
        if (problem.empty()) jobs.AddAll();
    } catch (const std::exception& error) {
        problem = error.what();
    }
    std::vector<ContentJob> all = jobs.Take();
    if (!problem.empty())
        all.push_back({std::string(SOUND_FOLDER) + "banks.json", {}, FailWithProblem, false, {{"problem", problem}}});
    return all;
}

// ---- Checks of the finished sounds ----

static void CheckMeasures(
    const sound::Measures& measured, const Json& target, size_t bytes, std::vector<std::string>& faults) {
    const auto demand = [&](std::string_view what, double value, double least, double most) {
        if (value < least || value > most)
            faults.push_back(fmt::format("{} is {:.2f}, expected {} to {}", what, value, least, most));
    };
    const auto within = [&](const char* name, double value) {
        if (const auto limits = target.find(name); limits != target.end())
            demand(name, value, (*limits)[0], (*limits)[1]);
    };
    const bool isWhole = target.value("whole", false);
    const double loudness = target.at("loudness"), tolerance = target.value("tolerance", 1.5);
    demand("loudness", isWhole ? measured.Loudness : measured.Loudest, loudness - tolerance, loudness + tolerance);
    // Packing shifts the peaks a little, so packed sounds get more room: with the usual -1.5, they
    // may reach -0.9, and others -1.3.
    demand("true peak", measured.TruePeak, -40,
        target.value("peak", -1.5) + (target.value("vorbis", false) || target.contains("bands") ? 0.6 : 0.2));
    demand("offset", measured.Offset, -200, -59);
    // `Mono` is 0 if left and right are equal. In music and background sounds, they must differ.
    demand("what is left in mono", measured.Mono, -3.5, isWhole ? -0.6 : 0.1);
    within("length", measured.Seconds);
    within("attack", measured.Attack);
    within("centre", measured.Centre);
    within("range", measured.Range);
    demand("loss on small loudspeakers", measured.LossOnSmallSpeaker, -5, target.value("small", 6.0));
    demand("share from 2.5 to 5 kHz", measured.Sharp, 0, target.value("sharp", 0.5));
    demand("size in KB", static_cast<double>(bytes) / 1000, 0, target.value("size", 900));
    if (target.value("loops", false)) {
        demand("roughness of the joint", measured.Seam, 0, 1.6);
        demand("step of loudness at the joint", measured.SeamStep, -3, 3);
        demand("loudest moment over the mean", measured.Loudest - measured.Loudness, 0, target.value("steady", 9.0));
    } else {
        demand("silence before", measured.Wait, 0, target.value("wait", 6));
        demand("end", measured.End, -200, -45);
    }
    if (!target.contains("bands")) return;
    // Compares how loud the octaves are relative to each other. `shift` removes the difference in the loudness of the
    // whole sound.
    const Json& bands = target["bands"];
    double shift = 0;
    // This is the mean difference of the eight inner octaves. If each of them is 3 too loud,
    // `shift` is 3, and none of them is reported.
    for (size_t i = 1; i < 9; ++i) shift += (measured.Bands[i] - bands[i].get<double>()) / 8;
    for (size_t i = 0; i < 10; ++i) {
        const double wanted = bands[i], free = target.value("bandTolerance", 5.0);
        // The lowest and the highest octave may fall short by twice the tolerance: if -30 is
        // wanted and the tolerance is 5, from -40 to -25 is fine.
        demand(fmt::format("the octave at {:.0f} Hz", 31.25 * std::pow(2, i)), measured.Bands[i] - shift,
            wanted - (i == 0 || i == 9 ? 2 : 1) * free, wanted + free);
    }
}

struct MeasuredSound {
    std::string Name, Recipe;  // variants of a sound have the same `Recipe`
    double MinDifference = 0;  // if another recipe's sound differs less than this, it is reported as too similar
    sound::Measures Measured;
};

// Compares each sound with the nearest one of another recipe, by the sound's own limit. If two
// sounds differ by 5, the one with a `MinDifference` of 6 is reported, but not the one with 4. The
// result counts sounds, not pairs.
static int CompareSounds(const std::vector<MeasuredSound>& all, std::map<std::string, std::string>& lines) {
    int tooNear = 0;
    for (const MeasuredSound& one : all) {
        const MeasuredSound* nearest = nullptr;
        double smallest = 1e9;
        for (const MeasuredSound& other : all) {
            if (other.Recipe == one.Recipe) continue;
            const double difference = Difference(one.Measured, other.Measured);
            if (difference >= smallest) continue;
            smallest = difference;
            nearest = &other;
        }
        if (!nearest || smallest >= one.MinDifference) continue;
        lines[one.Name] += fmt::format("\n    can't be told from {}: {:.1f}", nearest->Name, smallest);
        ++tooNear;
    }
    return tooNear;
}

// Checks the sounds whose file names contain one of the `words`, or all sounds if there are no
// words. Returns true if there are no faults.
bool CheckSounds(const std::string& sourceFolder, const std::vector<std::string>& words, std::string& report) {
    std::vector<std::string> paths;
    for (const auto& entry : std::filesystem::directory_iterator(sourceFolder + "/" + std::string(SOUND_FOLDER)))
        paths.push_back(std::string(SOUND_FOLDER) + entry.path().filename().string());
    // A folder lists its files in no fixed order, but the order decides which of two recipes with
    // the same name wins.
    std::ranges::sort(paths);
    const auto read = [&](const std::string& path) {
        std::string text;
        (void)ReadFile(sourceFolder + "/" + path, text);
        return text;
    };
    std::map<std::string, std::string> lines;
    std::vector<MeasuredSound> measuredSounds;
    const double apart = SoundSources(paths, read).Targets.at("apart");
    std::vector<std::function<void()>> all;
    std::mutex lock;
    std::atomic<int> faulty = 0;
    for (const ContentJob& job : FindSounds(paths, read)) {
        const std::string name = job.Output.substr(job.Output.rfind('/') + 1);
        const bool isAsked = words.empty()
            || std::ranges::any_of(words, [&](const std::string& word) { return name.find(word) != name.npos; });
        if (job.Make == CopyText || !isAsked) continue;
        // `job` and `name` are copied, since the task runs after this loop has ended. The other
        // variables are shared between the tasks.
        all.emplace_back([&, job, name] {
            std::vector<std::string> faults;
            std::string line = name, problem;
            if (job.Make == FailWithProblem) {
                faults.push_back(job.ExtraSources.at("problem"));
            } else {
                // Music is made again, since the finished file doesn't show whether each melody can be heard among the
                // other tracks.
                const bool isMusic = job.ExtraSources.contains("theme");
                std::string file;
                try {
                    file = isMusic ? SynthesizeSound(job.ExtraSources, faults)
                                   : FindOrMakeClip(job.ExtraSources, problem);
                } catch (const std::exception& error) {
                    problem = error.what();
                }
                if (!problem.empty()) faults.push_back(problem);
                else {
                    const Json target = JsonOf(job.ExtraSources, "target");
                    const auto heard = Measure(
                        file.starts_with("OggS") ? sound::ReadVorbis(file) : sound::ReadWav(file),
                        target.value("loops", false) ? sound::Kind::LOOP : sound::Kind::ONCE);
                    CheckMeasures(heard, target, file.size(), faults);
                    if (!isMusic) {
                        // This guard must end with its block: the task locks the same mutex again
                        // below, and a thread can't lock a `std::mutex` twice.
                        std::lock_guard guard(lock);
                        measuredSounds.push_back(
                            {name, job.ExtraSources.at("recipe"), target.value("apart", apart), heard});
                    }
                    line = fmt::format("{:34} {:6.2f} s {:6.1f} LUFS  centre {:5.0f} Hz  {:4} KB", name, heard.Seconds,
                        heard.Loudest, heard.Centre, file.size() / 1000);
                }
            }
            for (const std::string& fault : faults) line += "\n    " + fault;
            faulty += !faults.empty();
            std::lock_guard guard(lock);
            // The map sorts the lines by name, so the report doesn't depend on which task ends
            // first.
            lines[name] = line;
        });
    }
    RunInParallel(all);
    // This has to wait for all tasks: it needs every measured sound, and a task that stores its
    // line later would overwrite what is added here.
    faulty += CompareSounds(measuredSounds, lines);
    for (const auto& [name, line] : lines) report += line + "\n";
    report += fmt::format("{} sounds, {} with faults\n", lines.size(), faulty.load());
    return faulty == 0;
}

}  // namespace qd
