/*
 * Turns small figure texts into vertices, joints and poses and checks these, then does the same
 * with the shipped figures. BuildText goes straight from a string to a Figure. The BakedFigures
 * tests go by way of files instead: Bake builds a figure and saves it, and a fresh FigureLibrary
 * must choose between that and the text. Each of them has a content folder of its own, so the
 * shipped one is only read.
 */
#include <gmock/gmock.h>

#include <cstring>
#include <fstream>

#include "ErrorOf.h"
#include "platform/figures/FigureBuilder.h"
#include "platform/figures/FigureLibrary.h"
#include "platform/figures/Posing.h"

namespace platform {
namespace {
namespace fs = std::filesystem;
using testing::HasSubstr;
using testing::StartsWith;

// The text passes for a file called test.txt, which is the name that faults must give. The reader
// still has the shipped content behind it.
Figure BuildText(std::string text) {
    FigureReader reader(ContentPaths::Find());
    return BuildFigure(reader, reader.ReadText("test.txt", std::move(text)), false);
}

TEST(Figures, a_fault_in_a_text_names_the_file_the_line_and_the_word) {
    struct Case {
        const char *Text, *Place, *Word;
    };
    for (const Case& wrong : {
             Case{"on root\n  box steel 1 .2", "test.txt:2:", "needs width, height and depth"},
             Case{"on root\n\n  box stel 1 1 1", "test.txt:3:", "\"stel\""},
             Case{"on root\n  box steel 1 1 1 bevl .1", "test.txt:2:", "\"bevl\""},
             Case{"on root\n  box steel 1 1 1 at 0 up 0", "test.txt:2:", "\"up\""},
             Case{"on root\n  round steel 6 .1 0 .1", "test.txt:2:", "two rings"},
             Case{"on elbow", "test.txt:1:", "\"elbow\""},
             Case{"material glass like water", "test.txt:1:", "\"water\""},
             Case{"material glass #12", "test.txt:1:", "\"#12\""},
             Case{"joint hand arm 0 0 0", "test.txt:1:", "\"arm\""},
             Case{"pose idle\n  tail 0 0 0", "test.txt:2:", "\"tail\""},
             Case{"use Nobody", "test.txt:1:", "\"Nobody\""},
             Case{"shape ring\n  place ring\non root\n  place ring", "test.txt:2:", "\"ring\""},
             Case{"tiles two", "test.txt:1:", "\"two\""},
             Case{"land\n  road .2 0 0 inn", "test.txt:2:", "\"inn\""},
             Case{"on root\n  ground moss 4 4 .5", "test.txt:2:", "\"land\""},
             Case{"on root\n  box steel 1 1 1 along 0 -1 .3", "test.txt:2:", "point 0"},
             Case{"land\non root\n  box steel 1 1 1 along 0 1 .3", "test.txt:3:", "road"},
         }) {
        const std::string fault = ErrorOf([&] { BuildText(wrong.Text); });
        EXPECT_THAT(fault, StartsWith(wrong.Place)) << wrong.Text;
        EXPECT_THAT(fault, HasSubstr(wrong.Word)) << wrong.Text;
    }
}

TEST(Figures, a_pair_is_built_once_as_written_and_once_mirrored) {
    // A pair gives two joints, armL and armR, which with the root make three. The text names only
    // "arm", both for the box and for the pose.
    const Figure figure = BuildText(
        "pair arm root .5 0 0 turn 0 0 20\non arm\n  box steel .1 .2 .3 at .1 0 0\npose idle\n  arm 10 20 30");
    ASSERT_EQ(figure.Joints.size(), 3u);
    EXPECT_FLOAT_EQ(figure.Low.x, -figure.High.x);
    const FigurePose idle = PoseOf(figure, "idle");
    const int left = figure.JointIndex("armL"), right = figure.JointIndex("armR");
    // A mirror across x keeps a turn about x and reverses those about y and z, so 10 20 30 becomes
    // 10 -20 -30 on the right.
    EXPECT_EQ(idle[left].Turn, glm::vec3(10, 20, 30));
    EXPECT_EQ(idle[right].Turn, glm::vec3(10, -20, -30));
    // Mirroring must not turn faces inside out: each normal points away from the middle of its box.
    for (const FigureVertex& v : figure.Vertices) {
        // Vertices are kept relative to their joint, so the .5 of the arm does not appear here:
        // the box has its middle at .1, and the mirrored one at -.1. Only the sign of the product
        // counts, so the scale of the normal does not matter.
        const float middle = v.Joint == left ? .1f : -.1f;
        EXPECT_GE(v.Normal[0] * (v.Place[0] - middle) + v.Normal[1] * v.Place[1] + v.Normal[2] * v.Place[2], 0);
    }
}

TEST(Figures, what_grows_wild_keeps_off_the_road_and_out_of_the_water) {
    const Figure figure = BuildText(
        "joint inn root 0 .2 0\n"
        "land\n  relief .4 .5 .1\n  lake 3 3 1 1\n  road .2 0 -6 inn 0 6\n"
        "on root\n  box wood .02 .02 .02 spread 200 5 0 5 wild 0");
    // With nothing grown the loop below would pass without a single check.
    ASSERT_FALSE(figure.Vertices.empty());
    for (const FigureVertex& v : figure.Vertices) {
        // The road goes from z -6 through the inn at the origin to z 6, all at x = 0, so the
        // distance from it is simply the size of x.
        EXPECT_GT(std::abs(v.Place[0]), .5f);
        // The lake lies around x 3, z 3; height is left out.
        EXPECT_GT(glm::distance(glm::vec2(v.Place[0], v.Place[2]), glm::vec2(3)), 1);
    }
}

TEST(Figures, the_shipped_ones_load_sound_and_as_they_were_drawn) {
    const ContentPaths paths = ContentPaths::Find();
    const FigureLibrary library(paths);
    for (const std::string& name : AllFigureNames(paths)) {
        const Figure figure = library.Load(name);
        ASSERT_FALSE(figure.Vertices.empty()) << name;
        // Low + High is twice the middle, so the middle of a figure may be at most 20 from the
        // origin on each axis.
        EXPECT_TRUE(glm::all(glm::lessThan(glm::abs(figure.Low + figure.High), glm::vec3(40)))) << name;
        for (const FigureVertex& v : figure.Vertices) {
            ASSERT_LT(v.Joint, figure.Joints.size()) << name;
            ASSERT_TRUE(std::isfinite(v.Place[0] + v.Place[1] + v.Place[2])) << name;
            // The parts of a unit normal add up to at least 1, so a bar of 100 counts on normals
            // being stored scaled up. One that has shrunk to nearly nothing fails.
            ASSERT_GT(std::abs(v.Normal[0]) + std::abs(v.Normal[1]) + std::abs(v.Normal[2]), 100) << name;
        }
    }
    struct Case {
        const char* Name;
        std::size_t Joints, Triangles;
    };
    for (const Case& drawn :
         {Case{"Knight", 14, 2808}, Case{"SkeletonWarrior", 16, 2612}, Case{"SkeletonWarrior elite", 16, 2656}}) {
        const Figure figure = library.Load(drawn.Name);
        EXPECT_EQ(figure.Joints.size(), drawn.Joints) << drawn.Name;
        // Triangles share no vertices: 2808 of them make 8424. A change to a figure's text or to
        // the builder that alters the count must be entered in the table.
        EXPECT_EQ(figure.Vertices.size(), drawn.Triangles * 3) << drawn.Name;
    }
}

// The process id in the folder's name keeps test programs that run side by side apart. _folder is
// declared before _paths and has its value when the constructor body derives both paths from it.
class BakedFigures : public testing::Test {
protected:
    BakedFigures() {
        const ContentPaths shipped = ContentPaths::Find();
        _paths = {_folder / "content", _folder / "baked"};
        fs::create_directories(_paths.Content / "figures");
        fs::copy(shipped.Content / "figures/Common.txt", _paths.Content / "figures/Common.txt");
        Write(
            "material paint #FF0000 shade 1 1 vary 0\non root\n  box paint 1 1 1 bevel 0\npose idle\n  root 1 2 3  4 5 "
            "6\nlight key 1 2");
    }
    ~BakedFigures() override { fs::remove_all(_folder); }

