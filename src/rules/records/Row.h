#pragma once
// For the tables of what a unit can hold: one line for each kind of status.
#include "rules/records/Status.h"

namespace battle {

using StatusRow = StatusPresenter::ControllerTable::value_type;

/// The kind's controller is made from the record and these services, which outlive it.
template <class Record, class Controller = StatusController<Record>, class... Services>
StatusRow Row(Services&... services) {
    return {KeyOf<Record>(), [&services...](const Ref<IStatus>& status) -> Ref<IStatusController> {
                return New<Controller>(Ref<Record>(dynamic_cast<Record&>(*status)), services...);
            }};
}

// Kinds that only last for a while: other rules look for their record. `Asked` is what the controller knows of it,
// which may be an interface.
template <class Record, class Asked = Record>
StatusRow UntilTurnStart() {
    return Row<Record, TunableStatusOnTurnStartController<Asked>>();
}
template <class Record>
StatusRow UntilTurnEnd() {
    return Row<Record, TunableStatusOnTurnEndController<Record>>();
}

}   // namespace battle
