// Compares how fast the game's definitions are read from a binary pack and from JSON. Also measures how long it takes
// to read one value of a definition.
#include "Benchmarks/Support/Goals.h"
#include "Platform/Base/Json.h"
#include "Tests/Game/Data/RandomStore.h"
#include <malloc.h>

namespace qd {

static constexpr int OBJECTS = 50'000, VALUES = 20;

// 50,000 objects of one class with 20 random plain values each, as a pack and as JSON.
struct Sample {
    explicit Sample(std::string_view kind) {
        const auto store = New<GameState>();
        store->Reset();
        Random random(1);
        const Schema& schema = Schema::Get(kind);
        Json objects = Json::object();
        for (int i = 0; i < OBJECTS; ++i) {
            const std::string name = "object" + ToText(i);
            const Ref<ObjectContext> object = Context::Root().Get<ObjectContext>("objects." + name, schema);
            Json& json = objects[name] = Json::object();
            for (int value = 0; value < VALUES; ++value) {
                const int slot = random.Range(0, schema.Begin(Schema::Kind::NODE));
                const std::string key(schema.KeyAt(slot));
                const ContextValue written = RandomValue(
                    random, schema.KindOf(slot), "text" + ToText(random.Range(0, 100'000)));
                object->SetItem(key, written);
                float number = 0;
                if (written.IsText()) json[key] = written.Text();
                else if (written.GetKind() == ContextValue::Kind::FLOAT && written.Read(number)) json[key] = number;
                else if (written.Read(number)) json[key] = static_cast<int64_t>(number);
            }
        }
        Pack = WritePack(*store);
        Text = WriteJson(objects);
        store->Reset();
    }

    std::string Pack, Text;
};

static const Sample& Components() {
    static const Sample sample("ComponentObjectContext");
    return sample;
}

static const Sample& Research() {
    static const Sample sample("TechObjectContext");
    return sample;
}

static double MegabytesInUse() { return static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd) / 1e6; }

template <const Sample& SAMPLE()> static void PackRead(benchmark::State& state) {
    const Sample& sample = SAMPLE();
    const auto store = New<GameState>();
    const double before = MegabytesInUse();
    for (auto _ : state) {
        if (!store->ReadPack(sample.Pack, Schema::HashOfAll())) return state.SkipWithError("not read");
        state.PauseTiming();
        state.counters["MB"] = MegabytesInUse() - before;
        store->Reset();
        state.ResumeTiming();
    }
}

template <const Sample& SAMPLE()> static void JsonRead(benchmark::State& state) {
    const Sample& sample = SAMPLE();
    const double before = MegabytesInUse();
    for (auto _ : state) {
        auto json = nlohmann::json::parse(sample.Text);
        state.PauseTiming();
        state.counters["MB"] = MegabytesInUse() - before;
        json = {};
        state.ResumeTiming();
    }
}

static void PackReadComponents(benchmark::State& state) { PackRead<Components>(state); }

static void JsonReadComponents(benchmark::State& state) { JsonRead<Components>(state); }

static void PackReadResearch(benchmark::State& state) { PackRead<Research>(state); }

static void JsonReadResearch(benchmark::State& state) { JsonRead<Research>(state); }

BENCHMARK(PackReadComponents)->Unit(benchmark::kMillisecond);
BENCHMARK(JsonReadComponents)->Unit(benchmark::kMillisecond);
BENCHMARK(PackReadResearch)->Unit(benchmark::kMillisecond);
BENCHMARK(JsonReadResearch)->Unit(benchmark::kMillisecond);
GOAL_RATIO("50,000 components with 20 values", "PackReadComponents", "JsonReadComponents", 5);
GOAL_RATIO("50,000 research items with 20 values", "PackReadResearch", "JsonReadResearch", 5);

static void DefinitionReadValue(benchmark::State& state) {
    const auto object = New<ObjectContext>("HullObjectContext");
    const Schema& schema = object->GetSchema();
    std::vector<ContextPath> paths;
    Random random(1);
    for (int i = 0; i < 64; ++i) {
        const int slot = random.Range(schema.Begin(Schema::Kind::INT), schema.Begin(Schema::Kind::NODE));
        paths.emplace_back(schema.KeyAt(slot));
        object->SetItem(paths.back(), RandomValue(random, schema.KindOf(slot), ""));
    }
    size_t i = 0;
    float sum = 0;
    for (auto _ : state) {
        sum += object->GetValueOrElse(paths[i], 0.0f);
        if (++i == paths.size()) i = 0;
    }
    benchmark::DoNotOptimize(sum);
}

BENCHMARK(DefinitionReadValue);
GOAL_TIME("read a value of a definition", "DefinitionReadValue", 20ns);

}  // namespace qd
