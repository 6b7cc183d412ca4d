/*
 * Sets an object's name, activity and place from the attributes of its element. ReadPlacement goes
 * through kNames and hands each attribute that is present to ReadAnywhere or, for rectangles, to
 * ReadRectangle. The order in the template does not matter, but that of kNames does: "anchor"
 * resets pivot and position, "fill" builds on anchors and pivot, and "at" moves the outcome.
 */
#include "platform/templates/Placement.h"

#include <array>

#include "platform/scene/SceneObject.h"
#include "platform/templates/Filling.h"

namespace platform {
namespace {

// In the order in which they are applied.
constexpr std::string_view kNames[] = {"name",  "active", "rotation", "scale", "position", "anchor", "anchors",
                                       "pivot", "depth",  "fill",     "size",  "width",    "height", "at"};
// The index of "anchor" in kNames; the names from there on need a rectangle. Adjust it when a name
// is added or removed before that one.
constexpr std::size_t kFirstOfRectangles = 5;

/// The numbers of an attribute, of which there must be one of the allowed counts.
std::array<float, 4> Numbers(const AuthoredText& text, std::initializer_list<int> counts, std::string_view expected,
                             int* count = nullptr) {
    // Four is the most that an attribute here takes. A fifth number makes ParseNumbers answer -1,
    // which is in none of the lists of counts.
    std::array<float, 4> numbers{};
    const int found = ParseNumbers(text.Text, numbers);
    if (std::find(counts.begin(), counts.end(), found) == counts.end()) Filling::FailExpected(text, expected);
    if (count) *count = found;
    return numbers;
}

void ReadAnchor(RectTransform& rect, const AuthoredText& text) {
    constexpr std::string_view kExpected =
        "a side or corner such as \"top\", \"bottom left\", \"middle\" or \"top wide\" (words: top middle bottom tall, "
        "left centre right wide)";
    // An axis without a word stays in the middle: "top" gives 0.5, 1 for both anchors and the
    // pivot. A later word for the same axis replaces the anchors and pivot of an earlier one.
    rect.AnchorMin = rect.AnchorMax = rect.Pivot = glm::vec2(0.5f);
    for (const AuthoredText& word : Split(text)) {
        struct Known {
            std::string_view Word;
            int Axis;
            float Min, Max;
        };
        constexpr Known kWords[] = {{"left", 0, 0, 0},         {"right", 0, 1, 1},       {"wide", 0, 0, 1},
                                    {"bottom", 1, 0, 0},       {"top", 1, 1, 1},         {"tall", 1, 0, 1},
                                    {"middle", 1, 0.5f, 0.5f}, {"centre", 0, 0.5f, 0.5f}};
        const auto known =
            std::find_if(std::begin(kWords), std::end(kWords), [&](const Known& one) { return one.Word == word.Text; });
        if (known == std::end(kWords)) Filling::FailExpected(text, kExpected);
        rect.AnchorMin[known->Axis] = known->Min;
        rect.AnchorMax[known->Axis] = known->Max;
        rect.Pivot[known->Axis] = (known->Min + known->Max) / 2;
        // On a stretched axis SizeDelta is added to the span of the anchors, so 0 makes the
        // rectangle as large as its parent there.
        if (known->Min != known->Max) rect.SizeDelta[known->Axis] = 0;
    }
    rect.AnchoredPosition = glm::vec2(0);
}

// "10 20 30 40" means left 10, top 20, right 30 and bottom 40. As y points up, low is 10, 40 and
// high is 30, 20. SizeDelta becomes -40, -60, and with the pivot in the middle the position
// becomes -10, 10.
void ReadFill(RectTransform& rect, const AuthoredText& text) {
    int count = 0;
    const auto n = Numbers(text, {1, 2, 4}, "one margin, two (sides, ends) or four (left top right bottom)", &count);
    const glm::vec2 low = count == 4 ? glm::vec2(n[0], n[3]) : glm::vec2(n[0], n[count - 1]);
    const glm::vec2 high = count == 4 ? glm::vec2(n[2], n[1]) : low;
    // Only a rectangle whose anchors are a single point is stretched over the whole parent. After
    // "top wide" the anchors differ in x alone, so the margins apply there and the loop leaves the
    // height as it is.
    if (rect.AnchorMin == rect.AnchorMax) {
        rect.AnchorMin = glm::vec2(0);
        rect.AnchorMax = glm::vec2(1);
    }
    for (int axis = 0; axis < 2; ++axis) {
        if (rect.AnchorMin[axis] == rect.AnchorMax[axis]) continue;
        rect.SizeDelta[axis] = -(low[axis] + high[axis]);
        rect.AnchoredPosition[axis] = low[axis] + rect.Pivot[axis] * rect.SizeDelta[axis];
    }
}

void ReadRectangle(RectTransform& rect, const AuthoredText& text, bool isFilled) {
    const std::string& name = text.Name;
    int count = 0;
    if (name == "anchor") {
        ReadAnchor(rect, text);
    } else if (name == "anchors") {
        const auto n = Numbers(text, {4}, "four shares of the parent (left bottom right top)");
        rect.AnchorMin = {n[0], n[1]};
        rect.AnchorMax = {n[2], n[3]};
        // An axis that the new anchors stretch drops its old size, which would otherwise be added
        // to their span. Unlike "anchor", this leaves pivot and position alone.
        rect.SizeDelta = {n[0] == n[2] ? rect.SizeDelta.x : 0, n[1] == n[3] ? rect.SizeDelta.y : 0};
    } else if (name == "pivot") {
        const auto n = Numbers(text, {2}, "two shares of its own size");
        rect.Pivot = {n[0], n[1]};
    } else if (name == "fill") {
        ReadFill(rect, text);
    } else if (name == "size") {
        const auto n = Numbers(text, {1, 2}, "a width and a height, or one number for a square", &count);
        // With one number, count - 1 is 0, so it serves for both sides.
        rect.SizeDelta = {n[0], n[count - 1]};
    } else if (name == "width") {
        // Comes after "size" in kNames and so replaces only one side of it: size 40 with width 60
        // gives 60 by 40.
        rect.SizeDelta.x = Numbers(text, {1}, "a number")[0];
    } else if (name == "height") {
        rect.SizeDelta.y = Numbers(text, {1}, "a number")[0];
    } else if (name == "depth") {
        const glm::vec3 place = rect.LocalPosition();
        rect.SetLocalPosition({place.x, place.y, Numbers(text, {1}, "a number")[0]});
    } else if (name == "at") {
        const auto n = Numbers(text, {2}, "two numbers: right and up");
        for (int axis = 0; axis < 2; ++axis) {
            // Where "fill" has stretched an axis, the position already holds the margins, so "at"
            // is added to it: -10 and 5 give -5. Elsewhere "at" replaces the position.
            const bool isStretched = isFilled && rect.AnchorMin[axis] != rect.AnchorMax[axis];
            rect.AnchoredPosition[axis] = n[axis] + (isStretched ? rect.AnchoredPosition[axis] : 0);
        }
    }
    // The branches write fields directly, so the rectangle is told of it once they are done.
    rect.Changed();
}

void ReadAnywhere(SceneObject& object, const AuthoredText& text) {
    int count = 0;
    if (text.Name == "name") {
        object.SetName(text.Text);
    } else if (text.Name == "active") {
        if (text.Text != "true" && text.Text != "false") Filling::FailExpected(text, "true or false");
        object.SetActive(text.Text == "true");
    } else if (text.Name == "rotation") {
        const auto n = Numbers(text, {1, 3}, "degrees about z, or about x, y and z", &count);
        const glm::vec3 turn = glm::radians(count == 1 ? glm::vec3(0, 0, n[0]) : glm::vec3(n[0], n[1], n[2]));
        // The product turns about z first, then about x, then about y. With more than one angle
        // another order would give another result.
        object.Place().SetLocalRotation(glm::angleAxis(turn.y, glm::vec3(0, 1, 0)) *
                                        glm::angleAxis(turn.x, glm::vec3(1, 0, 0)) *
                                        glm::angleAxis(turn.z, glm::vec3(0, 0, 1)));
    } else if (text.Name == "scale") {
        const auto n = Numbers(text, {1, 3}, "one number or three", &count);
        object.Place().SetLocalScale(count == 1 ? glm::vec3(n[0]) : glm::vec3(n[0], n[1], n[2]));
    } else if (text.Name == "position") {
        if (object.Rect()) text.Place.Fail("a rectangle has no \"position\"; write \"anchor\" and \"at\"");
        const auto n = Numbers(text, {3}, "three numbers");
        object.Place().SetLocalPosition({n[0], n[1], n[2]});
    }
}

}   // namespace

// These attributes belong to the object and not to its components, and they fit the `others` of
// Filling::ReadMembers.
std::span<const std::string_view> PlacementNames() noexcept { return kNames; }

void ReadPlacement(SceneObject& object, const Element& element) {
    for (std::size_t i = 0; i < std::size(kNames); ++i) {
        // An absent attribute changes nothing, so the object keeps what it had.
        const AuthoredText* text = element.Find(kNames[i]);
        if (!text) continue;
        if (i < kFirstOfRectangles) ReadAnywhere(object, *text);
        else if (object.Rect()) ReadRectangle(*object.Rect(), *text, element.Find("fill"));
        else text->Place.Fail("\"" + text->Name + "\" is for rectangles; an object of the world has a \"position\"");
    }
}

}   // namespace platform
