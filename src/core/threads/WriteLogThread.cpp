#include "core/threads/WriteLogThread.h"

#include <mutex>
#include <vector>

#include "config/CacheFolder.h"
#include "engine/files/File.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/log/Secrets.h"

namespace dorvo {

struct WriteLogThread::File {
    std::string name;

    std::mutex lock;  // of the pending lines
    std::vector<std::string> lines;
    bool taking;

    std::mutex writing;  // of the file
    std::string path;    // a copy, taken on the main thread: scripts may change the cache folder at any time
    bool begun = false;

    void begin() {
        // Emptied in its place: on a full disk there is no room beside it, and the last run's lines make some.
        if (!begun) dorvo::File(path, dorvo::File::Mode::write).write("\n");
        begun = true;
    }
    void locate() {
        std::lock_guard pass(writing);
        path = CacheFolder::path + name;
    }

    void writePending() {
        std::lock_guard pass(writing);
        std::vector<std::string> taken;
        {
            std::lock_guard guard(lock);
            taken.swap(lines);
        }
        if (taken.empty()) return;
        std::string text;
        for (const std::string& line : taken) text.append(line).append("\n");
        try {
            begin();
            Files::append(path, text);
        } catch (const std::exception&) {
            // There is nowhere left to tell it. What can't be written is dropped.
        }
    }
};

WriteLogThread::WriteLogThread(const std::string& fileName, Early early) : file_(std::make_shared<File>()) {
    file_->name = "/" + fileName;
    file_->taking = early == Early::keep;
}

void WriteLogThread::run() {
    file_->locate();
    {
        std::lock_guard guard(file_->lock);
        file_->taking = true;
    }
    worker_.start([file = file_](Worker::Life& life) {
        do file->writePending();
        while (life.sleep(0.01));
    });
}

void WriteLogThread::pushLog(std::string line) {
    line = secrets::withPlainAddresses(line);
    std::lock_guard guard(file_->lock);
    if (file_->taking) file_->lines.push_back(std::move(line));
}

void WriteLogThread::killThread() {
    if (!isRunning()) return;
    worker_.stop();
    {
        std::lock_guard guard(file_->lock);
        file_->taking = false;
    }
    file_->writePending();
}

void WriteLogThread::reset() {
    file_->locate();
    std::lock_guard guard(file_->writing);
    try {
        file_->begin();
    } catch (const std::exception& error) {
        log::warning("the log can't be written for now: " + std::string(error.what()));
    }
}

}  // namespace dorvo
