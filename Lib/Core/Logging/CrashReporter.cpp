/*
 * Feeds two sources of errors into one handler, which logs them locally and passes them on as
 * remote errors. While the component is enabled, a console listener supplies problems and logged
 * exceptions; uncaught exceptions arrive directly, whether it is enabled or not.
 */
#include "Lib/Core/Logging/CrashReporter.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(CrashReporter)

static constexpr Logger crashLog = Log::GetLoggerForClass<CrashReporter>();

static void Handle(
    std::string_view kind, std::string_view message, std::string_view stack, const std::exception* error) {
    crashLog.Fatal(Log::KeyUncaughtError, " [", kind, "] ", message, "\n", stack);
    crashLog.RemoteGameError(Log::KeyUncaughtError, ToText(kind) + ": " + ToText(message), stack, error);
}

void CrashReporter::OnUnhandledException(const std::exception& error) {
    auto* withStack = dynamic_cast<const Error*>(&error);
    // An exception that isn't an `Error` has no stack of its own, so the stack of this call has to
    // do.
    Handle("Exception", error.what(), withStack ? withStack->Stack() : CallStack(1), &error);
}

void CrashReporter::OnEnabled() {
    mListener = Console::AddListener([](Console::Level level, std::string_view text, std::string_view stack) {
        if (level == Console::Level::PROBLEM) Handle("Error", text, stack, nullptr);
        else if (level == Console::Level::EXCEPTION) Handle("Exception", text, stack, nullptr);
    });
}

void CrashReporter::OnDisabled() { Console::RemoveListener(mListener); }

}  // namespace qd
