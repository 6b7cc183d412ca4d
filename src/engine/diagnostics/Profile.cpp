/*
 * Opens a sample when a bracket is built and closes it at the end of the block. A bracket built
 * while no table is set stays idle, even if one appears before its end.
 */
#include "engine/diagnostics/Profile.h"

#include "engine/diagnostics/SampleTable.h"

namespace engine {

ProfileBracket::ProfileBracket(ProfileSample sample) : _table(Table) {
    if (_table) _table->BeginSample(static_cast<std::size_t>(sample));
}

ProfileBracket::ProfileBracket(std::string_view name) : _table(Table) {
    if (_table) _table->BeginSample(name);
}

ProfileBracket::~ProfileBracket() {
    if (_table && _table == Table) _table->EndSample();   // else the profiler was closed meanwhile
}

}   // namespace engine
