/*
 * Builds the six basic shapes in code and hands out one mesh for each. `Mesh::shape` looks in the
 * per-process store first and calls `makeShape` on a miss. Flat shapes go through `faces`, which
 * places separate quads; round ones describe an outline that `turned` sweeps about the y axis and
 * `gridTriangles` joins up. Callers get the stored mesh itself, so a change made to it shows
 * wherever that shape is used.
 */
#include <array>

#include "engine/base/ProcessState.h"
#include "engine/render/shapes/Mesh.h"

namespace engine {
namespace {

constexpr int kAround = 24;

/// Quads of a surface that is `columns` by `rows` large, one corner more each way, row by row.
std::vector<int> gridTriangles(int columns, int rows) {
  std::vector<int> indexes;
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < columns; ++column) {
      // With 2 columns a row has 3 corners, so the first quad has corner 0 and above 3 and gives
      // the triangles 0, 3, 4 and 0, 4, 1.
      const int corner = row * (columns + 1) + column, above = corner + columns + 1;
      indexes.insert(indexes.end(), {corner, above, above + 1, corner, above + 1, corner + 1});
    }
  }
  return indexes;
}

/// A flat piece whose texture runs along `right` and `up`.
struct Face {
  Vector3 center, right, up;
};

Ptr<Mesh> faces(std::initializer_list<Face> faces) {
  const auto mesh = make<Mesh>();
  std::vector<Vector3> vertices;
  std::vector<Vector2> uv;
  std::vector<int> indexes;
  for (const Face& face : faces) {
    // Each face brings four corners of its own, so neighbouring faces share none and can differ in
    // normal and texture at a common edge.
    const int first = static_cast<int>(vertices.size());
    for (const auto& [u, v] : {std::pair(0, 0), {0, 1}, {1, 1}, {1, 0}}) {
      uv.emplace_back(u, v);
      vertices.push_back(face.center + face.right * (static_cast<float>(u) - 0.5f) +
                         face.up * (static_cast<float>(v) - 0.5f));
    }
    for (const int corner : {0, 1, 2, 0, 2, 3}) indexes.push_back(first + corner);
  }
  mesh->setVertices(std::move(vertices));
  mesh->setUv(std::move(uv));
  mesh->setTriangles(std::move(indexes));
  mesh->updateNormals();
  return mesh;
}

Ptr<Mesh> cube() {
  const Vector3 x(1, 0, 0), y(0, 1, 0), z(0, 0, 1);
  // The corner order makes a face look towards `up` × `right`: here y × x = -z, away from the
  // middle. Swapping or negating one of the two turns the face inside out.
  return faces({{z * -0.5f, x, y},
                {z * 0.5f, -x, y},
                {x * 0.5f, z, y},
                {x * -0.5f, -z, y},
                {y * 0.5f, x, z},
                {y * -0.5f, x, -z}});
}

/// Turns a line about the y axis. Its points have a distance from the axis, a height, and a normal likewise.
struct Turned {
  Vector2 place, normal;
};
Ptr<Mesh> turned(const std::vector<Turned>& line) {
  const auto mesh = make<Mesh>();
  std::vector<Vector3> vertices, normals;
  std::vector<Vector2> uv;
  // The line needs at least two points, since `rows` is a divisor below.
  const int rows = static_cast<int>(line.size()) - 1;
  for (int row = 0; row <= rows; ++row) {
    // The ring has 25 points for 24 columns: the last lies on the first but has u = 1 instead of
    // 0, so the texture closes without running backwards.
    for (int i = 0; i <= kAround; ++i) {
      const float share = static_cast<float>(i) / kAround;
      const Rotation turn = Rotation::euler(0, -360 * share, 0);
      vertices.push_back(turn * Vector3(line[row].place));
      normals.push_back(turn * Vector3(line[row].normal));
      uv.emplace_back(share, static_cast<float>(row) / static_cast<float>(rows));
    }
  }
  mesh->setVertices(std::move(vertices));
  mesh->setNormals(std::move(normals));
  mesh->setUv(std::move(uv));
  mesh->setTriangles(gridTriangles(kAround, rows));
  return mesh;
}

/// Half circles at the bottom and at the top, `straight` apart.
Ptr<Mesh> rounded(float straight) {
  constexpr int kHalf = 8;
  std::vector<Turned> line;
  for (int i = 0; i <= 2 * kHalf; ++i) {
    // The angle runs from -90 to 90 degrees in 16 steps, so the normal goes from straight down
    // over outward at i = 8 to straight up.
    const Vector3 normal = Rotation::euler(0, 0, -90 + 90.0f * static_cast<float>(i) / kHalf) * Vector3::right;
    const float side = i < kHalf ? -straight / 2 : straight / 2;
    // At the equator a capsule needs a second point, the lower end of its straight wall. With
    // `straight` 1 that is (0.5, -0.5), followed by (0.5, 0.5); for a sphere both would coincide.
    if (i == kHalf && straight > 0) line.push_back({{0.5f, -side}, normal.xy()});
    line.push_back({normal.xy() / 2 + Vector2(0, side), normal.xy()});
  }
  return turned(line);
}

Ptr<Mesh> cylinder() {
  // Rim points appear twice, once with the normal of the lid and once with that of the wall, which
  // keeps the edge sharp. The quads between such twins have no area.
  return turned({{{0, -1}, {0, -1}},
                 {{0.5f, -1}, {0, -1}},
                 {{0.5f, -1}, {1, 0}},
                 {{0.5f, 1}, {1, 0}},
                 {{0.5f, 1}, {0, 1}},
                 {{0, 1}, {0, 1}}});
}

Ptr<Mesh> makeShape(Mesh::Shape shape) {
  switch (shape) {
    case Mesh::Shape::Cube:
      return cube();
    case Mesh::Shape::Sphere:
      return rounded(0);
    case Mesh::Shape::Capsule:
      return rounded(1);
    case Mesh::Shape::Cylinder:
      return cylinder();
    case Mesh::Shape::Plane:
      return faces({{{}, {10, 0, 0}, {0, 0, 10}}});
    case Mesh::Shape::Quad:
      return faces({{{}, {1, 0, 0}, {0, 1, 0}}});
  }
  return nullptr;
}

struct Shapes {
  std::array<Ptr<Mesh>, 6> made;
};

}  // namespace

Ptr<Mesh> Mesh::shape(Shape shape) {
  // The reference points into the store, so the assignment below fills the slot. A number outside
  // the six slots throws here.
  Ptr<Mesh>& mesh = processState<Shapes>().made.at(static_cast<size_t>(shape));
  if (!mesh) {
    mesh = makeShape(shape);
    // The names are picked by the number of the shape and must keep the order of the enum.
    mesh->setName(std::array{"Cube", "Sphere", "Capsule", "Cylinder", "Plane", "Quad"}[static_cast<size_t>(shape)]);
  }
  return mesh;
}

}  // namespace engine
