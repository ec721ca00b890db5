// The control tree, its settings and its events. Loading is in J8UIBaseLayout.cpp, and moving in
// J8UIBasePlacement.cpp.
#include "ui/J8UIBase.h"

#include "base/CodePage.h"
#include "ui/J8UIImage.h"
#include "ui/J8UIManager.h"
#include "ui/J8UITooltip.h"
#include "ui/UIEventScope.h"
#include "ui/UIHooks.h"
#include "ui/UIMsgBox.h"
#include "ui/UIScreen.h"

#include <algorithm>

CJ8UIBase::CJ8UIBase() : CJ8UIBase(UIType::Base) {}

CJ8UIBase::CJ8UIBase(UIType type) : m_type(type)
{
    // Windows outlast zones, and so do their textures.
    SetResourceSet(ResourceSet::Kept);
}

CJ8UIBase::CJ8UIBase(Escape /*closes*/) : CJ8UIBase()
{
    m_escapeCloses = true;
}

CJ8UIBase::~CJ8UIBase()
{
    // References go null first, so code that runs while the children are deleted cannot reach this
    // control through a UIRef. Questions are taken back in the same step, while the children are
    // still linked.
    ExpireRefs();
    Unlink();
    DeleteChildren();
    UIEventScope::OnDestroyed(*this);
}

void CJ8UIBase::Init(CJ8UIBase* parent)
{
    Release();
    SetParent(parent);
}

void CJ8UIBase::Release()
{
    // Visibility, enabling, layer and anchor are not reset here, and the life cell stays, so a
    // UIRef to this control remains good.
    Unlink();
    DeleteChildren();
    m_listeners.clear();
    m_region = m_dragRect = {};
    m_clipRect.reset();
    m_state = UIState::None;
    m_style = 0;
    m_subRole = 0;
    for (std::string* text : {&m_id, &m_tooltipText, &m_showSound, &m_hideSound})
        text->clear();
    CJ8FileObject::Release();
}

const std::shared_ptr<CJ8UIBase*>& CJ8UIBase::LifeCell()
{
    // Made on first demand. Every UIRef that shares the cell sees the null that ExpireRefs writes
    // into it.
    if (!m_lifeCell)
        m_lifeCell = std::make_shared<CJ8UIBase*>(this);
    return m_lifeCell;
}

void CJ8UIBase::ExpireRefs()
{
    EndQuestions();
    if (m_lifeCell)
        *std::exchange(m_lifeCell, nullptr) = nullptr;
}

void CJ8UIBase::EndQuestions() const
{
    if (g_pMsgBox)
        g_pMsgBox->DropQuestions(*this);
    if (g_UIHooks.questionsEnd)
        g_UIHooks.questionsEnd(*this);
}

void CJ8UIBase::SetParent(CJ8UIBase* parent)
{
    // IsWithin is also true for the control itself, so this refuses both itself and its
    // descendants as a parent. Such a loop would keep the walks up the tree from ending.
    if (parent && parent->IsWithin(*this))
        return;

    Unlink();
    m_parent = parent;
    if (parent)
        parent->m_children.push_back(this);
    RequestRelayering();
}

void CJ8UIBase::Unlink()
{
    if (!m_parent)
        return;

    std::vector<CJ8UIBase*>& siblings = m_parent->m_children;
    // The search starts at the back, where DeleteChildren takes its children from. base() points
    // one past the match, hence the - 1: among a, b, c a search for b gives base() at c, and one
    // less is b.
    const auto self = std::find(siblings.rbegin(), siblings.rend(), this).base() - 1;
    // Told before the erase, while the index still fits the list, so that walks over the children
    // that are under way can adjust.
    UIEventScope::OnChildRemoved(*m_parent, static_cast<size_t>(self - siblings.begin()));
    siblings.erase(self);
    m_parent = nullptr;
}

CJ8UIBase& CJ8UIBase::Own(UIPtr<CJ8UIBase> control)
{
    control->m_owner = this;
    return *m_owned.emplace_back(std::move(control));
}

CJ8UIBase& CJ8UIBase::Adopt(UIPtr<CJ8UIBase> control)
{
    control->SetParent(this);
    return Own(std::move(control));
}

void CJ8UIBase::DeleteChild(CJ8UIBase* child)
{
    if (!child)
        return;

    const auto owned = std::find_if(m_owned.begin(), m_owned.end(), [child](const UIPtr<CJ8UIBase>& control) {
        return control.get() == child;
    });
    if (owned != m_owned.end())
    {
        // Its destructor may call back, so the list is put in order first.
        const UIPtr<CJ8UIBase> doomed = std::move(*owned);
        m_owned.erase(owned);
    }
    else if (child->m_parent == this)
        child->Unlink();
}

