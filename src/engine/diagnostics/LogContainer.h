#pragma once
#include <atomic>
#include <deque>
#include <memory>
#include <mutex>

#include "base/Clock.h"
#include "base/log/ActionNative.h"
#include "base/log/EngineLog.h"
#include "base/log/StackText.h"
#include "base/tasks/Frames.h"
#include "engine/Fwd.h"

namespace engine {

/// Keeps the newest lines of the engine log, and who wrote each. It collects from its first use to its end; any thread
/// may log and ask.
class LogContainer final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    /// A function on the stack, and where in the source it stood: known to debug builds only, else no name and 0.
    class StackFrameSimple {
    public:
        explicit StackFrameSimple(const void* call);
        const std::string& GetMethod() const noexcept { return _method; }
        const std::string& GetFileName() const noexcept { return _line.File; }
        int GetFileLineNumber() const noexcept { return _line.Number; }
        std::string ToString() const;

    private:
        std::string _method;
        SourceLine _line;
    };
    struct Item {
        LogLevel Level;
        std::string Message;
        DateTime Time;              // UTC
        std::int64_t FrameNumber;   // -1: not written on the main thread
        std::vector<const void*> Calls;
        const Object* Context = nullptr;   // whom the line is about, if a tool adds lines that know it

        /// The one that logged comes first. Looks up names and lines, which takes a while.
        std::vector<StackFrameSimple> CallStack() const;
        /// The first line of the message, and below it who wrote it in which line.
        std::string ToString() const;
    };
    using Lines = std::vector<std::shared_ptr<const Item>>;
    static constexpr std::size_t kMostItems = 4096;

    LogContainer(const Frames& frames, const Clock& clock);
    ~LogContainer() override;

    Lines Items() const;   // the oldest first
    void Clear();

    /// Each new line, on the thread that wrote it.
    ActionNative<const std::shared_ptr<const Item>&> EventItemAdded;
    std::atomic<bool> DisableCallStack = false;

private:
    /// A line that another thread is writing while the container goes finds it closed.
    struct Door {
        std::recursive_mutex Lock;   // of everything here: a listener may log
        LogContainer* Open;
    };
    void AddLog(const EngineLog::Line& line);

    const Frames& _frames;
    const Clock& _clock;
    std::deque<std::shared_ptr<const Item>> _items;
    std::shared_ptr<Door> _door = std::make_shared<Door>();
    ActionSubscription _listener;
};

}   // namespace engine
