#include "Classes/Common/Follow.h"

#include "Classes/Manager/Database.h"

void follow(Node* owner, std::function<void()> show) {
    show();
    owner->eachFrame([show = std::move(show), shown = db::state()](double) mutable {
        if (shown == db::state()) return;
        show();
        shown = db::state();
    });
}
