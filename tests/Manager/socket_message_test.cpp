#include "Classes/Manager/SocketIOManager.h"

#include <gtest/gtest.h>

namespace {

SocketIOData* object(const char* name) { return SocketIOData::create(rapidjson::kObjectType, name); }

TEST(SocketMessage, TreeBecomesOneText) {
    auto args = object("");
    args->addMember(SocketIOData::create("a \"용\"", "nickname"));
    args->addMember(SocketIOData::create(-7, "userno"));
    args->addMember(SocketIOData::create(rapidjson::kNumberType, "zero"));
    args->addMember(SocketIOData::create(rapidjson::kTrueType, "on"));
    auto numbers = args->addMember(SocketIOData::create(rapidjson::kArrayType, "numbers"));
    for (int i = 1; i <= 3; ++i) numbers->addMember(SocketIOData::create(i, "unused"));
    auto group = args->addMember(SocketIOData::create(rapidjson::kNullType, "unused"));
    group->addMember(SocketIOData::create("ko", "lang"));
    group->addMember(object("empty"));
    // A text can't hold anything.
    group->addMember(SocketIOData::create("b", "text"))->addMember(SocketIOData::create(1, "lost"));
    EXPECT_EQ(
        SocketIOManger::makeText("join", {args}),
        R"({"name":"join","args":{"nickname":"a \"용\"","userno":-7,"zero":0,"on":true,"numbers":[1,2,3],)"
        R"("lang":"ko","empty":{},"text":"b"}})");

    EXPECT_EQ(SocketIOManger::makeText("move", {object("room"), SocketIOData::create("ko", "lang"), nullptr}),
              R"({"name":"move","room":{},"lang":"ko"})");
}

TEST(SocketMessage, NoClientIsRegistered) {
    for (auto name : {"chat_1", "chat", "_", ""})
        EXPECT_EQ(SocketIOManger::getInstance()->getSocket(name), nullptr);
}

}  // namespace
