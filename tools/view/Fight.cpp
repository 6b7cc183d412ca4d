#include <fmt/format.h>

#include "Kinds.h"
#include "Recording.h"
#include "Strip.h"
#include "TestContent.h"
#include "app/Display.h"
#include "app/Modules.h"
#include "app/SingleBattle.h"
#include "engine/Host.h"
#include "engine/balance/JsonSettingLoader.h"   // the container wants to know all that it may have to build
#include "platform/audio/Audio.h"
#include "platform/input/PointerInput.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/UserInterface.h"
#include "rules/CardType.h"
#include "rules/EnemyType.h"
#include "rules/EnumText.h"
#include "rules/input/IPlayerInput.h"
#include "rules/map/ITileMap.h"

namespace view {

namespace {

/// "Shield,Grenade" as twelve cards, so that the first hand has each of up to four kinds.
std::vector<battle::CardType> Cards(const std::string& names) {
    std::vector<battle::CardType> kinds;
    std::istringstream words(names);
    for (std::string name; std::getline(words, name, ',');) {
        if (!battle::TryParseEnum(name, kinds.emplace_back())) throw std::invalid_argument("There is no card " + name);
    }
    std::vector<battle::CardType> deck;
    for (std::size_t i = 0; i < 12; ++i) deck.push_back(kinds.at(i % kinds.size()));
    return deck;
}

/// "Barrel@3,7 SkeletonArcher@3,6", with plus signs for the spaces.
std::vector<battle::SpawnInfo> Foes(const std::string& places) {
    std::vector<battle::SpawnInfo> foes;
    std::istringstream words(places);
    for (std::string word; std::getline(words, word, '+');) {
        auto& foe = foes.emplace_back();
        const auto at = word.find('@');
        const bool isKnown = battle::TryParseEnum(word.substr(0, at), foe.EnemyType);
        auto& [z, x] = foe.TilePosition;
        if (!isKnown || at == std::string::npos || std::sscanf(word.c_str() + at, "@%d,%d", &x, &z) != 2)
            throw std::invalid_argument(word + ": give it as Barrel@3,7");
    }
    return foes;
}

}   // namespace

/// The first fight of the game after these steps: `2.5` waits, `3,4` taps the tile X 3 Z 4, `Slot1>3,4` drags something
/// of the HUD there, `auto` lets the hero fight alone, `720x1280` is another size of the window until the next one, and
/// any other word taps the thing of that name. `film:20x50:blow` lets the next 20 times 50 ms pass and draws each of
/// them to blow-00.png and so on; `shoot:50:drag` does it every 50 ms during all steps that follow. Before all steps,
/// `room:2` begins in another room, `deck:Shield` gives the hero other cards, `foes:Bomb@2,5+Chest@3,5` puts others in
/// the place of his foes, and `hear:blow.wav` writes down what is heard, as the game mixes it.
void Fight(const Desk& desk) {
    const TestContent content;   // preferences of its own
    engine::Host host(content.Paths(), content.Preferences(), "en");
    app::AddModules(host);
    host.Start();
    host.Ui().SetScreen(desk.Device.Size());
    app::Display display(desk.Device, desk.Renderer, desk.Models, host);

    const auto run = host.Module().Services().Make<app::SingleBattle>();
    std::span<const std::string> steps = desk.Words;
    std::string soundFile;
    for (; !steps.empty(); steps = steps.subspan(1)) {
        if (steps[0].starts_with("room:")) run->EnterRoom(std::stoul(steps[0].substr(5)) - 1);
        else if (steps[0].starts_with("deck:")) run->SetDeck(Cards(steps[0].substr(5)));
        else if (steps[0].starts_with("foes:")) run->Battle->Level.SpawnInfos = Foes(steps[0].substr(5));
        else if (steps[0].starts_with("hear:")) soundFile = steps[0].substr(5);
        else break;
    }
    const auto battle = run->NewServices();
    // What is heard when, beside the pictures.
    auto& audio = host.Services->Get<platform::Audio>();
    const auto onSound = audio.Asked.Subscribe(
        [&host](std::string_view path) { fmt::print("{:7.0f} ms  {}\n", host.Frames.Time() * 1000, path); });
    const auto result = run->Fight(battle);
    float until = host.Frames.Time();
    const auto draw = [&](const std::string& name, int index) {
        display.Draw();
        SavePng(ReadPixels(desk.Device.Screen()), fmt::format("{}-{:02}.png", name, index));
    };
    struct {
        float Seconds = 0;   // 0: not
        std::string Name;
        float Next = 0;
        int Count = 0;
    } shoot;
    Recording heard;
    audio.SetDriven(!soundFile.empty());
    const auto pass = [&](float seconds) {
        constexpr float kFrame = 1.f / 60;
        for (until += seconds; host.Frames.Time() < until;) {
            if (!soundFile.empty()) {   // until the frame, for what it starts is heard after it
                const std::size_t before = heard.size();
                heard.resize(2 * static_cast<std::size_t>((host.Frames.Time() + kFrame) * platform::Wave::kRate));
                audio.Mix(std::span(heard).subspan(before));
            }
            host.Frames.RunFrame(kFrame);
            if (shoot.Seconds == 0 || host.Frames.Time() < shoot.Next) continue;
            shoot.Next += shoot.Seconds;
            draw(shoot.Name, shoot.Count++);
        }
    };
    const auto tile = [&](const std::string& word) -> std::optional<glm::vec2> {
        battle::TilePosition at;
        if (std::sscanf(word.c_str(), "%d,%d", &at.X, &at.Z) != 2) return std::nullopt;
        return battle->Get<battle::ITileToScreenPoint>().TileScreenPoint(battle->Get<battle::ITileMap>()[at]);
    };
    const auto place = [&](const std::string& word) {
        if (const auto pixel = tile(word)) return *pixel;
        const platform::SceneObject* object = host.Ui().Root().Find(word);
        if (!object) throw std::runtime_error("Nothing on the screen is called " + word);
        return host.Ui().ToPixel(object->Place().PointToWorld({object->Rect()->Area().Middle(), 0}));
    };
    platform::PointerInput& finger = host.Pointer();
    for (const std::string& word : steps) {
        if (word.find_first_not_of("0123456789.") == std::string::npos) {
            pass(std::stof(word));
            continue;
        }
        if (glm::ivec2 size; std::sscanf(word.c_str(), "%dx%d", &size.x, &size.y) == 2) {
            host.Ui().SetScreen(size);
            continue;
        }
        if (word == "auto") {
            battle->Get<battle::IPlayerInput>().ToggleAutoBattle();
            continue;
        }
        if (word.starts_with("film:")) {
            Film(word, pass, draw);
            continue;
        }
        if (word.starts_with("shoot:")) {
            const auto name = word.find(':', 6);
            shoot = {std::stof(word.substr(6)) / 1000, word.substr(name + 1), static_cast<float>(host.Frames.Time()),
                     0};
            continue;
        }
        const auto drag = word.find('>');
        const glm::vec2 from = place(word.substr(0, drag));
        finger.Down(0, from);
        pass(.05f);
        if (drag == std::string::npos) {
            finger.Up(0, from);
            continue;
        }
        // A drag that ends with '>' stays in the air.
        const bool drops = word.back() != '>';
        const glm::vec2 to = place(word.substr(drag + 1, word.size() - drag - (drops ? 1 : 2)));
        for (int i = 1; i <= 10; ++i) {
            finger.Move(0, glm::mix(from, to, float(i) / 10));
            pass(.02f);
        }
        if (drops) finger.Up(0, to);
    }
    if (result.IsDone()) static_cast<void>(result.GetResult());   // a fight that failed is no picture
    display.Draw();
    if (!soundFile.empty()) SaveWav(heard, soundFile);
}

}   // namespace view
