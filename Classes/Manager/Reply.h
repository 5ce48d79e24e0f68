#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include <rapidjson/document.h>

// Reads a server's JSON without ever failing: what is absent, of another type or unreadable gives the
// default. Numbers may come as texts, as the server's language likes to send them, and 1 as true.
//
//     for (Reply dragon : reply["Dragons"]) names.push_back(dragon.text("D_NAME"));
class Reply {
public:
    Reply() = default;  // of nothing
    static Reply parse(std::string_view json);

    bool isReadable() const { return value; }  // false: the text was no JSON
    bool has(const char* name) const { return find(name); }

    int integer(const char* name, int none = 0) const { return (*this)[name].asInteger(none); }
    int64_t big(const char* name, int64_t none = 0) const { return (*this)[name].asBig(none); }
    double real(const char* name, double none = 0) const { return (*this)[name].asReal(none); }
    bool flag(const char* name, bool none = false) const { return (*this)[name].asFlag(none); }
    std::string text(const char* name, std::string_view none = "") const {
        return (*this)[name].asText(none);
    }

    int asInteger(int none = 0) const;  // cut to 32 bits
    int64_t asBig(int64_t none = 0) const;
    double asReal(double none = 0) const;
    bool asFlag(bool none = false) const;  // true, a number other than 0, or "true"
    std::string asText(std::string_view none = "") const;
    std::string_view asView() const;  // of a text; it lives as long as the reply

    Reply operator[](const char* name) const { return {document, find(name)}; }
    // The same for who reads many alike rows: looks first where the row before had it.
    Reply at(const char* name, size_t& place) const;
    Reply operator[](size_t position) const;
    size_t size() const;                      // of an array or object; anything else has none
    std::string name(size_t position) const;  // of an object's member

    class Iterator {
    public:
        Iterator(const Reply& of, size_t at) : list(of), position(at) {}
        Reply operator*() const { return list[position]; }
        Iterator& operator++() { return ++position, *this; }
        bool operator!=(const Iterator& other) const { return position != other.position; }

    private:
        const Reply& list;
        size_t position;
    };
    Iterator begin() const { return {*this, 0}; }
    Iterator end() const { return {*this, size()}; }

    const rapidjson::Value* json() const { return value; }

private:
    Reply(std::shared_ptr<const rapidjson::Document> of, const rapidjson::Value* at) :
        document(std::move(of)),
        value(at) {}
    const rapidjson::Value* find(const char* name) const;

    std::shared_ptr<const rapidjson::Document> document;  // kept alive by every part of it
    const rapidjson::Value* value = nullptr;
};
