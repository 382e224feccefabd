// Compares the data tree with JUCE's `ValueTree`, which `Tools/juce` fetches. Without it, only our own times are
// measured.
#include "Benchmarks/Support/Goals.h"
#include "Lib/Engine/GameData/BindableObject.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Platform/Base/Random.h"
#include <malloc.h>
#if __has_include(<juce_data_structures/juce_data_structures.h>)
    #define WITH_JUCE
    #include <juce_data_structures/juce_data_structures.h>
#endif

namespace qd {

// The path to one value in the trees. Each tree has 20 groups of 10 objects with 10 parts, and each part has 8 values.
struct Keys {
    std::string Group, Object, Part, Value;
};

// Counts through the tree with the value changing fastest: 20 * 10 * 10 * 8 = 16,000. Leaf 12345
// is value_1 of part_3 of object_4 in group_15, since 12345 / 800 = 15, 12345 / 80 % 10 = 4, 12345
// / 8 % 10 = 3 and 12345 % 8 = 1.
static const std::vector<Keys> LEAVES = [] {
    std::vector<Keys> leaves;
    for (int i = 0; i < 16'000; ++i)
        leaves.push_back({"group_" + ToText(i / 800), "object_" + ToText(i / 80 % 10), "part_" + ToText(i / 8 % 10),
            "value_" + ToText(i % 8)});
    return leaves;
}();
// The 256 leaves that the reading benchmarks look up in turn. It must stand after `LEAVES`, since
// statics in a file are initialized in order. The fixed seed gives both libraries the same leaves,
// of which some may repeat.
static const std::vector<Keys> READ = [] {
    Random random(1);
    std::vector<Keys> read;
    for (int i = 0; i < 256; ++i) read.push_back(LEAVES[random.Range(0, 16'000)]);
    return read;
}();

static std::string PathOf(const Keys& keys) {
    return keys.Group + "." + keys.Object + "." + keys.Part + "." + keys.Value;
}

// Each value is 1, so the sum of all reads must equal their number.
static Ref<Context> MakeTree() {
    Ref<Context> tree = New<ContextMap>();
    for (const Keys& keys : LEAVES) tree->SetItem(PathOf(keys), 1);
    return tree;
}

// `Path` decides what is timed. The paths are made before the loop, so a `ContextPath` is ready
// for use, while a `std::string` must be interpreted on each read.
template <class Path> static void TreeRead(benchmark::State& state) {
    const Ref<Context> tree = MakeTree();
    std::vector<Path> paths;
    for (const Keys& keys : READ) paths.emplace_back(PathOf(keys));
    size_t i = 0, sum = 0;
    for (auto _ : state) {
        // A missing value counts as 0 and makes the sum too small for the check below.
        sum += tree->GetValueOrElse(paths[i], 0);
        if (++i == paths.size()) i = 0;
    }
    if (sum != static_cast<size_t>(state.iterations())) state.SkipWithError("a value is missing");
}

static void TreeReadTextPath(benchmark::State& state) { TreeRead<std::string>(state); }

static void TreeReadKeptPath(benchmark::State& state) { TreeRead<ContextPath>(state); }

// Binds to `value_0` relative to the part it's given and counts how often it's told. It keeps only
// a reference, so the part must outlive it.
class Watcher : public BindableObject {
public:
    explicit Watcher(Context& part) : mPart(part) {}

    Context& ContextBindRoot() const override { return mPart; }

    std::string GetBindString() const override { return "[value_0]"; }

    void UpdateBind() override { ++Told; }

    int64_t Told = 0;
private:
    Context& mPart;
};

static void TreeWriteWithListeners(benchmark::State& state) {
    const Ref<Context> tree = MakeTree(), part = tree->Get("group_7.object_5.part_3");
    static const ContextPath VALUE("value_0");
    const Ref<Watcher> watchers[] = {New<Watcher>(*part), New<Watcher>(*part)};
    for (const auto& watcher : watchers) watcher->RecreateBinds();
    // The tree holds 1 and the first write is 2, so each write really changes the value.
    int value = 1;
    for (auto _ : state) part->SetItem(VALUE, ++value);
    // The count must match exactly: one call for each write, and none from creating the binds.
    if (watchers[1]->Told != state.iterations()) state.SkipWithError("a write was not told");
    for (const auto& watcher : watchers) watcher->Dispose();
}

// Mixes both kinds of path: the one with a slash starts at the root, the others at the ship.
static void TreeTemplate(benchmark::State& state) {
    Context& root = Context::Root();
    root.SetItem("s.hull_strength", "Hull strength");
    const Ref<Context> ship = root.Get("instances.base.12");
    ship->SetItem("health.cur", 120);
    ship->SetItem("health.max", 300);
    std::string text;
    for (auto _ : state) {
        text.clear();
        ship->AppendProcessed(text, "[/s.hull_strength]: [health.cur] of [health.max]");
    }
    if (text != "Hull strength: 120 of 300") state.SkipWithError("the text is wrong");
}

// Each object is a node with 7 values, so 25,000 objects make 25,000 * 8 = 200,000 nodes.
static void TreeMemory(benchmark::State& state) {
    constexpr int OBJECTS = 25'000;
    for (auto _ : state) {
        // `uordblks` is the number of bytes in use on the heap. The tree is still alive at the
        // second reading, so the difference is what it takes up.
        const size_t before = mallinfo2().uordblks;
        const Ref<Context> tree = New<ContextMap>();
        for (int i = 0; i < OBJECTS; ++i) {
            const Ref<Context> object = tree->Get("object_" + ToText(i));
            for (const char* key : {"type", "name", "tag"}) object->SetItem(key, "TEXT_" + ToText(i));
            for (const char* key : {"level", "health", "x", "y"}) object->SetItem(key, i);
        }
        const double megabytes = static_cast<double>(mallinfo2().uordblks - before) / (1 << 20);
        state.counters["MB for 200,000 nodes"] = megabytes;
        if (megabytes > 40) state.SkipWithError("200,000 nodes need more than 40 MB");
    }
}

BENCHMARK(TreeReadTextPath);
BENCHMARK(TreeReadKeptPath);
BENCHMARK(TreeWriteWithListeners);
BENCHMARK(TreeTemplate);
BENCHMARK(TreeMemory)->Iterations(1);
GOAL_TIME("expand a text with 3 placeholders", "TreeTemplate", 250ns);

#ifdef WITH_JUCE
// Groups, objects and parts become child trees, and the values become properties of the part. The
// null pointers mean that no undo history is kept.
static juce::ValueTree MakeJuceTree() {
    juce::ValueTree tree("root");
    for (const Keys& keys : LEAVES)
        tree.getOrCreateChildWithName(keys.Group.c_str(), nullptr)
            .getOrCreateChildWithName(keys.Object.c_str(), nullptr)
            .getOrCreateChildWithName(keys.Part.c_str(), nullptr)
            .setProperty(keys.Value.c_str(), 1, nullptr);
    return tree;
}

// A missing child gives an invalid tree, whose properties read as 0, so a wrong path shows in the
// sum here too.
static int Read(const juce::ValueTree& tree, const juce::Identifier (&path)[4]) {
    return tree.getChildWithName(path[0]).getChildWithName(path[1]).getChildWithName(path[2]).getProperty(path[3]);
}

static void JuceReadKeptPath(benchmark::State& state) {
    const juce::ValueTree tree = MakeJuceTree();

    // JUCE keeps the text of identifiers in a shared pool. Making them in advance leaves only the
    // search in the tree to be timed.
    struct Path {
        juce::Identifier Steps[4];
    };

    std::vector<Path> paths;
    for (const Keys& keys : READ)
        paths.push_back({{keys.Group.c_str(), keys.Object.c_str(), keys.Part.c_str(), keys.Value.c_str()}});
    size_t i = 0, sum = 0;
    for (auto _ : state) {
        sum += Read(tree, paths[i].Steps);
        if (++i == paths.size()) i = 0;
    }
    if (sum != static_cast<size_t>(state.iterations())) state.SkipWithError("a value is missing");
}

static void JuceReadTextPath(benchmark::State& state) {
    const juce::ValueTree tree = MakeJuceTree();
    size_t i = 0, sum = 0;
    for (auto _ : state) {
        const Keys& keys = READ[i];  // the path is split into its parts already, so nothing is parsed
        // Makes four identifiers from text on each read, and each must be looked up in the pool.
        // That is the cost of a path that isn't prepared.
        sum += Read(tree, {keys.Group.c_str(), keys.Object.c_str(), keys.Part.c_str(), keys.Value.c_str()});
        if (++i == READ.size()) i = 0;
    }
    if (sum != static_cast<size_t>(state.iterations())) state.SkipWithError("a value is missing");
}

// JUCE attaches a listener to one `ValueTree` object and not to the data it shares, so the watcher
// needs its own `Tree` for as long as it listens.
struct JuceWatcher : juce::ValueTree::Listener {
    explicit JuceWatcher(const juce::ValueTree& tree) : Tree(tree) { Tree.addListener(this); }

    void valueTreePropertyChanged(juce::ValueTree&, const juce::Identifier&) override { ++Told; }

    juce::ValueTree Tree;
    int64_t Told = 0;
};

static void JuceWriteWithListeners(benchmark::State& state) {
    const juce::ValueTree tree = MakeJuceTree();
    juce::ValueTree part = tree.getChildWithName("group_7").getChildWithName("object_5").getChildWithName("part_3");
    const juce::Identifier name("value_0");
    // The watchers are constructed in place. A copy would have another address than the one
    // registered in the constructor.
    JuceWatcher watchers[] = {JuceWatcher(part), JuceWatcher(part)};
    int value = 1;
    // The write goes through `part`, yet reaches the watchers, since their trees refer to the same
    // data.
    for (auto _ : state) part.setProperty(name, ++value, nullptr);
    if (watchers[1].Told != state.iterations()) state.SkipWithError("a write was not told");
}

BENCHMARK(JuceReadTextPath);
BENCHMARK(JuceReadKeptPath);
BENCHMARK(JuceWriteWithListeners);
GOAL_RATIO("read a four-part path among 16,000 values", "TreeReadTextPath", "JuceReadTextPath", 3);
GOAL_RATIO("the same with a prepared path", "TreeReadKeptPath", "JuceReadKeptPath", 1 / 0.7);
GOAL_RATIO("write a value that two listen to", "TreeWriteWithListeners", "JuceWriteWithListeners", 1 / 0.5);
#endif

}  // namespace qd
