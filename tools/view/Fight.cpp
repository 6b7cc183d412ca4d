#include <fmt/format.h>

#include "Kinds.h"
#include "OnScreen.h"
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
#include "platform/ui/UserInterface.h"
#include "rules/CardType.h"
#include "rules/EnemyType.h"
#include "rules/EnumText.h"
#include "rules/StatusType.h"
#include "rules/input/IPlayerInput.h"
#include "rules/records/StatusDef.h"

namespace view {
using namespace base;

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

/// "Stun,2" or "DamageBuff,3,5,Physic": as tables write it, its parameters after the name.
Ref<battle::IStatus> Status(const std::string& text) {
    battle::StatusDef def;
    std::istringstream words(text);
    std::string name;
    std::getline(words, name, ',');
    if (!battle::TryParseEnum(name, def.StatusType)) throw std::invalid_argument("There is no status " + name);
    for (std::string word; std::getline(words, word, ',');) def.Params.push_back(word);
    return battle::StatusUtils::GetStatus(def);
}

/// The first fight of the game with its picture, and with what is heard.
struct PlayedFight {
    explicit PlayedFight(const Desk& desk)
        : Device(desk.Device),
          Host(Content.Paths(), Content.Preferences(), "en"),
          Picture(desk.Device, desk.Renderer, desk.Models, Started(Host, desk.Device.Size())),
          Run(Host.Module().Services().Make<app::SingleBattle>()),
          Sounds(Host.Services->Get<platform::Audio>()) {}

    void Begin() {
        // What is heard when, beside the pictures.
        OnSound = Sounds.Asked.Subscribe(
            [this](std::string_view path) { fmt::print("{:7.0f} ms  {}\n", Host.Frames.Time() * 1000, path); });
        Sounds.SetDriven(!SoundFile.empty());
        Battle = Run->NewServices();
        Result = Run->Fight(Battle);
        Until = Host.Frames.Time();
    }
    void Pass(float seconds);
    void Draw(const std::string& name, int index) {
        Picture.Draw();
        SavePng(ReadPixels(Device.Screen()), fmt::format("{}-{:02}.png", name, index));
    }
    /// The pixel of a tile, "3,4", of a point between tiles, "3,4.7", or of something that has this name.
    glm::vec2 Place(const std::string& word);

    platform::GraphicsDevice& Device;
    TestContent Content;   // preferences of its own
    engine::Host Host;
    app::Display Picture;
    Ref<app::SingleBattle> Run;
    platform::Audio& Sounds;
    Subscription OnSound;
    Ref<Container> Battle;
    Task<battle::BattleResult> Result;
    double Until = 0;

