/*
 * Runs jobs on background threads and hands the results back on the thread that calls Deliver. A
 * job is queued, worked on by one thread and marked finished; the next Deliver takes out what is
 * finished, in the order of adding, and calls Done. One mutex guards both lists and the finished
 * flags, and is released while a job's own code runs.
 */
#include "engine/core/Worker.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Log.hpp"
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

constexpr unsigned MOST_THREADS = 4;

class Worker::Pool {
public:
    Pool() {
        // 8 cores give 4 threads and 4 give 3; a single core, or 0 for an unknown count, still
        // gives 1.
        const unsigned count = std::clamp(std::thread::hardware_concurrency(), 2u, MOST_THREADS + 1) - 1;
        for (unsigned i = 0; i < count; ++i)
            threads.emplace_back([this](std::stop_token stop) { Work(stop); });
    }

    void Add(std::unique_ptr<Job> job) {
        {
            const std::lock_guard guard(lock);
            waiting.push_back(job.get());
            jobs.push_back(std::move(job));
        }
        added.notify_one();
    }

    // In the order in which they were added.
    std::vector<std::unique_ptr<Job>> TakeFinished(bool waitForAll) {
        std::vector<std::unique_ptr<Job>> finished;
        std::unique_lock guard(lock);
        const auto isFinished = [](const auto& job) { return job->finished; };
        if (waitForAll)
            oneFinished.wait(guard, [&] { return std::all_of(jobs.begin(), jobs.end(), isFinished); });
        // Unfinished jobs stay in the list, since a thread may still hold a bare pointer to them.
        const auto open = std::stable_partition(jobs.begin(), jobs.end(), isFinished);
        finished.assign(std::make_move_iterator(jobs.begin()), std::make_move_iterator(open));
        jobs.erase(jobs.begin(), open);
        return finished;
    }

private:
    void Work(const std::stop_token& stop) {
        std::unique_lock guard(lock);
        // On a stop the wait still returns true while jobs are queued; the second test then ends
        // the thread without starting them.
        while (added.wait(guard, stop, [this] { return !waiting.empty(); }) && !stop.stop_requested()) {
            Job* job = waiting.front();
            waiting.pop_front();
            guard.unlock();
            try {
                job->Work();
            } catch (...) {
                Log::Exception(std::current_exception(), "Decoding");
            }
            guard.lock();
            // Set after a throw too, or a caller that waits for all jobs would never wake.
            job->finished = true;
            oneFinished.notify_all();
        }
    }

    std::mutex lock;
    std::condition_variable_any added, oneFinished;
    std::vector<std::unique_ptr<Job>> jobs;   // all that are not delivered
    std::deque<Job*> waiting;                 // those of them that nobody has begun
    std::vector<std::jthread> threads;        // last: they end before the rest goes
};

Worker::Pool& Worker::ThePool() {
    static Pool pool;
    return pool;
}

void Worker::Add(std::unique_ptr<Job> job) { ThePool().Add(std::move(job)); }

void Worker::Deliver() {
    for (const auto& job : ThePool().TakeFinished(Clock::IsFixedStep())) {
        try {
            job->Done();
        } catch (...) {
            Log::Exception(std::current_exception(), "Taking what was decoded");
        }
    }
}
