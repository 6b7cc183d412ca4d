#include "base/log/UncaughtExceptionLog.h"

#include <unistd.h>

#include <atomic>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <thread>

#include "base/log/EngineLog.h"

namespace base {
namespace {

constexpr int kDeadlySignals[] = {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT};
constexpr unsigned kLongestReportSeconds = 3;

volatile std::sig_atomic_t lastSignal = 0;
std::atomic<std::thread::id> teller;   // who writes the report

void End(int signal) noexcept {
    std::signal(signal, SIG_DFL);
    raise(signal);
}

/// More than a handler may do, but the program is lost anyway. The signal then does what it does without a handler.
void LogSignal(int signal) noexcept {
    std::thread::id nobody;
    if (!teller.compare_exchange_strong(nobody, std::this_thread::get_id())) {
        // What one thread has broken often ends others in the same moment, and they must not end its report.
        while (nobody != std::this_thread::get_id()) pause();
        End(signal);
    }
    lastSignal = signal;
    std::signal(SIGALRM, [](int) { End(lastSignal); });   // the failure may have left a lock that the log needs
    alarm(kLongestReportSeconds);
    EngineLog::Write(LogLevel::Exception, strsignal(signal));
    End(signal);
}

}   // namespace

UncaughtExceptionLog::UncaughtExceptionLog() noexcept
    : _before(std::set_terminate([] {
          if (const auto error = std::current_exception()) {
              EngineLog::Exception(error, "an exception that nothing caught");
              std::signal(SIGABRT, SIG_DFL);   // it is told
          }
          std::abort();
      })) {
    static char room[1 << 18];   // for this thread, when its stack is full
    stack_t stack;
    sigaltstack(nullptr, &stack);
    if (stack.ss_flags & SS_DISABLE) {
        stack = {.ss_sp = room, .ss_flags = 0, .ss_size = sizeof(room)};
        sigaltstack(&stack, nullptr);
    }
    for (const int signal : kDeadlySignals) {
        struct sigaction action = {};
        sigaction(signal, nullptr, &action);
        if (action.sa_handler != SIG_DFL) continue;   // a sanitizer tells more
        action.sa_handler = LogSignal;
        action.sa_flags = SA_ONSTACK | SA_NODEFER;
        sigaction(signal, &action, nullptr);
    }
}

}   // namespace base