void CJ8UIBase::DeleteChildren()
{
    while (!m_owned.empty())
    {
        // Taken off the list before it is destroyed at the end of the pass, since its destructor
        // may call back into this control.
        const UIPtr<CJ8UIBase> doomed = std::move(m_owned.back());
        m_owned.pop_back();
    }
    // What is left belongs to other owners. Each Unlink shortens the list, which ends the loop.
    while (!m_children.empty())
        m_children.back()->Unlink();
}

void CJ8UIBase::Reload()
{
    DeleteChildren();
    LoadFromFile(std::string(GetFileName()));
}

bool CJ8UIBase::IsWithin(const CJ8UIBase& ancestor) const
{
    const CJ8UIBase* control = this;
    while (control && control != &ancestor)
        control = control->m_parent;
    return control != nullptr;
}

bool CJ8UIBase::IsWindow() const
{
    return m_parent && m_parent == g_pJ8UIManager;
}

const CJ8UIBase& CJ8UIBase::GetWindow() const
{
    const CJ8UIBase* window = this;
    // In a tree that is not linked to the manager this ends at the topmost ancestor.
    while (window->m_parent && !window->IsWindow())
        window = window->m_parent;
    return *window;
}

CJ8UIBase* CJ8UIBase::GetChildByID(std::string_view id) const
{
    if (id.empty())
        return nullptr;
    // Of several children with the same ID the rearmost wins, so linking one of them again can
    // change the result.
    for (CJ8UIBase* child : m_children)
        if (cp949::EqualsNoCase(child->m_id, id))
            return child;
    return nullptr;
}

CJ8UIImage* CJ8UIBase::GetFirstImage() const
{
    // The cast relies on only CJ8UIImage and classes derived from it having the type Image.
    return static_cast<CJ8UIImage*>(FindPart(UIType::Image));
}

CJ8UIBase* CJ8UIBase::FindPart(UIType type, std::optional<int> subRole) const
{
    for (CJ8UIBase* child : m_children)
        if (child->m_type == type && (!subRole || child->m_subRole == *subRole))
            return child;
    return nullptr;
}

void CJ8UIBase::SetStyle(uint32_t style)
{
    m_style = style;
    RequestRelayering();
}

void CJ8UIBase::SetLayer(int layer)
{
    // Smaller numbers are nearer the front, so kFrontLayer is the lower limit.
    layer = std::clamp(layer, kFrontLayer, kBackLayer);
    if (std::exchange(m_layer, layer) != layer)
        RequestRelayering();
}

void CJ8UIBase::RequestRelayering() const
{
    if (IsWindow())
        g_pJ8UIManager->MarkForRelayering();
}

bool CJ8UIBase::IsShown() const
{
    return m_visible && (!m_parent || m_parent->IsShown());
}

void CJ8UIBase::SetVisible(bool visible)
{
    if (m_visible != visible)
    {
        const std::string& sound = visible ? m_showSound : m_hideSound;
        if (!sound.empty() && g_UIHooks.playSoundFile)
            g_UIHooks.playSoundFile(sound);

        // Set before the steps below, as MoveOffset keeps only a visible window on the screen.
        m_visible = visible;
        if (!visible)
            EndQuestions();
        // Hidden, it would miss the release, and follow the mouse when it is next shown.
        if (m_state == UIState::Dragged)
            SetState(UIState::None);
        if (visible)
            MoveOffset(0, 0);  // hidden, it may have been placed partly off the screen
        if (visible && g_pJ8UIManager)
            g_pJ8UIManager->Raise(*this);
    }

    // Also without a change: a window is constructed visible, and is not known to be open until it says so.
    if (m_escapeCloses && g_UIHooks.windowVisible)
        g_UIHooks.windowVisible(visible, *this);
}

void CJ8UIBase::SetAlpha(uint8_t alpha)
{
    for (CJ8UIBase* child : m_children)
        child->SetAlpha(alpha);
}

void CJ8UIBase::SetTooltipText(std::string_view text, bool refresh)
{
    m_tooltipText = text;
    if (refresh && g_pUITooltip && g_pUITooltip->GetOwner() == this)
        g_pUITooltip->SetText(GetTooltipText());
}

void CJ8UIBase::Listen(CJ8UIBase& sender, UIMessage message, std::function<void()> handler)
{
    // One handler for each sender and message: a new one replaces the old. Listeners whose sender
    // is gone are dropped on the way, so binding again after a Reload does not pile them up.
    std::erase_if(m_listeners, [&](const Listener& listener) {
        return !listener.sender || listener.IsFor(&sender, message);
    });
    m_listeners.push_back({&sender, message, std::move(handler)});
}

void CJ8UIBase::Notify(UIMessage message)
{
    const UIEventScope event(*this);
    if (m_parent)
        m_parent->ReceiveMessage(this, message);
}

bool CJ8UIBase::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    for (const Listener& listener : m_listeners)
    {
        if (!sender || !listener.IsFor(sender, message))
            continue;

        const UIEventScope event(*this);
        const std::function<void()> handler = listener.handler;  // it may change the list
        handler();
        // Leaves at once, because the handler may have changed the list that the loop walks. Only
        // the first match runs.
        return true;
    }
    // The sender stays the original control on the way up, so a window can listen to a control
    // several levels below it.
    return m_parent && m_parent->ReceiveMessage(sender, message);
}