    std::string SoundFile;   // or none
    Recording Heard;
    struct {
        float Seconds = 0;   // 0: not
        std::string Name;
        double Next = 0;
        int Count = 0;
    } Shooting;

private:
    static engine::Host& Started(engine::Host& host, glm::ivec2 screen) {
        app::AddModules(host);
        host.Start();
        host.Ui().SetScreen(screen);
        return host;
    }
};

void PlayedFight::Pass(float seconds) {
    constexpr float kFrame = 1.f / 60;
    for (Until += seconds; Host.Frames.Time() < Until;) {
        if (!SoundFile.empty()) {   // until the frame, for what it starts is heard after it
            const std::size_t before = Heard.size();
            Heard.resize(2 * static_cast<std::size_t>((Host.Frames.Time() + kFrame) * platform::Wave::kRate));
            Sounds.Mix(std::span(Heard).subspan(before));
        }
        Host.Frames.RunFrame(kFrame);
        if (Shooting.Seconds == 0 || Host.Frames.Time() < Shooting.Next) continue;
        Shooting.Next += Shooting.Seconds;
        Draw(Shooting.Name, Shooting.Count++);
    }
}

glm::vec2 PlayedFight::Place(const std::string& word) {
    if (battle::GridPoint at; std::sscanf(word.c_str(), "%f,%f", &at.X, &at.Z) == 2)
        return Battle->Get<battle::ITileToScreenPoint>().FloatTileToScreen(at);
    return onscreen::PixelOf(Host, onscreen::Find(Host, word));
}

// What comes before the fight

constexpr struct {
    std::string_view Word;
    void (*Do)(PlayedFight& it, const std::string& value);
} kBeginnings[] = {
    {"room:", [](PlayedFight& it, const std::string& number) { it.Run->EnterRoom(std::stoul(number) - 1); }},
    {"place:", [](PlayedFight& it, const std::string& name) { it.Run->Battle->Visual.Background = "battle/" + name; }},
    {"deck:", [](PlayedFight& it, const std::string& cards) { it.Run->SetDeck(Cards(cards)); }},
    {"foes:", [](PlayedFight& it, const std::string& foes) { it.Run->Battle->Level.SpawnInfos = Foes(foes); }},
    {"holds:", [](PlayedFight& it, const std::string& status) { it.Run->Hero->Statuses.push_back(Status(status)); }},
    {"hear:", [](PlayedFight& it, const std::string& file) { it.SoundFile = file; }},
};

bool TryBegin(PlayedFight& it, const std::string& word) {
    for (const auto& beginning : kBeginnings) {
        if (!word.starts_with(beginning.Word)) continue;
        beginning.Do(it, word.substr(beginning.Word.size()));
        return true;
    }
    return false;
}

// Its steps. Each answers whether the word was meant for it.

bool Wait(PlayedFight& it, const std::string& word) {
    if (word.find_first_not_of("0123456789.") != std::string::npos) return false;
    it.Pass(std::stof(word));
    return true;
}

bool Resize(PlayedFight& it, const std::string& word) {
    glm::ivec2 size;
    if (std::sscanf(word.c_str(), "%dx%d", &size.x, &size.y) != 2) return false;
    it.Host.Ui().SetScreen(size);
    return true;
}

bool FightAlone(PlayedFight& it, const std::string& word) {
    if (word != "auto") return false;
    it.Battle->Get<battle::IPlayerInput>().ToggleAutoBattle();
    return true;
}

bool FilmNow(PlayedFight& it, const std::string& word) {
    if (!word.starts_with("film:")) return false;
    Film(
        word, [&it](float seconds) { it.Pass(seconds); },
        [&it](const std::string& name, int index) { it.Draw(name, index); });
    return true;
}

bool ShootFromNow(PlayedFight& it, const std::string& word) {
    if (!word.starts_with("shoot:")) return false;
    it.Shooting = {std::stof(word.substr(6)) / 1000, word.substr(word.find(':', 6) + 1), it.Host.Frames.Time(), 0};
    return true;
}

/// A drag that ends with '>' stays in the air.
bool Touch(PlayedFight& it, const std::string& word) {
    const auto drag = word.find('>');
    const glm::vec2 from = it.Place(word.substr(0, drag));
    platform::PointerInput& finger = it.Host.Pointer();
    finger.Down(0, from);
    it.Pass(.05f);
    if (drag == std::string::npos) {
        finger.Up(0, from);
        return true;
    }
    const bool drops = word.back() != '>';
    const glm::vec2 to = it.Place(word.substr(drag + 1, word.size() - drag - (drops ? 1 : 2)));
    for (int i = 1; i <= 10; ++i) {
        finger.Move(0, glm::mix(from, to, float(i) / 10));
        it.Pass(.02f);
    }
    if (drops) finger.Up(0, to);
    return true;
}

constexpr bool (*kSteps[])(PlayedFight&, const std::string&) = {Wait, Resize, FightAlone, FilmNow, ShootFromNow, Touch};

}   // namespace

/// The first fight of the game after these steps: `2.5` waits, `3,4` taps the tile X 3 Z 4 (`3,4.7` whoever hides the
/// floor there), `Slot1>3,4` drags something of the HUD there, `auto` lets the hero fight alone, `720x1280` is another
/// size of the window until the next one, and any other word taps the thing of that name. `film:20x50:blow` lets the
/// next 20 times 50 ms pass and draws each of them to blow-00.png and so on; `shoot:50:drag` does it every 50 ms during
/// all steps that follow. Before all steps, `room:2` begins in another room, `place:ThornKeep` shows it as it looks
/// there, `deck:Shield` gives the hero other cards, `foes:Bomb@2,5+Chest@3,5` puts others in the place of his foes,
/// `holds:Stun,2` gives him a status, and `hear:blow.wav` writes down what is heard, as the game mixes it.
void Fight(const Desk& desk) {
    PlayedFight fight(desk);
    std::span<const std::string> words = desk.Words;
    while (!words.empty() && TryBegin(fight, words.front())) words = words.subspan(1);
    fight.Begin();
    for (const std::string& word : words)
        for (const auto step : kSteps)
            if (step(fight, word)) break;
    if (fight.Result.IsDone()) static_cast<void>(fight.Result.GetResult());   // a fight that failed is no picture
    fight.Picture.Draw();
    if (!fight.SoundFile.empty()) SaveWav(fight.Heard, fight.SoundFile);
}

}   // namespace view
