/*
 * Plays the game by looking at what can be touched and doing one thing at a time. GoOn tries its
 * steps in a fixed order and stops at the first that does something; GoOnUntil repeats it until a
 * goal is met or patience runs out. Whatever is done is noted in Last, which tests use both as a
 * goal and to say where he got stuck. ComesHome sets _staysHome meanwhile, which keeps GoOn from
 * starting another dungeon.
 */
#include "play/Beginner.h"

#include "meta/DebugService.h"
#include "meta/lobby/Launcher.h"
#include "meta/run/Run.h"
#include "platform/ui/UserInterface.h"

namespace {

constexpr double kLongestSeconds = 900;   // for whatever he wants to reach

}   // namespace

Beginner::Beginner(std::uint32_t seed, glm::ivec2 phone) : Player(meta::Launcher::Play, seed, phone) {}

// The setting belongs to the running program, so it has to be made again after the game was closed
// and opened.
void Beginner::SkipFights() { Service<meta::DebugService>().Values.FastBattle = true; }

bool Beginner::GoOn() {
    if (ReadsOn()) return true;
    // The order is the priority when several can be touched. Upgrade stands before Close for the
    // same popup, so he upgrades a card when he can and closes the popup otherwise.
    if (TapsOneOf({"NotificationScreen/Tap",
                   "LevelUpInfoPopupScreen/Ok",
                   "RewardScreen/Next",
                   "DungeonResultScreen/Ok",
                   "EnergyScreen/Big/Price",
                   "ChestRewardScreen/Ok",
                   "ChestScreen/Main",
                   "DamageScreen/Ok",
                   "HealScreen/Ok",
                   "AltarScreen/Main",
                   "DungeonBuffScreen/Ok",
                   "DungeonDebuffScreen/Ok",
                   "EmptyRoomScreen/Ok",
                   "FightScreen/Ok",
                   "ChoicePopupScreen/Apply",
                   "ComicsScreen/Skip",
                   "PolicyScreen/Apply",
                   "ResumeScreen/Main",
                   "BattleCardInfoPopupScreen/Close",
                   "ResurrectionScreen/No",
                   "CompleteScreen/Main",
                   "DailyRewardScreen/Take",
                   "HeroPreviewScreen/Close",
                   "ChangeDeckPopup/Close",
                   "CardPackPromotionScreen/Close",
                   "CardDeckInfoPopupScreen/Upgrade",
                   "CardDeckInfoPopupScreen/Close"})) {
        return true;
    }
    // Lessons come before the button that starts a dungeon, or he would walk past what the lobby
    // still wants to show him.
    if (LearnsDeck() || SeesTower() || Fights()) return true;
    if (TapsOneOf({"WorldScreen/Sale/Close"})) return true;
    // Only the way into a new dungeon is barred while he stays home. The steps for fights and
    // rooms remain, so a run that has begun is played to its end.
    if (!_staysHome && TapsOneOf({"DungeonInfoScreen/Enter", "WorldScreen/Play"})) return true;
    return ChoosesRoom();
}

// The goal is looked at before each step, so one that is already met costs nothing. Patience
// counts idle seconds in a row: with 40, the 81st idle half second brings waited to 40.5 and ends
// it.
bool Beginner::GoOnUntil(const std::function<bool()>& goal, float patience) {
    const auto now = [this] { return Program().Host().Frames.Time(base::TimeKind::Unscaled); };
    const double end = now() + kLongestSeconds;
    float waited = 0;
    while (!goal()) {
        if (GoOn()) {
            waited = 0;
            Wait(0.3f);
        } else {
            Wait(0.5f);
            waited += 0.5f;
        }
        // The second limit is for a player who always finds something to do and yet never gets to
        // the goal, as waited starts again at 0 with each thing done.
        if (waited <= patience && now() < end) continue;
        Keep("stuck");
        return false;
    }
    return true;
}

/// The tabs answer when story and lessons are over; a reward or an offer may come after that.
bool Beginner::ComesHome(float patience) {
    const auto isFree = [this] { return CanTouch("MetaNavigationScreen/Hero") && CanTouch("WorldScreen/Play"); };
    _staysHome = true;
    bool isHome = GoOnUntil(isFree, patience);
    Wait(1);
    // The second wait for the goal deals with what came up during that one second. If the first
    // one failed, it is not tried.
    isHome = isHome && GoOnUntil(isFree, patience);
    _staysHome = false;
    return isHome;
}

