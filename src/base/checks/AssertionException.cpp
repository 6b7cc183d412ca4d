/*
 * Joins the three texts of a failed assertion into one message and takes such a message apart
 * again. An exception keeps its texts in a shared state, and the first `what` on it or on one of
 * its copies joins them there. `FromMessage` goes the other way through `ParseMessage`, so both
 * directions must agree on the full stop and the " because " between the parts.
 */
#include "base/checks/AssertionException.h"

#include <mutex>

namespace base {
namespace {

constexpr std::string_view BecauseSeparator = " because ";

/// Takes off line breaks and full stops, one of each in turn, until neither ends the text.
void TrimEnd(std::string& text) {
    for (;;) {
        const std::size_t before = text.size();
        // "\r\n" is tested first so that no "\r" stays behind. For "a.\n." the first turn leaves
        // "a.\n", the second leaves "a", and the third changes nothing and ends the loop.
        if (text.ends_with("\r\n")) text.resize(text.size() - 2);
        else if (text.ends_with('\n')) text.pop_back();
        if (text.ends_with('.')) text.pop_back();
        if (text.size() == before) return;
    }
}

/// Cuts the text at the first separator and returns what stood behind it. One inside quotes cuts nothing.
std::string CutOff(std::string& text, std::string_view separator) {
    const std::size_t at = text.find(separator);
    if (at == std::string::npos) return {};
    // Walks the quotes in front of the separator; a pair that closes before it is stepped over as
    // a whole.
    for (std::size_t i = text.find_first_of("\"'"); i < at; i = text.find_first_of("\"'", i + 1)) {
        const std::size_t partner = text.find(text[i], i + 1);
        if (partner == std::string::npos) continue;   // an apostrophe, not a quote
        if (partner > at) return {};
        i = partner;
    }
    std::string rest = text.substr(at + separator.size());
    text.resize(at);
    return rest;
}

}   // namespace

// A `once_flag` cannot be copied, but an exception must be. Behind the shared pointer all copies
// use one flag and one message.
struct AssertionException::State {
    std::string Assertion, Because, AdditionalInfo;
    std::exception_ptr Inner;
    std::once_flag Joined;
    std::string Message;
};

AssertionException::AssertionException(std::string assertion, std::string because, std::string additionalInfo,
                                       std::exception_ptr inner)
    : _state(std::make_shared<State>()) {
    _state->Assertion = std::move(assertion);
    _state->Because = std::move(because);
    _state->AdditionalInfo = std::move(additionalInfo);
    _state->Inner = std::move(inner);
}

const std::string& AssertionException::Assertion() const noexcept { return _state->Assertion; }
const std::string& AssertionException::Because() const noexcept { return _state->Because; }
const std::string& AssertionException::AdditionalInfo() const noexcept { return _state->AdditionalInfo; }
const std::exception_ptr& AssertionException::Inner() const noexcept { return _state->Inner; }

const char* AssertionException::what() const noexcept {
    try {
        // Threads that read copies at the same time join the message once. If joining throws, the
        // flag stays unset and a later call tries again.
        std::call_once(_state->Joined, [this] {
            _state->Message = ConstructMessage(_state->Assertion, _state->Because, _state->AdditionalInfo);
        });
        return _state->Message.c_str();
    } catch (...) {
        return _state->Assertion.c_str();   // no memory left to join the message
    }
}

std::string AssertionException::ConstructMessage(std::string_view assertion, std::string_view because,
                                                 std::string_view additionalInfo) {
    std::string message(assertion.empty() ? "The unspecified assertion should be true" : assertion);
    TrimEnd(message);
    const auto hasLines = [&message] { return message.find('\n') != std::string::npos; };
    if (!because.empty()) {
        // When the assertion already spans several lines, the reason starts on a line of its own.
        if (hasLines()) message += '\n';
        message.append(BecauseSeparator).append(because);
        TrimEnd(message);
    }
    message += '.';
    if (!additionalInfo.empty()) {
        message += hasLines() ? '\n' : ' ';
        message += additionalInfo;
        TrimEnd(message);
        message += '.';
    }
    return message;
}

AssertionException::Parts AssertionException::ParseMessage(std::string_view message) {
    Parts parts{std::string(message), {}, {}};
    // The full stop is cut first: "A because b. c." gives "A because b" and "c.", and then "A" and
    // "b". A " because " within the information therefore stays there.
    parts.AdditionalInfo = CutOff(parts.Assertion, ".");
    if (parts.AdditionalInfo.starts_with(' ')) parts.AdditionalInfo.erase(0, 1);
    parts.Because = CutOff(parts.Assertion, BecauseSeparator);
    return parts;
}

AssertionException AssertionException::FromMessage(std::string_view message, std::exception_ptr inner) {
    Parts parts = ParseMessage(message);
    return AssertionException(std::move(parts.Assertion), std::move(parts.Because), std::move(parts.AdditionalInfo),
                              std::move(inner));
}

}   // namespace base
