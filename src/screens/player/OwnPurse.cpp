#include "screens/player/OwnPurse.h"

#include "meta/player/Currency.h"
#include "meta/player/Player.h"

namespace screens {

int OwnPurse::Amount() const {
    switch (_thing) {
        case OwnThing::Gems:
            return _currency.Hard().Value();
        case OwnThing::Torches:
            return _energy.Energy();
        case OwnThing::Coins:
            break;
    }
    return _currency.Soft().Value();
}

void OwnPurse::OnTick() {
    if (const int amount = Amount(); amount != Purse().CurrentValue())
        Forget(Purse().ChangeValueWithDeltaAsync(amount, {}, false), "a purse above a popup");
}

}   // namespace screens
