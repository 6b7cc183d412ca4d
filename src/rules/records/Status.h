#pragma once
#include <functional>
#include <span>
#include <string_view>
#include <utility>
#include <vector>

#include "base/Event.h"
#include "base/JsonFwd.h"
#include "base/TypeName.h"
#include "base/tasks/Task.h"
#include "rules/Disposable.h"

namespace battle {

/// What a unit holds for a while (a stun, a shield, an aura), as parameters only. The behaviour lives in the controller
/// that the unit's StatusPresenter makes for it. Records may be shared between battles: don't change one.
class IStatus : public virtual Object {
public:
    /// The exact class. Questions for a base class or an interface never match.
    virtual TypeKey Kind() const = 0;
    virtual std::string_view ClassName() const = 0;   // "StunStatus", also the name in saves
};
/// The records that a saved run may hold; a new one is added there.
const TypeTable<IStatus>& TypesOf(const IStatus*);

/// Gives a record its kind and name: `struct FlyStatus : StatusRecord<FlyStatus, ITunableStatus>`.
template <class Self, class... Bases>
class StatusRecord : public virtual Bases... {
public:
    TypeKey Kind() const override { return KeyOf<Self>(); }
    std::string_view ClassName() const override { return WithoutNamespace(TypeName<Self>()); }
};

/// The first of the records that is a T, which may be an interface; or none.
template <class T>
T* FirstStatus(std::span<const Ref<IStatus>> statuses) noexcept {
    for (const auto& status : statuses) {
        if (auto* found = dynamic_cast<T*>(status.Get())) return found;
    }
    return nullptr;
}

/// Lasts for a number of the holder's turns.
class ITunableStatus : public virtual IStatus {
public:
    virtual int GetDuration() const = 0;
};

/// A repeated status of the same kind lengthens the one already held.
class IModifiableTunableStatus : public virtual ITunableStatus {
public:
    virtual void IncreaseDuration(const IModifiableTunableStatus& newStatus) = 0;
};

/// What can be told of a held status.
struct HeldStatus {
    std::string_view ClassName;   // by which its look is found
    int TurnsLeft = 0;            // 0: it stays
    bool operator==(const HeldStatus&) const = default;
};

/// A unit that receives statuses: the hero and every enemy.
class IStatusable : public virtual Object {
public:
    /// What the unit cannot hold is logged and ignored; a stun may be resisted. Held as soon as the call returns, even
    /// while its start is still being shown.
    virtual Task<> TryAddStatus(Ref<IStatus> status, CancellationToken ct) = 0;
    /// The first held status of exactly that kind, or none.
    virtual IStatus* FindStatus(TypeKey kind) const = 0;
    /// Those that act, in the order in which they came, for whoever shows them.
    virtual std::vector<HeldStatus> HeldStatuses() const { return {}; }

    template <class T>
    T* GetStatus() const {
        return dynamic_cast<T*>(FindStatus(KeyOf<T>()));
    }
    template <class T>
    bool HasStatus() const {
        return FindStatus(KeyOf<T>()) != nullptr;
    }
    bool HasStatus(const IStatus& status) const { return FindStatus(status.Kind()) != nullptr; }
};

/// The behaviour of one held status.
class IStatusController : public virtual IDisposable {
public:
    virtual IStatus& Status() const = 0;
    virtual int TurnsLeft() const { return 0; }               // of the holder; 0: it stays
    virtual bool IsActing() const { return true; }            // a shield that is used up is held, and acts no more
    virtual Task<> OnStatusStart(CancellationToken ct) = 0;   // once, when it is added
    virtual Task<bool> OnTurnStart() = 0;                     // at each turn start of the holder; true: it has ended
    virtual Task<bool> OnTurnEnd() = 0;                       // at each turn end of the holder; true: it has ended
    virtual Task<> OnStatusEnd() = 0;                         // once, after one of the two said so
};

/// Does nothing and never ends. Override what the kind needs.
template <class T>
class StatusController : public virtual IStatusController {
public:
    explicit StatusController(Ref<T> status) noexcept : _status(std::move(status)) {}

