/*
 * Turns log items into text and passes them from the logging threads to the console. The
 * subscription calls Take, which formats an item under the lock, queues the text and may append it
 * to a file; Merge drains the queue into the shown texts. Those texts are touched without the
 * lock, so they stay with the main thread, while the options, the writer and the last item time
 * need it.
 */
#include "engine/diagnostics/ConsoleLog.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <fstream>
#include <mutex>

#include "base/storage/SafeFile.h"
#include "engine/runtime/ChannelUtils.h"
#include "platform/assets/TextLines.h"

namespace engine {
namespace {

constexpr const char* kLogAutoFilename = "console_auto_log.txt";
constexpr const char* kLogFilename = "console_log.txt";

/// The longest beginning that one field can hold, without a torn character.
std::string_view Beginning(std::string_view text) {
    std::size_t end = std::min(text.size(), ConsoleLog::kMaxCharsInTextArea);
    // In UTF-8 the bytes after the first of a character have the form 10xxxxxx. If the cut falls
    // on one it moves back, at most 3 steps as a character has up to 4 bytes: one that starts at
    // 16,381 moves the cut from 16,382 to 16,381.
    for (int i = 0; i < 3 && end < text.size() && (text[end] & 0xC0) == 0x80; ++i) --end;
    return text.substr(0, end);
}

}   // namespace

struct ConsoleLog::Inbox {
    const Clock& Time;
    const std::filesystem::path Path;
    Options Choice;
    const Channel<std::string> LogsToAdd = std::make_shared<ConcurrentDataQueueFlow<std::string>>();
    std::mutex Lock;   // of all that follows, and of the choice
    std::ofstream FileWriter;
    DateTime LastItemTime = Time.UtcNow();

    void Take(const LogContainer::Item& item) {
        // Held over the whole step, so that the queue, the file and the time differences follow
        // the same order of items.
        const std::lock_guard lock(Lock);
        const std::string text = TextOf(item);
        ChannelUtils::TryWrite(LogsToAdd, text);
        if (Choice.AutoWriteFile) Write(text);
    }

    // Needs the lock, except in the constructor, which calls it before subscribing. It moves
    // LastItemTime on, so a second call for one item would give a wrong difference for it.
    std::string TextOf(const LogContainer::Item& item) {
        std::string text = "\n\n";
        if (Choice.ShowFrameNumber) text += fmt::format("{} ", item.FrameNumber);
        if (Choice.ShowTime) {
            const DateTime time = ToLocal(item.Time);
            const auto parts = time.Split();
            // 10,000 ticks are a millisecond: 12,345,678 ticks give 1,234, and the remainder by
            // 1000 is the 234 after the point.
            text += fmt::format("{:02}:{:02}.{:03} ", parts.Minute, parts.Second, time.Ticks / 10'000 % 1000);
        }
        if (Choice.ShowDeltaTime) text += fmt::format("{:.4f} ", (item.Time - LastItemTime).Seconds());
        LastItemTime = item.Time;
        if (item.Level == LogLevel::Log) return text + item.Message;
        text += fmt::format("{}: {}", NameOf(item.Level), item.Message);
        for (const auto& frame : item.CallStack()) text += "\n" + frame.ToString();
        return text;
    }

    // Opens the file at the first text and flushes each one, so that it has left the program's
    // buffer if the game dies. A failure switches writing off and goes straight to the queue;
    // logging it could lead back into Take while the lock is held.
    void Write(const std::string& text) {
        if (!FileWriter.is_open()) Open();
        FileWriter << text << std::flush;
        if (FileWriter) return;
        FileWriter.close();
        Choice.AutoWriteFile = false;
        ChannelUtils::TryWrite(LogsToAdd, fmt::format("\n\nAutoWriteFile is off: {} cannot be written", Path.string()));
    }
    void Open() {
        std::error_code unwritable;   // then the file does not open either
        std::filesystem::create_directories(Path.parent_path(), unwritable);
        FileWriter.clear();
        // Appends, so earlier sessions stay in the file, each opening marked by a start line.
        FileWriter.open(Path, std::ios::app | std::ios::binary);
        const auto now = Time.Now().Split();
        FileWriter << fmt::format("\n\nStart log at {:02}/{:02}/{:04} {:02}:{:02}:{:02}", now.Month, now.Day, now.Year,
                                  now.Hour, now.Minute, now.Second);
    }
};

ConsoleLog::ConsoleLog(LogContainer& lines, const Clock& clock, std::filesystem::path folder, Options options)
    : _folder(std::move(folder)), _inbox(new Inbox{clock, _folder / kLogAutoFilename, options}) {
    // Items from before are queued for the screen but not written to the file, as this goes past
    // Take.
    for (const auto& item : lines.Items())
        ChannelUtils::TryWrite(_inbox->LogsToAdd, _inbox->TextOf(*item));   // from before
    // The callback holds its own share of the inbox and not `this`, so the inbox lives as long as
    // the callback does.
    _onLog = lines.EventItemAdded.Subscribe([inbox = _inbox](const auto& item) { inbox->Take(*item); });
}

ConsoleLog::~ConsoleLog() = default;

bool ConsoleLog::Merge() {
    bool hasMore = false;
    while (auto line = _inbox->LogsToAdd->TryConsume()) {
        // The sum must stay below the limit: 16,000 and 381 bytes are joined, 16,000 and 382 start
        // a new text. After Clear there is no last text to join.
        const bool fits = !_logs.empty() && _logs.back().size() + line->size() < kMaxCharsInTextArea;
        if (fits) _logs.back() += *line;
        else _logs.push_back(*std::move(line));
        hasMore = true;
    }
    return hasMore;
}

bool ConsoleLog::AutoWriteFile() const {
    const std::lock_guard lock(_inbox->Lock);
    return _inbox->Choice.AutoWriteFile;
}

void ConsoleLog::SetAutoWriteFile(bool on) {
    const std::lock_guard lock(_inbox->Lock);
    _inbox->Choice.AutoWriteFile = on;
}

// An exception becomes one more shown text, and the console goes on.
void ConsoleLog::Try(const std::function<void()>& fileWork) {
    try {
        fileWork();
    } catch (const std::exception& error) {
        _logs.push_back(std::string("console crash ") + error.what());
    }
}

void ConsoleLog::DumpToFile() {
    // Writes the merged texts; lines still in the queue are not among them.
    Try([this] { WriteFileSafely(_folder / kLogFilename, fmt::format("{}", fmt::join(_logs, ""))); });
}

void ConsoleLog::Clear() {
    _logs.clear();
    // The queue is left alone, so lines waiting there appear with the next Merge. Time differences
    // start again from now.
    const std::lock_guard lock(_inbox->Lock);
    _inbox->LastItemTime = _inbox->Time.UtcNow();
}

void ConsoleLog::LoadAutoLog() {
    Clear();
    _logs.push_back("Loaded aoutlog");
    {
        const std::lock_guard lock(_inbox->Lock);
        // Closed before reading; the next Write finds it closed and opens it again, with a new
        // start line.
        _inbox->FileWriter.close();
    }
    Try([this] {
        const std::string all = platform::ReadWholeFile(_inbox->Path, _inbox->Path.string());
        std::string_view rest = all;
        // Beginning takes at least one byte of a text that is not empty, so the loop ends. An
        // empty file gives one empty text.
        do {
            _logs.emplace_back(Beginning(rest));
            rest.remove_prefix(_logs.back().size());
        } while (!rest.empty());
    });
}

}   // namespace engine
