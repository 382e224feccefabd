/*
 * Checks the path of a log call: a Logger joins its values to one line, adds level and class name,
 * and hands it to the targets registered with Log, while remote reports reach the targets by
 * separate methods. CapturedLog collects lines and reports for comparison; RawTarget keeps the
 * texts as a target gets them, call stacks included. The rest covers the failure reports of
 * DebugUtils, the life of singletons and the limiting of repeated faults.
 */
#include "Lib/Core/Config.h"
#include "Lib/Core/Logging/RepeatedFaults.h"
#include "Lib/Core/Logging/Targets/ConsoleLogTarget.h"
#include "Lib/Core/Logging/Targets/FileLogTarget.h"
#include "Tests/Support/Allocations.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>
#include <thread>

namespace qd {

struct ScorePanel {
    static constexpr Logger log = Log::GetLoggerForClass<ScorePanel>();
};

constexpr const Logger& panelLog = ScorePanel::log;

TEST(Logger, WritesLevelClassAndValues) {
    CapturedLog captured;
    panelLog.Warn("a", 1, Ref<ZelObject>(), WeakRef<ZelObject>());
    panelLog.Error("Failed: ", std::runtime_error("no host"), " ", true, " ", 2.5f, " ", Log::FATAL);
    EXPECT_EQ(
        captured.Lines(), "[WARN] [ScorePanel] a1nullnull\n[ERROR] [ScorePanel] Failed: no host True 2.5 FATAL\n");
}

struct RawTarget : Disposable, ILogTarget {
    void LogMessage(Log::LogLevels, std::string_view line) override { Texts.emplace_back(line); }

    void LogRemote(std::string_view key, std::string_view text) override {
        Texts.push_back(ToText(key) + "=" + ToText(text));
    }

    void RemoteGameError(
        std::string_view key, std::string_view text, std::string_view stack, const std::exception*) override {
        // Notes only whether there was a stack, as its text differs between builds.
        Texts.push_back("report " + ToText(key) + "=" + ToText(text) + (stack.empty() ? "" : " with stack"));
    }

