#include "net/download/DownloadFile.h"

#include "engine/files/NewFile.h"
#include "engine/log/Secrets.h"
#include "engine/net/HttpStream.h"
#include "engine/object/Text.h"
#include "net/download/DownloadThreadPool.h"
#include "net/download/FileAnswer.h"

namespace dorvo {

void DownloadFile::push(DownloadRequest request) {
    cancelAll();
    hasBegun_ = !isKilled();
    DownloadWorker::push(std::move(request));
}

void DownloadFile::stopload(const std::string& url, const std::string& path) {
    if (url == lastRequest().httpURL && path == lastRequest().clientURL) unload();
}

void DownloadFile::killThread() {
    hasBegun_ = false;
    DownloadThreadPool::removeDownThread(Ref<DownloadFile>(this));
    DownloadWorker::killThread();
}

void DownloadFile::download(DownloadJob& job) {
    const Ref<Object> self(this);
    progress_ = 0;
    try {
        trace("DownloadFile:http:" + secrets::address(job.request.httpURL) + "/client:" + job.request.clientURL);
        const Value result = job.request.clientURL.empty() ? intoMemory(job) : intoFile(job);
        advance(job, 1);
        endIfIdle();
        job.tellComplete(self, result);
    } catch (const std::exception& error) {
        if (job.isStopped()) return;
        trace("download file", error.what());
        endIfIdle();
        job.tellError(self, error.what());
    }
}

/// Fails unless the answer is the whole file.
HttpStream& DownloadFile::open(DownloadJob& job) {
    HttpStream& answer = job.ask(fileRequest(job.request.httpURL));
    answer.open();
    const FileAnswer judged = FileAnswer::judge(answer.status(), answer.headers(), {});
    if (!judged.hasBytes()) throw HttpError(judged.why, answer.status());
    if (judged.end != judged.fileSize) throw HttpError("the answer is only a part of the file", answer.status());
    return answer;
}

Value DownloadFile::intoMemory(DownloadJob& job) {
    HttpStream& answer = open(job);
    Value content = answer.readAll([&] { advance(job, answer.progress()); });
    std::lock_guard lock(contentLock_);
    return content_ = content;
}

Value DownloadFile::intoFile(DownloadJob& job) {
    const std::string& path = job.request.clientURL;
    NewFile file(path, path + ".tmp");  // two workers with one target take turns
    try {
        file.setSize(0);
        file.setPosition(0);
        HttpStream& answer = open(job);
        std::string block(64 << 10, '\0');
        while (std::size_t count = answer.read(block.data(), block.size())) {
            file.write(std::string_view(block.data(), count));
            advance(job, answer.progress());
        }
        file.finish();
    } catch (const std::exception&) {
        DeleteFile(file.path());  // nobody goes on with it
        throw;
    }
    return resultOf(path);
}

void DownloadFile::advance(DownloadJob& job, double share) {
    const auto percent = static_cast<std::int32_t>(share * 100);
    if (progress_.exchange(percent) != percent) job.tellProgress(Ref<Object>(this), percent);
}

std::string DownloadFile::getContStr() const {
    std::lock_guard lock(contentLock_);
    return text::decode(view(content_.bytes()));
}

void DownloadFile::CreateFile(const std::string& path) { File(path, File::Mode::update).close(); }

void DownloadFile::describe(ClassOf<DownloadFile>& it) {
    it.extends<DownloadWorker>();
    it.abstract();
}
DORVO_CLASS(DownloadFile);

}  // namespace dorvo
