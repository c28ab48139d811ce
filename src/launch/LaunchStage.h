#pragma once
#include <cstdint>
#include <functional>
#include <string>

#include "core/DorvoDyBehaviour.h"

namespace dorvo {

class DorvoLoader;
class Loading;
class Loading1;

/// What the stages of the launch share: how they report their steps, ask the player and fetch a file.
///
/// A dialog that mustn't open twice has a slot: a member with its pop-up id, `closed` while there is none. The actions
/// of its buttons empty the slot.
class LaunchStage : public DorvoDyBehaviour {
public:
    static void describe(ClassOf<LaunchStage>& it);

    /// A number of `StartupContants`, to the start-step report and to the funnel.
    static void reportStep(std::int32_t step, const std::string& extra = "");

    /// Runs what the stage does when others call it. Should that fail, nobody would lead on, and the player would wait
    /// for good: so it ends in `onFailed`. Its timers and loaders do this by themselves.
    void attempt(const std::function<void()>& step);
    std::int32_t setTimeout(const setFunction& callback, float seconds, const std::string& sign = {},
                            const Arguments& args = {}) override;

protected:
    /// A button. Its action answers whether the dialog closes; without one it just does.
    struct Choice {
        std::string label;  // empty: the dialog's own
        Callback<bool(const Value&)> action;
        Value argument;
    };
    static constexpr std::int32_t closed = -1;

    /// `sign` is what the reports and the timers know it by.
    explicit LaunchStage(const char* sign) : sign_(sign) {}
    const char* getReportSign() const { return sign_; }

    /// Tells that an operation of this stage begins.
    void report(const std::string& operation) const { reportAs(sign_ + ("." + operation)); }
    static void reportAs(const std::string& module, const std::string& extra = "");
    static void reportFunnel(const std::string& funnel, const std::string& extra = "");

    /// By default a dead end: the dialog whose button empties the cache.
    virtual void onFailed();
    /// The operation, wrapped in `attempt`.
    template <class... A>
    Callback<void(A...)> attempting(const Callback<void(A...)>& operation) {
        return Callback<void(A...)>::of(this, [stage = Ref<LaunchStage>(this), operation](A... arguments) {
            stage->attempt([&] { operation(std::forward<A>(arguments)...); });
        });
    }

    /// What a dialog says about a failure: the usual, unless the cache has no room left. That fails in many places, and
    /// most of them can't tell.
    static std::string reason(const std::string& usual);
    // Each answers the id of the dialog that it opens.
    static std::int32_t tell(const std::string& text, const Choice& only);
    static std::int32_t ask(const std::string& text, const Choice& yes, const Choice& no);
    /// Takes a dialog away whose reason has gone.
    static void close(std::int32_t& slot);

    /// Moves the bar where the region has one: over some seconds, or with 0 at once.
    static void moveBar(float value, float seconds);
    static Loading& loading();
    static Loading1& updateStage();

    Ref<DorvoLoader> newLoader(const DorvoEvent::EventCallback& onComplete, const DorvoEvent::EventCallback& onError);
    /// Ends a loader. What it has loaded leaves the registry, which would otherwise answer in the server's place.
    static void drop(Ref<DorvoLoader>& loader);
    /// For a text that no downloaded package may stand in for. With a path it is also kept there.
    static Ref<ResTempData> textRequest(const std::string& url, const std::string& path = "");
    /// Empty when the app has no such text.
    static std::string packagedText(const std::string& resource);
    /// What an earlier run has left. A file that can't be read counts as missing.
    static std::string cachedText(const std::string& path);
    /// A query that no cache on the way has an answer for.
    static std::string freshQuery();
    /// Where an inner build finds a file.
    static std::string innerAddress(const std::string& file);

private:
    const char* sign_;
};

}  // namespace dorvo
