#pragma once
#include <boost/describe/enum.hpp>
#include <string_view>

// Measures a piece of the game while a developer watches:
//
//     void Display::Draw() {
//         PROFILE(DrawScene);   // until the end of the block; no task may wait meanwhile
//
// PROFILE_NAMED takes a text, for what is known only when the game runs. In a player's build nothing of it is left.
#ifdef NDEBUG
#define PROFILE(sample) static_cast<void>(0)
#define PROFILE_NAMED(name) static_cast<void>(0)
#else
#define PROFILE(sample) const engine::ProfileBracket profileBracket(engine::ProfileSample::sample)
#define PROFILE_NAMED(name) const engine::ProfileBracket profileBracket(name)
#endif

namespace engine {

/// What is measured. A new one is a name before `Count`.
enum class ProfileSample { DrawScene, DrawInterface, StartBattle, SaveGame, Count };
BOOST_DESCRIBE_ENUM(ProfileSample, DrawScene, DrawInterface, StartBattle, SaveGame, Count)

class SampleTable;

class ProfileBracket {
public:
    explicit ProfileBracket(ProfileSample sample);
    explicit ProfileBracket(std::string_view name);
    ProfileBracket(const ProfileBracket&) = delete;
    ~ProfileBracket();

    /// The table that all brackets write to, or none.
    static constinit inline SampleTable* Table = nullptr;

private:
    SampleTable* _table;
};

}   // namespace engine
