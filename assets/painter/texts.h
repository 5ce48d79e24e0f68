#pragma once

#include "assets/painter/work.h"

#include <map>

// The game's text table: a line for each key, a column for each language.
class TextTable {
public:
    // Complains about a key that stands twice, a missing text, and texts whose places ("%d") differ from the
    // English ones: the game fills in the same values whatever the language.
    explicit TextTable(const std::filesystem::path& assets);

    // Languages are "EN", "KR" ...; a key may name its own: "KR:cancel".
    std::string text(const std::string& key, const std::string& language) const;
    bool has(const std::string& key) const { return texts.contains(key); }

    // The table itself, and the same texts in the form that the partners' shop screens read.
    void addJobs(std::vector<Job>& jobs, const std::string& version) const;

private:
    std::string content;
    std::vector<std::string> languages;
    std::map<std::string, std::map<std::string, std::string>> texts;
};
