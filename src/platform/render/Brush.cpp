/*
 * Hands joint matrices to shaders and issues the draws of passes over a picture, adding to the
 * tallies in Done. LayJoints counts a mesh draw that its caller makes afterwards, while Blit binds
 * target and program itself and then goes through DrawFull.
 */
#include "platform/render/Brush.h"

#include <epoxy/gl.h>

#include <algorithm>

#include "platform/render/FigureMesh.h"
#include "platform/render/SceneFrame.h"

namespace platform {

void JointRows::Add(const glm::mat4& place) {
    // glm stores columns, so place[3][row] is the shift and ends the row. The fourth row of such a
    // matrix is 0 0 0 1 and is left out.
    for (int row = 0; row < 3; row++)
        _rows[std::size_t(_count * 3 + row)] = {place[0][row], place[1][row], place[2][row], place[3][row]};
    _count++;
}

void Brush::LayJoints(const Program& program, const DrawnFigure& figure) {
    JointRows places;
    while (places.Count() < std::min(figure.Mesh->Joints(), kMostJoints))
        places.Add(figure.Joints ? figure.Place * (*figure.Joints)[std::size_t(places.Count())] : figure.Place);
    program.Set("uJoints", places.Rows());
    Done.DrawCalls++;
    Done.Triangles += figure.Mesh->Triangles();
}

void Brush::DrawFull() {
    glBindVertexArray(_noVertices);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    Done.DrawCalls++;
}

void Brush::DrawPart() {
    glBindVertexArray(_noVertices);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    Done.DrawCalls++;
}

void Brush::Blit(const Program& program, const Texture& from, const RenderTarget& to, glm::vec2 step) {
    to.Bind();
    program.Use();
    program.Set("uPicture", from);
    program.Set("uStep", step);
    DrawFull();
}

}   // namespace platform
