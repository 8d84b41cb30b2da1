/*
 * Runs one event loop on a thread of its own, and at process exit has the remaining lines say
 * goodbye before it joins that thread.
 */
#include "engine/net/SocketThread.h"

#include <boost/asio/post.hpp>

#include <cstdlib>

namespace engine {

SocketThread &SocketThread::get() {
    // Never destroyed: a name look-up that hangs would hold up the end of the process.
    static SocketThread &thread = *new SocketThread;
    return thread;
}

SocketThread::SocketThread()
    : _thread([this] {
          _context.run();
          _ended.set_value();
      }) {
    std::atexit([] { get().finish(); });
}

void SocketThread::atEnd(std::weak_ptr<void> line, std::function<void()> sayGoodbye) {
    // Clears out lines that are gone, so the list doesn't grow with each past connection.
    std::erase_if(_goodbyes, [](const Goodbye &goodbye) { return goodbye.line.expired(); });
    _goodbyes.push_back({std::move(line), std::move(sayGoodbye)});
}

void SocketThread::finish() {
    boost::asio::post(_context, [this] {
        for (const Goodbye &goodbye : _goodbyes)
            if (const auto line = goodbye.line.lock())
                goodbye.say();
        // Without this guard the loop returns as soon as no operation is pending, which is what
        // fulfils _ended.
        _work.reset();
    });
    if (_ended.get_future().wait_for(std::chrono::milliseconds(500)) == std::future_status::timeout)
        _context.stop();
    _thread.join();
}

} // namespace engine
