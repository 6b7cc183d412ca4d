#pragma once
#include "meta/save/SaveDefaults.h"

namespace meta {

class DialogGlobalConfig;

/// The player's saved game. Services take a `SaveProvider` of their record instead.
class MetaSaveStorage final : public engine::SaveStorage<MetaState> {
public:
    static constexpr bool kIsRegistered = true;

    MetaSaveStorage(IStorage& storage, const SaveDefaults& defaults, const DialogGlobalConfig& dialogs);

    int BuildSaveVersion() const override { return 13; }

protected:
    MetaState GetDefaultData() override { return _defaults.Document(); }

private:
    const SaveDefaults& _defaults;
};

}   // namespace meta
