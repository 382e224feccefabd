/*
 * Tests the ways in which work is put off, passed on or ended: callbacks that wait for several
 * stages, calls that don't keep their target alive, calls posted to the main thread, and the
 * disposal of subsystems. Small helper objects record what reached them, and the captured log
 * shows what was reported. Where a test drops a reference, it calls EndFrame before it looks at
 * the consequences.
 */
#include "Lib/Core/Process/MultiStageCallback.h"
#include "Lib/Core/Process/SubsystemList.h"
#include "Lib/Core/Process/ThreadManager.h"
#include "Lib/Core/Process/WeakCall.h"
#include "Platform/Base/TypeInfo.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>
#include <thread>

namespace qd {

using Stage = Ref<MultiStageCallback>;

struct Loader : Disposable {
    void OnLoaded() {
        // The count goes up before OnCall runs, so a call that throws is counted as well.
        ++Loaded;
        if (OnCall) OnCall();
    }

    int Loaded = 0;
    std::function<void()> OnCall;
};

TEST(MultiStageCallback, RunsItsCallOnceWhenTheLastStageEnds) {
    // Root and Child refer to the test's own variables, so a row that clears one of them changes
    // what the test sees afterwards.
    struct Barrier {
        Stage& Root;
        Stage& Child;
        Loader& Target;
    };

    // The root is a stage like its children, so ending the child alone calls nothing. The stage
    // that ends last decides: if it ends without calling, the call is dropped, while the same in
    // an earlier stage has no effect. A disposed target or a raised reload count also cancels the
    // call.
    const struct {
        const char* Name;
        std::function<void(Barrier)> Act;
        int Loaded;
    } ROWS[] = {
        // clang-format off
        {"children before the root", [](Barrier b) { b.Child->Dispose(); EXPECT_EQ(b.Target.Loaded, 0); b.Root->Dispose(); }, 1},
        {"one stage twice", [](Barrier b) { b.Child->Dispose(); b.Child->Dispose(); }, 0},
        {"last one without calling", [](Barrier b) { b.Child->Dispose(); b.Root->DisposeWithoutCalling(); }, 0},
        {"first one without calling", [](Barrier b) { b.Child->DisposeWithoutCalling(); b.Root->Dispose(); }, 1},
        {"target disposed", [](Barrier b) { b.Target.Dispose(); b.Child->Dispose(); b.Root->Dispose(); }, 0},
        {"session lost meanwhile", [](Barrier b) { MultiStageCallback::IncrementReloadCount(); b.Child->Dispose(); b.Root->Dispose(); }, 0},
        // clang-format on
        {"the call ends the same stage",
            [](Barrier b) {
                // The call ends the root while the root's own Dispose is still running. It must
                // not lead to a second call.
                b.Target.OnCall = [&root = b.Root] { SafeDispose(root); };
                b.Child->Dispose();
                b.Root->Dispose();
            },
            1},
        {"the call throws",
            [](Barrier b) {
                b.Target.OnCall = [] { throw std::runtime_error("no"); };
                b.Child->Dispose();
                // The exception of the call reaches whoever ended the last stage.
                EXPECT_THROW(b.Root->Dispose(), std::runtime_error);
                // The call has been used up although it failed, so this doesn't repeat it.
                b.Root->Dispose();
            },
            1},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        auto target = New<Loader>();
        Stage root = MultiStageCallback::Create("Main", Call::Make<&Loader::OnLoaded>(target.Get()));
        Stage child = root->CreateChildCall("child");
        row.Act({root, child, *target});
        EXPECT_EQ(target->Loaded, row.Loaded);
        // Some rows leave the root open. It is ended here because the list of pending calls is
        // shared, and the check that follows expects it to be empty for the next row.
        if (root) root->DisposeWithoutCalling();
        EXPECT_EQ(MultiStageCallback::GetDebugInfo().size(), 0u);
        EndFrame();
    }
}

TEST(MultiStageCallback, LogsUnfinishedStages) {
    CapturedLog captured;
    auto target = New<Loader>();
    Stage game = MultiStageCallback::Create("MainGameInit", Call::Make<&Loader::OnLoaded>(target.Get()));
    Stage lost = game->CreateChildCall("atlas");
    Stage fx = MultiStageCallback::Create("FxSystem", nullptr);
    // Only the messages from here on are compared.
    captured.Clear();
    // Dropping a stage isn't the same as ending it: a warning is logged, and the stage stays on
    // the list as pending, so the root call is never made.
    lost = nullptr;
    EndFrame();
    // This ends the root's own stage, which is why only atlas is listed under MainGameInit, while
    // FxSystem still lists its root.
    game->Dispose();
    MultiStageCallback::LogDebugInfo();
    const std::string start = "[INFO] [MultiStageCallback] ";
    EXPECT_EQ(captured.Lines(),
        "[WARN] [MultiStageCallback] Stage was dropped without being ended: atlas, root call: MainGameInit\n" + start
            + "Root calls pending: 2\n" + start + "Root call [MainGameInit] Children(1):\n" + start + "\tatlas\n"
            + start + "Root call [FxSystem] Children(1):\n" + start + "\troot\n");
    EXPECT_EQ(target->Loaded, 0);
    fx->Dispose();
}

class Told : public Disposable {
    // The description makes Tell available by name, which is how a weak call finds it.
    DESCRIBED(Told, Disposable)
    METHOD(Tell);
    DESCRIBED_END
public:
    void Tell(const std::string& text, int count) { Heard += text + ToText(count); }