    // The stream is a temporary and closes at the end of the statement, so the text is on disk
    // before anybody reads it.
    void Write(const std::string& text) { std::ofstream(_paths.Content / "figures/Cube.txt") << text; }
    Figure Bake() {
        FigureReader reader(_paths);
        const Figure figure = BuildFigure(reader, "Cube");
        // The list of files is complete only after BuildFigure, since the reader gathers it while
        // building.
        SaveFigure(_paths, figure, reader.FilesRead());
        return figure;
    }

    fs::path _folder = fs::temp_directory_path() / ("figures-" + std::to_string(getpid()));
    ContentPaths _paths;
};

TEST_F(BakedFigures, are_read_back_as_they_were_built) {
    const Figure built = Bake();
    fs::remove_all(_paths.Content);   // so that only the baked one can answer
    const Figure read = FigureLibrary(_paths).Load("Cube");
    EXPECT_EQ(read.Name, built.Name);
    // Six faces of two triangles; bevel 0 adds nothing at the edges.
    ASSERT_EQ(read.Vertices.size(), 36u);
    // Compared byte by byte: saving and loading may not round anything.
    EXPECT_EQ(std::memcmp(read.Vertices.data(), built.Vertices.data(), 36 * sizeof(FigureVertex)), 0);
    EXPECT_EQ(read.Joints.size(), 1u);
    // The first three numbers of a pose line are the turn, the next three the shift.
    EXPECT_EQ(read.Poses.at("idle").at("root").Shift, glm::vec3(4, 5, 6));
    EXPECT_EQ(read.Lights, built.Lights);
    EXPECT_EQ(read.High, glm::vec3(.5f));
    EXPECT_EQ(read.Standing, 36u);
}

TEST_F(BakedFigures, give_way_to_a_text_written_later_and_when_they_are_damaged) {
    Bake();
    const fs::path baked = _paths.Baked / BakedFigureName("Cube");
    // The bevel makes the two figures easy to tell apart: 12 triangles for the faces, 24 for the
    // twelve edges and 8 for the corners are 44, against 12 for the plain cube.
    Write("on root\n  box steel 1 1 1 bevel .1");
    // Both files may have been written within one tick of the file clock. Five seconds back make
    // the baked one older beyond doubt.
    fs::last_write_time(baked, fs::last_write_time(baked) - std::chrono::seconds(5));
    EXPECT_EQ(FigureLibrary(_paths).Load("Cube").Vertices.size(), 44u * 3);

    // Baked anew, it is no longer older than the text, so now only the damage can make the library
    // turn to the text.
    Bake();
    fs::resize_file(baked, fs::file_size(baked) / 2);
    EXPECT_EQ(FigureLibrary(_paths).Load("Cube").Vertices.size(), 44u * 3);
}

}   // namespace
}   // namespace platform
