#pragma once
#include <string>

namespace base {

/// A mutex that processes share by its name. It is free again when its owner dies. While `Settings::IsMutexesEnabled`
/// is off at its creation it does nothing. One thread uses it at a time.
class SafeMutex {
public:
    explicit SafeMutex(const std::string& name);
    SafeMutex(const SafeMutex&) = delete;
    SafeMutex& operator=(const SafeMutex&) = delete;
    ~SafeMutex() { Close(); }

    /// Raises when another owner keeps it longer. One left behind by a process that died is taken, with an error in the
    /// log.
    void Lock(int milliseconds = 30000);
    /// False when this object did not hold it.
    bool Release();
    void Close();

private:
    std::string _name;
    int _file = -1;   // locked by the system as long as this process keeps it open
    bool _hasHandle = false;
};

}   // namespace base
