#include <fmt/format.h>
#include <gmock/gmock.h>

#include "platform/assets/BakedFile.h"
#include "platform/figures/FigureBlock.h"
#include "platform/figures/FigureBuilder.h"
#include "platform/figures/FigureLibrary.h"
#include "platform/figures/Posing.h"

using namespace platform;
using testing::AllOf;
using testing::HasSubstr;
using testing::StartsWith;

static const ContentPaths& Paths() {
    static const ContentPaths paths = ContentPaths::Find();
    return paths;
}

TEST(Figures, the_shipped_ones_have_the_joints_and_triangles_they_were_drawn_with) {
    struct Case {
        const char* Name;
        std::size_t Joints, Triangles;
    };
    for (const Case& want : {Case{"Knight", 14, 2808}, Case{"SkeletonWarrior", 16, 2612}}) {
        const Figure figure = FigureLibrary(Paths()).Load(want.Name);
        EXPECT_EQ(figure.Joints.size(), want.Joints) << want.Name;
        EXPECT_EQ(figure.Vertices.size(), want.Triangles * 3) << want.Name;
    }
}
