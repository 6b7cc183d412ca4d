#pragma once
#include "meta/balance/Constants.h"

namespace meta {

/// Reads the table once. A missing row or a value of the wrong form raises a sentence with its name.
class ConstantBalanceService final : public virtual IConstantBalanceService {
public:
    explicit ConstantBalanceService(engine::IJsonSettingLoader& loader);
    const Constants& Values() const override { return _values; }

private:
    Constants _values;
};

}   // namespace meta
