#pragma once
#include <atomic>
#include <string_view>

namespace base {

/// The mark, inside an object, that it has been disposed. It is set once; any thread may ask.
class DisposeHelper {
public:
    bool IsSet() const noexcept { return _isSet.load(std::memory_order_acquire); }
    /// True for the one call that set the mark.
    bool TrySet() noexcept { return !_isSet.exchange(true); }
    /// Raises when the mark is set already.
    void Set(std::string_view disposeMethodName = {});
    /// At the start of every operation that a disposed object refuses.
    void OnMemberWasInvoked(std::string_view memberName = {}) const;
    void OnMemberWasInvokedDebug(std::string_view memberName = {}) const { OnMemberWasInvoked(memberName); }

private:
    std::atomic<bool> _isSet = false;
};

}   // namespace base
