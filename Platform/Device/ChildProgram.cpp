#include "Platform/Device/ChildProgram.h"
#include <csignal>
#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace qd {

std::unique_ptr<ChildProgram> ChildProgram::Start(const std::vector<std::string>& arguments) {
    std::vector<char*> texts;
    for (const std::string& argument : arguments) texts.push_back(const_cast<char*>(argument.c_str()));
    texts.push_back(nullptr);

    int input[2], output[2];
    if (pipe2(input, O_CLOEXEC) != 0) return nullptr;
    if (pipe2(output, O_CLOEXEC) != 0) return close(input[0]), close(input[1]), nullptr;
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, input[0], STDIN_FILENO);
    posix_spawn_file_actions_adddup2(&actions, output[1], STDOUT_FILENO);
    // The child process mustn't inherit other open files. A connection could otherwise stay open after this program has
    // closed it.
    posix_spawn_file_actions_addclosefrom_np(&actions, STDERR_FILENO + 1);
    pid_t program = 0;
    const bool hasStarted = posix_spawnp(&program, texts[0], &actions, nullptr, texts.data(), environ) == 0;
    posix_spawn_file_actions_destroy(&actions);
    close(input[0]);
    close(output[1]);
    if (hasStarted) return std::unique_ptr<ChildProgram>(new ChildProgram(program, input[1], output[0]));
    close(input[1]);
    close(output[0]);
    return nullptr;
}

ChildProgram::~ChildProgram() {
    close(mInput);
    close(mOutput);
    waitpid(mProgram, nullptr, 0);
}

std::string ChildProgram::Read() {
    char bytes[4096];
    const ssize_t count = read(mOutput, bytes, sizeof bytes);
    return {bytes, static_cast<size_t>(std::max<ssize_t>(count, 0))};
}

void ChildProgram::Write(std::string_view text) const {
    // Writing to a program that has ended raises the signal SIGPIPE, which would end this program, too. With the signal
    // blocked, only the write fails.
    sigset_t pipe;
    sigemptyset(&pipe);
    sigaddset(&pipe, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &pipe, nullptr);
    while (!text.empty()) {
        const ssize_t count = write(mInput, text.data(), text.size());
        if (count <= 0) return;  // the other program has ended; `Read` reports that
        text.remove_prefix(static_cast<size_t>(count));
    }
}

bool ChildProgram::HasEnded() const {
    siginfo_t end = {};
    return waitid(P_PID, static_cast<id_t>(mProgram), &end, WEXITED | WNOHANG | WNOWAIT) == 0 && end.si_pid == mProgram;
}

void ChildProgram::Stop() { kill(mProgram, SIGTERM); }

}  // namespace qd
