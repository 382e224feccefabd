/*
 * Distributes log lines, remote reports and failed assertions to the registered targets. A
 * `Logger` hands over its values unconverted; `AppendParts` turns them into text in a buffer
 * borrowed from the thread, and only then is the lock taken and the targets called. Lines and
 * reports are delivered under that lock, whereas `RemoteGameError` copies the list of targets and
 * calls them after releasing it. `sHasTargets` follows the state of the list, so that loggers can
 * skip the work without locking.
 */
#include "Lib/Core/Logger.h"
#include "Lib/Core/Utils/StringBuilder.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Disposable.h"
#include <ctime>
#include <fmt/format.h>
#include <mutex>

namespace qd {

namespace {
struct LogImpl {
    std::recursive_mutex Lock;  // recursive, since a log target may itself write to the log
    std::vector<Ref<ILogTarget>> Targets;
    std::atomic<bool> AddTimestamp = true;
};

// Created on the first call, so static objects of other files can log before this file's own are
// initialized.
LogImpl& Impl() {
    static auto* impl = new LogImpl;  // never deleted, since destructors of static objects may still write to the log
    return *impl;
}

// Borrows the thread's text buffer. A value that is being converted to text may itself write to the log, and that line
// then gets another buffer.
class LineBuffer {
public:
    LineBuffer() {
        if (!tIsGone) Text = std::move(tFree.Text);
        // The borrowed text still holds the previous line; clearing it keeps the memory.
        Text.clear();
        Text.reserve(Log::MAX_CHARACTERS_LOG_LINE);
    }

    ~LineBuffer() {
        // A buffer that grew beyond 1024 characters is freed, so one huge report doesn't occupy
        // memory until the thread ends.
        if (!tIsGone && Text.capacity() <= 4 * Log::MAX_CHARACTERS_LOG_LINE) tFree.Text = std::move(Text);
    }

    std::string Text;
private:
    struct Free {
        ~Free() { tIsGone = true; }

        std::string Text;
    };

