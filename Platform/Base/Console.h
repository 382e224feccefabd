// The engine's own log, for all threads. `Lib` and `Game` use their `Logger`, which passes its messages on to this log.
#pragma once
#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>

namespace qd {

class Console {
public:
    enum class Level { INFO, WARNING, PROBLEM, EXCEPTION };
    using Listener = std::function<void(Level level, std::string_view text, std::string_view stack)>;

    static void Info(std::string_view text) { Write(Level::INFO, text); }
    static void Warning(std::string_view text) { Write(Level::WARNING, text); }
    static void Problem(std::string_view text) { Write(Level::PROBLEM, text); }
    static void Write(Level level, std::string_view text, std::string_view stack = {});
    static void Caught(std::string_view where);  // call this inside a `catch (...)`: it logs what was thrown

    // Listeners are called on the thread that writes. Messages that a listener writes itself aren't passed to
    // listeners. Without a listener, problems go to the standard error stream.
    static int AddListener(Listener listener);
    static void RemoveListener(int id);
};

// The functions that are running now, the innermost first, one on each line. It leaves out this function and `skip`
// more.
[[gnu::noinline]] std::string CallStack(int skip = 0);

// An error that remembers where it was thrown.
class Error : public std::runtime_error {
public:
    [[gnu::noinline]] explicit Error(const std::string& text) : std::runtime_error(text), mStack(CallStack(1)) {}
    const std::string& Stack() const { return mStack; }
private:
    std::string mStack;
};

}  // namespace qd
