/*
 * Records each engine log line with its time, frame number and raw call addresses, and turns those
 * addresses into names only when someone asks for the stack. The log's callback holds a shared
 * door rather than the container itself, and the door's lock covers adding, reading, clearing and
 * the container's end. The oldest item makes room once the limit is reached.
 */
#include "engine/diagnostics/LogContainer.h"

#include <execinfo.h>
#include <fmt/format.h>

#include <algorithm>
#include <boost/stacktrace/frame.hpp>

namespace engine {
namespace {

constexpr int kMostFrames = 48;

constexpr std::size_t kMostFramesOfLog = 20;

/// Whoever only passes on what others report.
bool BelongsToLog(std::string_view function) {
    constexpr std::string_view parts[] = {"base::EngineLog",
                                          "base::Logger",
                                          "base::ActionNative",
                                          "base::ILogger",
                                          "base::FilteredLogger",
                                          "base::GroupingLogger",
                                          "base::Assert::",
                                          "base::MakeUnhandled",
                                          "base::BooleanGuard",
                                          "base::CollectionGuard",
                                          "base::EnumGuard",
                                          "base::ComparableGuard",
                                          "base::Guard",
                                          "base::IntegerGuard",
                                          "base::MemberGuard",
                                          "base::ObjectGuard",
                                          "base::ReadOnlyDictionaryGuard",
                                          "base::ReferenceTypeGuard",
                                          "base::StringGuard",
                                          "base::TypeGuard",
                                          "engine::Assert::",
                                          "engine::DebugLog",
                                          "engine::LogContainer"};
    // The match may stand anywhere in the name, so a lambda or a template argument that mentions
    // one of the parts counts too.
    return std::ranges::any_of(parts, [&](auto part) { return function.find(part) != function.npos; });
}

std::string NameOf(const void* call) {
    const boost::stacktrace::frame frame(call);
    const std::string name = frame.name();
    return name.empty() ? boost::stacktrace::to_string(frame) : name;
}

}   // namespace

LogContainer::StackFrameSimple::StackFrameSimple(const void* call)
    : _method(engine::NameOf(call)), _line(SourceLineOf(call)) {}

std::string LogContainer::StackFrameSimple::ToString() const {
    return _line.Number ? fmt::format("{} (at {}:{})", _method, _line.File, _line.Number) : _method;
}

std::vector<LogContainer::StackFrameSimple> LogContainer::Item::CallStack() const {
    std::vector<StackFrameSimple> functions;
    for (std::size_t i = 0; i < Calls.size(); ++i) {
        functions.emplace_back(Calls[i]);
        const auto& call = functions.back();   // copies of templates have a place, but no name
        const bool isOfLog =
            BelongsToLog(call.GetMethod()) || call.GetFileName().find("/base/log/") != std::string::npos;
        // Calls run from the innermost outwards, so emptying the list at each logging function
        // leaves it starting just past the outermost of them: AddLog, EngineLog, Load, main
        // becomes Load, main. From index 20 on nothing is dropped, so a match far out cannot
        // discard the real callers.
        if (i < kMostFramesOfLog && isOfLog) functions.clear();
    }
    return functions;
}

std::string LogContainer::Item::ToString() const {
    const std::string text = Message.substr(0, Message.find('\n')) + "\n";
    const auto functions = CallStack();
    if (functions.empty()) return text;
    return fmt::format("{}{}:{}", text, functions.front().GetMethod(), functions.front().GetFileLineNumber());
}

LogContainer::LogContainer(const Frames& frames, const Clock& clock) : _frames(frames), _clock(clock) {
    // The door must point here before listening starts, since another thread may deliver a line at
    // once.
    _door->Open = this;
    _listener = EngineLog::Listen([door = _door](const EngineLog::Line& line) {
        const std::lock_guard lock(door->Lock);
        if (door->Open) door->Open->AddLog(line);
    });
}

LogContainer::~LogContainer() {
    // Taking the lock waits for a line that another thread is still adding. A later callback finds
    // null and does nothing, and its own share of the door keeps the lock alive for it.
    const std::lock_guard lock(_door->Lock);
    _door->Open = nullptr;
}

LogContainer::Lines LogContainer::Items() const {
    const std::lock_guard lock(_door->Lock);
    // The copy shares ownership, so a reader's items outlive Clear and being pushed out.
    return {_items.begin(), _items.end()};
}

void LogContainer::Clear() {
    const std::lock_guard lock(_door->Lock);
    _items.clear();
}

void LogContainer::AddLog(const EngineLog::Line& line) {
    const std::int64_t frame = _frames.OnMainThread() ? static_cast<std::int64_t>(_frames.FrameNumber()) : -1;
    const auto item = std::make_shared<Item>(Item{line.Level, line.Message, _clock.UtcNow(), frame, {}});
    if (!DisableCallStack) {
        void* calls[kMostFrames];
        item->Calls.assign(calls, calls + backtrace(calls, kMostFrames));
    }
    if (_items.size() == kMostItems) _items.pop_front();
    _items.push_back(item);
    // The item is stored first, so a listener that calls Items finds it. The lock is still held
    // here, and a listener that logs on this thread enters AddLog again before this call returns.
    EventItemAdded.Invoke(item);
}

}   // namespace engine
