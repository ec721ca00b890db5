#pragma once

#include <cstdint>
#include <string>
#include <utility>

// Shared resources live in two sets. The zone set is emptied whenever the main game is left or
// changes zone; the kept set lasts as long as the device.
enum class ResourceSet : uint8_t
{
    Zone = 0,
    Kept = 1,
};

// The bit that each engine class adds to an object's type mask.
enum class ObjectType : uint32_t
{
    Root = 0x1,
    File = 0x2,
    Texture = 0x4,
    Transform = 0x8,
    TransformCollision = 0x10,
    Shape = 0x40,
    Light = 0x200,
    ShapePart = 0x400,
    ShapePartMesh = 0x800,
    Character = 0x2000,
    CharacterPart = 0x4000,
    CharacterPlug = 0x8000,
    FXPlugList = 0x20000,
    FXPlug = 0x40000,
    Joint = 0x1000000,
    PartSkins = 0x4000000,
    SkinDecal = 0x8000000,
    AnimList = 0x40000000,
    ThrowWeapon = 0x80000000,
};

// The root of every engine object.
class CJ8Object
{
public:
    CJ8Object() = default;
    virtual ~CJ8Object() = default;

    // Empties the object so that it can be used again. It stays in its resource set.
    virtual void Release() { m_name.clear(); }

    bool IsType(ObjectType type) const { return (m_typeMask & static_cast<uint32_t>(type)) != 0; }

    // The set that this object belongs to, and from which it takes whatever it loads.
    ResourceSet GetResourceSet() const { return m_resourceSet; }
    void SetResourceSet(ResourceSet set) { m_resourceSet = set; }

    const std::string& GetName() const { return m_name; }
    void SetName(std::string name) { m_name = std::move(name); }

protected:
    CJ8Object(const CJ8Object&) = default;
    CJ8Object(CJ8Object&&) = default;
    CJ8Object& operator=(const CJ8Object&) = default;
    CJ8Object& operator=(CJ8Object&&) = default;

    void AddType(ObjectType type) { m_typeMask |= static_cast<uint32_t>(type); }
    void SetOnlyType(ObjectType type) { m_typeMask = static_cast<uint32_t>(type); }

private:
    std::string m_name;
    uint32_t m_typeMask = static_cast<uint32_t>(ObjectType::Root);
    ResourceSet m_resourceSet = ResourceSet::Zone;
};
