#include "tests/Proof/apart.h"

#include "desktop/phone.h"
#include "engine/base/text.h"
#include "tests/support/folder.h"

#include <gtest/gtest.h>

#include <csignal>
#include <fcntl.h>
#include <fstream>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

void Notes::add(const std::string& line) {
    std::string whole = line + "\n";
    if (write(file, whole.data(), whole.size()) < 0) _exit(1);
}

void Notes::instead(const std::string& line) {
    if (ftruncate(file, 0) != 0) _exit(1);
    add(line);
}

static std::string contentOf(const std::string& path) {
    std::ifstream file(path);
    return std::string(std::istreambuf_iterator<char>(file), {});
}

static int failures() {
    return testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count();
}

void apart(const std::string& name, const std::function<void(Notes& notes)>& work) {
    TestFolder folder;
    std::string noted = folder.path + "noted", said = folder.path + "said";
    int before = failures();  // of rounds that went before
    pid_t child = fork();
    if (child == 0) {
        constexpr int mode = O_CREAT | O_WRONLY | O_APPEND;
        int words = open(said.c_str(), mode, 0600);
        dup2(words, 1);
        dup2(words, 2);
        Notes notes(open(noted.c_str(), mode, 0600), folder.path + "own/");
        mkdir(notes.folder.c_str(), 0700);
        work(notes);
        phone::end(failures() > before);
    }
    int status = 0;
    constexpr double patience = 60, moment = 0.01;
    timespec last{};
    for (double quiet = 0; waitpid(child, &status, WNOHANG) == 0; quiet += moment) {
        struct stat file {};
        stat(noted.c_str(), &file);
        if (file.st_mtim.tv_sec != last.tv_sec || file.st_mtim.tv_nsec != last.tv_nsec) quiet = 0;
        last = file.st_mtim;
        if (quiet > patience) kill(child, SIGABRT);
        usleep(static_cast<useconds_t>(moment * 1e6));
    }
    if (status == 0) return;
    std::string words = contentOf(said);
    constexpr size_t most = 8000;
    size_t from =
        std::min(words.find("ERROR: "), words.size() - std::min(words.size(), most));  // of a sanitizer
    ADD_FAILURE() << name
                  << (WIFSIGNALED(status) ? format(" ended by signal %d", WTERMSIG(status)) : " failed")
                  << "; it was at:\n"
                  << contentOf(noted) << "and said:\n"
                  << words.substr(from, most);
}
