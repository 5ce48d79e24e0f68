#include "Classes/Manager/Reply.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

Reply Reply::parse(std::string_view json) {
    auto document = std::make_shared<rapidjson::Document>();
    // Iterative: a reply nested a million deep must not exhaust the stack.
    document->Parse<rapidjson::kParseIterativeFlag>(json.data(), json.size());
    if (document->HasParseError()) return {};
    const rapidjson::Value* root = document.get();
    return {std::move(document), root};
}

const rapidjson::Value* Reply::find(const char* name) const {
    if (!value || !value->IsObject()) return nullptr;
    auto member = value->FindMember(name);
    return member == value->MemberEnd() || member->value.IsNull() ? nullptr : &member->value;
}

Reply Reply::at(const char* name, size_t& place) const {
    if (!value || !value->IsObject()) return {};
    auto begin = value->MemberBegin(), end = value->MemberEnd();
    auto there = begin + static_cast<std::ptrdiff_t>(std::min<size_t>(place, value->MemberCount()));
    if (there == end || there->name != name) there = value->FindMember(name);
    if (there == end || there->value.IsNull()) return {};
    place = static_cast<size_t>(there - begin);
    return {document, &there->value};
}

Reply Reply::operator[](size_t position) const {
    if (position >= size()) return {};
    if (value->IsArray()) return {document, &(*value)[static_cast<unsigned>(position)]};
    return {document, &(value->MemberBegin() + static_cast<std::ptrdiff_t>(position))->value};
}

size_t Reply::size() const {
    if (!value) return 0;
    return value->IsArray() ? value->Size() : value->IsObject() ? value->MemberCount() : 0;
}

std::string Reply::name(size_t position) const {
    if (!value || !value->IsObject() || position >= size()) return {};
    auto& text = (value->MemberBegin() + static_cast<std::ptrdiff_t>(position))->name;
    return {text.GetString(), text.GetStringLength()};
}

int64_t Reply::asBig(int64_t none) const {
    if (!value) return none;
    if (value->IsTrue()) return 1;
    if (value->IsInt64()) return value->GetInt64();
    if (value->IsNumber()) return static_cast<int64_t>(std::clamp(value->GetDouble(), -9e18, 9e18));
    if (!value->IsString()) return none;
    char* end = nullptr;
    int64_t number = std::strtoll(value->GetString(), &end, 10);
    return end == value->GetString() ? none : number;
}

int Reply::asInteger(int none) const {
    return static_cast<int>(
        std::clamp<int64_t>(asBig(none), std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

double Reply::asReal(double none) const {
    if (!value) return none;
    if (value->IsNumber()) return value->GetDouble();
    if (!value->IsString()) return none;
    char* end = nullptr;
    double number = std::strtod(value->GetString(), &end);
    return end == value->GetString() ? none : number;
}

bool Reply::asFlag(bool none) const {
    if (!value) return none;
    if (value->IsBool()) return value->GetBool();
    if (value->IsString() && std::string_view(value->GetString()) == "true") return true;
    return asBig(none) != 0;
}

std::string_view Reply::asView() const {
    return value && value->IsString() ? std::string_view(value->GetString(), value->GetStringLength())
                                      : std::string_view();
}

std::string Reply::asText(std::string_view none) const {
    if (value && value->IsString()) return {value->GetString(), value->GetStringLength()};
    if (value && value->IsInt64()) return std::to_string(value->GetInt64());
    return std::string(none);
}