    std::string Heard;
};
DESCRIBE(Told)

TEST(WeakCall, RunsOnceAndDoesNotKeepItsTargetAlive) {
    CapturedLog captured;
    auto told = New<Told>();
    // The argument given to Process comes first and the stored ones follow, so "a" and 1 become
    // "a1".
    auto call = WeakCallWith<std::string>::Make(told.Get(), "Tell", {1});
    call->Process("a");
    call->Process("b");
    EXPECT_EQ(told->Heard, "a1");
    // Once it has run, the call counts its target as gone, even though told still exists.
    EXPECT_TRUE(call->IsCallbackTargetDisposed());

    auto late = WeakCallWith<std::string>::Make(told.Get(), "Tell", {1});
    EXPECT_FALSE(late->IsCallbackTargetDisposed());
    // This was the last reference, as the call holds none that counts. Processing it afterwards
    // does nothing and reports nothing.
    told = nullptr;
    EndFrame();
    EXPECT_TRUE(late->IsCallbackTargetDisposed());
    late->Process("c");
    EXPECT_EQ(captured.Reports(), "");
}

TEST(WeakCall, ReportsUnknownFunctionsAndWrongArguments) {
    CapturedLog captured;
    auto told = New<Told>();
    // Bad calls are reported rather than thrown, and can still be processed. The third one finds
    // the function but brings no arguments for its two parameters.
    WeakCall::Make(nullptr, "Tell")->Process();
    WeakCall::Make(told.Get(), "Say")->Process();
    WeakCall::Make(told.Get(), "Tell")->Process();
    EXPECT_EQ(captured.Reports(),
        "CRITICAL.WeakCallUtil.Validate: Unable to create weak call for null target\n"
        "CRITICAL.WeakCallUtil.Validate: Unable to find function 'Say' in target Told\n"
        "CRITICAL.WeakCallUtil.ProcessInternal: Arguments cannot be assigned to the parameters of function 'Tell' on type 'Told'\n");
}

TEST(ThreadManager, RunsPostedCallsOnceAndInOrder) {
    CapturedLog captured;
    ThreadManager::Init();
    std::string done;
    // A call posted by a running call waits for the next RunPosted. So c comes after b, and a call
    // that keeps posting itself can't hold up a frame.
    MainThread::Post([&] {
        done += 'a';
        MainThread::Post([&] { done += 'c'; });
    });
    // The exception becomes a report, and the calls behind it still run.
    MainThread::Post([] { throw std::runtime_error("no"); });
    MainThread::Post([&] { done += 'b'; });
    EXPECT_EQ(done, "");
    MainThread::RunPosted();
    EXPECT_EQ(done, "ab");
    MainThread::RunPosted();
    // Nothing is left by now; a call that ran twice would show up as a second c.
    MainThread::RunPosted();
    EXPECT_EQ(done, "abc");
    EXPECT_EQ(captured.Reports(),
        "Critical.ThreadManager.Update: Exception calling callback in main thread: Internal Exception: no\n");
}

TEST(ThreadManager, RunsAllCallsThatOtherThreadsPost) {
    MainThread::SetHere();
    constexpr int POSTS = 2000;
    std::atomic<int> sent = 0;
    int done = 0;  // only used by this thread
    // Declared after the counters on purpose: the threads are joined when this goes out of scope,
    // and their calls use the counters until then.
    std::vector<std::jthread> threads;
    for (int i = 0; i < 4; ++i)
        threads.emplace_back([&] {
            for (int k = 0; k < POSTS; ++k) {
                MainThread::Post([&] { ++done; });
                ++sent;
            }
        });
    while (sent < 4 * POSTS) MainThread::RunPosted();
    // Each thread counts a call only after posting it. When the loop ends, all 8000 have therefore
    // been posted, but the last ones may not have run yet.
    MainThread::RunPosted();
    EXPECT_EQ(done, 4 * POSTS);
}

TEST(SubsystemList, DisposesAllSubsystemsEvenIfOneFails) {
    struct Subsystem : Disposable {
        Subsystem(std::string& ended, std::string name) : Ended(ended), Name(std::move(name)) {}
        void Dispose() override {
            // The mark is set before the exception, so the faulty subsystem throws only the first
            // time.
            if (std::exchange(IsOver, true)) return;
            if (Name == "faulty") throw std::runtime_error("a window looks for what has gone");
            Ended += Name + " ";
        }
        // Shared by the subsystems of the test to record their order; the string has to outlive
        // the list.
        std::string& Ended;
        const std::string Name;
        bool IsOver = false;
    };
    CapturedLog log;
    std::string ended;
    SubsystemList subsystems;
    // Disposal goes backwards, so a subsystem ends before those that were added earlier. The
    // faulty one leaves no name, and "first" must still get its turn.
    for (const char* name : {"first", "faulty", "last"}) subsystems.Add<Subsystem>(ended, name);
    subsystems.Dispose();
    EXPECT_EQ(ended, "last first ");
    EXPECT_TRUE(log.Reports().starts_with("CRITICAL.SubsystemList.Dispose")) << log.Reports();
}

}  // namespace qd
