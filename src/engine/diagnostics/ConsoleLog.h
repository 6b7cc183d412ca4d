#pragma once
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Clock.h"
#include "engine/diagnostics/LogContainer.h"

namespace engine {

/// What the console shows: the lines of the engine log, joined to texts that one field can hold. Lines come from any
/// thread; everything else belongs to the main thread. A file that fails is told among the lines, never to the log.
class ConsoleLog {
public:
    struct Options {
        bool AutoWriteFile = true;   // append each line to console_auto_log.txt
        bool ShowFrameNumber = false, ShowTime = false, ShowDeltaTime = false;
    };
    static constexpr std::size_t kMaxCharsInTextArea = 16'382;   // bytes; a longer single line stays whole

    /// `folder` is made when the first file is written.
    ConsoleLog(LogContainer& lines, const Clock& clock, std::filesystem::path folder, Options options);
    ~ConsoleLog();

    /// Takes over the lines that came since the last call. True: there were any.
    bool Merge();
    const std::vector<std::string>& Logs() const noexcept { return _logs; }

    bool AutoWriteFile() const;
    void SetAutoWriteFile(bool on);
    void DumpToFile();   // to console_log.txt
    void LoadAutoLog();
    void Clear();

private:
    struct Inbox;   // what it shares with the threads that log
    void Try(const std::function<void()>& fileWork);

    const std::filesystem::path _folder;
    const std::shared_ptr<Inbox> _inbox;
    std::vector<std::string> _logs{"EngineLog:\n"};
    ActionSubscription _onLog;
};

}   // namespace engine
