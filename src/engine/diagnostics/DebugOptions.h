#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Event.h"
#include "engine/Fwd.h"

namespace engine {

enum class DebugOptionKind { Action, Flag, Value, Information };

/// One thing that the developers' menu offers. A table of them is all that a feature needs there:
///
///     _options.Add({DebugAction("Energy", "Add X Energy", [this] { _energy.AddEnergy(_values.EnergyCount); })});
struct DebugOption {
    std::string Category, Title;   // literal, in no language
    DebugOptionKind Kind = DebugOptionKind::Action;
    // Values are plain texts: true, 5, World1. One that does not fit raises an error, and nothing changes.
    std::function<std::string()> Read;                     // none: an action
    std::function<void(const std::string& value)> Write;   // none: information
    std::vector<std::string> Choices = {};                 // none: any value of its kind
    int SortPriority = 0;                                  // lower ones come first in their category
    bool EndsGame = false;                                 // an action in red
};

DebugOption DebugAction(std::string category, std::string title, std::function<void()> run, int sortPriority = 0);
DebugOption DebugFlag(std::string category, std::string title, std::function<bool()> read,
                      std::function<void(bool)> write);
DebugOption DebugInformation(std::string category, std::string title, std::function<std::string()> read);

/// What the menu offers now. Parts of the game add their rows when they begin.
class DebugOptions final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    struct Group {
        std::vector<DebugOption> Options;
        std::shared_ptr<bool> Active = std::make_shared<bool>(true);
    };

    /// Until the answer goes: nothing is called any more from then on.
    Subscription Add(std::vector<DebugOption> options);
    /// A single one, until it is removed by its category and title. False: there is none.
    void AddOption(DebugOption option) { _groups.push_back(std::make_shared<const Group>(Group{{std::move(option)}})); }
    bool RemoveOption(std::string_view category, std::string_view title);
    /// For good. They are made when the menu first opens: by then all services stand.
    void AddLater(std::function<std::vector<DebugOption>()> make) { _later.push_back(std::move(make)); }
    std::vector<std::shared_ptr<const Group>> Groups();

private:
    std::vector<std::function<std::vector<DebugOption>()>> _later;
    std::vector<std::shared_ptr<const Group>> _groups;
};

}   // namespace engine
