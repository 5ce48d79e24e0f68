#pragma once

#include "assets/painter/drawing.h"
#include "assets/painter/texts.h"

// All pictures: those on sheets, described in assets/sheets, and those that are files of their own, in
// assets/pictures.txt. The picture "cave/bag" lies on the sheet "cave". A line "encrypted cave" has that
// sheet encrypted, a line "translated cave" has it made once for each language, and "with cave cave/walls"
// puts the pictures of cave/walls on the sheet cave as well.
class Sheets {
public:
    Sheets(const std::filesystem::path& assets, const Look& look, const TextTable& texts,
           const std::string& key);
    void addJobs(std::vector<Job>& jobs, const std::string& version) const;

private:
    void addSheet(std::vector<Job>& jobs, const std::string& version, const std::string& name,
                  const char* language, const std::string& folder) const;

    const Look& look;
    const TextTable& texts;
    std::string key;
    std::map<std::string, std::vector<Line>> sheets;
    std::vector<Line> pictures;
    std::map<std::string, Line> encryptedSheets, translatedSheets;
};
