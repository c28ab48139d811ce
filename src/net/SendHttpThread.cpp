#include "net/SendHttpThread.h"

#include <algorithm>

#include "engine/net/HttpStream.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"

namespace dorvo {
namespace {

constexpr double pauseBetween = 0.1;
constexpr double longestSilence = 30;  // seconds; the others are waiting

std::string valueOf(const SendHttpThread::Form& request, const std::string& name) {
    auto field = std::ranges::find(request, name, &SendHttpThread::Form::value_type::first);
    return field == request.end() ? "" : field->second;
}

/// As the report servers read it: nothing is encoded.
Bytes bodyOf(const SendHttpThread::Form& request) {
    std::string body;
    for (const auto& [name, value] : request) body += (body.empty() ? "" : "&") + name + "=" + value;
    return Bytes(body.begin(), body.end());
}

/// None for a form that is neither a post nor a get.
std::optional<HttpRequest> requestOf(const SendHttpThread::Form& form) {
    const std::string type = valueOf(form, "submitType");
    if (type != "post" && type != "get") return std::nullopt;
    HttpRequest request{.url = valueOf(form, "url")};
    if (type == "post") {
        request.headers.set("Content-Type", "application/x-www-form-urlencoded");
        request.body = bodyOf(form);
    }
    return request;
}

}  // namespace

const std::string SendHttpThread::DefaultUserAgent =
    "Mozilla/4.0 (compatible; MSIE 6.0; Windows NT 5.2; SV1; .NET CLR 1.1.4322; .NET CLR 2.0.50727)";

void SendHttpThread::run() {
    startThread([this](Worker::Life& life) { work(life); });
}

void SendHttpThread::pushLog(const Form& request) {
    std::lock_guard lock(lock_);
    https_.push_back(request);
}

void SendHttpThread::push(HttpRequest request) {
    std::lock_guard lock(lock_);
    https_.push_back(std::move(request));
}

std::int32_t SendHttpThread::getSendTotal() const {
    std::lock_guard lock(lock_);
    return static_cast<std::int32_t>(https_.size());
}

void SendHttpThread::work(Worker::Life& life) {
    life.whenStopping([this] {
        std::lock_guard lock(lock_);
        if (current_) current_->abort();
    });
    do {
        std::variant<Form, HttpRequest> next;
        {
            std::lock_guard lock(lock_);
            if (https_.empty()) continue;
            next = std::move(https_.front());
            https_.pop_front();
        }
        try {
            const Form* form = std::get_if<Form>(&next);
            std::optional<HttpRequest> request = form ? requestOf(*form) : std::move(std::get<HttpRequest>(next));
            if (request) send(std::move(*request), life);
        } catch (const std::exception& error) {
            if (!life.isStopping()) trace(error.what());
        }
    } while (life.sleep(pauseBetween));
}

void SendHttpThread::send(HttpRequest request, Worker::Life& life) {
    if (request.url.empty()) throw ArgumentError("a request has no url");
    request.timeout = longestSilence;
    request.isHttp10 = request.body && text::toLower(request.url).starts_with("https");
    if (!request.headers.has("User-Agent")) request.headers.set("User-Agent", DefaultUserAgent);
    auto answer = std::make_shared<HttpStream>(std::move(request));
    {
        std::lock_guard lock(lock_);
        if (life.isStopping()) return;
        current_ = answer;
    }
    answer->open();
}

void SendHttpThread::describe(ClassOf<SendHttpThread>& it) {
    it.extends<ThreadBase>();
    it.abstract();
}
DORVO_CLASS(SendHttpThread);

}  // namespace dorvo
