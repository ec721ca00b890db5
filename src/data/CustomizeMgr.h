#pragma once

#include <cstdint>
#include <string>
#include <vector>

// Steps through the classes, heads, faces and body scales that a character may have. Each Change
// takes the present value and a step (0 only names it); the caller puts the result on the character.
class CCustomizeMgr
{
public:
    static constexpr int kMinScale = -2;
    static constexpr int kMaxScale = 2;

    struct Choice
    {
        int32_t value;
        std::string text;
    };

    CCustomizeMgr();
    CCustomizeMgr(const CCustomizeMgr&) = delete;
    CCustomizeMgr& operator=(const CCustomizeMgr&) = delete;
    ~CCustomizeMgr();

    // Gathers the heads and faces of a class.
    void MakeLists(int classCode);

    // These three go round. A value that is not on offer becomes the first that is; with nothing on
    // offer it stays. ChangeClass also makes the lists of the new class.
    Choice ChangeClass(int classCode, int step);
    Choice ChangeHead(int32_t headId, int step) const;
    Choice ChangeFace(int32_t faceId, int step) const;

    static Choice ChangeScale(int scale, int step);

private:
    std::vector<int32_t> m_heads;  // item ids
    std::vector<int32_t> m_faces;
};

extern CCustomizeMgr* g_pCustomizeMgr;
