#pragma once
#include <functional>
#include <utility>

#include "base/tasks/Task.h"

namespace base {

class UsingSyncGate;

/// One use of a gate. It is given back by `Dispose`, once; dropping it gives nothing back.
class [[nodiscard]] UsingToken {
public:
    UsingToken() noexcept = default;
    explicit UsingToken(UsingSyncGate& gate);
    UsingToken(UsingToken&& other) noexcept = default;
    UsingToken& operator=(UsingToken&& other) noexcept = default;
    void Dispose();

private:
    Ref<UsingSyncGate> _gate;
};

/// Gives its use back at the end of the block.
class ScopedUse {
public:
    explicit ScopedUse(UsingToken token) noexcept : _token(std::move(token)) {}
    ScopedUse(const ScopedUse&) = delete;
    ~ScopedUse() { _token.Dispose(); }

private:
    UsingToken _token;
};

/// Switches something off while anybody uses the gate: off with the first use, on again after the last.
class IUsingSyncGate : public virtual Object {
public:
    virtual bool IsUsed() const = 0;
    virtual UsingToken Use() = 0;
};

class UsingSyncGate : public virtual IUsingSyncGate {
public:
    /// All may be empty. A use only ends after `delay` has; one that begins meanwhile keeps the gate off.
    explicit UsingSyncGate(std::function<void()> use = {}, std::function<void()> free = {},
                           std::function<Task<>()> delay = {})
        : _use(std::move(use)), _free(std::move(free)), _delay(std::move(delay)) {}

    bool IsUsed() const override { return _useCount > 0; }
    UsingToken Use() override;

protected:
    virtual void UseAction();
    virtual void FreeAction();

private:
    friend class UsingToken;
    Task<> ReleaseAsync();

    std::function<void()> _use, _free;
    std::function<Task<>()> _delay;
    int _useCount = 0;
};

}   // namespace base
