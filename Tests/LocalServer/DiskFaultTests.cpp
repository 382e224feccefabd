#include "LocalServer/World/World.h"
#include "Platform/Base/Workers.h"
#include "Platform/Device/Preferences.h"
#include "Platform/Device/Secrets.h"
#include "Tests/Support/CapturedConsole.h"
#include <atomic>
#include <cerrno>
#include <cstdarg>
#include <fcntl.h>
#include <filesystem>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

// These functions replace the system's functions in this program. After a certain number of calls, one of them fails,
// or the program ends as if the machine had stopped. Half of the data has been written to the file by then.
static std::atomic<int> sCallsUntilFault = 0;  // 0 means that no call fails
static bool sStopsThere = false;

static bool FailsNow(int file = -1, const void* bytes = nullptr, size_t size = 0) {
    if (sCallsUntilFault == 0 || --sCallsUntilFault != 0) return false;
    if (size) syscall(SYS_write, file, bytes, size / 2);
    if (sStopsThere) _exit(0);
    errno = EIO;
    return true;
}

extern "C" {
ssize_t write(int file, const void* bytes, size_t size) {
    return FailsNow(file, bytes, size) ? -1 : syscall(SYS_write, file, bytes, size);
}
int fsync(int file) { return FailsNow() ? -1 : static_cast<int>(syscall(SYS_fsync, file)); }
int rename(const char* from, const char* to) noexcept {
    return FailsNow() ? -1 : renameat(AT_FDCWD, from, AT_FDCWD, to);
}
int open(const char* path, int flags, ...) {
    va_list more;
    va_start(more, flags);
    const mode_t mode = flags & O_CREAT ? va_arg(more, mode_t) : 0;
    va_end(more);
    return (flags & O_CREAT) && FailsNow() ? -1 : openat(AT_FDCWD, path, flags, mode);
}
}

namespace qd {

static std::string sFolder;

// Saves a number twice: first in a new file, then as a change of a single player. Returns whether both have worked.
static bool SaveWorld(int number) {
    server::World world;
    std::string problem;
    if (!world.Load("LocalServer/World.json", sFolder + "/players.json", problem)) return false;
    while (world.PlayerCount() < 4) world.Add("mockid", std::to_string(world.PlayerCount()));
    for (int time = 0; time < 2; ++time) {
        server::Player* player = world.Find("mockid", "1");
        player->Base.Find("Ore")->Values[0].second = number;
        player->IsSaved = false;
        while (!world.Save()) std::this_thread::yield();
        world.FinishSaving();
    }
    return world.Problem().empty();
}

static int ReadWorld() {
    server::World world;
    std::string problem;
    int number = 0;
    EXPECT_TRUE(world.Load("LocalServer/World.json", sFolder + "/players.json", problem)) << problem;
    server::Player* player = world.Find("mockid", "1");
    return player && player->Base.Find("Ore")->Values[0].second.Read(number) ? number : 0;
}

static bool SaveSecret(int number) {
    Secrets::Open(Secrets::Storage::FILE, sFolder + "/secrets.json");
    return Secrets::Set("GuestToken", std::to_string(number));
}

static int ReadSecret() {
    Secrets::Open(Secrets::Storage::FILE, sFolder + "/secrets.json");
    return std::atoi(Secrets::Get("GuestToken").c_str());
}

static bool SavePreference(int number) {
    Preferences::Open(sFolder + "/preferences.json");
    Preferences::SetInt("volume", number);
    return Preferences::Save();
}

static int ReadPreference() {
    Preferences::Open(sFolder + "/preferences.json");
    return Preferences::GetInt("volume");
}

// Saving makes several calls of the system. Each of them fails once, and once the machine stops there. Earlier data
// must never be lost. If saving reports success, the new data must be there. The next attempt must work.
TEST(DiskFaults, SavedDataSurvivesFailuresAtAnyStep) {
    const struct {
        const char* Name;
        bool (*Save)(int number);
        int (*Read)();
    } ROWS[] = {{"the world", SaveWorld, ReadWorld}, {"secrets", SaveSecret, ReadSecret},
        {"preferences", SavePreference, ReadPreference}};
    const CapturedConsole console;
    Workers::SetPaused(true);  // a forked process has no other threads that could do the work
    sFolder = testing::TempDir() + "qd-faults-" + std::to_string(getpid());
    for (const auto& row : ROWS)
        for (const bool stops : {false, true}) {
            int call = 1;
            for (bool isHit = true; isHit; ++call) {
                SCOPED_TRACE(fmt::format("{}: call {} {}", row.Name, call, stops ? "is the last one" : "fails"));
                std::filesystem::remove_all(sFolder);
                std::filesystem::create_directories(sFolder);
                ASSERT_TRUE(row.Save(1) && row.Save(2));
                bool isKept = false;
                if (stops) {
                    const pid_t saver = fork();
                    if (saver == 0) {
                        sStopsThere = true;
                        sCallsUntilFault = call;
                        row.Save(3);
                        _exit(1);  // `call` is larger than the number of calls, so none has failed
                    }
                    int status = 0;
                    waitpid(saver, &status, 0);
                    ASSERT_TRUE(WIFEXITED(status));
                    isHit = WEXITSTATUS(status) == 0;
                } else {
                    sCallsUntilFault = call;
                    isKept = row.Save(3);
                    isHit = sCallsUntilFault.exchange(0) == 0;
                }
                const int number = row.Read();
                EXPECT_TRUE(number == 3 || (number == 2 && !isKept)) << number;
                EXPECT_TRUE(row.Save(4));
                EXPECT_EQ(row.Read(), 4);
            }
            EXPECT_GT(call, 4) << "or it wrote nothing";
        }
    Secrets::Close();
    Preferences::Close();
    Workers::SetPaused(false);
}

}  // namespace qd
