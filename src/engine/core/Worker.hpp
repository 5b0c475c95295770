#pragma once
#include <functional>
#include <memory>
#include <mutex>
#include <type_traits>
#include <utility>

// Decodes pictures, sounds and archives beside the frames. To the rest of the game results just arrive.
class Worker {
public:
    // `work()` runs on another thread and may touch nothing but what it holds. `done(result)` is called once, at
    // the start of a later frame; with an empty result when the work threw.
    template <class Work, class Done> static void Run(Work work, Done done) {
        Add(std::make_unique<JobOf<Work, Done>>(std::move(work), std::move(done)));
    }

    // Called at the start of a frame. With fixed steps all work is finished first: runs repeat exactly.
    static void Deliver();

private:
    struct Job {
        virtual ~Job() = default;
        virtual void Work() = 0;
        virtual void Done() = 0;
        bool finished = false;
    };
    template <class W, class D> struct JobOf : Job {
        JobOf(W work, D done) : work(std::move(work)), done(std::move(done)) {}
        void Work() override { result = work(); }
        void Done() override { done(std::move(result)); }
        W work;
        D done;
        std::invoke_result_t<W&> result{};
    };
    class Pool;
    static Pool& ThePool();
    static void Add(std::unique_ptr<Job> job);
};

// What is worked out beside the frames and needed at a moment that nobody knows yet. Whoever takes it before its turn
// has come works it out himself, so that nobody waits for other work.
template <class T> class Prepared {
public:
    Prepared() = default;
    explicit Prepared(std::function<T()> work) : task(std::make_shared<Task>()) {
        task->work = std::move(work);
        Worker::Run(
            [task = task] {
                task->Finish();
                return true;
            },
            [](bool) {});
    }

    explicit Prepared(T ready) : task(std::make_shared<Task>()) {
        std::call_once(task->once, [&] { task->result = std::move(ready); });
    }

    explicit operator bool() const { return bool(task); }
    T Take() {   // once
        task->Finish();
        return std::move(std::exchange(task, nullptr)->result);
    }

private:
    struct Task {
        std::function<T()> work;
        std::once_flag once;
        T result{};

        void Finish() {
            std::call_once(once, [this] {
                result = work();   // when it throws, the next one tries again
                work = nullptr;
            });
        }
    };
    std::shared_ptr<Task> task;
};
