#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include <boost/describe/class.hpp>

#include "base/Tasks.h"

namespace platform {
using namespace base;

/// Named values of an event, in the order in which they are to be sent.
struct AnalyticsParameter {
    std::string Name;
    std::variant<std::int64_t, double, std::string> Value;

    AnalyticsParameter(std::string name, std::int64_t value) : Name(std::move(name)), Value(value) {}
    AnalyticsParameter(std::string name, int value) : Name(std::move(name)), Value(std::int64_t{value}) {}
    AnalyticsParameter(std::string name, double value) : Name(std::move(name)), Value(value) {}
    AnalyticsParameter(std::string name, std::string value) : Name(std::move(name)), Value(std::move(value)) {}
    AnalyticsParameter(std::string name, const char* value) : AnalyticsParameter(std::move(name), std::string(value)) {}
    bool operator==(const AnalyticsParameter&) const = default;
};
using AnalyticsParameters = std::vector<AnalyticsParameter>;

struct Price {
    double Amount = 0;
    std::string Currency;   // ISO 4217: "EUR"
    BOOST_DESCRIBE_CLASS(Price, (), (Amount, Currency), (), ())
};

/// The cloud platform's analytics: nearly every event goes here.
class IAnalytics : public virtual Object {
public:
    virtual void LogEvent(std::string_view name, AnalyticsParameters parameters = {}) = 0;
    /// Names this installation, also to the support.
    virtual Task<std::string> GetInstanceIdAsync() = 0;
};

/// The second analytics service, for sessions and sales.
class ISalesAnalytics : public virtual Object {
public:
    virtual void LogEvent(std::string_view name, AnalyticsParameters parameters = {}) = 0;
    virtual void LogPurchaseReport(const std::string& productId, const Price& price) = 0;
};

/// The social network's SDK. Its events are logged only when it is initialised; callers ask first.
class ISocialNetwork : public virtual Object {
public:
    virtual bool IsInitialized() const = 0;
    /// Ends well also when it failed; `IsInitialized` tells.
    virtual Task<> InitializeAsync() = 0;
    virtual void ActivateApp() = 0;
    virtual void LogEvent(std::string_view name, std::optional<double> value = {},
                          AnalyticsParameters parameters = {}) = 0;
    virtual void LogPurchase(const Price& price, AnalyticsParameters parameters = {}) = 0;
};

}   // namespace platform