    std::vector<std::string> Texts;
};

TEST(Logger, AddsACallStackToFatalLinesAndErrors) {
    CapturedLog captured;
    auto target = New<RawTarget>();
    Log::AddTarget(target);
    panelLog.Fatal("end");
    // An Error among the values is enough for a call stack, even at info level, while the error
    // level alone isn't.
    panelLog.Info("seen ", Error("cause"));
    panelLog.Error("plain");
    ASSERT_EQ(target->Texts.size(), 3u);
    EXPECT_TRUE(target->Texts[0].starts_with("[FATAL] [ScorePanel] end\nCallstack:\n"));
    EXPECT_TRUE(target->Texts[1].starts_with("[INFO] [ScorePanel] seen cause\nCallstack:\n"));
    EXPECT_EQ(target->Texts[2], "[ERROR] [ScorePanel] plain");
}

// Inlining would remove this function from the call stack, and the test expects its name at the
// top.
[[gnu::noinline]] Error MakeError() { return Error("cause"); }

TEST(Logger, NamesTheFunctionThatCreatedAnError) {
    EXPECT_EQ(ExceptionUtil::GetTopLineForLog(MakeError()), "qd::MakeError()");
    EXPECT_EQ(ExceptionUtil::GetTopLineForLog(std::runtime_error("no stack")), "null");
}

TEST(Logger, ReportsReachTheCrashReporterUnderTheirKey) {
    CapturedLog captured;
    auto target = New<RawTarget>();
    Log::AddTarget(target);
    // One Remote() call reaches the target twice, through LogRemote and through RemoteGameError
    // under the same key, so the two calls here give three texts.
    panelLog.Remote("ERROR.ScorePanel.SetTotal", "total ", 7);
    panelLog.RemoteGameError("Code", "text");
    ASSERT_EQ(target->Texts.size(), 3u);
    EXPECT_TRUE(target->Texts[0].starts_with("ERROR.ScorePanel.SetTotal=total 7\nCallstack:\n"));
    EXPECT_EQ(target->Texts[1], "report ERROR.ScorePanel.SetTotal=total 7 with stack");
    EXPECT_EQ(target->Texts[2], "report GAME.Error.Code=text");
    EXPECT_EQ(captured.Lines(), "");
}

TEST(Logger, UniqueTargetsReplaceOthersOfTheirClass) {
    CapturedLog captured;
    auto first = New<RawTarget>(), second = New<RawTarget>();
    Log::AddUniqueTarget(first);
    Log::AddUniqueTarget(second);
    panelLog.Info("x");
    // Only a target of the same class is replaced: the one behind CapturedLog stays and still gets
    // the line.
    EXPECT_TRUE(first->IsDisposed());
    EXPECT_EQ(first->Texts.size(), 0u);
    EXPECT_EQ(second->Texts.size(), 1u);
    EXPECT_EQ(captured.Lines(), "[INFO] [ScorePanel] x\n");
}

struct Chatty : ZelObject {
    std::string TextForm() const override {
        // This runs while the outer line is still being built. The inner line must come out whole
        // and first, without mixing into the outer one.
        panelLog.Info("inner");
        return "chatty";
    }
};

TEST(Logger, ValuesMayLogWhileTheyAreWritten) {
    CapturedLog captured;
    panelLog.Info("outer ", New<Chatty>(), " end");
    EXPECT_EQ(captured.Lines(), "[INFO] [ScorePanel] inner\n[INFO] [ScorePanel] outer chatty end\n");
}

TEST(Logger, DropsLinesBelowItsLevel) {
    CapturedLog captured;
    Logger log{"Quiet"};
    log.Level = Log::WARN;
    log.Info("a");
    log.Warn("b");
    // Reports aren't filtered by level, whereas the null logger below drops even a fatal line.
    log.Remote("KEY", "c");
    Log::GetNullLogger().Fatal("d");
    EXPECT_EQ(captured.Lines() + captured.Reports(), "[WARN] [Quiet] b\nKEY: c\n");
}

TEST(Logger, AllocatesNothingWithoutATarget) {
    // With no target the arguments must not even be joined to a text, as the long one would need
    // memory.
    Log::ClearAllTargets();
    const size_t before = CountAllocations();
    panelLog.Info("a text that is much too long for a small string ", 12, " ", 2.5);
    EXPECT_EQ(CountAllocations(), before);
}

TEST(DebugUtils, ReportsTheFirstThreeFailuresOfARun) {
    CapturedLog captured;
    // A condition that holds uses up none of the three reports; the fourth failure is dropped.
    DebugUtils::Assert(true, "fine");
    DebugUtils::Assert(false, "count is ", 3);
    DebugUtils::AssertNotNull(Ref<ZelObject>(), "mPanel");
    DebugUtils::Break("here");
    DebugUtils::Assert(false, "fourth");
    EXPECT_EQ(captured.Reports(),
        "GAME.ASSERT: Assertion failed: count is 3\n"
        "GAME.ASSERT: Assertion failed: Variable is null mPanel\nGAME.ASSERT: DebugBreak: here\n");
    EXPECT_EQ(captured.Lines(), "");
}

// ---- Singletons ----

struct Manager : Singleton<Manager> {
    Manager() { ++Made; }

    inline static std::atomic<int> Made = 0;
};

TEST(Singleton, IsCreatedOnceAndCanBeRecreated) {
    CapturedLog captured;
    std::vector<std::jthread> threads;
    for (int i = 0; i < 4; ++i) threads.emplace_back([] { Manager::Inst(); });
    // Destroying a jthread joins it, so all four calls have ended before the count is read.
    threads.clear();
    EXPECT_EQ(Manager::Made, 1);
    // The reference keeps the old object in memory, so its state can be read after it has been
    // replaced.
    Ref<Manager> old = &Manager::Inst();
    Manager::RecreateSingleton();
    EXPECT_TRUE(old->IsDisposed());
    EXPECT_FALSE(Manager::Inst().IsDisposed());
    EXPECT_EQ(captured.Lines(), "[INFO] [SingletonCreator] Recreating singleton type: Manager\n");
}

// A server can cause the same error thousands of times a second.
TEST(RepeatedFaults, AreReportedOnceAndCounted) {
    CapturedLog log;
    RepeatedFaults faults;
    int reported = 0;
    for (int i = 0; i < 5000; ++i) reported += faults.IsFirst("m", Log::GetLoggerForClass<RepeatedFaults>());
    EXPECT_EQ(reported, 1);
    EXPECT_EQ(std::ranges::count(log.Lines(), '\n'), 3) << log.Lines();
    // 5000 different faults may add at most 101 reports to the one from above, so a flood of new
    // texts is limited too.
    for (int i = 0; i < 5000; ++i) reported += faults.IsFirst(ToText(i), Log::GetLoggerForClass<RepeatedFaults>());
    EXPECT_LE(reported, 102) << "there may be as many kinds";
}

}  // namespace qd
