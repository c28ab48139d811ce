#pragma once
#include <functional>
#include <memory>

namespace dorvo {

/// A background thread. It is never killed: it is asked to stop, its waits are cut short, and it is joined later. No
/// frame waits for it; only the end of the program does, with one bound for all.
///
///     worker.start([texts](Worker::Life& life) {
///         while (life.sleep(0.01)) writeNext(*texts);
///     });
///
/// What the body uses must be its own or shared: a worker that doesn't end in time is left behind with it.
class Worker {
public:
    /// What the thread sees of its worker.
    class Life {
    public:
        bool isStopping() const;
        /// False as soon as it is asked to stop; then the rest of the time isn't waited.
        bool sleep(double seconds);
        /// Runs when the worker is asked to stop, on the asking thread: to cut a transfer short.
        void whenStopping(std::function<void()> cut);

        struct State;

    private:
        friend class Worker;
        std::shared_ptr<State> state_;
    };

    Worker() = default;
    /// Asks it to stop.
    ~Worker() { stop(); }
    Worker(Worker&&) = default;
    Worker& operator=(Worker&& other) noexcept;

    /// Does nothing while it runs. An error that leaves the body is logged. Fails when no thread is to be had.
    void start(std::function<void(Life&)> body);
    void stop();
    bool isRunning() const;

    /// Joins those that have ended. The frame loop calls it.
    static void joinEnded();
    /// At the end of the program: asks all to stop and waits until they have ended, at most this long. False while any
    /// is left, also from an earlier call: then the program must end without cleaning up what they use.
    static bool joinAll(double seconds);

private:
    static void stop(Life::State& state);

    std::shared_ptr<Life::State> state_;
};

}  // namespace dorvo
