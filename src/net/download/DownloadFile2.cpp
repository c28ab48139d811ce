#include "net/download/DownloadFile2.h"

#include <optional>

#include "base/Crc32.h"
#include "engine/files/File.h"
#include "engine/files/Files.h"
#include "engine/log/Secrets.h"
#include "engine/net/HttpStream.h"
#include "engine/time/Clock.h"
#include "net/SendHttpThread.h"
#include "net/download/FileAnswer.h"

namespace dorvo {
namespace {

constexpr std::int64_t smallestFile = 10;
constexpr std::int64_t assumedLength = 1'000'000;  // of an answer that names none
constexpr std::int32_t checksWithoutProgress = 5;
constexpr std::int32_t retry = 0;  // for the log: to try again is its owner's business

std::string shown(const DownloadJob& job) { return secrets::address(job.request.httpURL); }

}  // namespace

void DownloadFile2::download(DownloadJob& job) {
    trace("DownloadFile2:", downThreadIndex, getDownTotal(), shown(job), "/client:" + job.request.clientURL);
    std::optional<File> file;
    try {
        file = openTarget(job);
        const std::int64_t total = receive(job, *file);
        file->close();
        if (!job.isStopped()) conclude(job, total);
    } catch (const std::exception& error) {
        if (file)
            trace(error.what());
        else
            trace("file error3", shown(job), error.what());
        fail(job, !file, error.what());
    }
}

/// At the place where the download goes on.
File DownloadFile2::openTarget(const DownloadJob& job) {
    const bool resumes = getFileSize(job.request.clientURL) > smallestFile;
    trace(resumes ? "DownloadFile2: Exists" : "DownloadFile2: create new", shown(job));
    File file(job.request.clientURL, resumes ? File::Mode::update : File::Mode::write);
    file.setPosition(file.size());
    return file;
}

HttpRequest DownloadFile2::requestFrom(const DownloadJob& job, std::int64_t offset) const {
    HttpRequest request = fileRequest(job.request.httpURL);
    request.isHttp10 = true;
    request.followsRedirects = request.usesProxy = false;
    request.headers.set("Accept", "*/*");
    request.headers.set("User-Agent", SendHttpThread::DefaultUserAgent);
    request.headers.set("Connection", "keep-alive");
    request.headers.set("Range", WantedBytes{.first = offset}.range());
    return request;
}

/// Answers how long the whole file is to be: 0 when what is there can't be a part of it.
std::int64_t DownloadFile2::receive(DownloadJob& job, File& file) {
    const std::int64_t offset = file.position();
    HttpStream& answer = job.ask(requestFrom(job, offset));
    try {
        answer.open();
    } catch (const HttpError& error) {
        if (error.status() != 416) throw;
    }
    const FileAnswer judged = FileAnswer::judge(answer.status(), answer.headers(), {.first = offset});
    if (judged.hasBytes()) return readInto(job, file, answer, judged);
    if (answer.status() != 416) throw HttpError(judged.why, answer.status());

    // Either the server's length or the checksum must vouch for a file that was there before.
    job.count = offset;
    const bool isWhole = judged.kind == FileAnswer::Kind::nothingLeft;
    return isWhole && (judged.fileSize >= 0 || !job.request.crc.empty()) ? offset : 0;
}

std::int64_t DownloadFile2::readInto(DownloadJob& job, File& file, HttpStream& answer, const FileAnswer& judged) {
    const std::int64_t length = judged.end < 0 ? assumedLength : judged.end - judged.first;
    const std::int64_t total = judged.fileSize < 0 ? judged.first + length : judged.fileSize;
    trace("DownloadFile2:", length, judged.first, job.isStopped(), shown(job));
    file.setSize(judged.first);
    file.setPosition(judged.first);

    const Ref<Object> self(this);
    std::string block(64 << 10, '\0');
    for (;;) {
        job.count = file.position();
        job.tellProgress(self, total > 0 ? std::min(100.0f, static_cast<float>(100.0 * job.count / total)) : 0.0f);
        const std::size_t count = job.isStopped() ? 0 : answer.read(block.data(), block.size());
        if (count == 0) break;
        file.write(std::string_view(block.data(), count));
    }
    // A packed answer names the length of its packed bytes, and would have failed with fewer.
    const HttpHeaders headers = answer.headers();
    return headers.isPacked() && headers.has("Content-Length") ? file.position() : total;
}

void DownloadFile2::conclude(DownloadJob& job, std::int64_t total) {
    const std::int64_t count = job.count;
    if (total == 0 || count == 0) {
        trace("file error2", shown(job));
        return fail(job, true);
    }
    if (count < total) {
        trace("file error", static_cast<std::int32_t>(100.0 * count / total), count, total, shown(job));
        return fail(job, false);
    }
    const DownloadRequest& request = job.request;
    const std::string crc = request.crc.empty() ? "" : CRC::Crc32().createCRC(request.clientURL);
    if (crc != request.crc) {
        trace("crc error", retry, crc, shown(job));
        return fail(job, true);
    }
    if (count < smallestFile) {
        trace("file error4", shown(job));
        return fail(job, true);
    }
    job.tellComplete(Ref<Object>(this), resultOf(request.clientURL));
}

void DownloadFile2::fail(DownloadJob& job, bool deletesFile, const Value& error) {
    if (deletesFile) DeleteFile(job.request.clientURL);
    job.tellError(Ref<Object>(this), error);
}

void DownloadFile2::stop() {
    if (std::shared_ptr<DownloadJob> job = current()) job->stop();
}

void DownloadFile2::stopload(const std::string& url, const std::string& path) {
    std::shared_ptr<DownloadJob> job = current();
    if (!job || url.empty() || path.empty()) return;
    if (url == job->request.httpURL && path == job->request.clientURL) job->stop();
}

void DownloadFile2::retryDown(bool deletesFile) {
    std::shared_ptr<DownloadJob> job = current();
    if (job) job->cancel();  // or the interrupted read would be a second failure
    if (job && deletesFile) DeleteFile(job->request.clientURL);
    const Ref<RequestMessageQueue>& queue = (job ? job->request : lastRequest()).errorCall;
    if (queue) queue->push(Ref<Object>(this), Value());
}

void DownloadFile2::checkTimeout() {
    std::shared_ptr<DownloadJob> job = current();
    if (!job || job->isStopped()) return;
    if (std::exchange(watched_, job).lock() != job) count2_ = count_same_n_ = 0;
    const std::int64_t count = job->count;
    count_same_n_ = std::exchange(count2_, count) == count ? count_same_n_ + 1 : 0;
    if (count_same_n_ < checksWithoutProgress) return;
    trace("down timeout", shown(*job));
    retryDown(false);
}

std::int64_t DownloadFile2::getFileSize(const std::string& path) { return Files::isFile(path) ? Files::size(path) : 0; }

void DownloadFile2::CreateFile(const std::string& path) {
    if (!Files::exists(path)) Files::write(path, "\n");
}

double DownloadFile2::getNowSecond() { return static_cast<double>(Clock::localTicks()) / Clock::ticksPerSecond; }

void DownloadFile2::describe(ClassOf<DownloadFile2>& it) {
    it.extends<DownloadWorker>();
    it.abstract();
}
DORVO_CLASS(DownloadFile2);

}  // namespace dorvo
