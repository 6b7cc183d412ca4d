/*
 * Turns effect ids into running shows and hands the caller a handler for each. A persistent id
 * leads to a player on the model, a spawnable one to an instance rented from the object pool. Both
 * paths make a linked cancellation source, start the player with its token and put the clean-up
 * into a release closure that goes to the handler. Initialize has to come first, since it sets the
 * pool and the queue; persistent shows also hang on the binding it makes, so Stop ends them.
 */
#include "stage/view/effects/EffectPresenter.h"

#include <fmt/format.h>

#include <memory>

#include "base/log/EngineLog.h"
#include "stage/view/effects/EffectHandler.h"

namespace battle {

namespace {

/// Both ends of a show: the caller's token and his handler.
std::shared_ptr<CancellationSource> Link(const CancellationToken& ct, const CancellationToken& other = {}) {
    // Shared, because the release closure must keep the source alive after the starting call has
    // returned.
    return std::make_shared<CancellationSource>(ct, other);
}

void CutOff(CancellationSource& source) {
    // Cancelled before it is given up, so that whoever still waits on the token is told.
    source.Cancel();
    source.Dispose();
}

}   // namespace

void IdMatchUtils::FailUnknown(std::string_view id, const char* list, const platform::Component& owner) {
    // Logged as well as thrown, so that a trace stays even where a caller swallows the exception.
    EngineLog::Error(fmt::format("error with id {}", id));
    throw std::out_of_range(
        fmt::format("{}: there is no \"{}\" among its {}; add it to its template.", owner.Owner().Name(), id, list));
}

void EffectPresenter::OnCreate() {
    for (const auto& player : _persistEffects) {
        try {
            player->Hide();
        } catch (const std::exception&) {   // the others shall not stay in sight
            EngineLog::Error(std::current_exception(), "Problem with effect " + player->Owner().Name());
        }
    }
}

EffectPlayer* EffectPresenter::FindPersistent(std::string_view effectId) const noexcept {
    for (const auto& player : _persistEffects) {
        if (player && player->Owner().Name() == effectId) return player.Get();
    }
    return nullptr;
}

void EffectPresenter::Initialize(engine::ISceneObjectPool& pool) {
    // The shows of the former unit end while the old binding is still in place; the lines below
    // replace it.
    Stop();
    _objectPool = &pool;
    // Stop has cancelled the old source for good, so each unit needs a new one, and with it a new
    // queue that runs on its token.
    _binding = CancellationSource(DestroyToken());
    _effectQueue = New<EffectQueue>(GetScene().GetFrames(), _binding.Token());
}

void EffectPresenter::Stop() {
    CutOff(_binding);
    for (const auto& player : _persistEffects) {
        if (player) player->EndAllShows();
    }
}

void EffectPresenter::Release() {
    // What an EffectView lets go of here is no longer in its list, so a later Hide does not take
    // it away.
    for (const auto& player : _persistEffects) {
        if (player) player->Release();
    }
}

Ref<IEffectHandler> EffectPresenter::PlayEffectAsync(std::string_view effectId, CancellationToken ct,
                                                     EffectParameters parameters) {
    const Ref player(FindPersistent(effectId));
    // All checks come before BeginShow, so a call that raises here leaves no show open.
    if (!player) IdMatchUtils::FailUnknown(effectId, "persistent effects", *this);
    if (!_effectQueue) throw std::logic_error(fmt::format("{} cannot play yet.", Owner().Name()));
    // The show ends with the caller's token or with the binding, whichever is cancelled first.
    const auto source = Link(ct, _binding.Token());
    const CancellationToken token = source->Token();
    EffectContext context(_objectPool.Get(), std::move(parameters));
    const int show = player->BeginShow();
    // A player that uses the queue, such as an EffectView, waits for its turn; others begin at
    // once.
    Task<> showing = player->UseQueue() ? ShowInTurn(player, show, std::move(context), token)
                                        : player->ShowAsync(std::move(context), token);
    // Holds a handle and not a Ref, so a handler that is kept for long does not keep the player
    // alive; hence the test before EndShow.
    const auto release = [source, show, player = platform::Handle(*player)] {
        CutOff(*source);
        if (player) player->EndShow(show);
    };
    return New<EffectHandler>(std::move(showing), release, *player, token);
}

/// One that is cancelled while it waits or shows is gone at once.
Task<> EffectPresenter::ShowInTurn(Ref<EffectPlayer> player, int show, EffectContext context, CancellationToken ct) {
    try {
        co_await _effectQueue->WaitTurnAsync(ct);
        // The outer wait ends on cancellation even if the player's own task is slow to react.
        co_await player->ShowAsync(std::move(context), ct).WaitAsync(ct);
    } catch (const OperationCancelled&) {
        // The player may have been destroyed during the wait, although the Ref still holds it.
        if (!player->IsDestroyed()) player->EndShow(show);
        throw;
    }
}

const platform::TemplateName* EffectPresenter::FindSpawnable(std::string_view effectId) const noexcept {
    const auto* own = IdMatchUtils::TryGet(_ownEffects, effectId);
    return own ? own : IdMatchUtils::TryGet(_spawnableEffects, effectId);
}

template <class Put>
Ref<ISpawnedEffectHandler> EffectPresenter::Spawn(std::string_view effectId, platform::SceneObject* parent, Put put,
                                                  CancellationToken ct, EffectParameters parameters) {
    const std::string* listed = FindSpawnable(effectId);
    if (!listed) IdMatchUtils::FailUnknown(effectId, "spawnable effects", *this);
    // A copy, since the release closure may run after the presenter and its lists are gone.
    const std::string name = *listed;
    // Empty before Initialize, or when the pool itself is gone.
    const Ref pool = _objectPool.Lock();
    if (!pool) throw std::logic_error(fmt::format("{} cannot play yet.", Owner().Name()));
    EffectContext context(pool.Get(), std::move(parameters));
    platform::SceneObject& instance = pool->Rent(name, parent);
    const Ref player(instance.Get<EffectPlayer>());
    if (!player) {
        // Given back before raising, or the rented instance would be lost to the pool.
        pool->Return(name, instance);
        throw std::runtime_error(fmt::format("templates/{}.xml: its first object needs an effect player.", name));
    }
    // Placed before the show starts, so that nothing begins where the instance happened to stand.
    put(instance.Place());
    // The binding is left out here, which is why Stop does not touch spawned shows.
    const auto source = Link(ct);
    const CancellationToken token = source->Token();
    Task<> showing = player->ShowAsync(std::move(context), token);
    // The pool is held weakly, so an effect that outlives the battle does not keep it alive.
    const auto release = [source, name, home = _objectPool, player = platform::Handle(*player)] {
        CutOff(*source);
        if (!player) return;
        // Hidden before it goes back, so that the next one to rent it does not get a show still
        // running.
        player->Hide();
        if (const Ref pool = home.Lock()) pool->Return(name, player->Owner());
    };
    return New<SpawnedEffectHandler>(std::move(showing), release, *player, token);
}

Ref<ISpawnedEffectHandler> EffectPresenter::SpawnEffectAsync(std::string_view effectId, const WorldPoint& location,
                                                             std::optional<WorldRotation> rotation,
                                                             CancellationToken ct, EffectParameters parameters) {
    // Captures by reference, which holds because Spawn calls it before returning and does not keep
    // it.
    const auto put = [&](platform::Transform& place) {
        place.SetPosition(location);
        if (rotation) place.SetRotation(*rotation);
    };
    return Spawn(effectId, nullptr, put, std::move(ct), std::move(parameters));
}

Ref<ISpawnedEffectHandler> EffectPresenter::SpawnEffectAsync(std::string_view effectId, std::string_view transformId,
                                                             CancellationToken ct, EffectParameters parameters) {
    // The preset is a scene object, so this picks the overload with a parent. An unknown anchor
    // raises before anything is rented.
    return SpawnEffectAsync(effectId, GetTransformPreset(transformId), std::move(ct), std::move(parameters));
}

Ref<ISpawnedEffectHandler> EffectPresenter::SpawnEffectAsync(std::string_view effectId, platform::SceneObject& parent,
                                                             CancellationToken ct, EffectParameters parameters) {
    return Spawn(
        effectId, &parent, [](platform::Transform&) {}, std::move(ct), std::move(parameters));
}

platform::SceneObject& EffectPresenter::GetTransformPreset(std::string_view transformId) const {
    const auto* anchor = IdMatchUtils::TryGet(_anchors, transformId);
    // An anchor that is listed but whose object is gone fails like one that is not listed.
    if (!anchor || !*anchor) IdMatchUtils::FailUnknown(transformId, "anchors", *this);
    return **anchor;
}

bool EffectPresenter::HasPersistent(std::string_view effectId) const noexcept { return FindPersistent(effectId); }
bool EffectPresenter::HasSpawnable(std::string_view effectId) const noexcept { return FindSpawnable(effectId); }
bool EffectPresenter::HasTransformPreset(std::string_view transformId) const noexcept {
    return IdMatchUtils::TryGet(_anchors, transformId);
}

}   // namespace battle
