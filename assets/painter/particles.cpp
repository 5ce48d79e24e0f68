/*
 * Turns each line of assets/particles.txt into a job that makes two files: a property list of
 * numbers and the picture that goes with it. Words that carry numbers are moved from the line into
 * the list, and what is left is painted like any manifest line. The words are looked at only when
 * the job runs, so complaints about them come then.
 */
#include "assets/painter/particles.h"

#include "assets/painter/complaints.h"
#include "assets/painter/files.h"

#include <algorithm>

namespace {

// Where the two numbers of a word go in the property list; behind a ">" come two more.
struct Word {
    const char* name;
    // The first two take what stands before a ">", the others what follows it. Unused places are
    // null, by which a number too many is noticed.
    const char* keys[4];
};
constexpr Word known[]{
    {"most", {"maxParticles"}},
    {"lasts", {"duration"}},
    {"life", {"particleLifespan", "particleLifespanVariance"}},
    {"angle", {"angle", "angleVariance"}},
    {"speed", {"speed", "speedVariance"}},
    {"area", {"sourcePositionVariancex", "sourcePositionVariancey"}},
    {"pull", {"gravityx", "gravityy"}},
    {"from", {"startParticleSize", "startParticleSizeVariance"}},
    {"to", {"finishParticleSize", "finishParticleSizeVariance"}},
    {"spin", {"rotationStart", "rotationStartVariance", "rotationEnd", "rotationEndVariance"}},
    {"fade", {"startColorAlpha", "startColorVarianceAlpha", "finishColorAlpha", "finishColorVarianceAlpha"}},
    {"radius", {"maxRadius", "maxRadiusVariance", "minRadius", "minRadiusVariance"}},
    {"round", {"rotatePerSecond", "rotatePerSecondVariance"}},
};

std::vector<MadeFile> makeParticles(const Line& line, const Look& look, const Texts& texts) {
    std::map<std::string, double> values{
        {"duration", -1},        {"startColorRed", 1},     {"startColorGreen", 1},
        {"startColorBlue", 1},   {"startColorAlpha", 1},   {"finishColorRed", 1},
        {"finishColorGreen", 1}, {"finishColorBlue", 1},   {"finishColorAlpha", 1},
        {"emitterType", 0},      {"blendFuncSource", 770}, {"blendFuncDestination", 771}};
    Line picture = line;
    // The test does more than choose: a word it removes has also put its numbers into `values`.
    std::erase_if(picture.words, [&](const std::string& word) {
        std::string_view value;
        if (word == "blend=add") return values["blendFuncDestination"] = 1, true;
        for (const Word& one : known) {
            if (!option(word, one.name, value)) continue;
            if (std::string_view(one.name) == "radius") values["emitterType"] = 1;
            int at = 0;
            for (const std::string& side : split(value, '>')) {
                int next = at;
                // "spin=0,10>90" sets rotationStart to 0, rotationStartVariance to 10 and
                // rotationEnd to 90. The order of the checks matters, as the first two keep the
                // lookup within the keys and off a null one.
                for (const std::string& part : split(side, ','))
                    if (next > 3 || !one.keys[next] || !number(part, values[one.keys[next++]]))
                        complain(line.where, "what does \"" + word + "\" mean?");
                at = 2;
            }
            return true;
        }
        return false;
    });

    const std::string& name = line.words[0];
    std::string list = "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<plist version=\"1.0\"><dict>\n";
    for (const auto& [key, value] : values)
        list += "<key>" + key + "</key><real>" + std::to_string(value) + "</real>\n";
    // Just the last part of the name, as both files lie in the same folder. Without a "/" rfind()
    // + 1 is 0 and the name stays whole.
    list += "<key>textureFileName</key><string>" + name.substr(name.rfind('/') + 1) +
            ".png</string>\n</dict></plist>\n";
    return {{"Images/" + name + ".plist", list},
            {"Images/" + name + ".png", png(paint(picture, look, texts))}};
}

}  // namespace

void addParticles(std::vector<Job>& jobs, const std::string& version, const std::filesystem::path& assets,
                  const Look& look, const Texts& texts) {
    for (const Line& line : readManifest(assets / "particles.txt", "assets/particles.txt")) {
        Digest digest;
        digest.add(version);
        digest.add(look.digest(line));
        // The job copies the line and `texts`, because the lines are gone when it runs, but refers
        // to `look`, which has to outlive the jobs.
        jobs.push_back(
            {line.words[0], digest.text(), [=, &look] { return makeParticles(line, look, texts); }});
    }
}
