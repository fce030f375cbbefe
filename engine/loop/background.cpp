#include "engine/loop/background.h"

#include "engine/loop/guard.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace
{
class Worker
{
public:
    static Worker& Instance()
    {
        static Worker worker;
        return worker;
    }

    void Add(std::function<void()> piece)
    {
        {
            std::lock_guard guard(lock);
            waiting.push_back(std::move(piece));
        }
        changed.notify_all(); // who wakes up finds the lock free
    }

    void Finish()
    {
        std::unique_lock guard(lock);
        changed.wait(guard, [this] { return waiting.empty() && !isBusy; });
    }

private:
    Worker() : thread(&Worker::Run, this) {}
    ~Worker()
    {
        {
            std::lock_guard guard(lock);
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
            guard.unlock();
            RunGuarded("background work", piece);
            piece = nullptr; // what it holds goes before anybody hears that it is done
            guard.lock();
            isBusy = false;
            changed.notify_all();
        }
    }

    std::mutex lock;
    std::condition_variable changed;
    std::deque<std::function<void()>> waiting;
    bool isBusy = false;
    bool isEnding = false;
    std::thread thread; // last: it runs as soon as it is made
};
} // namespace

void Background::Add(std::function<void()> work)
{
    Worker::Instance().Add(std::move(work));
}

void Background::Finish()
{
    Worker::Instance().Finish();
}
