#pragma once
#include <string>
#include <vector>

#include "engine/precedents/IPrecedent.h"
#include "engine/precedents/Lifecycle.h"
#include "engine/precedents/NamedDataStorage.h"

namespace engine {

/// What stands behind all navigation: builders start precedents here, and whoever watches the program sees what runs.
class IPrecedentNavigationSystem : public virtual Object {
public:
    /// The start. A failure of it is the caller's. One inside the entry fails the precedent's tasks, and goes to the
    /// log if nobody has dealt with it at the end of the frame.
    virtual Ref<IPrecedent> Execute(const std::string& id, const Ref<Container>& container, const CancellationToken& ct,
                                    const Arguments* args, const Ref<NamedDataStorage>& data,
                                    const Arguments* installArgs) = 0;
    /// All that have started and have no result yet, oldest first.
    virtual const std::vector<Ref<IPrecedent>>& Precedents() const noexcept = 0;
};

}   // namespace engine
