#include "Classes/Common/Hub/VisitCave.h"

#include "Classes/Common/Alert.h"
#include "Classes/Session/Request.h"

void visitCaveOf(Node* owner, const std::string& userCode) {
    request(owner, "social/friend_detail.php", {{"code", userCode}}, [](const Reply& reply) {
        if (reply.has("dragons")) visitCave(reply);
        else if (reply.has("msg")) noticeText(reply.text("msg"));
        else notice("networkError2");
    });
}
