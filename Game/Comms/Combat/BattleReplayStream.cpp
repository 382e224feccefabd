#include "Game/Comms/Combat/BattleReplayStream.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Utils/OSTime.h"
#include "Platform/Base/ByteReader.h"
#include "Platform/Base/Workers.h"
#include "Platform/Http/Address.h"
#include "Platform/Http/Transfer.h"
#include "QDProto/BattleStatePool.h"
#include "QDProto/Codec.h"

namespace qd {

static constexpr Logger replayLog = Log::GetLoggerForClass<BattleReplayStream>();
static constexpr size_t MAX_STATES = 200'000;           // some hours of battle
static constexpr size_t HEADER_SIZE = 24, KEY_FRAME_DESC_SIZE = 8;

// ---- The file ----

// Messages one after the other, each with its length in front. One that isn't whole at the end is left out.
static std::string ReadStates(std::string_view run, BattleStatePool& pool, BattleReplayStream::States& states) {
    std::string_view frame;
    for (;;) {
        const FrameResult result = TakeFrame(run, REPLAY_LIMITS.Inflated, frame);
        if (result == FrameResult::INCOMPLETE) return {};
        if (result != FrameResult::MESSAGE) return "a state's length is none";
        if (states.size() == MAX_STATES) return "it has too many states";
        const auto& state = states.emplace_back(pool.Take());
        if (std::string problem; !Decode(frame, *state, &problem)) return problem;
    }
}

std::string BattleReplayStream::Read(std::string_view file, States& states) {
    const auto fail = [&](std::string problem) { return states.clear(), problem; };
    const auto failData = [&](std::string_view problem) { return fail("readData: Failed to read data: " + std::string(problem)); };
    ByteReader reader(file);
    const auto version = reader.Read<uint32_t>();
    reader.Skip(8);                                     // duration and number of frames
    const auto keyFrames = reader.Read<uint32_t>();
    reader.Skip(4);                                     // their interval
    const auto compression = reader.Read<uint8_t>();
    reader.Skip(3);
    if (reader.HasFailed()) return fail("Header size too small.");
    if (reader.Left() < uint64_t{keyFrames} * KEY_FRAME_DESC_SIZE) return fail("Keyframe descr size too small");
    if (keyFrames == 0) return fail("it has no key frames");
    if (version == 1) reader.Skip(uint64_t{keyFrames} * KEY_FRAME_DESC_SIZE);       // nobody jumps

    BattleStatePool pool;
    if (compression != 1) {
        const std::string problem = ReadStates(reader.Take(reader.Left()), pool, states);
        return problem.empty() ? problem : failData(problem);
    }
    std::string inflated;
    for (size_t left = REPLAY_LIMITS.Inflated; reader.Left() > 0; left -= inflated.size()) {
        const std::string_view block = reader.Take(reader.Read<uint32_t>());
        if (reader.HasFailed()) return failData("a block's length is wrong");
        if (!Inflate(block, left, inflated)) return failData("a block can't be unpacked");
        if (const std::string problem = ReadStates(inflated, pool, states); !problem.empty()) return failData(problem);
    }
    return {};
}

// ---- The download ----

struct BattleReplayStream::Decoding {
    std::string File, Problem;
    States Loaded;
    std::atomic<bool> IsDone = false;
};

// Names come from chat lines and links of other players.
static bool IsReplayName(std::string_view name) {
    return !name.empty() && name.find("..") == name.npos
        && std::ranges::all_of(name, [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || std::string_view("._-/").find(c) != std::string_view::npos; });
}

void BattleReplayStream::LoadReplay(std::string_view filename, float, Ref<CallWith<bool>> onCompleted, Transfer transfer) {
    mStates.clear();
    mRequest = nullptr;
    mDecoding = nullptr;
    mOnCompleted = std::move(onCompleted);
    mReplayName = filename;

    const Config& config = Config::Inst();
    std::string address = (transfer == Transfer::SECURE ? "https://" : "http://") + config.AWS_ROOT_URL;
    if (!filename.starts_with('/')) address += config.AWS_TARGET_BUCKET + '/';
    if (IsReplayName(filename)) address += filename;
    else address.clear();                               // the request then fails
    mRequest = HttpTransfer::Start({.Address = address, .MaxBytes = REPLAY_LIMITS.Frame});
}

void BattleReplayStream::Update(float) {
    if (mRequest && mRequest->IsDone()) {
        const Ref<HttpTransfer> request = std::exchange(mRequest, nullptr);
        replayLog.Info("Replay request completed. Received ", request->BytesReceived(), " bytes");
        if (!request->Error().empty())
            return Finish("HTTP error: Battle replay request failed. Error: " + request->Error());
        mDecoding = std::make_shared<Decoding>();
        mDecoding->File = request->TakeBody();
        Workers::Run([decoding = mDecoding] {
            try {
                decoding->Problem = Read(decoding->File, decoding->Loaded);
            } catch (const std::exception& error) {         // out of memory
                decoding->Problem = error.what();
            }
            decoding->IsDone = true;
        });
    }
    if (mDecoding && mDecoding->IsDone) {
        const auto decoding = std::exchange(mDecoding, nullptr);
        mStates = std::move(decoding->Loaded);
        Finish(decoding->Problem);
    }
}

void BattleReplayStream::Finish(std::string_view problem) {
    if (problem.empty()) replayLog.Info("Loaded ", mStates.size(), " battle states");
    else {
        replayLog.Error(problem, ". Replay: ", mReplayName);
        replayLog.Remote("CRITICAL.BattleReplayStream", problem);
    }
    if (const auto onCompleted = std::exchange(mOnCompleted, nullptr)) onCompleted->Process(problem.empty());
}

void BattleReplayStream::Dispose() {
    mRequest = nullptr;
    mDecoding = nullptr;
    mOnCompleted = nullptr;
    Disposable::Dispose();
}

// ---- For who shows it ----

Ref<comms::BattleState> BattleReplayStream::NextBattleState() {
    DebugUtils::Assert(false, "Next Battle State should not be called in replay mode");
    return nullptr;
}

uint32_t BattleReplayStream::CalculateQueuedTime(uint32_t) const {
    uint32_t sum = 0;
    for (const auto& state : mStates) sum += state->time;
    return sum;
}

int64_t BattleReplayStream::LastMessageTimestamp() const { return OSTime::GetUTCTimeMilli(); }

}  // namespace qd
