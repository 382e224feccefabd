/*
 * Log lines are kept in memory, in buffers of fixed size that one mutex guards. An error is
 * gathered into a `BugReport` on the thread where it happens and then posted to the main thread.
 * There it is counted, its message is remembered for later reports, and it is sent to the web
 * service, if one is configured, and to analytics. Without a valid application info the upload
 * ends before it counts anything.
 */
#include "Lib/Core/Logging/Targets/HockeyAppLogTarget.h"
#include "Lib/Core/Analytics.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logging/BugReport.h"
#include "Lib/Core/Utils/CircularBuffer.h"
#include "Lib/Core/Utils/StringUtil.h"
#include "Lib/Core/WebService.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/MainThread.h"
#include <set>

namespace qd {

static constexpr Logger targetLog = Log::GetLoggerForClass<HockeyAppLogTarget>();

// ---- Recent log lines and errors ----

namespace {
// `Lock` guards both buffers, as lines may come from one thread while another reads them for a
// report.
struct RecentLog {
    std::mutex Lock;
    CircularBuffer<std::string> Lines{1024};
    CircularBuffer<std::string> PreviousErrors{8};
};

// The object is created at first use and never deleted, so code that still logs while the program
// exits finds it intact.
RecentLog& Remembered() {
    static auto* recent = new RecentLog;
    return *recent;
}

// Joins at most `count` texts, each followed by a line break. The caller must hold the lock,
// because the buffer is read in place.
std::string Join(const CircularBuffer<std::string>& texts, size_t count) {
    std::string all;
    for (const auto& text : texts) {
        if (count-- == 0) break;
        (all += text) += '\n';
    }
    return all;
}
}  // namespace

void HockeyAppLogTarget::LogMessage(Log::LogLevels, std::string_view line) {
    std::lock_guard lock(Remembered().Lock);
    Remembered().Lines.Renew().assign(line);
}

// The key is dropped here; the text is kept like an ordinary line.
void HockeyAppLogTarget::LogRemote(std::string_view, std::string_view text) { LogMessage(Log::ERROR, text); }

std::string HockeyAppLogTarget::GetRecentLog() { return GetRecentLogShort(std::numeric_limits<size_t>::max()); }

std::string HockeyAppLogTarget::GetRecentLogShort(size_t numLines) {
    std::lock_guard lock(Remembered().Lock);
    return Join(Remembered().Lines, numLines);
}

std::string HockeyAppLogTarget::GetPreviousErrors() {
    std::lock_guard lock(Remembered().Lock);
    return Join(Remembered().PreviousErrors, Remembered().PreviousErrors.Count());
}

// ---- How the client identifies itself ----

std::string HockeyAppLogTarget::HockeyAppAppInfo::AppCenterSecret() const {
    std::string secret = AppID;
    if (secret.size() != 32) return {};
    // The places run from back to front, so that an inserted dash doesn't shift those still to
    // come. The 32 characters end up in groups of 8, 4, 4, 4 and 12.
    for (const size_t place : {20, 16, 12, 8}) secret.insert(place, "-");
    return secret;
}

HockeyAppLogTarget::HockeyAppAppInfo HockeyAppLogTarget::GetAppInfo() {
    const Config& config = Config::Inst();
    if (config.BUILD_MARK == "debug-v1.v1" || config.BUILD_MARK == "dev-v1-v1")
        return {"1.0", config.HOCKEY_APP_DEVELOPMENT_BUNDLEID, config.HOCKEY_APP_DEVELOPMENT_ID};
    // One missing setting empties the whole info, and `IsValid` then returns false, which stops
    // the upload.
    if (config.HOCKEY_APP_APPVERSION.empty() || config.HOCKEY_APP_BUNDLEID.empty() || config.HOCKEY_APP_ID.empty())
        return {};
    return {config.HOCKEY_APP_APPVERSION, config.HOCKEY_APP_BUNDLEID, config.HOCKEY_APP_ID};
}

// ---- Reports ----

void HockeyAppLogTarget::RemoteGameError(
    std::string_view key, std::string_view text, std::string_view stack, const std::exception* error) {
    thread_local bool tIsGathering = false;
    // An error that happens while the data for a report is gathered isn't reported, since that could go on for ever.
    if (tIsGathering) return;

    // The destructor clears the flag on every way out, also when gathering throws. Otherwise this
    // thread would never report an error again.
    const struct Gathering {
        Gathering() { tIsGathering = true; }

        ~Gathering() { tIsGathering = false; }
    } gathering;

    auto bug = New<BugReport>();
    bug->Key = key;
    bug->Message = text;
    bug->Stack = stack;
    if (error) {
        bug->ExceptionType = TypeName(typeid(*error));
        bug->ExceptionMessage = error->what();
    }
    if (BugReport::CanLogRemoteErrors()) {
        bug->LastPreviousErrors = GetPreviousErrors();
        bug->Log = GetRecentLog();
        // The context is created here only on the main thread. For errors on other threads it
        // stays empty, and `UploadBugReport` fills it in.
        if (MainThread::IsHere()) bug->Context = BugContext::Create();
    }
    // The upload changes `LastErrorDetail` and the set of sent stacks without a lock, so it has to
    // run on the main thread.
    MainThread::Post([bug] { UploadBugReport(*bug); });
}

// Splits "Debian Linux 12 x64" into "Debian Linux" and "12 x64". If no word begins with a digit, the last word is the
// version.
static std::pair<std::string, std::string> SplitSystemName(std::string_view text) {
    std::vector<std::string> words;
    for (const std::string_view word : Split(text, ' '))
        if (!word.empty()) words.emplace_back(word);
    // A digit anywhere in a word is enough: "Mac X10 beta" becomes "Mac" and "X10 beta".
    auto version = std::ranges::find_if(
        words, [](const auto& word) { return word.find_first_of("0123456789") != word.npos; });
    // A single word without digits becomes the version and leaves the name empty. An empty text
    // gives two empty strings.
    if (version == words.end() && !words.empty()) --version;
    auto join = [](auto begin, auto end) {
        std::string joined;
        for (; begin != end; ++begin) (joined += joined.empty() ? "" : " ") += *begin;
        return joined;
    };
    return {join(words.begin(), version), join(version, words.end())};
}

// Needs `bug.Context`, which `UploadBugReport` sets before it calls `Send`.
static Json MakeErrorLog(const BugReport& bug, const HockeyAppLogTarget::HockeyAppAppInfo& application) {
    const Json device = ToJson(bug.Context->DeviceInfo), session = ToJson(bug.Context->SessionInfo);
    const auto [systemName, systemVersion] = SplitSystemName(device["os"].get_ref<const std::string&>());
    const bool hasException = !bug.ExceptionType.empty();
    // An error without an exception object uses its key as the type, so the entry has a type in
    // both cases.
    Json exception = {{"type", hasException ? bug.ExceptionType : bug.Key},
        {"message", hasException ? bug.ExceptionMessage : bug.Message}};
    // Makes one frame of each line that isn't empty. In "a", an empty line and "b", `end` equals
    // `start` at the second line, which is skipped. After the last line `find` returns `npos`,
    // which `min` turns into the size, so that the loop ends.
    for (size_t start = 0, end = 0; start < bug.Stack.size(); start = end + 1) {
        end = std::min(bug.Stack.find('\n', start), bug.Stack.size());
        if (end > start) exception["frames"].push_back({{"code", bug.Stack.substr(start, end - start)}});
    }
    return {{"logs",
        {{{"type", "handledError"}, {"timestamp", session["time"]["date_o"]}, {"userId", session["game_user_id"]},
            {"device",
                {{"appVersion", application.AppVersion}, {"appBuild", application.AppVersion},
                    {"appNamespace", device["application"]["bundleId"]}, {"sdkName", "custom.engine"},
                    {"sdkVersion", "1.0.0"}, {"osName", systemName}, {"osVersion", systemVersion},
                    {"model", device["model"]}, {"locale", session["locale"]},
                    {"timeZoneOffset", session["time"]["timeZoneOffset"]}}},
            {"exception", exception}}}}};
}

static void Send(const BugReport& bug, const HockeyAppLogTarget::HockeyAppAppInfo& application, int index) {
    const std::string& service = Config::Inst().HOCKEY_APP_SERVICE;
    if (!service.empty())
        WebService::Post(service + "/logs?Api-Version=1.0.0", WriteJson(MakeErrorLog(bug, application)),
            {{"app-secret", application.AppCenterSecret()}, {"install-id", Config::Inst().INSTALL_ID}});

    static std::set<std::string> sSentStacks;  // a call stack is sent only once; later reports only contain its id
    const std::string stackId = StringUtil::ToMd5String(bug.Stack);
    auto quiet = New<ValueMap>();
    quiet->Set("key", bug.Key);
    quiet->Set("text", bug.Message);
    quiet->Set("index", index);
    quiet->Set("uptime", bug.Context->GameUpTime());
    quiet->Set("stackId", stackId);
    // `insert` comes first, so the id is remembered even if the stack is empty and nothing is
    // attached.
    if (sSentStacks.insert(stackId).second && !bug.Stack.empty()) quiet->Set("stack", bug.Stack);
    Analytics::LogEventQuiet("bug", *quiet);

    // Unlike the quiet event, this one carries the stack and the recent log every time.
    auto whole = New<ValueMap>();
    whole->Set("key", bug.Key);
    whole->Set("message", bug.Message);
    whole->Set("stack", bug.Stack);
    whole->Set("lastPreviousErrors", bug.LastPreviousErrors);
    whole->Set("log", bug.Log);
    whole->Set("qualitySettings", bug.Context->QualitySettings);
    Analytics::LogEvent2("bug", *whole);
}

// Line breaks in the key and message become spaces, so that only stack frames start new lines. Key
// "K", message "m" and the frames "f" and "g" give "K m" followed by "  at f" and "  at g".
static std::string DetailOf(const BugReport& bug) {
    std::string detail = bug.Key + (bug.Key.empty() ? "" : " ") + bug.Message;
    std::ranges::replace(detail, '\n', ' ');
    for (size_t start = 0, end = 0; start < bug.Stack.size(); start = end + 1) {
        end = std::min(bug.Stack.find('\n', start), bug.Stack.size());
        if (end > start) (detail += "\n  at ") += std::string_view(bug.Stack).substr(start, end - start);
    }
    return detail;
}

void HockeyAppLogTarget::UploadBugReport(BugReport& bug) {
    const HockeyAppAppInfo application = GetAppInfo();
    if (!application.IsValid()) return;
    // This is the stack of the upload, not of the error, which is no longer known here.
    if (bug.Stack.empty()) bug.Stack = CallStack();

    // The report is counted before it is sent, so that an error while sending doesn't lead to endless reports.
    const int index = BugReport::ErrorsLoggedAlready++;
    {
        // The block ends the lock before sending starts. A line logged while sending may reach
        // `LogMessage`, which takes the same mutex and would wait for ever.
        std::lock_guard lock(Remembered().Lock);
        Remembered().PreviousErrors.Add(ToText(index) + ". " + bug.Message);
    }
    LastErrorDetail = DetailOf(bug);
    // `index` starts at 0, so exactly `MAX_ERRORS` reports may be sent. Later errors are still
    // counted and still update the previous errors and `LastErrorDetail`.
    if (index >= BugReport::MAX_ERRORS) return;
    try {
        if (!bug.Context) bug.Context = BugContext::Create();
        Send(bug, application, index);
    } catch (const std::exception& error) {
        targetLog.Error("The report wasn't sent: ", error);
    }
}

}  // namespace qd
