#pragma once

#include "server/json.h"
#include "server/route.h"
#include "server/store.h"
#include "tests/support/folder.h"

#include <gtest/gtest.h>

// The sample world without connections: it is asked directly, as a new player unless a test names another.
class SampleServer : public testing::Test {
protected:
    SampleServer() { server::store::open(folder.path); }

    static server::Json ask(const std::string& path, server::Request::Pairs fields = {},
                            const char* user = "1") {
        fields.emplace_back("user_no", user);
        fields.emplace_back("update", "9999999999");  // who knows the catalogue
        return server::Json::parse((*server::findRoute(path))({.fields = std::move(fields)}).body);
    }

    TestFolder folder;
};
