/*
 * Builds a named mutex between processes from an flock on a file in the temporary directory. Lock
 * takes it and leaves a mark in the file; Release wipes the mark and unlocks; Close releases
 * before it gives up the file. The system drops the lock of a process that dies, but the mark
 * stays and tells the next owner.
 */
#include "base/threads/SafeMutex.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <filesystem>
#include <system_error>
#include <thread>

#include "base/log/Logger.h"
#include "base/threads/Settings.h"

namespace base {
namespace {

// The file holds this mark while the mutex is taken. Who gets the lock and finds it knows that the last owner died.
constexpr char kTaken = '1';

bool HasMark(int file) {
    char mark = 0;
    return ::pread(file, &mark, 1, 0) == 1 && mark == kTaken;
}

}   // namespace

SafeMutex::SafeMutex(const std::string& name) {
    if (!Settings::IsMutexesEnabled) return;
    _name = name;
    std::string fileName = name + ".lock";
    std::ranges::replace(fileName, '/', '_');
    const auto path = std::filesystem::temp_directory_path() / fileName;
    _file = ::open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0600);
    if (_file < 0)
        throw std::system_error(errno, std::generic_category(), "Cannot create the mutex file " + path.string());
}

void SafeMutex::Lock(int milliseconds) {
    // A second Lock while it is held returns at once and is not counted, so one Release undoes
    // both.
    if (_file < 0 || _hasHandle) return;
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(milliseconds);
    while (::flock(_file, LOCK_EX | LOCK_NB) != 0) {
        if (errno != EWOULDBLOCK && errno != EINTR)
            throw std::system_error(errno, std::generic_category(), "Mutex " + _name);
        // Tested after a failed try, so there is at least one. With 12 ms the tries come at about
        // 0, 5, 10 and 15 ms, and the last failure raises.
        if (std::chrono::steady_clock::now() >= end)
            throw std::runtime_error("Cant get mutex '" + _name + "'. Timeout " + std::to_string(milliseconds) + "?");
        std::this_thread::sleep_for(std::chrono::milliseconds(5));   // the system offers no lock with a time-out
    }
    _hasHandle = true;
    if (HasMark(_file))
        Logger::LogError("AbandonedMutexException on Lock mutex " + _name +
                         ".Error: its owner ended without a release");
    else if (::pwrite(_file, &kTaken, 1, 0) != 1)
        Logger::LogError("Mutex " + _name +
                         " is taken, but cannot be marked: " + std::generic_category().message(errno));
}

bool SafeMutex::Release() {
    if (_file < 0) return true;
    if (!_hasHandle) return false;
    _hasHandle = false;
    // The mark goes while the lock is still held; after unlocking, this could wipe the mark of the
    // next owner.
    if (::ftruncate(_file, 0) != 0 || ::flock(_file, LOCK_UN) != 0)
        Logger::LogError("ApplicationException on Release mutex " + _name +
                         ". Error: " + std::generic_category().message(errno));
    return true;
}

void SafeMutex::Close() {
    if (_file < 0) return;
    Release();
    ::close(_file);
    // Makes a second Close do nothing.
    _file = -1;
}

}   // namespace base
