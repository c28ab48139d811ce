#include "engine/net/BackgroundDownload.h"

#include "engine/files/File.h"
#include "engine/net/HttpStream.h"

namespace dorvo {
namespace {

/// Passes on what comes, and tells how much of it is there.
void fetch(HttpStream& answer, const std::function<void(std::string_view)>& take, const BackgroundDownload::Progress& progress) {
    answer.open();
    char block[16 * 1024];
    const std::int64_t length = answer.length();
    std::int64_t received = 0;
    int percent = 0;
    while (std::size_t count = answer.read(block, sizeof block)) {
        take({block, count});
        received += count;
        int now = length > 0 ? static_cast<int>(received * 100 / length) : 0;
        if (now > percent) progress(percent = now);
    }
}

}  // namespace

BackgroundDownload::BackgroundDownload(HttpRequest request, const std::string& path, Progress progress, Ended ended) {
    auto answer = std::make_shared<HttpStream>(std::move(request));
    worker_.start([=](Worker::Life& life) {
        life.whenStopping([answer] { answer->abort(); });
        auto tell = [&](int percent) {
            if (!life.isStopping()) progress(percent);
        };
        std::string error;
        Bytes content;
        try {
            if (path.empty()) {
                fetch(*answer, [&](std::string_view block) { content.insert(content.end(), block.begin(), block.end()); }, tell);
            } else {
                File file(path, File::Mode::write);
                fetch(*answer, [&](std::string_view block) { file.write(block); }, tell);
            }
        } catch (const Error& failure) {
            error = failure.what();
        }
        if (!life.isStopping()) ended(error, std::move(content));
    });
}

}  // namespace dorvo
