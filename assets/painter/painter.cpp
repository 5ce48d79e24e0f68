// Makes the stand-in set of pictures, skeletons, fonts, particles, texts and sounds from the manifests:
//   painter SOURCE_FOLDER OUTPUT_FOLDER TEXTURE_KEY
// and draws an overview of what a manifest describes:
//   painter SOURCE_FOLDER --show FILE.png assets/sheets/cave.txt...
#include "assets/painter/complaints.h"
#include "assets/painter/files.h"
#include "assets/painter/fonts.h"
#include "assets/painter/particles.h"
#include "assets/painter/sheets.h"
#include "assets/painter/show.h"
#include "assets/painter/skeletons.h"
#include "assets/painter/sounds.h"
#include "assets/painter/texts.h"

#include <chrono>
#include <cstdio>

namespace {

// Tells one painter from the next, so that what it makes is made again when it learned something.
std::string versionOf(const std::filesystem::path& assets) {
    std::map<std::string, std::string> sources;
    for (const auto& entry : std::filesystem::directory_iterator(assets / "painter"))
        sources[entry.path().filename()] = readFile(entry.path()).value_or("");
    Digest digest;
    for (const auto& [name, content] : sources) digest.add(content);
    return digest.text();
}

}  // namespace

int main(int count, char** words) {
    std::vector<std::string> arguments(words, words + count);
    if (count < 4) {
        std::fprintf(stderr, "painter SOURCE_FOLDER OUTPUT_FOLDER TEXTURE_KEY\n"
                             "painter SOURCE_FOLDER --show FILE.png MANIFEST...\n");
        return 2;
    }
    std::filesystem::path source = arguments[1], assets = source / "assets";
    readLists(assets / "lists.txt", "assets/lists.txt");
    Look look(assets);
    TextTable texts(assets);
    if (arguments[2] == "--show") {
        std::vector<Line> lines;
        for (int i = 4; i < count; ++i)
            for (Line& line :
                 readManifest(source / arguments[static_cast<size_t>(i)], arguments[static_cast<size_t>(i)]))
                lines.push_back(std::move(line));
        writeFile(arguments[3], png(overview(lines, look, texts)));
        return anyComplaints();
    }

    auto started = std::chrono::steady_clock::now();
    std::string version = versionOf(assets);
    std::vector<Job> jobs;
    texts.addJobs(jobs, version);
    Sheets sheets(assets, look, texts, arguments[3]);
    sheets.addJobs(jobs, version);
    addFonts(jobs, version, assets, look);
    Texts english = [&](const std::string& key) { return texts.text(key, "EN"); };
    addSkeletons(jobs, version, assets, look, english);
    addParticles(jobs, version, assets, look, english);
    addSounds(jobs, assets);
    if (!anyComplaints()) {
        if (int done = work(jobs, arguments[2])) {
            std::chrono::duration<double> took = std::chrono::steady_clock::now() - started;
            std::printf("Made %d of %zu things in %.1f s\n", done, jobs.size(), took.count());
        }
    }
    return anyComplaints();
}
