// The log of the `Platform` library, for all threads. `Lib` and `Game` write to `Logger`, which passes its messages on
// to this one.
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
    static void Caught(std::string_view where);  // logs the current exception; call it inside a `catch (...)`

    // Listeners are called on the thread that writes a message. Messages that a listener itself writes don't reach
    // any listener. If there is no listener, warnings and errors are written to the standard error stream.
    static int AddListener(Listener listener);
    static void RemoveListener(int id);
};

// Returns the names of the functions that are running, one on each line, the innermost first. This function and the
// next `skip` ones are left out.
[[gnu::noinline]] std::string CallStack(int skip = 0);

// An exception that stores where it was thrown.
class Error : public std::runtime_error {
public:
    [[gnu::noinline]] explicit Error(const std::string& text) : std::runtime_error(text), mStack(CallStack(1)) {}
    const std::string& Stack() const { return mStack; }
private:
    std::string mStack;
};

}  // namespace qd
