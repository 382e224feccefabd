/*
 * Finds the program's own functions and records which of them run. ListProgramSymbols reads names
 * and addresses from the output of nm. CalledFunctions then overwrites the first byte of each
 * chosen function with a trap; the first call raises SIGTRAP, and OnTrap puts the byte back and
 * lets the function continue. A trap that is still there therefore means that the function was
 * never called. The marks are shared by the whole program, and the traps exist only on x86-64.
 */
#include "Tests/Support/CalledFunctions.h"
#include <algorithm>
#include <csignal>
#include <cstdio>
#include <cstring>
#include <cxxabi.h>
#include <link.h>
#include <memory>
#include <sys/mman.h>
#include <ucontext.h>
#include <unistd.h>

namespace qd {

// ---- Names ----

std::vector<ProgramSymbol> ListProgramSymbols(const std::function<bool(const ProgramSymbol& symbol)>& wants) {
    uintptr_t base = 0;  // the first entry is the program itself
    // nm prints addresses as they are in the file, so the place where the program was loaded has
    // to be added. Returning 1 stops after the first entry.
    dl_iterate_phdr(
        [](dl_phdr_info* info, size_t, void* found) { return *static_cast<uintptr_t*>(found) = info->dlpi_addr, 1; },
        &base);
    // The number of this process is needed, since /proc/self would be nm itself.
    const std::string command = "nm -S --defined-only /proc/" + std::to_string(getpid()) + "/exe";
    const std::unique_ptr<FILE, int (*)(FILE*)> output(popen(command.c_str(), "r"), pclose);
    std::vector<ProgramSymbol> symbols;
    std::vector<char> line(1 << 16);
    // A line looks like "00401000 00000018 T _ZN2qd...".
    while (output && std::fgets(line.data(), static_cast<int>(line.size()), output.get())) {
        unsigned long address = 0, size = 0;
        char kind = 0;
        int place = 0;
        // A line without a size, such as "00401000 T main", yields only the address and is
        // skipped. %n doesn't count as a result; it gives the place where the name starts.
        if (std::sscanf(line.data(), "%lx %lx %c %n", &address, &size, &kind, &place) != 3) continue;
        line[std::strcspn(line.data(), "\n")] = 0;
        if (std::strncmp(line.data() + place, "_ZN2qd", 6) != 0) continue;
        const std::unique_ptr<char, void (*)(void*)> name(
            abi::__cxa_demangle(line.data() + place, nullptr, nullptr, nullptr), std::free);
        // T and t are ordinary functions, W and w weak ones such as inline functions and
        // templates. Other kinds are passed to `wants` too, with IsFunction false.
        ProgramSymbol symbol{name ? name.get() : "", reinterpret_cast<void*>(base + address), size,
            std::strchr("TtWw", kind) != nullptr};
        if (wants(symbol)) symbols.push_back(std::move(symbol));
    }
    return symbols;
}

// ---- Traps: written into the program's code, which doesn't work with the thread sanitizer ----

namespace {
#if defined(__x86_64__)
// The one-byte instruction int3, which fits over the start of any instruction.
constexpr unsigned char TRAP = 0xCC;

struct Mark {
    unsigned char* Address;
    unsigned char Replaced;
};

std::vector<Mark> sMarks;  // sorted by address; the signal handler only reads it
struct sigaction sEarlier;

// Changes the whole page around the address: with pages of 4096 bytes, 0x401234 gives 0x401000.
// Code stays executable, since other functions on the page may be running.
void MakeWritable(void* address, bool isWritable) {
    const auto size = static_cast<uintptr_t>(sysconf(_SC_PAGESIZE)),
               page = reinterpret_cast<uintptr_t>(address) & ~(size - 1);
    mprotect(reinterpret_cast<void*>(page), size, PROT_READ | PROT_EXEC | (isWritable ? PROT_WRITE : 0));
}

[[gnu::no_sanitize_thread]] void OnTrap(int, siginfo_t*, void* context) {
    auto& next = static_cast<ucontext_t*>(context)->uc_mcontext.gregs[REG_RIP];
    // After the trap, the processor already points behind it: a trap at 0x401000 gives 0x401001.
    auto* const address = reinterpret_cast<unsigned char*>(next - 1);
    const auto mark = std::ranges::lower_bound(sMarks, address, {}, &Mark::Address);
    // A trap that isn't in the list has no byte to restore. Marks stay in the list after use, so a
    // second thread that hits the same trap just writes the same byte again.
    if (mark == sMarks.end() || mark->Address != address) std::abort();
    *address = mark->Replaced;
    --next;  // runs the original instruction
}
#endif
}  // namespace

[[gnu::no_sanitize_thread]] CalledFunctions::CalledFunctions(std::vector<ProgramSymbol> functions)
    : mFunctions(std::move(functions)) {
#if defined(__x86_64__)
    sMarks.clear();
    for (const ProgramSymbol& function : mFunctions) {
        auto* const address = static_cast<unsigned char*>(function.Address);
        // Several symbols can share an address, but each address needs just one mark. All original
        // bytes are read before the first trap is written.
        if (std::ranges::find(sMarks, address, &Mark::Address) == sMarks.end()) sMarks.push_back({address, *address});
    }
    std::ranges::sort(sMarks, {}, &Mark::Address);
    struct sigaction action{};
    action.sa_sigaction = &OnTrap;
    action.sa_flags = SA_SIGINFO;
    sigaction(SIGTRAP, &action, &sEarlier);
    // Comes after sorting and installing the handler, because the code that runs from here on may
    // itself hit a trap. The pages stay writable, since OnTrap writes to them.
    for (const Mark& mark : sMarks) {
        MakeWritable(mark.Address, true);
        *mark.Address = TRAP;
    }
#endif
}

[[gnu::no_sanitize_thread]] CalledFunctions::~CalledFunctions() {
#if defined(__x86_64__)
    // All bytes are restored before any page is protected: marks can share a page, and writing to
    // a protected one would crash.
    for (const Mark& mark : sMarks) *mark.Address = mark.Replaced;
    for (const Mark& mark : sMarks) MakeWritable(mark.Address, false);
    sigaction(SIGTRAP, &sEarlier, nullptr);
#endif
}

[[gnu::no_sanitize_thread]] std::vector<std::string> CalledFunctions::NeverCalled() const {
    std::vector<std::string> names;
#if defined(__x86_64__)
    for (const ProgramSymbol& function : mFunctions)
        if (*static_cast<unsigned char*>(function.Address) == TRAP) names.push_back(function.Name);
#endif
    return names;
}

}  // namespace qd
