// Building control trees: from layout files, and by copying.
#include "ui/J8UIBase.h"

#include "ui/ControlFactory.h"

namespace
{
// Counted in parents above a control: one at depth 32 may still have children, but those, at depth
// 33, may have none.
constexpr int kDeepestNesting = 32;
constexpr int kFarthestCoordinate = 32767;
// A type code and a record without children, texts or fields of its own.
constexpr size_t kSmallestChildSize = 68;

// One edge beyond 32767 either way fails the whole read, not just this rectangle, so the caller's
// later Failed() check rejects the control.
Rect ReadRect(ByteReader& in)
{
    const Rect rect = in.Read<Rect>();
    for (const int edge : {rect.left, rect.top, rect.right, rect.bottom})
        if (edge < -kFarthestCoordinate || edge > kFarthestCoordinate)
            in.Fail();
    return in.Failed() ? Rect{} : rect;
}

int Depth(const CJ8UIBase& control)
{
    return control.GetParent() ? Depth(*control.GetParent()) + 1 : 0;
}
}  // namespace

bool CJ8UIBase::LoadFromFile(std::string_view fileName, uint32_t option)
{
    if (CJ8FileObject::LoadFromFile(fileName, option))
        return true;

    // Load runs again on an empty context. The base part then returns true at once, so a derived
    // Load gets past its base call, but the result of the file load stays false.
    LoadContext nothing({});
    m_layoutMissing = true;
    Load(nothing);
    m_layoutMissing = false;
    return false;
}

bool CJ8UIBase::Load(LoadContext& file)
{
    if (m_layoutMissing)
        return true;

    // Children from before the load survive a failure. Only those past this count are deleted,
    // newest first, and the loop ends because DeleteChild shortens m_owned.
    const size_t ownedBefore = m_owned.size();
    if (CJ8FileObject::Load(file) && LoadChildren(file) && LoadSettings(file))
        return true;

    while (m_owned.size() > ownedBefore)
        DeleteChild(m_owned.back().get());
    return false;
}

bool CJ8UIBase::LoadChildren(LoadContext& file)
{
    const size_t count = file.Count32(kSmallestChildSize);
    if (count > 0 && Depth(*this) > kDeepestNesting)
        return false;

    for (size_t i = 0; i < count; ++i)
    {
        // The child is adopted before it loads, because Depth counts its parents while it reads
        // children of its own.
        UIPtr<CJ8UIBase> child = CreateControl(static_cast<UIType>(file.I32()));
        if (!child || !Adopt(std::move(child)).Load(file))
            return false;
    }
    return !file.Failed();
}

bool CJ8UIBase::LoadSettings(LoadContext& file)
{
    m_id = file.Text32();
    m_region = ReadRect(file);
    m_dragRect = ReadRect(file);
    SetStyle(file.U32());
    m_subRole = file.I32();
    m_tooltipText = file.Text32();
    m_showSound = file.Text32();
    m_hideSound = file.Text32();
    return !file.Failed();
}

void CJ8UIBase::CopyTo(CJ8UIBase& target) const
{
    if (&target == this)
        return;

    // Only owned children are copied. One that contains the target is left out, as it would be
    // copied into itself.
    for (const CJ8UIBase* child : m_children)
        if (child->m_owner == this && !target.IsWithin(*child))
            target.CreateCopy(*child);

    target.m_id = m_id;
    target.m_region = m_region;
    target.m_dragRect = m_dragRect;
    target.m_clipRect = m_clipRect;
    target.SetStyle(m_style);
    target.m_subRole = m_subRole;
    target.m_tooltipText = m_tooltipText;
    target.m_showSound = m_showSound;
    target.m_hideSound = m_hideSound;
}

CJ8UIBase& CJ8UIBase::CreateCopy(const CJ8UIBase& pattern)
{
    // A type the factory does not make becomes a plain control, which still receives the children
    // and the shared fields.
    UIPtr<CJ8UIBase> copy = CreateControl(pattern.m_type);
    if (!copy)
        copy = MakeUI<CJ8UIBase>();
    pattern.CopyTo(*copy);
    return Adopt(std::move(copy));
}