MouseResult CJ8UIBase::MouseProc(MouseFlags flags, Point point, Point previous)
{
    if (!TakesMouse())
        return kMouseIgnored;
    // A dragged control takes the event before its children see it.
    if (m_state == UIState::Dragged)
        return Drag(flags, point);

    const UIEventScope event(*this);
    MouseResult result = MouseProcChildren(flags, point, previous);
    // A child's handler may have deleted this control, so no member may be touched before this
    // check.
    if (!event.IsAlive())
        return kMouseTaken;

    if (IsHit(point))
    {
        result |= kMouseInside;
        if (g_pJ8UIManager && !GetTooltipText().empty())
            g_pJ8UIManager->OfferTooltip(*this);
    }
    // Dragging starts only on a press that no child has handled, so a button inside the drag area
    // still works.
    if (!(result & kMouseHandled) && (flags & mouse::kLeftPress) && m_dragRect.Contains(point))
    {
        Grab(point);
        return kMouseTaken;
    }
    return result;
}

MouseResult CJ8UIBase::MouseProcChildren(MouseFlags flags, Point point, Point previous)
{
    MouseResult result = kMouseIgnored;
    UIEventScope event(*this);
    while (CJ8UIBase* child = event.NextFromFront())
    {
        if (!child->TakesMouse() || child->IsClippedAt(point))
            continue;

        const UIEventScope childEvent(*child);
        // Results add up. A child that the pointer is merely inside does not stop the walk; one
        // that handles the event does.
        result |= child->MouseProc(flags, point, previous);
        if (result & kMouseHandled)
            break;
    }
    return result;
}

void CJ8UIBase::Grab(Point point)
{
    m_grip = point - GetPos();
    SetState(UIState::Dragged);
    if (g_pJ8UIManager)
        g_pJ8UIManager->SetCapture(this);
}

bool CJ8UIBase::DragTo(Point point)
{
    // Taken hold of at (130, 60) with its corner at (100, 50), the window has the grip (30, 10).
    // With the pointer at (200, 90) it moves by (200 - 30 - 100, 90 - 10 - 50) = (70, 30).
    const Point by = point - m_grip - GetPos();
    return MoveOffset(by.x, by.y);
}

MouseResult CJ8UIBase::Drag(MouseFlags flags, Point point)
{
    // The release still moves the window, so it ends where the button came up. If the release was
    // missed, the drag ends without a move.
    if (flags & (mouse::kLeftHeld | mouse::kLeftRelease))
        DragTo(point);
    if (!(flags & mouse::kLeftHeld))
        SetState(UIState::None);
    return kMouseTaken;
}

bool CJ8UIBase::TrackClick(MouseFlags flags, Point point)
{
    if (!g_pJ8UIManager || !IsHit(point))
        return false;

    // A press only notes the control. The click counts at the release, and only if the pointer is
    // on this control again and the manager still has it as the pressed one.
    if (flags & mouse::kLeftPress)
        g_pJ8UIManager->SetPressed(*this);
    return (flags & mouse::kLeftRelease) && g_pJ8UIManager->IsPressed(*this);
}

void CJ8UIBase::ForEachChild(void (CJ8UIBase::*operation)())
{
    if (m_children.empty())
        return;

    UIEventScope event(*this);
    // The scope keeps the place in the list and hears of removals from Unlink, so an operation may
    // delete children. The call through the member pointer is virtual, so overrides run.
    while (CJ8UIBase* child = event.NextFromBack())
    {
        const UIEventScope childEvent(*child);
        (child->*operation)();
    }
}

void CJ8UIBase::Tick()
{
    ForEachChild(&CJ8UIBase::Tick);
}

void CJ8UIBase::OnScreenResized()
{
    ForEachChild(&CJ8UIBase::OnScreenResized);
}

void CJ8UIBase::OnDeviceLost()
{
    ForEachChild(&CJ8UIBase::OnDeviceLost);
}

void CJ8UIBase::OnDeviceReset()
{
    ForEachChild(&CJ8UIBase::OnDeviceReset);
}

void CJ8UIBase::Render()
{
    if (!m_visible || m_children.empty())
        return;

    const UIDrawState state;
    UIEventScope event(*this);
    // Back to front, so that later children cover earlier ones.
    while (CJ8UIBase* child = event.NextFromBack())
        RenderChild(*child);
}

void CJ8UIBase::RenderChild(CJ8UIBase& child)
{
    if (!child.m_visible)
        return;

    if (!child.m_clipRect)
        return child.Render();
    // The clip lasts only for this statement, so the next sibling is drawn without it. A child
    // with nothing left to show is not drawn at all.
    if (const UIClipScope clip(*child.m_clipRect); !clip.IsEmpty())
        child.Render();
}
