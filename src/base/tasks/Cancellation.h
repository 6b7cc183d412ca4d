#pragma once
#include <exception>
#include <functional>
#include <utility>

#include "base/tasks/Link.h"

namespace base {

/// What a cancelled wait raises. It is no failure, and therefore no `std::exception`: a general handler that logs
/// failures does not catch it. Whoever catches everything (`catch (...)`) hands it on.
struct OperationCancelled {};

/// Whether a stored exception is a cancellation.
bool IsCancellation(const std::exception_ptr& error) noexcept;

class CancellationRegistration;
class CancellationSource;
class Wait;
class TokenState;

/// A light handle through which work learns that nobody wants it any more. The empty token is never cancelled.
class CancellationToken {
public:
    CancellationToken() noexcept = default;
    CancellationToken(const CancellationToken& other) noexcept;
    CancellationToken(CancellationToken&& other) noexcept : _state(std::exchange(other._state, nullptr)) {}
    ~CancellationToken();
    CancellationToken& operator=(CancellationToken other) noexcept {
        std::swap(_state, other._state);
        return *this;
    }

    /// A token that has been cancelled from the start.
    static CancellationToken Cancelled();

    bool IsCancelled() const noexcept;
    bool CanBeCancelled() const noexcept { return _state != nullptr; }
    void ThrowIfCancelled() const {
        if (IsCancelled()) throw OperationCancelled{};
    }

    /// Runs `callback` inside the call that cancels, or at once when that has happened already. It stays registered
    /// until it is removed: dropping the registration does not remove it.
    CancellationRegistration Register(std::function<void()> callback) const;

    bool operator==(const CancellationToken& other) const noexcept { return _state == other._state; }

private:
    friend class CancellationSource;
    friend class TokenState;
    friend class Wait;
    explicit CancellationToken(TokenState* state) noexcept;
    TokenState* _state = nullptr;
};

/// One callback on a token.
class CancellationRegistration {
public:
    CancellationRegistration() noexcept = default;
    CancellationRegistration(CancellationRegistration&& other) noexcept
        : _callback(std::exchange(other._callback, nullptr)) {}
    CancellationRegistration& operator=(CancellationRegistration&& other) noexcept {
        std::swap(_callback, other._callback);
        return *this;
    }
    ~CancellationRegistration();

    /// Takes the callback off the token. Allowed at any time, also while it runs.
    void Remove() noexcept;

private:
    friend class CancellationToken;
    class Callback;
    friend class TokenState;
    explicit CancellationRegistration(Callback* callback) noexcept : _callback(callback) {}
    Callback* _callback = nullptr;
};

/// Cancels a token. `Cancel` first runs all callbacks, newest first, those of linked sources included; then it raises
/// `OperationCancelled` in the waits, oldest first; then it returns. A source that is merely destroyed cancels nothing.
class CancellationSource {
public:
    CancellationSource();
    /// Cancelled together with `parent`, and free to be cancelled alone.
    explicit CancellationSource(const CancellationToken& parent);
    CancellationSource(const CancellationToken& parent, const CancellationToken& otherParent);
    CancellationSource(CancellationSource&& other) noexcept : _state(std::exchange(other._state, nullptr)) {}
    CancellationSource& operator=(CancellationSource&& other) noexcept {
        std::swap(_state, other._state);
        return *this;
    }
    ~CancellationSource();

    CancellationToken Token() const noexcept { return CancellationToken(_state); }
    bool IsCancelled() const noexcept;
    void Cancel();

    /// Leaves the parents. The token stays as it is for ever; a later `Cancel` does nothing.
    void Dispose() noexcept;

private:
    friend class Wait;
    static LinkList<Wait, struct InToken>& WaitsOf(const CancellationToken& token) noexcept;
    TokenState* _state;
};

}   // namespace base