    T& Status() const override { return *_status; }
    Task<> OnStatusStart(CancellationToken) override { return Task<>::Done(); }
    Task<bool> OnTurnStart() override { return Task<bool>::FromResult(false); }
    Task<bool> OnTurnEnd() override { return Task<bool>::FromResult(false); }
    Task<> OnStatusEnd() override { return Task<>::Done(); }
    void Dispose() override {}

private:
    Ref<T> _status;
};

/// Ends at the `Duration`-th turn start after it was added.
template <class T>
class TunableStatusOnTurnStartController : public StatusController<T> {
public:
    using StatusController<T>::StatusController;
    Task<bool> OnTurnStart() override { return Task<bool>::FromResult(++_turnPass >= this->Status().GetDuration()); }
    int TurnsLeft() const override { return this->Status().GetDuration() - _turnPass; }

protected:
    int TurnPass() const noexcept { return _turnPass; }
    /// The next turn start ends it.
    bool LastTurn() const { return this->Status().GetDuration() == _turnPass + 1; }

private:
    int _turnPass = 0;
};

/// Ends at the `Duration`-th turn end after it was added.
template <class T>
class TunableStatusOnTurnEndController : public StatusController<T> {
public:
    using StatusController<T>::StatusController;
    Task<bool> OnTurnEnd() override { return Task<bool>::FromResult(++_turnPass >= this->Status().GetDuration()); }
    int TurnsLeft() const override { return this->Status().GetDuration() - _turnPass; }

private:
    int _turnPass = 0;
};

/// The statuses of one unit and their controllers, in the order in which they were added.
class StatusPresenter : public virtual IDisposable {
public:
    /// Makes a controller for a record, with the services of the unit that holds it.
    using ControllerFactory = std::function<Ref<IStatusController>(const Ref<IStatus>&)>;
    /// Which kinds the unit can hold. A kind without a row is logged and ignored.
    using ControllerTable = std::vector<std::pair<TypeKey, ControllerFactory>>;

    /// As `IStatusable::TryAddStatus` says. Never raises into the caller: a failure stands in the task.
    Task<> TryAddStatus(Ref<IStatus> status, CancellationToken ct = {});
    /// One pass over all controllers, one after the other. What ended leaves after the pass, and ends only once. A
    /// status that fails is logged and stays.
    Task<> OnTurnStart(CancellationToken ct);
    Task<> OnTurnEnd(CancellationToken ct);

    IStatus* FindStatus(TypeKey kind) const noexcept;
    std::vector<HeldStatus> Held() const;
    template <class T>
    T* GetStatus() const {
        return dynamic_cast<T*>(FindStatus(KeyOf<T>()));
    }
    template <class T>
    bool HasStatus() const {
        return FindStatus(KeyOf<T>()) != nullptr;
    }
    /// How many are held and have not ended in the running pass.
    int GetStatusCount(TypeKey kind) const noexcept;
    template <class T>
    int GetStatusCount() const {
        return GetStatusCount(KeyOf<T>());
    }

    /// A stun was refused because the unit resists stuns.
    Event<>& StunResistEvent() noexcept { return _stunResist; }

    void Dispose() override;   // disposes the controllers that are still held

protected:
    /// Derived classes fill the table in their constructor; its order does not matter.
    ControllerTable ControllersTypes;

private:
    using PassStep = Task<bool> (IStatusController::*)();
    Task<> MakePass(PassStep step, CancellationToken ct);
    Task<> PassOf(Ref<IStatusController> controller, PassStep step);
    bool HasEnded(const IStatusController& controller) const noexcept;
    void RemoveEnded();

    std::vector<Ref<IStatusController>> _controllers;
    std::vector<Ref<IStatusController>> _controllersToRemove;   // ended in the running pass, and still held
    bool _disposed = false;
    Event<> _stunResist;
};

}   // namespace battle
