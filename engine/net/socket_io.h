#pragma once

#include "engine/base/object.h"

#include <functional>
#include <map>
#include <string>

// A connection to a Socket.IO server over WebSocket. All connections share one network thread; everything is
// told on the engine thread, in order. A client lives until it has told its end, whether it is held or not.
class SocketIO : public Object {
public:
    // Who opened the connection. It is told exactly one end, onClose() or onError(), also when the connection
    // never came to be. When the delegate itself is gone, the connection closes before long.
    class Delegate : public Object {
    public:
        virtual void onConnect(SocketIO* client) = 0;
        virtual void onMessage(SocketIO* client, const std::string& text) {}  // the event "message"
        virtual void onClose(SocketIO* client) = 0;
        virtual void onError(SocketIO* client, const std::string& why) = 0;  // it couldn't be opened
    };

    // The address is "http://host:port" or the same with https, ws or wss.
    static SocketIO* connect(const std::string& address, Delegate* delegate) {
        return make<SocketIO>(address, delegate);
    }
    bool init(const std::string& address, Delegate* to);

    // Calls back at each event of that name with its argument: a text as it is, anything else as JSON.
    void on(const std::string& event, std::function<void(const std::string&)> callback);

    // Sends an event with one text argument. False when the connection isn't open.
    bool emit(const std::string& event, const std::string& text);

    void disconnect();  // after what was sent before; onClose() comes at the next frame
    bool isOpen() const { return state == Open; }

    class Connection;  // what a client has in the network

private:
    Ref<Delegate> listener();  // null closes the connection
    void opened();
    void received(const std::string& event, const std::string& text);
    void ended(const std::string& why);

    enum { Connecting, Open, Closed } state = Connecting;
    int number = 0;
    WeakRef<Delegate> delegate;
    std::map<std::string, std::function<void(const std::string&)>> callbacks;
    std::shared_ptr<Connection> connection;
};
