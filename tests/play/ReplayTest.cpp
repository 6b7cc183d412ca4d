/*
 * Checks that touches alone are enough to repeat a fight: one player's touches go to a file, and a
 * second player with the same seed and phone does them again and must end in the same state. When
 * the environment names a recording, that one is drawn instead and nothing is compared.
 */
#include <cstdlib>
#include <fstream>

#include "Player.h"
#include "kit/serialization/FileSerializator.h"

using Files = base::FileSerializator<TouchRecording>;

TouchRecording TouchRecording::Read(const std::filesystem::path& file) {
    std::ifstream stream(file, std::ios::binary);
    TouchRecording recording;
    if (!Files::Deserialize(stream, recording)) throw std::runtime_error(file.string() + " is no recording of touches");
    return recording;
}

void TouchRecording::Write(const std::filesystem::path& file) const {
    // An output stream creates a file but no folders, so these come first.
    std::filesystem::create_directories(file.parent_path());
    std::ofstream stream(file, std::ios::binary);
    Files::Serialize(*this, stream, Files::SerializatorType::Binary);
}

/// Draws what the player did in a test that failed: a picture for each half second, beside the file.
static void Look(const std::filesystem::path& file) {
    const auto recording = TouchRecording::Read(file);
    // Touches are pixels, so they only mean the same with the recorded seed and screen size.
    Player player(static_cast<std::uint32_t>(recording.Seed), {recording.Phone.X, recording.Phone.Y});
    player.Replay(recording, file.stem().string());
}

/// REPLAY=build/check/tests/pictures/play/NAME.touches looks at that one.
TEST(Replay, the_same_touches_play_the_same_fight) {
    if (const char* file = std::getenv("REPLAY")) return Look(file);
    const TemporaryFolder folder;
    const auto stateOf = [](const Player& player) {
        return std::tuple(player.Round(), player.Points(), player.Hero().Transform().ToTile(),
                          player.Hero().HealthService().CurrentHealth());
    };
    std::optional<decltype(stateOf(std::declval<Player&>()))> played;
    {
        // This block ends the first player before the second begins; only the file and the tuple
        // outlive him.
        Player player(6, {180, 390});
        ASSERT_TRUE(player.WaitForTurn());
        player.PlayTurn({});
        ASSERT_TRUE(player.WaitForTurn());
        played = stateOf(player);
        player.Recording().Write(folder / "fight.touches");
    }
    const auto recording = TouchRecording::Read(folder / "fight.touches");
    Player player(6, {180, 390});
    player.Replay(recording);
    EXPECT_EQ(stateOf(player), *played);
}
