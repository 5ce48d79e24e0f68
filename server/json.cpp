#include "server/json.h"

#include <cstdlib>
#include <rapidjson/reader.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

namespace server {

namespace {

// Builds the value while the text is read. `open` are the lists and objects begun, from the outside in.
class Builder : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Builder> {
public:
    explicit Builder(Json& root) : root(root) {}

    bool Null() { return put({}); }
    bool Bool(bool value) { return put(value); }
    bool Int(int value) { return put(value); }
    bool Uint(unsigned value) { return put(value); }
    bool Int64(int64_t value) { return put(value); }
    bool Uint64(uint64_t value) {
        return value <= INT64_MAX ? put(static_cast<int64_t>(value)) : put(static_cast<double>(value));
    }
    bool Double(double value) { return put(value); }
    bool String(const char* text, rapidjson::SizeType length, bool) { return put(std::string(text, length)); }
    bool Key(const char* text, rapidjson::SizeType length, bool) {
        name.assign(text, length);
        return true;
    }
    bool StartObject() { return begin(Json(std::initializer_list<Json::Member>{})); }
    bool StartArray() { return begin(Json::list()); }
    bool EndObject(rapidjson::SizeType) { return end(); }
    bool EndArray(rapidjson::SizeType) { return end(); }

private:
    Json& place() {
        if (open.empty()) return root;
        if (open.back()->isObject()) return (*open.back())[name];
        return open.back()->elements().emplace_back();
    }
    bool put(Json value) {
        place() = std::move(value);
        return true;
    }
    bool begin(Json empty) {
        Json& at = place();
        at = std::move(empty);
        open.push_back(&at);
        return open.size() < 200;  // what nests deeper is no message but an attack
    }
    bool end() {
        open.pop_back();
        return true;
    }

    Json& root;
    std::string name;
    std::vector<Json*> open;
};

using Writer = rapidjson::Writer<rapidjson::StringBuffer>;

struct Write {
    Writer& to;

    void operator()(std::monostate) { to.Null(); }
    void operator()(bool value) { to.Bool(value); }
    void operator()(int64_t value) { to.Int64(value); }
    void operator()(double value) {
        if (!to.Double(value)) to.Null();  // JSON knows no infinity
    }
    void operator()(const std::string& value) {
        to.String(value.data(), static_cast<rapidjson::SizeType>(value.size()));
    }
    void operator()(const std::vector<Json>& list) {
        to.StartArray();
        for (auto& element : list) element.visit(*this);
        to.EndArray();
    }
    void operator()(const std::vector<Json::Member>& object) {
        to.StartObject();
        for (auto& [name, member] : object) {
            (*this)(name);
            member.visit(*this);
        }
        to.EndObject();
    }
};

}  // namespace

Json Json::list(std::vector<Json> elements) {
    Json list;
    list.value = std::move(elements);
    return list;
}

Json Json::parse(std::string_view text) {
    Json result;
    Builder builder(result);
    rapidjson::MemoryStream stream(text.data(), text.size());
    rapidjson::Reader reader;
    if (reader.Parse(stream, builder).IsError()) return {};
    return result;
}

std::string Json::text() const {
    rapidjson::StringBuffer buffer;
    Writer writer(buffer);
    visit(Write{writer});
    return {buffer.GetString(), buffer.GetSize()};
}

double Json::number(double none) const {
    if (auto whole = std::get_if<int64_t>(&value)) return static_cast<double>(*whole);
    auto number = std::get_if<double>(&value);
    return number ? *number : none;
}

int64_t Json::integer(int64_t none) const {
    auto whole = std::get_if<int64_t>(&value);
    return whole ? *whole : none;
}

std::string Json::string(std::string_view none) const {
    auto text = std::get_if<std::string>(&value);
    return text ? *text : std::string(none);
}

const std::vector<Json::Member>& Json::members() const& {
    static const std::vector<Member> none;
    auto object = std::get_if<std::vector<Member>>(&value);
    return object ? *object : none;
}

const std::vector<Json>& Json::elements() const& {
    static const std::vector<Json> none;
    auto list = std::get_if<std::vector<Json>>(&value);
    return list ? *list : none;
}

std::vector<Json>& Json::elements() & {
    if (!std::holds_alternative<std::vector<Json>>(value)) value = std::vector<Json>();
    return std::get<std::vector<Json>>(value);
}

const Json& Json::operator[](std::string_view name) const& {
    static const Json none;
    for (auto& member : members())
        if (member.first == name) return member.second;
    return none;
}

Json& Json::operator[](std::string_view name) & {
    if (!isObject()) value = std::vector<Member>();
    auto& object = std::get<std::vector<Member>>(value);
    for (auto& member : object)
        if (member.first == name) return member.second;
    return object.emplace_back(std::string(name), Json()).second;
}

void Json::remove(std::string_view name) {
    if (!isObject()) return;
    std::erase_if(std::get<std::vector<Member>>(value), [&](auto& member) { return member.first == name; });
}

int number(const std::string& text) { return std::atoi(text.c_str()); }

}  // namespace server
