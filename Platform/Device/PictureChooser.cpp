#include "Platform/Device/PictureChooser.h"
#include <csignal>
#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace qd {

// Starts a program whose output comes through `output`; 0 when there is none of that name.
static int StartProgram(const char* const* arguments, int& output) {
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) return 0;
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
    pid_t program = 0;
    const bool hasStarted = posix_spawnp(&program, arguments[0], &actions, nullptr, const_cast<char* const*>(arguments), environ) == 0;
    posix_spawn_file_actions_destroy(&actions);
    close(ends[1]);
    if (hasStarted) return output = ends[0], program;
    close(ends[0]);
    return 0;
}

PictureChooser::PictureChooser(std::function<void(const std::string& path)> onChosen) {
    static constexpr const char* PROGRAMS[][4] = {
        {"zenity", "--file-selection", "--file-filter=*.png *.jpg *.jpeg", nullptr},
        {"kdialog", "--getopenfilename", ".", nullptr},
    };
    int output = -1;
    for (const auto& program : PROGRAMS) if (!mProgram) mProgram = StartProgram(program, output);
    mThread = std::thread([output, onChosen = std::move(onChosen)] {
        std::string path;
        char bytes[4096];
        if (output >= 0) {
            for (ssize_t count; (count = read(output, bytes, sizeof bytes)) > 0;) path.append(bytes, static_cast<size_t>(count));
            close(output);
        }
        onChosen(path.substr(0, path.find('\n')));
    });
}

PictureChooser::~PictureChooser() {
    if (mProgram) kill(mProgram, SIGTERM);
    mThread.join();
    if (mProgram) waitpid(mProgram, nullptr, 0);
}

}  // namespace qd
