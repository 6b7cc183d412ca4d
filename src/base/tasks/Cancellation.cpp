/*
 * Tokens, registrations and sources are handles onto a counted TokenState, which holds the
 * callbacks, the waits and the flags. A source with parents puts a link entry on each parent's
 * callback list, and cancelling a parent descends through these entries. Cancel first marks the
 * states it reaches and runs their callbacks, then ends their waits. The counts are plain
 * integers, so handles to one state must stay on one thread.
 */
#include "base/tasks/Cancellation.h"

#include <vector>

#include "base/log/EngineLog.h"
#include "base/tasks/Wait.h"

namespace base {
namespace {
struct OnToken;   // the list of callbacks and linked sources of one token
}

bool IsCancellation(const std::exception_ptr& error) noexcept {
    if (!error) return false;
    try {
        std::rethrow_exception(error);
    } catch (const OperationCancelled&) {
        return true;
    } catch (...) {
        return false;
    }
}

/// Stands on a token's list until it has run or was removed. The list and the registration share it.
class CancellationRegistration::Callback : public Link<OnToken> {
public:
    void AddUser() noexcept { ++_users; }
    void DropUser() noexcept {
        if (--_users == 0) delete this;
    }
    std::function<void()> Run;   // empty for a linked source
    TokenState* Linked = nullptr;
    bool OnList = false;

private:
    int _users = 1;
};

class TokenState {
public:
    using Callback = CancellationRegistration::Callback;

    void AddUser() noexcept { ++_users; }
    void DropUser() noexcept {
        if (--_users == 0) delete this;
    }

    void Add(Callback& callback) {
        callback.AddUser();
        callback.OnList = true;
        _callbacks.Append(callback);
    }

    static void Remove(Callback& callback) noexcept {
        callback.Run = nullptr;
        // A second removal, or one from inside the running callback, stops here, so the list's
        // share of the count is dropped once.
        if (!callback.OnList) return;
        callback.OnList = false;
        callback.Leave();
        callback.DropUser();
    }

    void LinkTo(const CancellationToken& parent);
    void Unlink() noexcept {
        for (Callback*& link : _links) {
            if (!link) continue;
            link->Linked = nullptr;
            Remove(*link);
            link->DropUser();
            link = nullptr;
        }
    }

    void Cancel();

    LinkList<Wait, InToken> Waits;
    bool IsCancelled = false;
    bool IsDisposed = false;

private:
    // Private, so a state goes through DropUser. Entries still listed are taken off, so a
    // registration that outlives the state finds OnList false and leaves the dead list alone.
    ~TokenState() {
        Unlink();
        while (Callback* callback = _callbacks.Last()) Remove(*callback);
    }
    void RunCallbacks(std::vector<TokenState*>& cancelled, std::exception_ptr& firstError);

    int _users = 1;
    LinkList<Callback, OnToken> _callbacks;
    Callback* _links[2] = {};   // this source's places on its parents' lists
};

void TokenState::LinkTo(const CancellationToken& parent) {
    if (!parent._state) return;
    // Constructors call this, before there are callbacks or waits, so the flag alone is enough.
    if (parent.IsCancelled()) {
        IsCancelled = true;
        return;
    }
    auto* link = new Callback();
    link->Linked = this;
    parent._state->Add(*link);
    (_links[0] ? _links[1] : _links[0]) = link;
}

void TokenState::RunCallbacks(std::vector<TokenState*>& cancelled, std::exception_ptr& firstError) {
    if (IsCancelled) return;
    // Set before the callbacks run: what they register on this token then runs at once instead of
    // joining the list being emptied.
    IsCancelled = true;
    // A callback may drop the last handle; Cancel gives this count back after its last look at the
    // waits.
    AddUser();
    cancelled.push_back(this);
    // Looks up the last entry afresh each time, since a callback may remove others. Of A, B and C,
    // C runs first; if it removes B, A is next.
    while (Callback* callback = _callbacks.Last()) {
        callback->AddUser();
        // Moved out because Remove empties Run, and so that a callback may remove its own
        // registration without destroying the function that is running.
        auto run = std::move(callback->Run);
        TokenState* linked = callback->Linked;
        Remove(*callback);
        try {
            if (linked) linked->RunCallbacks(cancelled, firstError);
            else if (run) run();
        } catch (const OperationCancelled&) {
        } catch (...) {
            if (!firstError) firstError = std::current_exception();
        }
        callback->DropUser();
    }
}

void TokenState::Cancel() {
    if (IsCancelled || IsDisposed) return;
    std::vector<TokenState*> cancelled;
    std::exception_ptr firstError;
    RunCallbacks(cancelled, firstError);

    // Oldest first, over all tokens that were cancelled together. A resumed routine may end other waits of the lists.
    for (;;) {
        // Compares only the first wait of each list. With orders 3 and 7 on one token and 5 on a
        // linked one, they end as 3, 5, 7.
        Wait* oldest = nullptr;
        for (TokenState* state : cancelled) {
            Wait* first = state->Waits.First();
            if (first && (!oldest || first->Order() < oldest->Order())) oldest = first;
        }
        if (!oldest) break;
        oldest->Cancel();
    }
    for (TokenState* state : cancelled) state->DropUser();
    if (firstError) MakeUnhandled(firstError, "a cancellation callback");
}

CancellationToken::CancellationToken(TokenState* state) noexcept : _state(state) {
    if (_state) _state->AddUser();
}
CancellationToken::CancellationToken(const CancellationToken& other) noexcept : CancellationToken(other._state) {}
CancellationToken::~CancellationToken() {
    if (_state) _state->DropUser();
}

CancellationToken CancellationToken::Cancelled() {
    CancellationSource source;
    source.Cancel();
    return source.Token();
}

bool CancellationToken::IsCancelled() const noexcept { return _state && _state->IsCancelled; }

CancellationRegistration CancellationToken::Register(std::function<void()> callback) const {
    if (IsCancelled()) {
        callback();
        return {};
    }
    if (!_state) return {};
    // Two users from here on: the registration and, through Add, the list. Dropping the
    // registration therefore leaves the callback in place.
    auto* entry = new CancellationRegistration::Callback();
    entry->Run = std::move(callback);
    _state->Add(*entry);
    return CancellationRegistration(entry);
}

CancellationRegistration::~CancellationRegistration() {
    if (_callback) _callback->DropUser();
}

void CancellationRegistration::Remove() noexcept {
    if (!_callback) return;
    TokenState::Remove(*_callback);
    std::exchange(_callback, nullptr)->DropUser();
}

CancellationSource::CancellationSource() : _state(new TokenState()) {}
CancellationSource::CancellationSource(const CancellationToken& parent) : CancellationSource() {
    _state->LinkTo(parent);
}
CancellationSource::CancellationSource(const CancellationToken& parent, const CancellationToken& otherParent)
    : CancellationSource(parent) {
    _state->LinkTo(otherParent);
}
CancellationSource::~CancellationSource() {
    if (!_state) return;
    // Tokens may keep the state alive after its source; still linked, it would be cancelled with
    // the parent.
    _state->Unlink();
    _state->DropUser();
}

// The token must not be empty: its state is used unchecked.
LinkList<Wait, InToken>& CancellationSource::WaitsOf(const CancellationToken& token) noexcept {
    return token._state->Waits;
}

bool CancellationSource::IsCancelled() const noexcept { return _state->IsCancelled; }
void CancellationSource::Cancel() {
    CancellationToken keep = Token();   // a callback may destroy this source
    keep._state->Cancel();
}
void CancellationSource::Dispose() noexcept {
    _state->IsDisposed = true;
    _state->Unlink();
}

}   // namespace base
