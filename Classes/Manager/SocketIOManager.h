#pragma once

#include "engine/net/socket_io.h"

#include <rapidjson/document.h>

// One node of a message to a socket server: a JSON value, the name under which an object holds it, and the
// nodes in it. A null node only groups its children.
class SocketIOData : public Object {
public:
    static SocketIOData* create(rapidjson::Type type, const std::string& name);  // empty, or 0
    static SocketIOData* create(const std::string& text, const std::string& name);
    static SocketIOData* create(int number, const std::string& name);

    SocketIOData* addMember(SocketIOData* child);  // to an object, an array or a null node; gives the child

    bool init(rapidjson::Value to, const std::string& called, const std::string& written = "");

private:
    friend class SocketIOManger;

    rapidjson::Value value;
    std::string name, text;
    std::vector<Ref<SocketIOData>> children;
};

// Opens connections to socket servers and sends them messages built of nodes.
class SocketIOManger {
public:
    static SocketIOManger* getInstance();

    static SocketIO* connection(SocketIO::Delegate* delegate, const std::string& url) {
        return SocketIO::connect(url, delegate);
    }

    // Emits the event with the text {"name":event,"args":{...}}. "args" is the first node, when it is an
    // object without a name; the others stand beside it under their own names.
    template<class... Nodes>
    static void send(SocketIO* client, const std::string& eventName, SocketIOData* data, Nodes... more) {
        client->emit(eventName, makeText(eventName, {data, more...}));
    }
    static std::string makeText(const std::string& eventName, std::initializer_list<SocketIOData*> nodes);

    // Moves a node with all that is in it into an object or an array: a tree is sent once.
    static void makeJson(rapidjson::Document& document, rapidjson::Value& parent, SocketIOData* node);

    // The client of a channel like "chat1_ko", under the name "chat"; null when there is none.
    SocketIO* getSocket(const std::string& name);

private:
    std::map<std::string, Ref<SocketIO>> sockets;
};
