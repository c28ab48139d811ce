/*
 * Runs one HTTP request on a worker, which writes the answer to a file or gathers it in memory,
 * and reports through two callbacks on that same thread.
 */
#include "engine/net/BackgroundDownload.h"

#include "engine/files/File.h"
#include "engine/net/HttpStream.h"

namespace dorvo {

BackgroundDownload::BackgroundDownload(HttpRequest request, const std::string& path, Progress progress, Ended ended) {
    auto answer = std::make_shared<HttpStream>(std::move(request));
    worker_.start([=](Worker::Life& life) {
        // Lets a stop break off the transfer instead of waiting for it.
        life.whenStopping([answer] { answer->abort(); });
        auto tell = [&, told = 0]() mutable {
            // Rounded down, so 0.429 counts as 42 and is told once.
            const int percent = static_cast<int>(answer->progress() * 100);
            if (percent > told && !life.isStopping()) progress(told = percent);
        };
        std::string error;
        Bytes content;
        try {
            if (path.empty()) {
                content = answer->readAll(tell);
            } else {
                // Closed at the end of this block, before ended is called.
                File file(path, File::Mode::write);
                char block[16 * 1024];
                for (; std::size_t count = answer->read(block, sizeof block); tell())
                    file.write(std::string_view(block, count));
            }
        } catch (const std::exception& failure) {
            error = failure.what();
        }
        if (!life.isStopping()) ended(error, std::move(content));
    });
}

}  // namespace dorvo
