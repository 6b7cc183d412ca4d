#pragma once
// What scripts hold and show, given back on every way out of a scope: the battle may end at any of their waits.
#include <functional>
#include <type_traits>
#include <utility>

#include "rules/turns/SyncProcessingChannel.h"

namespace battle {

/// Answers the questions of a channel while it lives.
class Answering {
public:
    template <class T, class TResult>
    Answering(SyncProcessingChannel<T, TResult>& channel,
              std::type_identity_t<std::function<void(const ProcessingHandler<T, TResult>&)>> answer,
              const CancellationToken& battle)
        : _source(battle) {
        Forget(channel.Subscribe(std::move(answer), _source.Token()), "a tutorial's answers");
    }
    Answering(const Answering&) = delete;
    ~Answering() { _source.Cancel(); }

private:
    CancellationSource _source;
};

/// Shows a hint while it lives: `Hint(_hints, &IBattleScreenHints::ShowApHint, &IBattleScreenHints::HideApHint)`.
class Hint {
public:
    template <class Screen, class Show, class Hide, class... Args>
    Hint(Screen& screen, Show show, Hide hide, Args... args) : _hide([&screen, hide] { (screen.*hide)(); }) {
        (screen.*show)(args...);
    }
    Hint(const Hint&) = delete;
    ~Hint() { _hide(); }

private:
    std::function<void()> _hide;
};

}   // namespace battle
