/*
 * Makes the jobs whose results aren't in the output folder yet, on several threads, and returns
 * how many those were, failed ones included. A lock on the folder keeps two runs apart, and Record
 * tells from its list which jobs are done. Each finished job adds its line at once; what is out of
 * date goes only at the end of a run without complaints.
 */
#include "assets/painter/work.h"

#include "assets/painter/complaints.h"
#include "assets/painter/files.h"
#include "assets/painter/manifest.h"

#include <atomic>
#include <fcntl.h>
#include <fstream>
#include <map>
#include <mutex>
#include <set>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

namespace {

namespace fs = std::filesystem;

// What was made, kept beside it: one line for each job with its digest, its name and its files. Lines are
// added as jobs end, so a run that is interrupted loses nothing; the last line of a name counts.
class Record {
public:
    explicit Record(const fs::path& folder) : folder(folder), file(folder / "painted.txt") {
        for (const std::string& line : split(readFile(file).value_or(""), '\n')) {
            std::vector<std::string> parts = split(line, '\t');
            // Later lines overwrite earlier ones of the same name. Shorter lines are dropped, so
            // each entry has at least a digest and a name, on which the "+ 2" in removeOld relies.
            if (parts.size() > 1) done[parts[1]] = parts;
        }
        log.open(file, std::ios::app);
    }

    bool isDone(const Job& job) const {
        auto found = done.find(job.name);
        if (found == done.end() || found->second[0] != job.digest) return false;
        for (size_t i = 2; i < found->second.size(); ++i)
            if (!fs::exists(folder / found->second[i])) return false;
        return true;
    }

    void add(const Job& job, const std::vector<MadeFile>& files) {
        std::vector<std::string> parts{job.digest, job.name};
        for (const MadeFile& made : files) parts.push_back(made.path);
        std::lock_guard lock(guard);
        log << joined(parts) << std::flush;
        // Afterwards parts holds the former entry, empty for a new job. Even an empty one makes
        // removeOld write the list anew.
        std::swap(done[job.name], parts);
        replaced.push_back(std::move(parts));
    }

    void removeOld(const std::vector<Job>& jobs) {
        std::set<std::string> names, wanted;
        for (const Job& job : jobs) names.insert(job.name);
        for (auto it = done.begin(); it != done.end();) {
            if (names.contains(it->first)) {
                wanted.insert(it->second.begin() + 2, it->second.end());
                ++it;
            } else {
                replaced.push_back(it->second);
                it = done.erase(it);
            }
        }
        if (replaced.empty()) return;
        std::error_code error;
        // Waits until wanted is complete, as a file may have passed to another job. If a job made
        // a.png and b.png and now makes only a.png, just b.png goes.
        for (const std::vector<std::string>& parts : replaced)
            for (size_t i = 2; i < parts.size(); ++i)
                if (!wanted.contains(parts[i])) fs::remove(folder / parts[i], error);
        std::string all;
        for (const auto& [name, parts] : done) all += joined(parts);
        writeFile(file, all);
    }

private:
    static std::string joined(const std::vector<std::string>& parts) {
        std::string line;
        for (const std::string& part : parts) line += (line.empty() ? "" : "\t") + part;
        return line + "\n";
    }

    fs::path folder, file;
    std::map<std::string, std::vector<std::string>> done;  // digest, name, files
    std::vector<std::vector<std::string>> replaced;
    std::ofstream log;
    std::mutex guard;
};

}  // namespace

int work(const std::vector<Job>& jobs, const fs::path& output) {
    std::error_code error;
    fs::create_directories(output, error);
    // Another run waits here. O_CLOEXEC keeps the lock from living on in programs that are started
    // meanwhile.
    int lock = open((output / ".lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644);
    flock(lock, LOCK_EX);

    // Only under the lock, or it could miss lines that another run is still adding.
    Record record(output);
    std::vector<const Job*> fresh;
    for (const Job& job : jobs)
        if (!record.isDone(job)) fresh.push_back(&job);

    std::atomic<size_t> next = 0;
    auto worker = [&] {
        for (size_t i = next++; i < fresh.size(); i = next++) {
            // A job that complains while it is made writes nothing and gets no line, so the next
            // run tries it again.
            int before = complaints();
            std::vector<MadeFile> files = fresh[i]->make();
            if (complaints() > before) continue;
            for (const MadeFile& file : files)
                if (!writeFile(output / file.path, file.content)) complain(file.path, "can't be written");
            record.add(*fresh[i], files);
        }
    };
    std::vector<std::thread> threads(std::min<size_t>(fresh.size(), std::thread::hardware_concurrency()));
    for (std::thread& thread : threads) thread = std::thread(worker);
    for (std::thread& thread : threads) thread.join();
    // The threads have ended by now, so Record needs no guard here. The jobs have to be the full
    // list: files of a name that isn't among them are deleted.
    if (!anyComplaints()) record.removeOld(jobs);
    close(lock);
    return static_cast<int>(fresh.size());
}
