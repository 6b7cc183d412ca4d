#pragma once
#include "engine/balance/SettingsService.h"
#include "meta/balance/Constants.h"

namespace meta {

/// Reads the table once. A missing row or a value of the wrong form raises a sentence with its name.
class ConstantBalanceService final : public engine::DictionarySettingsService<BalanceConstant, std::string>,
                                     public virtual IConstantBalanceService {
public:
    explicit ConstantBalanceService(engine::IJsonSettingLoader& loader);
    const Constants& Values() const override { return _values; }

protected:
    const BalanceConstant& GetRow(const std::string& key) const override { return Get(key); }

private:
    Constants _values;
};

}   // namespace meta
