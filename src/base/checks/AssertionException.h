#pragma once
#include <exception>
#include <memory>
#include <string>
#include <string_view>

namespace base {

/// A broken contract: what should have held, why, and what else helps to find the place. Empty texts count as none. The
/// message is joined when somebody first reads it, so raising one that is caught and dropped costs little.
class AssertionException : public std::exception {
public:
    explicit AssertionException(std::string assertion = {}, std::string because = {}, std::string additionalInfo = {},
                                std::exception_ptr inner = nullptr);

    const std::string& Assertion() const noexcept;
    const std::string& Because() const noexcept;
    const std::string& AdditionalInfo() const noexcept;
    const std::exception_ptr& Inner() const noexcept;

    const char* what() const noexcept override;

    /// One sentence of the three texts: "assertion because reason. information."
    static std::string ConstructMessage(std::string_view assertion = {}, std::string_view because = {},
                                        std::string_view additionalInfo = {});

    struct Parts {
        std::string Assertion, Because, AdditionalInfo;
    };
    /// Takes a joined message apart again. What stands in quotes is never cut.
    static Parts ParseMessage(std::string_view message);
    static AssertionException FromMessage(std::string_view message, std::exception_ptr inner = nullptr);

private:
    struct State;
    std::shared_ptr<State> _state;   // copies of the exception share the message that `what` hands out
};

}   // namespace base
