/*
 * Runs pieces of work on two threads, one for each kind of drive, each with its own queue. Callers
 * put pieces in under a lock; the thread takes them out one by one, runs them unlocked and keeps
 * the text of what they throw. Those texts wait until LogErrors fetches them, so the log is
 * written on the caller's thread.
 */
#include "engine/loop/background.h"

#include "engine/core/log.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <set>
#include <thread>
#include <vector>

namespace
{
class Worker
{
public:
    static Worker& Of(Background::Drive drive)
    {
        // The first call starts both threads, whichever drive it asks for.
        static Worker own, others;
        return drive == Background::Drive::Own ? own : others;
    }

    void Add(std::function<void()> piece)
    {
        {
            std::lock_guard guard(lock);
            waiting.push_back(std::move(piece));
        }
        // The worker and those in Finish wait on the same condition. Waking just one could reach
        // the wrong one and leave the piece lying.
        changed.notify_all(); // who wakes up finds the lock free
    }

    void Finish()
    {
        std::unique_lock guard(lock);
        // An empty queue isn't enough, as the piece that is running has left it already. A piece
        // must not wait for its own drive: it would wait for itself.
        changed.wait(guard, [this] { return waiting.empty() && !isBusy; });
    }

    std::vector<std::string> TakeNewErrors()
    {
        std::lock_guard guard(lock);
        return std::exchange(newErrors, {});
    }

private:
    Worker() : thread(&Worker::Run, this) {}
    ~Worker()
    {
        {
            std::lock_guard guard(lock);
            // Pieces that still wait are done first: Run returns only once the queue is empty, so
            // join may take as long as they do.
            isEnding = true;
            changed.notify_all();
        }
        thread.join();
    }

    void Run()
    {
        std::unique_lock guard(lock);
        while (true)
        {
            changed.wait(guard, [this] { return isEnding || !waiting.empty(); });
            if (waiting.empty())
                return;
            std::function<void()> piece = std::move(waiting.front());
            waiting.pop_front();
            isBusy = true;
            // Unlocked while the piece runs, so that others can add work and fetch errors
            // meanwhile.
            guard.unlock();
            const std::string error = ErrorOf(piece);
            piece = nullptr; // what it holds goes before anybody hears that it is done
            guard.lock();
            // Known errors stay for the worker's whole life, so a text that comes up again is
            // dropped even after it was logged.
            if (!error.empty() && knownErrors.insert(error).second)
                newErrors.push_back(error);
            isBusy = false;
            changed.notify_all();
        }
    }

    static std::string ErrorOf(const std::function<void()>& piece)
    {
        try
        {
            piece();
            return "";
        }
        catch (const std::exception& error)
        {
            return error.what();
        }
    }

    std::mutex lock;
    std::condition_variable changed;
    std::deque<std::function<void()>> waiting;
    std::vector<std::string> newErrors; // that the log doesn't have yet
    std::set<std::string> knownErrors;
    bool isBusy = false;
    bool isEnding = false;
    std::thread thread; // last: it runs as soon as it is made
};
} // namespace

void Background::Add(std::function<void()> work, Drive drive)
{
    Worker::Of(drive).Add(std::move(work));
}

void Background::Finish(Drive drive)
{
    Worker::Of(drive).Finish();
}

void Background::LogErrors()
{
    for (const Drive drive : {Drive::Own, Drive::Others})
        for (const std::string& error : Worker::Of(drive).TakeNewErrors())
            Log::Error("Unhandled error in background work: " + error);
}
