#include "core/threads/ThreadManager.h"

#include "base/ToolUtils.h"
#include "core/DorvoDebug.h"
#include "core/TimeManager.h"
#include "core/WriteLog.h"
#include "engine/log/Log.h"
#include "engine/platform/Application.h"
#include "launch/Loading1.h"
#include "net/SendHttpThread.h"
#include "net/SendHttpThreadPool.h"
#include "net/download/DownloadThreadPool.h"
#include "update/PkgCrcThread.h"
#include "update/unpacking/UnZipThread.h"

namespace dorvo {
namespace {

constexpr double closingTime = 2;  // seconds for all workers together

}  // namespace

constinit Ref<ThreadManager> ThreadManager::sinstance_;
constinit Ref<RequestMessageQueue> ThreadManager::logQueue;
bool ThreadManager::inited_ = false;
bool ThreadManager::checkTimeoutEnabled = true;

const Ref<ThreadManager>& ThreadManager::Instance() {
    if (!sinstance_) sinstance_ = create<ThreadManager>();
    return sinstance_;
}

void ThreadManager::init() {
    if (std::exchange(inited_, true)) return;
    DorvoDebug::Log("---init thread ------");
    logQueue = create<RequestMessageQueue>("log", RequestMessageQueue::QueueCallback(this, &ThreadManager::log));
    WriteLog::startWriters();
    frameId_ = TimeManager::Instance()->addFrameListener(TimerData::setFunction(this, &ThreadManager::onFrame),
                                                         "ThreadManager");
    TimeManager::Instance()->skipPause(frameId_, true);
}

void ThreadManager::onUpdate() {
    // A handler may drop its queue.
    for (const Ref<RequestMessageQueue>& queue : {logQueue, delDictQueue_, pkgcrcQueue_}) {
        if (!queue) continue;
        try {
            queue->pump();
        } catch (const std::exception& error) {
            log::exception("queue " + queue->name, error);
        }
    }
    if (checkTimeoutEnabled) DownloadThreadPool::checkTimeout();
}

void ThreadManager::log(const Ref<Object>&, const Value& line) { DorvoDebug::threadLog(line.text()); }

void ThreadManager::startDelDict() {
    if (delThead_) return;
    if (!delDictQueue_)
        delDictQueue_ =
            create<RequestMessageQueue>("delDict", RequestMessageQueue::QueueCallback(this, &ThreadManager::delDict));
    delThead_ = create<DelDictThread>();
    delThead_->completeCall = delDictQueue_;
    delThead_->run();
}

void ThreadManager::delDict(const Ref<Object>&, const Value& size) {
    DorvoDebug::Log("cache 22folder size", size);
    delThead_->killThread();
    delThead_ = nullptr;
    delDictQueue_ = nullptr;
}

void ThreadManager::pkgCRC_check(const std::string& appVersion) {
    if (pkgcrc_) return;
    if (!pkgcrcQueue_)
        pkgcrcQueue_ = create<RequestMessageQueue>(
            "pkgcrc", RequestMessageQueue::QueueCallback(this, &ThreadManager::_pkgCRC_check));
    pkgcrc_ = create<PkgCrcThread>();
    pkgcrc_->completeCall = pkgcrcQueue_;
    pkgcrc_->run(appVersion);
}

void ThreadManager::_pkgCRC_check(const Ref<Object>&, const Value& result) {
    DorvoDebug::Log("cache 11folder size", result);
    pkgcrc_->killThread();
    pkgcrc_ = nullptr;
    pkgcrcQueue_ = nullptr;
    Loading1::afterPKg_CRC(result.int32());
}

void ThreadManager::startSendHttp() {
    if (sendHttp) return;
    sendHttp = create<SendHttpThread>();
    sendHttp->run();
}

void ThreadManager::startWriteLog3() {
    if (writeLogThread3) return;
    writeLogThread3 = create<WriteChatLogThread>();
    writeLogThread3->run();
}

void ThreadManager::close() {
    TimeManager::Instance()->removeFrameListener(frameId_);
    for (const Ref<ThreadBase>& worker : {Ref<ThreadBase>(writeLogThread3), Ref<ThreadBase>(sendHttp),
                                          Ref<ThreadBase>(delThead_), Ref<ThreadBase>(pkgcrc_)})
        if (worker) worker->killThread();
    writeLogThread3 = nullptr;
    sendHttp = nullptr;
    delThead_ = nullptr;
    pkgcrc_ = nullptr;
    DownloadThreadPool::killsAllDown();
    SendHttpThreadPool::killsAllDown();
    UnZipThread::killsAllDown();
    WriteLog::stopWriters();  // last, for what the others had to say
    Worker::joinAll(closingTime);
    if (ToolUtils::isPhone() && !Application::sparesProcess) Application::endProcess();
}

void ThreadManager::describe(ClassOf<ThreadManager>& it) {
    it.extends<DorvoManaBase>();
    it.holds(&ThreadManager::delDictQueue_, &ThreadManager::pkgcrcQueue_);
    it.variable("sinstance", &ThreadManager::sinstance_);
    it.variable("logQueue", &ThreadManager::logQueue);
}
DORVO_CLASS(ThreadManager);

}  // namespace dorvo
