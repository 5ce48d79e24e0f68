#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

// A value of an XML property list, the form in which sheets and particles are described. Reading never
// fails: what is absent gives an empty value, and an empty value gives the defaults.
class Plist {
public:
    enum Kind { Nothing, Text, Number, Boolean, Array, Dictionary };

    static Plist parse(std::string_view xml);  // Nothing when the file is damaged

    Kind kind() const { return type; }
    explicit operator bool() const { return type != Nothing; }

    const std::string& text() const { return content; }  // also of a number, as it was written
    double number(double none = 0) const;                // also of a text that is one
    float real(float none = 0) const { return static_cast<float>(number(none)); }
    int integer(int none = 0) const;
    bool boolean(bool none = false) const;

    const Plist& operator[](std::string_view key) const;
    const Plist& operator[](size_t index) const;
    size_t size() const { return members.size(); }
    using Members = std::vector<std::pair<std::string, Plist>>;  // in an array without names
    Members::const_iterator begin() const { return members.begin(); }
    Members::const_iterator end() const { return members.end(); }

private:
    friend class PlistReader;
    Kind type = Nothing;
    std::string content;
    Members members;
};
