/*
 * Builds replay files byte by byte and checks how BattleRecording reads them and how
 * BattleReplayStream downloads them. A file is a Header, in version 1 a table of key frames, and
 * then states from StatesAt, either plain or packed into a Block. The first test passes such files
 * directly to Read. The second serves one over HTTPS, where Update has to be called until the
 * Viewer gets its answer.
 */
#include "Game/Comms/Combat/BattleReplayStream.h"
#include "Lib/Core/Config.h"
#include "Platform/Http/Transfer.h"
#include "QDProto/BattleState.h"
#include "QDProto/Codec.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/HttpsServer.h"
#include <gtest/gtest.h>
#include <zlib.h>

namespace qd {
namespace {

// Copies the bytes as they lie in memory: on a little-endian machine, 2 becomes 02 00 00 00.
std::string Number(uint32_t value) { return {reinterpret_cast<const char*>(&value), sizeof value}; }

// Makes 24 bytes: five numbers of 4 bytes, one byte for the compression and three zeros. The
// compression is a raw byte with the value 0 or 1, not a digit.
std::string Header(uint32_t version, uint32_t keyFrames, char compression) {
    return Number(version) + Number(60'000) + Number(600) + Number(keyFrames) + Number(1000) + compression
        + std::string(3, '\0');
}

std::string StatesAt(std::initializer_list<uint32_t> times) {
    std::string run;
    for (uint32_t time : times) {
        comms::BattleState state;
        state.time = time;
        // True while nothing has been written yet, so the first state of a run is the full one.
        state.isfullstate = run.empty();
        EXPECT_TRUE(EncodeDelimited(state, run));
    }
    return run;
}

// Puts the packed length before the zlib data. compressBound gives the largest possible size;
// compress then sets the real one, and the rest is cut off.
std::string Block(std::string_view run) {
    std::string packed(compressBound(run.size()), '\0');
    uLongf size = packed.size();
    EXPECT_EQ(compress(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(run.data()),
                  run.size()),
        Z_OK);
    return Number(static_cast<uint32_t>(size)) + packed.substr(0, size);
}

struct Viewer : ZelObject {
    // Appends, so a second call would show up as "loaded loaded ".
    void OnLoaded(bool isLoaded) { Answers += isLoaded ? "loaded " : "failed "; }

    std::string Answers;
};

}  // namespace

TEST(BattleReplayStream, ReadsRecordingsAndRefusesBrokenOnes) {
    // An entry of the table has 8 bytes. In version 2 the states follow the header directly, yet
    // the file must still be long enough for the table: 3 entries need 24 bytes, so 6 are refused.
    // With 0x20000001 entries the size is 0x100000008, which would shrink to 8 in 32 bits and seem
    // to fit.
    const std::string keyFrame = Number(0) + Number(0), states = StatesAt({10, 20, 30});

    const struct {
        std::string_view Name;
        std::string File;
        std::string_view Problem, Times;
    } ROWS[] = {
        // clang-format off
        {"plain", Header(2, 1, 0) + states + states, "", "10 20 30 10 20 30 "},
        {"with a table", Header(1, 2, 0) + keyFrame + keyFrame + states, "", "10 20 30 "},
        {"two blocks", Header(1, 1, 1) + keyFrame + Block(states) + Block(StatesAt({40})), "", "10 20 30 40 "},
        {"the last state is cut", Header(2, 1, 0) + states + states.substr(0, states.size() - 1), "", "10 20 30 10 20 "},
        {"shorter than its header", Header(1, 1, 0).substr(1), "Header size too small.", ""},
        {"no key frames", Header(1, 0, 0) + states, "no key frames", ""},
        {"an incomplete table, though none of it is read", Header(2, 3, 0) + "123456", "Keyframe descr size too small", ""},
        {"a table whose size doesn't fit into 32 bits", Header(1, 0x2000'0001, 0) + keyFrame + states, "Keyframe descr size too small", ""},
        {"nothing but a header and a table", Header(1, 1, 0) + keyFrame, "no beginning", ""},
        {"a battle without its beginning", Header(2, 1, 0) + states.substr(states.size() / 3), "no beginning", ""},
        {"a block longer than the file", Header(1, 1, 1) + keyFrame + Block(states) + Number(0x7FFF'FFFF) + "x", "a block's length is wrong", ""},
        {"a block that isn't packed", Header(1, 1, 1) + keyFrame + Number(3) + "abc", "can't be unpacked", ""},
        {"a state without a length", Header(2, 1, 0) + states + std::string(9, '\xFF'), "length", ""},
        {"a state that can't be read", Header(2, 1, 0) + states + "\x03" "abc" + states, "Failed to read data", ""},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        BattleRecording recording;
        const std::string problem = recording.Read(row.File);
        EXPECT_EQ(problem.empty(), row.Problem.empty()) << row.Name << ": " << problem;
        // An empty Problem is found in any text, so it's the check before this one that demands
        // success for good files.
        EXPECT_NE(problem.find(row.Problem), problem.npos) << row.Name << ": " << problem;
        std::string times;
        comms::BattleState state;
        // A refused recording must have no states left, which gives an empty text. A cut last
        // state is no error; it's just missing.
        for (int i = 0; i < recording.Count() && Decode(recording.At(i), state); ++i)
            times += std::to_string(state.time) + " ";
        EXPECT_EQ(times, row.Times) << row.Name;
    }
}

TEST(BattleReplayStream, DownloadsRecordingsAndCallsBackOnce) {
    const std::string file = Header(2, 1, 0) + StatesAt({10, 20, 30});
    HttpsServer good(file);
    // The name "/100:12 a?b" as it has to look in the request: colon, space and question mark are
    // escaped, the slash isn't.
    good.Serve("/100%3A12%20a%3Fb", file);
    HttpTransfer::SetRootCertificates(TlsServer::RootCertificate());
    // Names that begin with a slash are looked up at the server's root, others in the bucket's
    // folder, as "b.rep" shows below.
    Config::Inst().AWS_ROOT_URL = "localhost:" + std::to_string(good.Port());
    Config::Inst().AWS_TARGET_BUCKET = "/replays";

    CapturedLog log;

    const struct {
        std::string_view File, Answers;
        int States;
    } ROWS[] = {
        {"/body", "loaded ", 3},
        {"/status/404", "failed ", 0},
        {"../body", "failed ", 0},      // a name from another player could try to reach another folder
        {"/100:12 a?b", "loaded ", 3},  // servers can use any characters in names
        {"", "failed ", 0},
    };

    auto stream = New<BattleReplayStream>();
    for (const auto& row : ROWS) {
        auto viewer = New<Viewer>();
        stream->LoadReplay(row.File, 0, CallWith<bool>::Make<&Viewer::OnLoaded>(viewer.Get()));
        RunFramesUntil([&] { return stream->Update(0), !viewer->Answers.empty(); });
        // One more update after the answer, so that a repeated callback would be noticed.
        stream->Update(0);
        EXPECT_EQ(viewer->Answers, row.Answers) << row.File << log.Lines();
        ASSERT_EQ(stream->NumQueuedStates(), row.States) << row.File;
        if (row.States) {
            // Taken before the first state is read and kept meanwhile, to show that the two don't
            // share one object.
            const auto second = stream->GetBattleState(1);
            EXPECT_EQ(stream->GetBattleState(0)->time, 10u);
            EXPECT_EQ(second->time, 20u) << "reading the first state must not change the second one";
            EXPECT_EQ(stream->CalculateQueuedTime(0), 60u);
        }
    }
    stream->LoadReplay("b.rep", 0, nullptr);
    // The fourth request proves that "../body" and the empty name never reached the server: the
    // others are "/body", "/status/404", "/100:12 a?b" and this one. It also shows that a load
    // without a callback works.
    RunFramesUntil([&] { return good.Requests().size() == 4; });
    EXPECT_TRUE(good.Requests().back().starts_with("GET /replays/b.rep ")) << good.Requests().back();
    // The certificates are set for the whole process, so they must not stay for other tests.
    HttpTransfer::SetRootCertificates({});
}

}  // namespace qd
