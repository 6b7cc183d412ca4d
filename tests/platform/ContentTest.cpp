/*
 * Runs the content checks over a folder of deliberately broken files and compares the faults they
 * return. FaultsOf builds the services the checks need, registers the components and hands back
 * the list. The second test leaves out the content and looks at how an exception raised outside a
 * check's own report becomes a fault.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

#include "TemporaryFolder.h"
#include "base/Container.h"
#include "base/log/EngineLog.h"
#include "platform/Register.h"
#include "platform/animator/Register.h"
#include "platform/content/ContentCheck.h"
#include "platform/localization/Localization.h"
#include "platform/preferences/Preferences.h"
#include "platform/templates/Templates.h"
#include "platform/ui/Register.h"
#include "platform/ui/StyleSheet.h"

using namespace platform;

namespace {

// The first paths are the content under examination, the second supply the texts and the services.
// Kept apart, a folder with only a few broken files can be checked with working languages.
std::vector<std::string> FaultsOf(const ContentPaths& paths, const ContentPaths& texts) {
    const TemporaryFolder folder;
    base::FrameLoop frames;
    const auto services = base::New<base::Container>();
    services->Value(texts);
    // Only lent: the loop lives on this function's stack. It is declared before the container, so
    // it is still there when the services go.
    services->Borrow<base::FrameLoop>(frames);
    // In a temporary folder, so that the test neither reads nor changes the preferences of whoever
    // runs it.
    const auto preferences = base::New<Preferences>(folder / "preferences");
    const auto localization = base::New<Localization>(texts, *preferences, "en");
    services->Instance(preferences);
    services->Instance(localization);
    RegisterPlatform(*services);
    ComponentTable components;
    RegisterUserInterface(components);
    RegisterSceneComponents(components);
    Templates templates(paths, services->Get<Scene>(), components, *services);
    ContentCheck check;
    AddPlatformChecks(check, paths, templates, *localization, services->Get<StyleSheet>());
    return check.Run();
}

TEST(Content, each_broken_reference_is_named_by_file_and_line) {
    const TemporaryFolder folder;
    const auto write = [&](const std::string& name, const std::string& text) {
        std::filesystem::create_directories((folder / name).parent_path());
        std::ofstream(folder / name) << text;
    };
    write("templates/Shop.xml", "<Rect>\n<Image sprite='no_such'/>\n<LocalizedText term='NO_SUCH'/>\n</Rect>");
    write("templates/Torn.xml", "<Rect");
    // The file is well formed, but the clips it names are not written here; the fault belongs to
    // the animator that refers to them.
    write("animators/Door.animator", "clips Door\n");
    write("clips/Popup.clips", "clip Open 1\n Card colour 0 blue\n");
    write("sounds/events.txt", "");
    write("icons/turn.svg", "<svg width='24' height='24'/>");
    // The bracket is closed by a brace in the third line, which is where the fault has to point.
    write("balance/Cards.json", "[\n1,\n}");
    const auto faults = FaultsOf({folder.Path(), {}}, ContentPaths::Find());
    using testing::StartsWith;
    // A superset, because a folder this bare may give further faults that do not matter here.
    // Where the wording comes from a parser, only the file and the line are compared.
    EXPECT_THAT(faults,
                testing::IsSupersetOf<testing::Matcher<std::string>>(
                    {StartsWith("animators/Door.animator: clips/Door.clips"), StartsWith("balance/Cards.json:3"),
                     StartsWith("clips/Popup.clips:2"), "icons/turn.svg: the icon is empty",
                     "sounds/events.txt: the file is empty", "templates/Shop.xml:2: \"no_such\" does not exist",
                     "templates/Shop.xml:3: \"NO_SUCH\" does not exist", StartsWith("templates/Torn.xml:1")}));
}

TEST(Content, what_a_component_raises_is_a_fault_when_no_check_has_found_another) {
    base::EngineLog::SetOutput([](const auto&) {});
    ContentCheck check;
    check.Add("doors", [](const ContentCheck::Report&) {
        // The check itself reports nothing; the exception goes the way of one nobody has caught.
        // Run has to collect it with the place where it arose, as its one and only fault.
        base::MakeUnhandled(std::make_exception_ptr(std::runtime_error("it jams")), "the creation of \"Door\"");
    });
    EXPECT_THAT(check.Run(), testing::ElementsAre("the creation of \"Door\": it jams"));
}

}   // namespace
