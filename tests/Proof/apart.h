#pragma once

#include <functional>
#include <string>

// What a process wants to be known by the time it crashes.
class Notes {
public:
    Notes(int file, std::string folder) : folder(std::move(folder)), file(file) {}
    void add(const std::string& line);
    void instead(const std::string& line);  // of all before

    const std::string folder;  // where the process may write; gone with it

private:
    int file;
};

// Works in a process of its own, which is ended once it has noted nothing for a minute. When it fails or
// crashes, so does the test, and tells what was noted and said last.
void apart(const std::string& name, const std::function<void(Notes& notes)>& work);
