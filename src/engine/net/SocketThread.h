#pragma once

#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/io_context.hpp>

#include <functional>
#include <future>
#include <memory>
#include <thread>
#include <vector>

namespace engine {

// The thread on which all web sockets live. It begins with the first one, and ends with the process once the last
// goodbye has gone out, but at the latest after half a second.
class SocketThread {
public:
    static SocketThread &get();

    boost::asio::io_context &context() { return _context; }

    // Called on this thread when the process ends, if the line still exists by then.
    void atEnd(std::weak_ptr<void> line, std::function<void()> sayGoodbye);

private:
    struct Goodbye {
        std::weak_ptr<void> line;
        std::function<void()> say;
    };

    SocketThread();
    void finish();

    boost::asio::io_context _context{1};
    boost::asio::executor_work_guard<boost::asio::io_context::executor_type> _work{_context.get_executor()};
    std::vector<Goodbye> _goodbyes; // touched on this thread only
    std::promise<void> _ended;
    std::thread _thread;
};

} // namespace engine