    // Has no destructor and so can still be read while the thread ends, when `tFree` may be
    // destroyed already.
    inline static thread_local bool tIsGone = false;
    inline static thread_local Free tFree;
};

// Prefers the stack that an `Error` carries. Other exceptions, and null, get the present call
// stack.
[[gnu::noinline]] std::string StackOf(const std::exception* error) {
    auto* withStack = dynamic_cast<const Error*>(error);
    return withStack ? withStack->Stack() : CallStack(2);
}

void AppendTimestamp(std::string& text) {  // such as "[09:05:03.042] "
    const int64_t now = Clock::UnixMilliseconds();
    thread_local time_t tSecond = -1;
    thread_local char tText[] = "[00:00:00.000] ";
    // Converts to local time only when the second changes; other calls rewrite just the
    // milliseconds.
    if (tSecond != now / 1000) {
        tSecond = now / 1000;
        tm local{};
        localtime_r(&tSecond, &local);
        // Fills the indices 0 to 9 and leaves the digits and the bracket behind them in place.
        fmt::format_to(tText, "[{:02}:{:02}:{:02}.", local.tm_hour, local.tm_min, local.tm_sec);
    }
    // Writes from the last digit backwards: 42 milliseconds put 2, 4 and 0 at the indices 12, 11
    // and 10, which reads "042".
    for (int64_t place = 12, rest = now % 1000; place >= 10; --place, rest /= 10)
        tText[place] = static_cast<char>('0' + rest % 10);
    text += tText;
}

enum class For { LINE, REPORT };

// Appends all parts to the text. Returns the last part that is an exception, or null.
const std::exception* AppendParts(std::string& text, std::span<const LogPart> parts, For use) {
    const std::exception* last = nullptr;
    for (const LogPart& part : parts) {
        if (!part.Exception) {
            part.Append(text, part.Value);
            continue;
        }
        last = part.Exception;
        const std::string_view message = last->what();
        // Without a message, the type and the stack must identify the exception, even in a plain
        // line.
        if (message.empty()) text += TypeName(typeid(*last)) + "\n" + StackOf(last);
        else if (use == For::LINE) text += message;
        else {
            AppendText(text, "Internal Exception: ");
            text += message;
            text += "Internal stack: ";
            text += StackOf(last);
        }
    }
    return last;
}

void AppendCallStack(std::string& text, std::string_view stack) { ((text += "\nCallstack:\n") += stack) += "\n"; }
}  // namespace

// ---- Log targets ----

void Log::AddTarget(Ref<ILogTarget> target) {
    // Nothing is replaced, not even the same target: added twice, it receives each line twice.
    ReplaceTargets(std::move(target), [](ILogTarget*) { return false; });
}

void Log::ReplaceTargets(Ref<ILogTarget> target, bool (*isReplaced)(ILogTarget*)) {
    // Keeps the removed targets alive until they are disposed below, after this function has
    // released its lock.
    std::vector<Ref<ILogTarget>> replaced;
    {
        std::lock_guard lock(Impl().Lock);
        // Removing and adding under one lock means that no line from another thread falls between
        // the old target and the new one.
        std::erase_if(Impl().Targets,
            [&](const auto& other) { return isReplaced(other.Get()) && (replaced.push_back(other), true); });
        Impl().Targets.push_back(std::move(target));
        sHasTargets = true;
    }
    for (const auto& old : replaced)
        if (auto* disposable = dynamic_cast<Disposable*>(old.Get())) disposable->Dispose();
}

// Removes one entry at most and doesn't dispose it, unlike `ReplaceTargets`.
void Log::RemoveTarget(const Ref<ILogTarget>& target) {
    std::lock_guard lock(Impl().Lock);
    auto& targets = Impl().Targets;
    if (auto found = std::ranges::find(targets, target); found != targets.end()) targets.erase(found);
    sHasTargets = !targets.empty();
}

void Log::ClearAllTargets() {
    std::lock_guard lock(Impl().Lock);
    Impl().Targets.clear();
    sHasTargets = false;
}

void Log::SetTimestampIncluded(bool included) { Impl().AddTimestamp = included; }

// ---- Converting values to text ----

void Log::AddLogMessage(LogLevels level, std::string_view className, std::span<const LogPart> parts) {
    LineBuffer line;
    if (Impl().AddTimestamp) AppendTimestamp(line.Text);
    ((((line.Text += '[') += EnumName(level)) += "] [") += className) += "] ";
    // Conversion comes before the lock, so slow values don't hold up other threads.
    const std::exception* error = AppendParts(line.Text, parts, For::LINE);
    if (error || level == FATAL) AppendCallStack(line.Text, StackOf(error));

    std::lock_guard lock(Impl().Lock);
    // A target may add or remove targets while it is called, as the lock is recursive. The index
    // survives a reallocation of the list, and the `Ref` keeps the current target alive.
    for (size_t i = 0; i < Impl().Targets.size(); ++i) Ref(Impl().Targets[i])->LogMessage(level, line.Text);
}

void Log::LogRemote(std::string_view key, std::span<const LogPart> parts) {
    LineBuffer report;
    const std::exception* error = AppendParts(report.Text, parts, For::REPORT);
    // Marks the end of the message, since `RemoteGameError` takes message and stack separately.
    const size_t plainLength = report.Text.size();
    const std::string stack = StackOf(error);
    AppendCallStack(report.Text, stack);
    {
        std::lock_guard lock(Impl().Lock);
        for (size_t i = 0; i < Impl().Targets.size(); ++i) Ref(Impl().Targets[i])->LogRemote(key, report.Text);
    }
    RemoteGameError(key, std::string_view(report.Text).substr(0, plainLength), stack, error);
}

void Log::RemoteGameError(
    std::string_view key, std::string_view text, std::string_view stack, const std::exception* error) {
    // The copy keeps each target alive during its call, even if another thread removes it
    // meanwhile.
    std::vector<Ref<ILogTarget>> targets;
    {
        std::lock_guard lock(Impl().Lock);
        targets = Impl().Targets;
    }
    for (const auto& target : targets) target->RemoteGameError(key, text, stack, error);
}

// Puts a prefix before the key: "Load" becomes "GAME.Error.Load".
void Logger::RemoteGameError(
    std::string_view key, std::string_view text, std::string_view stack, const std::exception* error) const {
    if (Log::HasTargets() && !mName.empty())
        Log::RemoteGameError(fmt::format("{}.{}", Log::GameError, key), text, stack, error);
}

// For a logger named "ScorePanel", a remote report about a destroyed object has the key
// "ERROR.ScorePanel.NullEngineObject".
void Logger::ReportNull(
    Report report, bool isDestroyed, std::string_view parameterName, const SceneObject* container) const {
    if (!Log::HasTargets()) return;
    std::string path;
    if (container) AppendHierarchy(path += ", Container: ", container);
    const std::string_view message = isDestroyed ? "Engine object disposed: " : "Null object: ";
    const std::string stack = CallStack(1);
    if (report == Report::LINE) Error(message, parameterName, path, "\n", stack);
    else
        Remote(fmt::format("ERROR.{}.{}", mName, isDestroyed ? "NullEngineObject" : "NullObject"), message,
            parameterName, path, "\n", stack);
}

// ---- Assertions ----

std::atomic<int> DebugUtils::NumRemotelyLoggedAsserts = 0;

void DebugUtils::Report(std::string_view opening, std::span<const LogPart> parts) {
    constexpr int LIMIT = 3;
    static constexpr Logger log{"DebugUtils"};
    // The first check stops the counter from growing forever. The second decides by the value
    // before the increment, so only 0, 1 and 2 pass, even when threads arrive together.
    if (NumRemotelyLoggedAsserts >= LIMIT || NumRemotelyLoggedAsserts++ >= LIMIT) return;
    std::string text(opening);
    AppendParts(text, parts, For::LINE);
    log.Remote("GAME.ASSERT", text);
}

std::string ExceptionUtil::GetTopLineForLog(const std::exception& error) {
    auto* withStack = dynamic_cast<const Error*>(&error);
    if (!withStack || withStack->Stack().empty()) return "null";
    const std::string top = withStack->Stack().substr(0, withStack->Stack().find('\n'));
    // Cuts off the address: "Foo::Bar [0x12]" becomes "Foo::Bar". A line without one stays whole.
    return top.substr(0, top.find(" [0x"));
}

}  // namespace qd