bool Beginner::TapsOneOf(std::initializer_list<const char*> things) {
    for (const char* thing : things) {
        if (!CanTouch(thing)) continue;
        // Last takes a copy of the name, so callers may pass the c_str() of a temporary string.
        Last = thing;
        Tap(Where(thing));
        return true;
    }
    return false;
}

/// A tap on the words closes them, whatever the lesson has raised beside them.
bool Beginner::ReadsOn() {
    if (!Sees("TutorialMessageScreen/Next")) return false;   // it stands until he has done what it says
    const glm::vec2 words = Where("TutorialMessageScreen/Panel");
    const auto* tap = Program().Host().Ui().Root().Find("TutorialMessageScreen/Tap");
    // If something else lies on top at that point, the tap would go there. False lets the later
    // steps of GoOn deal with it.
    if (Program().Host().Ui().HitTest(words).Object != tap) return false;
    Last = "a message";
    Tap(words);
    return true;
}

/// The lessons lead into the tower and cover its way out.
bool Beginner::SeesTower() {
    // While the arrow shows, nothing else of the tower is tried. If the tower cannot be touched
    // yet, GoOn passes on to its next step.
    if (Sees("WorldScreen/Tower/Arrow")) return TapsOneOf({"WorldScreen/Tower"});
    return TapsOneOf({"EndlessDungeonRewardScreen/Close", "EndlessDungeonScreen/Close", "EndlessDungeonScreen/Reward",
                      "EndlessDungeonScreen/Start"});
}

/// Where the lesson about the deck points.
bool Beginner::LearnsDeck() {
    if (Sees("MetaNavigationScreen/Marker")) return TapsOneOf({"MetaNavigationScreen/Deck"});
    // Without the message he leaves the deck alone, so outside the lesson no cards are moved.
    if (!Sees("CardDeckScreen/Message")) return false;
    if (TapsOneOf({"CardDeckScreen/Message/Next"})) return true;
    // Only a card with a hint on it is moved; the others are passed over.
    const auto drag = [this](const std::string& card, const std::string& goal) {
        if (!Sees(card + "/Hint")) return false;
        Last = card;
        Drag(Where(card), Where(goal));
        return true;
    };
    // Slots come before cards: first the hinted card goes out of the deck, then another can take
    // the place.
    for (int place = 1; place <= 10; ++place) {
        if (drag("CardDeckScreen/Slot" + std::to_string(place), "CardDeckScreen/Cards")) return true;
    }
    for (int place = 1; place <= 8; ++place) {
        const std::string card = "CardDeckScreen/Card" + std::to_string(place);
        if (Sees(card + "/UpgradeArrow")) return TapsOneOf({(card + "/Face").c_str()});
        if (drag(card, "CardDeckScreen/Slot10")) return true;
    }
    return false;
}

bool Beginner::Fights() {
    if (TapsOneOf({"Hints/Area/Clear/Catch"})) return true;   // "Tap him"
    if (Sees("Hints/Back")) {                                 // "Hold this card"
        Last = "a held card";
        const auto card = Where(*Hero().CardHandService().CardsInHand().front());
        // Held for 1.2 seconds on one spot, so that it is taken for a hold and not for a tap.
        Down(card);
        Wait(1.2f);
        Up(card);
        return true;
    }
    if (!CanAct()) return false;
    // Where the button cannot be touched, he plays the turn himself.
    if (LetsHeroFight && TapsOneOf({"StartAuto"})) return true;
    Last = "a turn";
    PlayTurn({});
    return true;
}

bool Beginner::ChoosesRoom() {
    if (!Sees("DungeonScreen")) return false;
    for (const auto& room : Service<meta::IDungeonProgressService>().CurrentDungeon()->Levels()) {
        // Both must hold: the run has the room open, and its button can be touched on the screen.
        // Of several, the first in the order of Levels is taken.
        if (room->Available() && TapsOneOf({("DungeonScreen/Room" + std::to_string(room->Id())).c_str()})) return true;
    }
    return false;
}
