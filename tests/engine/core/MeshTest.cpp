/*
 * Checks the mesh, skin, texture, light and key set loaders, and the geometry that is computed
 * from what they load. Most tests turn a hex record from Records.h into bytes, sometimes patch a
 * few of them, load an object and compare it with values worked out by hand. The patches use fixed
 * byte offsets, so a change to a record's layout must be carried over to them. Picking, triangle
 * intersection and the stored draw state are tested on values built in place.
 */
#include "base/ByteWriter.h"
#include "engine/core/DrawState.h"
#include "engine/core/Intersect.h"
#include "engine/core/J8AnimKeySet.h"
#include "engine/core/J8IMesh.h"
#include "engine/core/J8Light.h"
#include "engine/core/J8PMeshInstance.h"
#include "engine/core/J8Skin.h"
#include "engine/core/J8Texture.h"
#include "engine/core/J8VMesh.h"
#include "engine/core/ProgressiveMesh.h"
#include "platform/Files.h"
#include "tests/engine/core/Records.h"
#include "tests/support/TempInstallation.h"
#include "tests/support/TestDevice.h"
#include "tests/support/TestEngine.h"

using testing::ElementsAre;

namespace
{
// The bytes need to live only for the call: the skin and indexed mesh tests pass a temporary and
// use the object afterwards.
bool LoadBytes(CJ8FileObject& object, ByteSpan bytes)
{
    LoadContext file(bytes);
    return object.Load(file);
}

// Starts with a fresh object each time, so nothing from an earlier load can hide a failure. Its
// signature is the same for every type, which lets the tables hold it as a plain function pointer.
template <class T>
bool Loads(ByteSpan bytes)
{
    T object;
    return LoadBytes(object, bytes);
}

// Overwrites bytes without changing the length, so a failed load is due to the value and not to
// missing data. There is no bounds check: offset plus patch must fit inside the record.
Bytes Patched(const char* record, size_t offset, const char* patch)
{
    Bytes bytes = Hex(record);
    const Bytes replacement = Hex(patch);
    std::copy(replacement.begin(), replacement.end(), bytes.begin() + offset);
    return bytes;
}

TEST(EngineFiles, ARecordThatIsCutShortAnywhereFails)
{
    const std::pair<const char*, bool (*)(ByteSpan)> formats[] = {
        {records::kTexture, Loads<J8Texture>},        {records::kKeySet, Loads<CJ8AnimKeySet>},
        {records::kLight, Loads<CJ8Light>},           {records::kCollisionMesh, Loads<J8VMesh>},
        {records::kProgressiveMesh, Loads<CJ8PMesh>}, {records::kSkin, Loads<CJ8Skin>},
        {records::kIndexedMesh, Loads<CJ8IMesh>},
    };
    for (const auto& [record, loads] : formats)
    {
        const Bytes bytes = Hex(record);
        // The whole record has to load first; otherwise the failures of its shorter forms would
        // prove nothing. Size 0, the empty file, is among them.
        ASSERT_TRUE(loads(bytes)) << record;
        for (size_t size = 0; size < bytes.size(); ++size)
            EXPECT_FALSE(loads(ByteSpan(bytes).first(size))) << size << " bytes of " << record;
    }
}

TEST(EngineFiles, ASenselessValueFails)
{
    struct Case
    {
        const char* what;
        bool (*loads)(ByteSpan);
        const char* record;
        size_t offset;
        const char* patch;
    };
    // Offsets count from the start of the record, version included. In the texture, 4 version
    // bytes and the letter put the width at 5, the height at 9 and the pixel format at 13. A bad
    // index is the first one past the end, such as 3 for three vertices.
    const Case cases[] = {
        {"texture without width", Loads<J8Texture>, records::kTexture, 5, "00000000"},
        {"pixel format 256", Loads<J8Texture>, records::kTexture, 13, "00010000"},
        {"more levels than halvings", Loads<J8Texture>, records::kTexture, 5, "01000000 01000000"},
        {"unknown key kind", Loads<CJ8AnimKeySet>, records::kKeySet, 9, "02000000"},
        {"key that is no number", Loads<CJ8AnimKeySet>, records::kKeySet, 17, "0000C07F"},
        {"infinite light position", Loads<CJ8Light>, records::kLight, 4, "0000807F"},
        {"collision index", Loads<J8VMesh>, records::kCollisionMesh, 48, "0300"},
        {"huge vertex count", Loads<J8VMesh>, records::kCollisionMesh, 4, "FFFFFF7F"},
        {"split beyond the fix-ups", Loads<CJ8PMesh>, records::kProgressiveMesh, 180, "01000000"},
        {"fix-up beyond the indices", Loads<CJ8PMesh>, records::kProgressiveMesh, 192, "06000000"},
        {"skin index", Loads<CJ8Skin>, records::kSkin, 108, "0300"},
        {"negative joint", Loads<CJ8Skin>, records::kSkin, 118, "FFFFFFFF"},
        {"coordinate index", Loads<CJ8IMesh>, records::kIndexedMesh, 110, "0200"},
    };
    for (const Case& c : cases)
        EXPECT_FALSE(c.loads(Patched(c.record, c.offset, c.patch))) << c.what;
}

TEST(ProgressiveMesh, EachInstanceDrawsTheLevelForItsOwnDistance)
{
    TempInstallation installation;
    TestEngine engine;
    platform::SaveFile("rock.j8pmesh", Hex(records::kProgressiveMesh));
    CJ8PMeshInstance near, far;
    ASSERT_TRUE(near.Create("rock.j8pmesh") && far.Create("rock.j8pmesh"));
    // Both instances share one loaded mesh, so the level of detail has to be kept per instance.
    // Both distances are set before either is drawn to show that the second does not replace the
    // first.
    EXPECT_EQ(near.GetMesh(), far.GetMesh());
    EXPECT_THAT(near.GetMesh()->GetBounds().max, IsAt(4, 4, 2));
    // Half the diagonal of the 4 x 4 x 2 box: sqrt(16 + 16 + 4) / 2 = 3.
    EXPECT_FLOAT_EQ(near.GetMesh()->GetRadius(), 3);

    DrawRecorder recorder(engine.Device());
    near.SetDetailByDistance(2);
    far.SetDetailByDistance(500);
    near.Draw();
    far.Draw();
    ASSERT_EQ(recorder.draws.size(), 2u);
    // The record lists 4 vertices up to distance 2 and 3 up to distance 4; 500 lies past the last
    // entry and gets the coarsest level. The split points index 2 at the new vertex 3, turning 0 1
    // 2 into 0 1 3.
    EXPECT_THAT(recorder.draws[0].indices, ElementsAre(0, 1, 3, 0, 3, 2));
    EXPECT_THAT(recorder.draws[1].indices, ElementsAre(0, 1, 2));
}

TEST(ProgressiveMesh, TheFullMeshFollowsItsSplits)
{
    struct Case
    {
        const char* what;
        const char* split;  // indices added, fix-ups, vertices added, first fix-up, unused, continues
        std::vector<uint16_t> indices;
    };
    // A fix-up writes the last vertex present after the split. With no vertex added that is still
    // 2, and with one it is 3. Two would make five of the four stored vertices, so index 2 stays
    // as it was; if that split is marked as continued, only the second triangle remains.
    const Case cases[] = {
        {"adds no vertex", "00000000 01000000 00000000 00000000 00000000 00", {0, 1, 2, 0, 3, 2}},
        {"junk in the unused words", "FFFFFFFF 01000000 01000000 00000000 CDCDCDCD 00", {0, 1, 3, 0, 3, 2}},
        {"too many vertices", "00000000 01000000 02000000 00000000 00000000 00", {0, 1, 2, 0, 3, 2}},
        {"continued past the last vertex", "00000000 01000000 02000000 00000000 00000000 01", {0, 3, 2}},
    };
    for (const Case& c : cases)
    {
        // Byte 168 is where the split begins, after the header, four vertices and six indices. The
        // patch ends before the padding and the fix-up list.
        const Bytes bytes = Patched(records::kProgressiveMesh, 168, c.split);
        // Skips the 4 version bytes, since Read is called here directly and not through Load.
        ByteReader in(ByteSpan(bytes).subspan(4));
        ProgressiveMesh mesh;
        ASSERT_TRUE(mesh.Read(in)) << c.what;
        EXPECT_EQ(mesh.BuildFullIndices(), c.indices) << c.what;
    }
}

TEST(Skin, JointsMoveVerticesByTheirWeightsFromTheBindPose)
{
    CJ8Skin skin;
    ASSERT_TRUE(LoadBytes(skin, Hex(records::kSkin)));
    const Matrix44 joints[] = {Matrix44::Translation({10, 0, 0}), Matrix44::Scaling({3, 3, 3})};
    // The second vertex uses joint 1, so a single matrix is not enough and Deform refuses.
    EXPECT_FALSE(skin.Deform(std::span(joints).first(1)));

    // The second call must start again from the bind pose; building on the first would move vertex
    // 0 to x = 21.
    ASSERT_TRUE(skin.Deform(joints) && skin.Deform(joints));
    EXPECT_THAT(skin.Vertices()[0].position, IsAt(11, 0, 0));
    // Half of (0, 1, 0) moved to (10, 1, 0) plus half of it scaled to (0, 3, 0). Vertex 0 has a
    // single joint with a stored weight of 0 and still follows it fully; vertex 2 has no joint and
    // stays.
    EXPECT_THAT(skin.Vertices()[1].position, IsAt(5, 2, 0));
    EXPECT_THAT(skin.Vertices()[2].position, IsAt(0, 0, 1));
    // The blend of the two joints alone would give (0, 2, 0), so the normal is brought back to
    // unit length.
    EXPECT_THAT(skin.Vertices()[1].normal, IsAt(0, 1, 0));
    EXPECT_EQ(skin.Vertices()[1].uv, (Vector2{1, 0}));
}

TEST(IndexedMesh, ACopyHasTheCornersInTheirColour)
{
    CJ8IMesh frame, instance;
    ASSERT_TRUE(LoadBytes(frame, Hex(records::kIndexedMesh)));
    EXPECT_FALSE(instance.Create(-1, 3, 2));
    // The copy needs its room beforehand, for the same counts as the frame. The refused negative
    // count before it does no harm to this call.
    ASSERT_TRUE(instance.Create(1, 3, 2));
    frame.SetColor(0x80112233);
    frame.CopyTo(instance);

    ASSERT_EQ(instance.Vertices().size(), 3u);
    // The face lists its vertices as 2, 1, 0, so corner 0 is vertex 2. Texture coordinates have
    // indices of their own, and corner 0 takes the second pair.
    EXPECT_THAT(instance.Vertices()[0].position, IsAt(0, 0, 4));
    EXPECT_EQ(instance.Vertices()[0].uv, (Vector2{1, 2}));
    EXPECT_EQ(instance.Vertices()[2].color, 0x80112233);
    EXPECT_THAT(instance.GetBounds().max, IsAt(1, 2, 4));
}

TEST(CollisionMesh, ACubeIsHitOnTheFaceThatLooksAtTheRay)
{
    J8VMesh cube;
    cube.CreateCube({-1, -1, -1}, {1, 1, 1});
    const Vector3 center{10, 0, 0};
    const Matrix44 world = Matrix44::Compose({2, 2, 2}, Quaternion::RotationAxis({0, 1, 0}, kPi / 2), center);

    for (const Vector3& side : {Vector3{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}})
    {
        for (const Vector3& aside : {Vector3{0.3f, 0.5f, 0.7f}, {0.7f, 0.5f, 0.3f}})
        {
            // The cross product is at right angles to side, so the point stays in the face's
            // plane, 2 units from the centre after scaling. Its unequal parts would show up
            // swapped axes.
            const Vector3 onFace = center + side * 2 + side.Cross(aside);
            Vector3 hit, normal;
            ASSERT_TRUE(cube.Pick(world, onFace + side * 5, -side, &hit, &normal));
            EXPECT_THAT(hit, IsAt(onFace.x, onFace.y, onFace.z));
            // The normal is in world space and of unit length, although the matrix turns the cube
            // and doubles its size.
            EXPECT_THAT(normal, IsAt(side.x, side.y, side.z));
        }
        // From outside and pointing away, the cube lies behind the start of the ray and must not
        // count.
        EXPECT_FALSE(cube.Pick(world, center + side * 5, side));
    }
}

TEST(Intersect, OnlyTheRayTestCaresForSideAndDistance)
{
    const Vector3 a{0, 0, 0}, b{0, 2, 0}, c{2, 0, 0};
    struct Case
    {
        const char* what;
        Vector3 origin, direction;
        bool line, ray;
    };
    // The ray test refuses "back" for the side it comes from and "behind the origin" for its
    // negative distance. "beside" fails as 1.5 / 2 + 1 / 2 = 1.25 exceeds 1. The direction need
    // not have unit length, and a NAN must end as a miss.
    const Case cases[] = {
        {"front", {0.5f, 1, -4}, {0, 0, 2}, true, true},
        {"back", {0.5f, 1, 4}, {0, 0, -1}, true, false},
        {"behind the origin", {0.5f, 1, 4}, {0, 0, 1}, true, false},
        {"beside", {1.5f, 1, -4}, {0, 0, 1}, false, false},
        {"parallel", {0.5f, 1, 0}, {1, 0, 0}, false, false},
        {"no number", {NAN, 1, -4}, {0, 0, 1}, false, false},
    };
    float t = 0, u = 0, v = 0;
    for (const Case& test : cases)
    {
        EXPECT_EQ(IntersectTriangle(test.origin, test.direction, a, b, c), test.line) << test.what;
        EXPECT_EQ(IntersectTriangleEx(test.origin, test.direction, a, b, c, t, u, v), test.ray) << test.what;
    }
    // The hit behind the origin was the last to be written.
    EXPECT_THAT((Vector3{t, u, v}), IsAt(-4, 0.5, 0.25));
}

TEST(DrawState, TheDefaultsAreStoredIn92Bytes)
{
    const std::string white = "0000803F 0000803F 0000803F 0000803F";
    // Three colours of 16 bytes, four zero words and the float 0.9 make 68 bytes; six more words
    // bring it to 92.
    const Bytes stored = Hex(white + white + white + "00000000 00000000 00000000 00000000  6666663F" +
                             "04000000 00000000 02000000  00000000 05000000 06000000");
    ByteWriter out;
    DrawState().Write(out);
    EXPECT_EQ(out.Data(), stored);

    DrawState state;
    state.Init({});
    // Differs from the stored defaults on purpose: if Read left the flags alone, the second
    // writing would not match.
    state.flags = render_flag::kSway;
    ByteReader in(stored);
    state.Read(in);
    ByteWriter again;
    state.Write(again);
    EXPECT_EQ(again.Data(), stored);
}
}  // namespace
