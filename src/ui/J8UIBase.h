#pragma once

#include "base/Geometry.h"
#include "engine/core/J8FileObject.h"
#include "input/MouseFlags.h"
#include "ui/UIPtr.h"
#include "ui/UITypes.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class CJ8UIImage;

// The base of every control and window. Positions are screen pixels.
//
// Owning and parenting are separate. A control has one owner: the control that loaded, copied or
// created it with CreateChild, or else whoever holds its UIPtr. SetParent only decides where it is
// drawn and whom it reports to; parent and child may be deleted in either order.
class CJ8UIBase : public CJ8FileObject
{
public:
    enum class Escape
    {
        Closes,
    };

    CJ8UIBase();
    // A window that Escape closes. It reports every SetVisible, which keeps the stack of open windows.
    explicit CJ8UIBase(Escape closes);
    ~CJ8UIBase() override;
    CJ8UIBase(const CJ8UIBase&) = delete;
    CJ8UIBase& operator=(const CJ8UIBase&) = delete;

    // ---- Life cycle

    // Empties the control and makes it the last child of `parent`, which may be null.
    virtual void Init(CJ8UIBase* parent);
    void Release() override;
    // A window whose layout cannot be read still runs its Load, over no children, and so binds stand-ins.
    bool LoadFromFile(std::string_view fileName, uint32_t option = 0) override;
    bool Load(LoadContext& file) override;
    // Gives `target` this control's settings and copies of the children that it owns.
    virtual void CopyTo(CJ8UIBase& target) const;

    // ---- The tree

    CJ8UIBase* GetParent() const { return m_parent; }
    // Whether this is `ancestor` or lies anywhere below it.
    bool IsWithin(const CJ8UIBase& ancestor) const;
    // The window that holds the control, or is it.
    const CJ8UIBase& GetWindow() const;
    // Back to front.
    const std::vector<CJ8UIBase*>& GetChildren() const { return m_children; }
    // Links the control as the last (frontmost) child, also when `parent` is its parent already.
    virtual void SetParent(CJ8UIBase* parent);
    void AddChild(CJ8UIBase& child) { child.SetParent(this); }
    // Takes a control over without linking it.
    CJ8UIBase& Own(UIPtr<CJ8UIBase> control);
    // Takes a control over and links it.
    CJ8UIBase& Adopt(UIPtr<CJ8UIBase> control);
    template <class T, class... Args>
    T& CreateChild(Args&&... args)
    {
        T& child = static_cast<T&>(Own(MakeUI<T>(std::forward<Args>(args)...)));
        child.Init(this);
        return child;
    }
    // A new child that is a copy of `pattern`, visible even when the pattern is not.
    CJ8UIBase& CreateCopy(const CJ8UIBase& pattern);
    template <class T>
    T& CreateCopyAs(const CJ8UIBase& pattern)
    {
        UIPtr<T> copy = MakeUI<T>();
        pattern.CopyTo(*copy);
        return static_cast<T&>(Adopt(std::move(copy)));
    }
    // Deletes a control that this one owns; any other child is only unlinked. Null is ignored.
    void DeleteChild(CJ8UIBase* child);
    // Deletes every control that this one owns and unlinks the other children.
    void DeleteChildren();
    // Begins with the layout file again. What the window did to its children is gone.
    void Reload();

    // The direct child with that ID, whatever its case; null when there is none (of that class).
    CJ8UIBase* GetChildByID(std::string_view id) const;
    template <class T>
    T* GetChildByID(std::string_view id) const
    {
        return dynamic_cast<T*>(GetChildByID(id));
    }
    CJ8UIImage* GetFirstImage() const;

    // ---- Place and size

    const Rect& GetRegion() const { return m_region; }
    Point GetPos() const { return {m_region.left, m_region.top}; }
    int GetWidth() const { return m_region.Width(); }
    int GetHeight() const { return m_region.Height(); }
    // Edges included; visibility is not looked at.
    bool IsIn(int x, int y) const;
    bool IsIn(Point point) const { return IsIn(point.x, point.y); }
    // Inside the region and not clipped away.
    bool IsHit(Point point) const;

    virtual void SetPos(int x, int y);
    void SetPos(Point point) { SetPos(point.x, point.y); }
    void SetCenter(int x, int y);
    // The children stay where they are.
    virtual void SetRegion(const Rect& region);
    void SetSize(int width, int height);
    // Moves the children along. A visible window is kept on the screen. False when nothing moved.
    virtual bool MoveOffset(int dx, int dy, bool keepClip = false);
    // Off for a window that follows something in the world.
    void SetKeptOnScreen(bool kept) { m_keptOnScreen = kept; }
    // Scales position and size, the children's too. kUIScale stands for the screen's UI scale.
    static constexpr float kUIScale = 255.0f;
    virtual void Rescale(float scaleX, float scaleY);
    // `sides` are ui_side bits. With `keepOnScreen`, `other` is pushed aside when there is no room.
    void PlaceNextTo(CJ8UIBase& other, uint32_t sides, bool keepOnScreen = true);

    const Rect& GetDragRect() const { return m_dragRect; }
    void SetDragRect(const Rect& rect) { m_dragRect = rect; }
    // Limits drawing and mouse input of the control and its descendants.
    const std::optional<Rect>& GetClipRect() const { return m_clipRect; }
    void SetClipRect(const Rect& rect);

    // ---- What happens to a window when the screen changes its size

