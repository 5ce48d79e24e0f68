#include "Classes/Manager/SocketIOManager.h"

#include "engine/base/text.h"

#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

using rapidjson::SizeType;
using rapidjson::Value;

SocketIOData* SocketIOData::create(rapidjson::Type type, const std::string& name) {
    return make<SocketIOData>(type == rapidjson::kNumberType ? Value(0) : Value(type), name);
}
SocketIOData* SocketIOData::create(const std::string& text, const std::string& name) {
    return make<SocketIOData>(Value(rapidjson::kStringType), name, text);
}
SocketIOData* SocketIOData::create(int number, const std::string& name) {
    return make<SocketIOData>(Value(number), name);
}

bool SocketIOData::init(Value to, const std::string& called, const std::string& written) {
    value = to;
    name = called;
    text = written;
    return true;
}

SocketIOData* SocketIOData::addMember(SocketIOData* child) {
    if (!value.IsNull() && !value.IsObject() && !value.IsArray())
        logLine("Assert failed: 멤버추가는 부모가 Array 또는 Object타입이여야함!! (NULL)은 보너스여");
    children.push_back(child);
    return child;
}

SocketIOManger* SocketIOManger::getInstance() {
    static auto instance = new SocketIOManger;
    return instance;
}

void SocketIOManger::makeJson(rapidjson::Document& document, Value& parent, SocketIOData* node) {
    auto& memory = document.GetAllocator();
    auto copy = [&](const std::string& text) {
        return Value(text.data(), static_cast<SizeType>(text.size()), memory);
    };
    if (node->value.IsNull()) {
        for (auto& child : node->children) makeJson(document, parent, child);
        return;
    }
    if (!parent.IsObject() && !parent.IsArray()) return;

    Value value = std::move(node->value);
    if (value.IsString()) value = copy(node->text);
    if (value.IsObject() || value.IsArray())
        for (auto& child : node->children) makeJson(document, value, child);
    if (parent.IsObject()) parent.AddMember(copy(node->name), value, memory);
    else parent.PushBack(value, memory);
}

std::string SocketIOManger::makeText(const std::string& eventName,
                                     std::initializer_list<SocketIOData*> nodes) {
    rapidjson::Document message(rapidjson::kObjectType);
    makeJson(message, message, SocketIOData::create(eventName, "name"));
    SocketIOData* data = *nodes.begin();
    if (data && data->name.empty() && data->value.IsObject()) data->name = "args";
    for (SocketIOData* node : nodes)
        if (node) makeJson(message, message, node);
    rapidjson::StringBuffer text;
    rapidjson::Writer<rapidjson::StringBuffer> writer(text);
    message.Accept(writer);
    return text.GetString();
}

SocketIO* SocketIOManger::getSocket(const std::string& name) {
    size_t end = name.find('_');
    return sockets[end == std::string::npos ? name : name.substr(0, std::max<size_t>(end, 1) - 1)];
}
