/*
 * Downloads a recorded battle, checks and indexes it on a worker thread, and hands its states to
 * the battle view by index. `LoadReplay` starts the request; `Update` moves the body into a
 * `Decoding` that is shared with the worker, and on a later pass takes the finished recording and
 * reports through `Finish`. The recording keeps the unpacked bytes with the place and length of
 * each state, so `GetBattleState` decodes a state when it is asked for. The main thread touches
 * the shared contents only before the worker starts and after `IsDone` is set.
 */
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
static constexpr size_t MAX_STATES = 200'000;  // enough for some hours of battle
static constexpr size_t KEY_FRAME_DESC_SIZE = 8;

// ---- The file ----

std::string BattleRecording::Read(std::string file) {
    std::string problem = ReadFile(std::move(file));
    if (problem.empty() && !mHasBeginning) problem = "it has no beginning";
    if (!problem.empty()) *this = {};
    return problem;
}

// Reads the 24-byte header (4 + 8 + 4 + 4 + 1 + 3), then indexes the states. On failure it may
// leave states behind, which `Read` clears.
std::string BattleRecording::ReadFile(std::string file) {
    ByteReader reader(file);
    const auto version = reader.Read<uint32_t>();
    reader.Skip(8);  // duration and number of frames
    const auto keyFrames = reader.Read<uint32_t>();
    reader.Skip(4);  // the interval of key frames
    const auto compression = reader.Read<uint8_t>();
    reader.Skip(3);
    if (reader.HasFailed()) return "Header size too small.";
    // The product is computed in 64 bits: 0x20000000 key frames of 8 bytes would wrap to 0 in 32
    // bits and pass the check.
    if (reader.Left() < uint64_t{keyFrames} * KEY_FRAME_DESC_SIZE) return "Keyframe descr size too small";
    if (keyFrames == 0) return "it has no key frames";
    // The table of key frames is meant for finding one state in the file, but here all states are read.
    if (version == 1) reader.Skip(uint64_t{keyFrames} * KEY_FRAME_DESC_SIZE);

    if (compression != 1) {
        const size_t begin = reader.Place();
        mBytes = std::move(file);
        return FindStates(begin);
    }
    std::string inflated;
    while (reader.Left() > 0) {
        const std::string_view block = reader.Take(reader.Read<uint32_t>());
        if (reader.HasFailed()) return "readData: Failed to read data: a block's length is wrong";
        // The limit is what earlier blocks have left over, so it holds for the whole recording and
        // not per block.
        if (!Inflate(block, REPLAY_LIMITS.Inflated - mBytes.size(), inflated))
            return "readData: Failed to read data: a block can't be unpacked";
        const size_t begin = mBytes.size();
        mBytes += inflated;
        // Each block is searched from its own start, so a state can't continue from one block into
        // the next.
        if (std::string problem = FindStates(begin); !problem.empty()) return problem;
    }
    return {};
}

// Finds the states in the file. They are messages one after the other, each preceded by its length. If the last one is
// incomplete, it is ignored.
std::string BattleRecording::FindStates(size_t from) {
    std::string_view rest = std::string_view(mBytes).substr(from), frame;
    comms::BattleState state;
    for (;;) {
        const FrameResult result = TakeFrame(rest, REPLAY_LIMITS.Inflated, frame);
        if (result == FrameResult::INCOMPLETE) return {};
        std::string problem = "a state's length is none";
        if (result != FrameResult::MESSAGE || !Decode(frame, state, &problem))
            return "readData: Failed to read data: " + problem;
        if (mStates.size() == MAX_STATES) return "readData: Failed to read data: it has too many states";
        // Offsets are kept because `mBytes` may move when the next block is appended. With `from`
        // 100, a one-byte length and a 20-byte state, this stores place 101 and length 20.
        mStates.push_back({static_cast<size_t>(frame.data() - mBytes.data()), frame.size()});
        mTotalTime += state.time;
        mHasBeginning |= state.isfullstate;
    }
}

// ---- The download ----

struct BattleReplayStream::Decoding {
    std::string File, Problem;
    BattleRecording Loaded;
    std::atomic<bool> IsDone = false;
};

// Appends the name of a replay to the address. Returns false if the name, which may come from another player, leads out
// of the replays' folder.
static bool AppendReplayName(std::string& address, std::string_view name) {
    // Slashes stay as they are, so a name can point into a subfolder; other characters go through
    // the encoder one at a time. Two dots in a row are refused even inside a word such as "a..b".
    if (name.empty() || name.find("..") != name.npos) return false;
    for (const char c : name)
        if (c == '/') address += c;
        else AppendPercentEncoded(address, {&c, 1});
    return true;
}

void BattleReplayStream::LoadReplay(
    std::string_view filename, float, Ref<CallWith<bool>> onCompleted, Transfer transfer) {
    // Starting again abandons an earlier load, whose callback is dropped without a call. Resetting
    // `mLastIndex` keeps `GetBattleState` from returning a state of the previous replay.
    mRecording = {};
    mLastIndex = -1;
    mRequest = nullptr;
    mDecoding = nullptr;
    mOnCompleted = std::move(onCompleted);
    mReplayName = filename;

    const Config& config = Config::Inst();
    std::string address = (transfer == Transfer::SECURE ? "https://" : "http://") + config.AWS_ROOT_URL;
    if (!filename.starts_with('/')) address += config.AWS_TARGET_BUCKET + '/';
    // A refused name still starts a request, with an empty address, so the callback isn't run
    // inside this call.
    if (!AppendReplayName(address, filename)) address.clear();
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
                decoding->Problem = decoding->Loaded.Read(std::move(decoding->File));
            } catch (const std::exception& error) {  // for example because the file needs more memory than there is
                decoding->Problem = error.what();
            }
            // Set last, and after a failure too: `Update` reads the other fields once it sees
            // this, and would otherwise wait forever.
            decoding->IsDone = true;
        });
    }
    if (mDecoding && mDecoding->IsDone) {
        const auto decoding = std::exchange(mDecoding, nullptr);
        mRecording = std::move(decoding->Loaded);
        Finish(decoding->Problem);
    }
}

void BattleReplayStream::Finish(std::string_view problem) {
    if (problem.empty()) replayLog.Info("Loaded ", mRecording.Count(), " battle states");
    else {
        replayLog.Error(problem, ". Replay: ", mReplayName);
        replayLog.Remote("CRITICAL.BattleReplayStream", problem);
    }
    // The member is emptied first, so a callback that calls `LoadReplay` can set a new one without
    // losing it.
    if (const auto onCompleted = std::exchange(mOnCompleted, nullptr)) onCompleted->Process(problem.empty());
}

// A running worker isn't stopped; it keeps its own share of `Decoding`, and its result is dropped.
void BattleReplayStream::Dispose() {
    mRequest = nullptr;
    mDecoding = nullptr;
    mOnCompleted = nullptr;
    Disposable::Dispose();
}

// ---- For the battle view ----

Ref<comms::BattleState> BattleReplayStream::GetBattleState(int index) {
    if (index == mLastIndex) return mLastState;
    mLastState = mPool.Take();
    if (!Decode(mRecording.At(index), *mLastState))
        DebugUtils::Break("A state that could be read before can't be read now: ", index);
    mLastIndex = index;
    return mLastState;
}

Ref<comms::BattleState> BattleReplayStream::NextBattleState() {
    DebugUtils::Assert(false, "Next Battle State should not be called in replay mode");
    return nullptr;
}

int64_t BattleReplayStream::LastMessageTimestamp() const { return OSTime::GetUTCTimeMilli(); }

}  // namespace qd
