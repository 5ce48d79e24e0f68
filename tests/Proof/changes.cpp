#include "tests/Proof/changes.h"

#include "Classes/Manager/Database.h"

#include <csignal>
#include <sqlite3.h>
#include <unistd.h>

static int left = 0;

static int onCommit(void*) {
    if (left > 0 && --left == 0) kill(getpid(), SIGKILL);
    return 0;
}

static int watch(sqlite3* opened, char**, const void*) {
    sqlite3_commit_hook(opened, onCommit, nullptr);
    return SQLITE_OK;
}

// Before anything is opened: each connection is watched from its beginning.
static const int watching = sqlite3_auto_extension(reinterpret_cast<void (*)()>(watch));

void endAtChange(int number) { left = watching == SQLITE_OK ? number : 0; }
