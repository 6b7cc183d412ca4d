#pragma once
#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "base/Container.h"
#include "meta/shop/Offers.h"

namespace meta {

/// Which class sells what; `Register.cpp` has the list. Such a class takes in its constructor whatever it needs:
///
///   BoosterModel&                          what it sells, for one with a booster of its own
///   IOfferMetaService&, IOfferNotifier&    all offers, which are still being put together then
///   a timed offer's class                  if that stands before it in the list
class OfferKinds final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;
    using MakeService = std::function<Ref<IOfferService>(Container& services, const Overrides& known)>;
    using MakeTimed = std::function<Ref<ITimedOffer>(Container& services, Overrides& known)>;

    /// Each booster of that type has one T.
    template <class T>
    void Sell(OfferType type) {
        Services[type] = [](Container& services, const Overrides& known) { return services.Make<T>(known); };
    }
    /// Is on sale for a while, where templates say `<OfferView offer="NAME"/>`.
    template <class T>
    void SellForAWhile(std::string name) {
        Timed.emplace_back(std::move(name), [](Container& services, Overrides& known) {
            const Ref<T> offer = services.Make<T>(known);
            known.With<T>(*offer);
            return offer;
        });
    }

    std::map<OfferType, MakeService> Services;
    std::vector<std::pair<std::string, MakeTimed>> Timed;
};

}   // namespace meta
