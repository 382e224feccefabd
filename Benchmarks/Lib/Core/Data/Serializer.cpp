// Reads 20,000 binary records, once with the client's reader, which checks everything, and once with a loop that trusts
// every byte. Both write into objects that exist already.
#include "Lib/Core/Data/Serializer.h"
#include "Benchmarks/Support/Goals.h"

namespace qd {

struct HullRecord {
    void Serialize(Serializer& serializer) {
        serializer.SerializeFields(Id, Level, Rarity, Tier, Order, Slots, Crew, Places, Health, Mass, MaxMass, Speed,
            Acceleration, TurnSpeed, MapSpeed, Cargo, Radius, ShieldRadius, Range, X, Y, Scale, IsUsed, Cost);
        serializer.SerializeString(Name);
    }

    int32_t Id = 7, Level = 3, Rarity = 0, Tier = 1, Order = 10, Slots = 4, Crew = 20, Places = 2;
    float Health = 1200, Mass = 1000, MaxMass = 2000, Speed = 90, Acceleration = 20, TurnSpeed = 45, MapSpeed = 60,
          Cargo = 500;
    float Radius = 40, ShieldRadius = 50, Range = 600, X = 1, Y = 2, Scale = 1;
    bool IsUsed = true;
    int64_t Cost = 800;
    std::string Name = "HUL_REB_CRU";
};

constexpr size_t RECORDS = 20'000;

static const std::string BYTES = [] {
    Writer writer;
    for (size_t i = 0; i < RECORDS; ++i) HullRecord().Serialize(writer);
    return writer.Bytes();
}();

static void ReadRecords(benchmark::State& state) {
    std::vector<HullRecord> records(RECORDS);
    for (auto _ : state) {
        Reader reader(BYTES);
        for (HullRecord& record : records) record.Serialize(reader);
        if (reader.HasFailed() || reader.BytesLeft()) state.SkipWithError("it fails");
        benchmark::ClobberMemory();
    }
}

BENCHMARK(ReadRecords)->Unit(benchmark::kMicrosecond);

// Not inlined, so that the comparison is fair: the client's reader also calls a function for each record.
[[gnu::noinline]] static const char* CopyRecord(HullRecord& record, const char* at) {
    const auto copy = [&](auto&... fields) { ((std::memcpy(&fields, at, sizeof fields), at += sizeof fields), ...); };
    copy(record.Id, record.Level, record.Rarity, record.Tier, record.Order, record.Slots, record.Crew, record.Places,
        record.Health, record.Mass, record.MaxMass, record.Speed, record.Acceleration, record.TurnSpeed,
        record.MapSpeed, record.Cargo, record.Radius, record.ShieldRadius, record.Range, record.X, record.Y,
        record.Scale, record.IsUsed, record.Cost);
    ++at;  // skips the byte that says whether the record has a name
    const auto length = static_cast<size_t>(*at++);
    record.Name.assign(at, length);
    return at + length;
}

static void CopyRecords(benchmark::State& state) {
    std::vector<HullRecord> records(RECORDS);
    for (auto _ : state) {
        const char* at = BYTES.data();
        for (HullRecord& record : records) at = CopyRecord(record, at);
        benchmark::ClobberMemory();
    }
}

BENCHMARK(CopyRecords)->Unit(benchmark::kMicrosecond);
GOAL_RATIO("read 20,000 records, beside an unchecked copy loop", "ReadRecords", "CopyRecords", 1 / 1.3);

}  // namespace qd