    UIAnchor GetAnchor() const { return m_anchor; }
    void SetAnchor(UIAnchor anchor) { m_anchor = anchor; }

    // ---- Settings

    UIType GetType() const { return m_type; }
    const std::string& GetID() const { return m_id; }
    void SetID(std::string_view id) { m_id = id; }
    UIState GetState() const { return m_state; }
    virtual void SetState(UIState state) { m_state = state; }
    uint32_t GetStyle() const { return m_style; }
    virtual void SetStyle(uint32_t style);
    void AddStyle(uint32_t bits) { SetStyle(m_style | bits); }
    int GetSubRole() const { return m_subRole; }
    void SetSubRole(int subRole) { m_subRole = subRole; }
    int GetLayer() const { return m_layer; }
    void SetLayer(int layer);
    bool IsVisible() const { return m_visible; }
    // Visible, and all its ancestors too.
    bool IsShown() const;
    virtual void SetVisible(bool visible);
    // What Escape does to a window: hides it, unless there is more to do.
    virtual void Close() { SetVisible(false); }
    // A control that is not enabled gets no mouse input.
    bool IsEnabled() const { return m_enabled; }
    void SetEnabled(bool enabled) { m_enabled = enabled; }
    virtual void SetAlpha(uint8_t alpha);
    virtual const std::string& GetTooltipText() const { return m_tooltipText; }
    void SetTooltipText(std::string_view text, bool refresh = false);

    // ---- Events

    // Runs `handler` when the message of `sender`, a descendant, reaches this control's base
    // ReceiveMessage. A window that overrides ReceiveMessage can thus hold its handlers back.
    void Listen(CJ8UIBase& sender, UIMessage message, std::function<void()> handler);
    // Runs the handler for the message, or else passes it on to the parent.
    virtual bool ReceiveMessage(CJ8UIBase* sender, UIMessage message);
    virtual MouseResult MouseProc(MouseFlags flags, Point point, Point previous);
    virtual void Tick();
    virtual void Render();

    // The base passes these on to the children.
    virtual void OnScreenResized();
    virtual void OnDeviceLost();
    virtual void OnDeviceReset();

    // For UIRef.
    const std::shared_ptr<CJ8UIBase*>& LifeCell();

protected:
    explicit CJ8UIBase(UIType type);

    // Tells the parent. Anything may have been deleted afterwards, this control too: call it last, or
    // inside a UIEventScope.
    void Notify(UIMessage message);
    // Takes back what this control has asked, and what its parts have. Hiding it does so, too.
    void EndQuestions() const;
    bool TakesMouse() const { return m_visible && m_enabled; }
    void NotifyClick(MouseFlags flags)
    {
        Notify(flags & mouse::kSecondPress ? UIMessage::SecondClick : UIMessage::Click);
    }
    // Front to back, until one handles the event.
    MouseResult MouseProcChildren(MouseFlags flags, Point point, Point previous);
    // Makes the window follow the pointer, which has hold of it at `point`, until the left button is up.
    void Grab(Point point);
    // Puts the place that was taken hold of under the pointer, as far as the screen reaches. False when
    // nothing moved.
    bool DragTo(Point point);
    // Follows a press and its release; true when both were on this control.
    bool TrackClick(MouseFlags flags, Point point);
    // Draws a child if it is visible, under its clip rectangle.
    static void RenderChild(CJ8UIBase& child);
    // The first child of that type (and sub-role), or null.
    CJ8UIBase* FindPart(UIType type, std::optional<int> subRole = {}) const;
    // Sets the region of the control and of all its children.
    void SetRegionWithChildren(const Rect& region);

private:
    friend class CJ8UIManager;
    friend class UIEventScope;
    friend struct UIDeleter;

    struct Listener
    {
        UIRef<> sender;
        UIMessage message;
        std::function<void()> handler;

        bool IsFor(const CJ8UIBase* from, UIMessage what) const { return message == what && sender == from; }
    };

    bool LoadChildren(LoadContext& file);
    bool LoadSettings(LoadContext& file);
    bool IsWindow() const;
    bool IsClippedAt(Point point) const { return m_clipRect && !m_clipRect->Contains(point); }
    Point OnScreenPos(Point wanted) const;
    void RequestRelayering() const;
    void Unlink();
    void ExpireRefs();
    void ForEachChild(void (CJ8UIBase::*operation)());
    MouseResult Drag(MouseFlags flags, Point point);

    UIType m_type = UIType::Base;
    UIState m_state = UIState::None;
    bool m_visible = true;
    bool m_enabled = true;
    bool m_keptOnScreen = true;
    bool m_layoutMissing = false;
    bool m_escapeCloses = false;
    uint32_t m_style = 0;
    int m_subRole = 0;
    int m_layer = kDefaultLayer;
    UIAnchor m_anchor = UIAnchor::None;

    Rect m_region{};
    Rect m_dragRect{};
    Point m_grip;  // from the corner to where a drag has hold of it
    std::optional<Rect> m_clipRect;

    CJ8UIBase* m_parent = nullptr;
    CJ8UIBase* m_owner = nullptr;
    std::vector<CJ8UIBase*> m_children;
    std::vector<UIPtr<CJ8UIBase>> m_owned;
    std::vector<Listener> m_listeners;
    std::shared_ptr<CJ8UIBase*> m_lifeCell;

    std::string m_id;
    std::string m_tooltipText;
    std::string m_showSound;
    std::string m_hideSound;
};
