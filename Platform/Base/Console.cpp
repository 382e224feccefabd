#include "Platform/Base/Console.h"
#include <cstdio>
#include <cstdlib>
#include <cxxabi.h>
#include <execinfo.h>
#include <memory>
#include <mutex>
#include <unordered_map>
#include <vector>

namespace qd {

namespace {
struct Listeners {
    std::mutex Lock;
    std::vector<std::pair<int, std::shared_ptr<Console::Listener>>> List;
    int LastId = 0;
};
}  // namespace

// Never deleted, since logs are written until the very end of the program.
static Listeners& AllListeners() {
    static auto* listeners = new Listeners;
    return *listeners;
}

int Console::AddListener(Listener listener) {
    std::lock_guard lock(AllListeners().Lock);
    AllListeners().List.emplace_back(++AllListeners().LastId, std::make_shared<Listener>(std::move(listener)));
    return AllListeners().LastId;
}

void Console::RemoveListener(int id) {
    std::lock_guard lock(AllListeners().Lock);
    std::erase_if(AllListeners().List, [&](const auto& entry) { return entry.first == id; });
}

void Console::Write(Level level, std::string_view text, std::string_view stack) {
    thread_local bool isTelling = false;
    if (isTelling) return;
    std::vector<std::shared_ptr<Listener>> listeners;
    {
        std::lock_guard lock(AllListeners().Lock);
        for (const auto& [id, listener] : AllListeners().List) listeners.push_back(listener);
    }
    if (listeners.empty() && level != Level::INFO)
        std::fprintf(stderr, "%.*s\n", static_cast<int>(text.size()), text.data());

    struct Telling {
        Telling() { isTelling = true; }

        ~Telling() { isTelling = false; }
    } telling;

    for (const auto& listener : listeners) (*listener)(level, text, stack);
}

void Console::Caught(std::string_view where) {
    std::string text = std::string(where) + ": ";
    try {
        throw;
    } catch (const Error& error) {
        Write(Level::EXCEPTION, text + error.what(), error.Stack());
    } catch (const std::exception& error) {
        Write(Level::EXCEPTION, text + error.what());
    } catch (...) {
        Write(Level::EXCEPTION, text + "an unknown error");
    }
}

// Finding a function's name is slow, so the names are kept. Any thread may call this.
static std::string_view NameOfFrame(void* frame) {
    static auto& lock = *new std::mutex;  // never deleted, since logs are written until the very end of the program
    static auto& names = *new std::unordered_map<void*, std::string>;
    std::lock_guard guard(lock);
    const auto [found, isNew] = names.try_emplace(frame);
    if (!isNew) return found->second;
    const std::unique_ptr<char*, void (*)(void*)> symbols(backtrace_symbols(&frame, 1), std::free);
    // The function's name is between "(" and "+".
    const std::string_view name = symbols ? symbols.get()[0] : "?";
    const size_t open = name.find('('), plus = name.find('+', open);
    if (open != name.npos && plus != name.npos && plus > open + 1) {
        const std::string symbol(name.substr(open + 1, plus - open - 1));
        const std::unique_ptr<char, void (*)(void*)> clear(
            abi::__cxa_demangle(symbol.c_str(), nullptr, nullptr, nullptr), std::free);
        found->second = clear ? clear.get() : symbol;
    } else found->second = name;
    return found->second;  // stays valid, since the map never moves its texts
}

std::string CallStack(int skip) {
    void* frames[40];
    const int count = backtrace(frames, 40);
    std::string stack;
    // A sanitizer adds frames of its own, so the caller isn't always the first one.
    const auto caller = std::find(frames, frames + count, __builtin_return_address(0));
    for (auto i = caller - frames + skip; i < count; ++i) (stack += NameOfFrame(frames[i])) += '\n';
    return stack;
}

}  // namespace qd
