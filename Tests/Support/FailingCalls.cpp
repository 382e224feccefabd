/*
 * Makes a chosen network call fail, and keeps tests from reaching other machines. The functions
 * here take the place of the system's socket functions and pass calls on to the real ones, which
 * dlsym finds as the next definition. A FailingCall sets the number of the call that shall fail,
 * and FailsNow counts down on the thread that runs the network's work. HasFailed tells whether
 * that call was reached.
 */
#include "Tests/Support/FailingCalls.h"
#include "Platform/Net/Network.h"
#include <cerrno>
#include <dlfcn.h>
#include <netinet/in.h>
#include <sys/socket.h>

static std::atomic<int> sCallsLeft = 0;  // 0 means that none will fail
static std::atomic<bool> sHasFailed = false;
// Set only on the thread where Network::Run executes its function, so that the sockets of the test
// itself are neither counted nor broken.
static thread_local bool tMayFail = false;

// With 3 calls left, two succeed and the third fails. The count then stays at 0, so later calls
// succeed again.
static bool FailsNow(int error) {
    if (!tMayFail || sCallsLeft == 0 || --sCallsLeft != 0) return false;
    sHasFailed = true;
    errno = error;
    return true;
}

// The linker prefers these functions to the system's.
#define FAILS_WITH(error, Result, name, parameters, ...)                                          \
    extern "C" Result name parameters {                                                           \
        static const auto real = reinterpret_cast<Result(*) parameters>(dlsym(RTLD_NEXT, #name)); \
        return FailsNow(error) ? -1 : real(__VA_ARGS__);                                          \
    }
// clang-format off
FAILS_WITH(EMFILE, int, socket, (int domain, int type, int protocol) noexcept, domain, type, protocol)
FAILS_WITH(ENOBUFS, int, setsockopt, (int file, int level, int name, const void* value, socklen_t size) noexcept, file, level, name, value, size)
FAILS_WITH(ENOBUFS, int, getsockopt, (int file, int level, int name, void* value, socklen_t* size) noexcept, file, level, name, value, size)
FAILS_WITH(EPIPE, ssize_t, send, (int file, const void* bytes, size_t size, int flags), file, bytes, size, flags)
FAILS_WITH(EPIPE, ssize_t, sendmsg, (int file, const msghdr* message, int flags), file, message, flags)
FAILS_WITH(ECONNRESET, ssize_t, recv, (int file, void* bytes, size_t size, int flags), file, bytes, size, flags)
FAILS_WITH(ECONNRESET, ssize_t, recvmsg, (int file, msghdr* message, int flags), file, message, flags)
FAILS_WITH(ENOTCONN, int, shutdown, (int file, int how) noexcept, file, how)
// clang-format on

// ---- Tests can't send anything to other machines ----

static bool IsElsewhere(const sockaddr* address) {
    // There is no address if the socket is already connected, and connect has checked that one.
    if (!address) return false;
    if (address->sa_family == AF_INET6) {
        const in6_addr& to = reinterpret_cast<const sockaddr_in6*>(address)->sin6_addr;
        // An IPv4 address can be written as IPv6, such as ::ffff:127.0.0.1. Its first byte is then
        // at index 12.
        return !IN6_IS_ADDR_LOOPBACK(&to) && !(IN6_IS_ADDR_V4MAPPED(&to) && to.s6_addr[12] == 127);
    }
    return address->sa_family == AF_INET
        && ntohl(reinterpret_cast<const sockaddr_in*>(address)->sin_addr.s_addr) >> 24 != 127;
}

extern "C" int connect(int file, const sockaddr* address, socklen_t size) {
    static const auto real = reinterpret_cast<decltype(&connect)>(dlsym(RTLD_NEXT, "connect"));
    // FailsNow comes first, so an attempt to reach another machine is counted as well.
    if (!FailsNow(ENETUNREACH) && !IsElsewhere(address)) return real(file, address, size);
    errno = ENETUNREACH;
    return -1;
}

extern "C" ssize_t sendto(
    int file, const void* bytes, size_t count, int flags, const sockaddr* address, socklen_t size) {
    static const auto real = reinterpret_cast<decltype(&sendto)>(dlsym(RTLD_NEXT, "sendto"));
    // Not counted by FailsNow, unlike connect; only the address matters here.
    if (!IsElsewhere(address)) return real(file, bytes, count, flags, address, size);
    errno = ENETUNREACH;
    return -1;
}

namespace qd {

FailingCall::FailingCall(int number) {
    Network::Run([] { tMayFail = true; });
    sHasFailed = false;
    // Set last, since a failure before sHasFailed is cleared would be forgotten.
    sCallsLeft = number;
}

FailingCall::~FailingCall() { sCallsLeft = 0; }

// If this is false, fewer calls were made than the number given, so a test that tries 1, 2, 3 and
// so on can stop.
bool FailingCall::HasFailed() { return sHasFailed; }

}  // namespace qd
