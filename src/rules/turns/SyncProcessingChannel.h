#pragma once
#include <deque>
#include <functional>
#include <optional>
#include <stdexcept>
#include <utility>

#include "base/tasks/Sources.h"

namespace battle {

using namespace base;

/// A question and the slot for its answer, which all copies share. The first answer counts.
template <class T, class TResult>
class ProcessingHandler {
public:
    explicit ProcessingHandler(T value) : Value(std::move(value)) {}

    void SetResult(TResult result) const { CompletionSource<TResult>(_answer).TrySetResult(std::move(result)); }
    void Complete() const { SetResult(TResult{}); }   // false, 0, nothing
    Task<TResult> Answer() const { return _answer.GetTask(); }

    T Value;

private:
    CompletionSource<TResult> _answer;
};

/// Where one side asks and waits for the answer, and at most one consumer answers. Without a consumer each question is
/// answered at once with the default that came with it.
///
/// The waiting consumer takes a question inside the asking call, and runs up to its next wait before the asking side
/// goes on. What is asked while he is busy is kept for him; when he leaves, it gets its defaults. A question that he
/// has taken he must answer, also when he stops.
template <class T, class TResult>
class SyncProcessingChannel {
public:
    using Question = ProcessingHandler<T, TResult>;

    /// The consumer's seat: he is the consumer until it is disposed or goes out of scope, its token is cancelled or
    /// another one takes the seat.
    class Enumerator {
    public:
        Enumerator(SyncProcessingChannel& channel, CancellationToken ct) : _channel(&channel), _token(std::move(ct)) {
            if (Enumerator* before = std::exchange(channel._consumer, this)) {
                before->_channel = nullptr;
                before->Dispose();
            }
            _leaveOnCancel = _token.Register([this] { Leave(); });
        }
        Enumerator(const Enumerator&) = delete;
        ~Enumerator() { Dispose(); }

        /// Waits for the next question, then found in `Current`. False when the seat is lost.
        Task<bool> MoveNextAsync() {
            _token.ThrowIfCancelled();
            if (_questions.empty()) {
                if (!_channel) co_return false;
                _arrival = CompletionSource<bool>();
                const CompletionSource<bool> arrival = _arrival;
                if (!co_await arrival.WaitAsync(_token)) co_return false;
            }
            _current = std::move(_questions.front().Asked);
            _questions.pop_front();
            co_return true;
        }
        const Question& Current() const { return _current.value(); }

        void Dispose() {
            CompletionSource<bool> arrival = _arrival;
            Leave();
            arrival.TrySetResult(false);
        }

    private:
        friend class SyncProcessingChannel;
        struct Waiting {
            Question Asked;
            TResult DefaultResult;
        };
        void Leave() {
            _leaveOnCancel.Remove();
            if (_channel) std::exchange(_channel, nullptr)->_consumer = nullptr;
            const std::deque<Waiting> left = std::exchange(_questions, {});
            for (const Waiting& question : left) question.Asked.SetResult(question.DefaultResult);
        }

        SyncProcessingChannel* _channel;   // none when the seat is lost
        CancellationToken _token;
        CancellationRegistration _leaveOnCancel;
        std::deque<Waiting> _questions;   // not taken yet
        std::optional<Question> _current;
        CompletionSource<bool> _arrival;
    };

    SyncProcessingChannel() = default;
    SyncProcessingChannel(const SyncProcessingChannel&) = delete;
    ~SyncProcessingChannel() {
        if (_consumer) _consumer->Dispose();
    }

    Task<TResult> ProcessAsync(T value, TResult defaultResult) {
        if (!_consumer) return Task<TResult>::FromResult(std::move(defaultResult));
        const Question question(std::move(value));
        CompletionSource<bool> arrival = _consumer->_arrival;
        _consumer->_questions.push_back({question, std::move(defaultResult)});
        arrival.TrySetResult(true);
        return question.Answer();
    }

    Enumerator GetAsyncEnumerator(CancellationToken ct) { return Enumerator(*this, std::move(ct)); }

    /// Waits for one question, answers it with `TResult{}` and returns what was asked. What the caller does next, up to
    /// its next wait, happens before the asking side goes on.
    Task<T> Consume(CancellationToken ct) {
        std::optional<Question> question;
        {
            Enumerator questions(*this, std::move(ct));
            if (!co_await questions.MoveNextAsync()) {
                throw std::runtime_error("No question came: another consumer took the channel, or it was closed");
            }
            question = questions.Current();
        }
        question->Complete();
        co_return std::move(question->Value);
    }

    /// Hands every question to `handler`, which answers it at once or later, until the token is cancelled.
    Task<> Subscribe(std::function<void(const Question&)> handler, CancellationToken ct) {
        Enumerator questions(*this, std::move(ct));
        while (co_await questions.MoveNextAsync()) {
            const Question question = questions.Current();
            try {
                handler(question);
            } catch (...) {
                question.Complete();   // or the battle would wait for ever
                throw;
            }
        }
    }

private:
    Enumerator* _consumer = nullptr;
};

}   // namespace battle
