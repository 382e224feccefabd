// Deletes what each test has written below `testing::TempDir()`. At the start, it also deletes what crashed tests have
// left there.
#include <charconv>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>
#include <string>
#include <unistd.h>

namespace {

namespace fs = std::filesystem;

// The process id in the folder's name keeps test programs that run at the same time from deleting
// each other's files.
class TestFolder : public testing::EmptyTestEventListener {
public:
    TestFolder() {
        std::error_code problem;
        const fs::path place = fs::temp_directory_path(problem);
        RemoveFrom(place, &IsLeft);
        mPath = place / (std::string(PREFIX) + std::to_string(mOwner));
        fs::create_directories(mPath, problem);
        // `testing::TempDir()` reads this variable. The slash at the end lets tests append a file
        // name directly.
        setenv("TEST_TMPDIR", (mPath.string() + "/").c_str(), 1);
    }

    ~TestFolder() override {
        std::error_code ignored;
        // A forked child may run this too, but must not delete its parent's folder.
        if (getpid() == mOwner) fs::remove_all(mPath, ignored);
    }

    void OnTestEnd(const testing::TestInfo&) override {
        RemoveFrom(mPath, [](const fs::path&) { return true; });
    }
private:
    static void RemoveFrom(const fs::path& folder, bool (*isToGo)(const fs::path& path)) {
        std::error_code problem, ignored;
        for (fs::directory_iterator entry(folder, problem), end; !problem && entry != end; entry.increment(problem))
            if (isToGo(entry->path())) fs::remove_all(entry->path(), ignored);
    }

    // Signal 0 only asks whether the process exists: "qd-tests-4711" is left over once `kill`
    // reports ESRCH for 4711. EPERM means that it runs under another user, so the folder stays.
    // Without a number, `owner` stays 0, which `kill` would take for the caller's process group.
    static bool IsLeft(const fs::path& path) {
        const std::string name = path.filename().string();
        int owner = 0;
        if (!name.starts_with(PREFIX)) return false;
        std::from_chars(name.data() + PREFIX.size(), name.data() + name.size(), owner);
        return owner > 0 && kill(owner, 0) != 0 && errno == ESRCH;
    }

    static constexpr std::string_view PREFIX = "qd-tests-";
    const pid_t mOwner = getpid();
    fs::path mPath;
};

// Runs before `main`, so the listener is there before the first test starts.
const bool IS_SET = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new TestFolder);  // the list of listeners deletes it later
    return true;
}();

}  // namespace
