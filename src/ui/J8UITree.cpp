#include "ui/J8UITree.h"

#include "data/MsgMgr.h"
#include "ui/ControlFactory.h"
#include "ui/J8UIScrollBar.h"
#include "ui/UIDraw.h"
#include "ui/UIEventScope.h"
#include "ui/Wheel.h"

#include <algorithm>

namespace
{
constexpr int kLargestSpacing = 1024;
constexpr int kMostRows = 256;
constexpr int kTextMargin = 4;

UITreeNode* FindBelow(const UITreeNode& parent, int32_t id)
{
    for (const auto& child : parent.children)
    {
        if (child->id == id)
            return child.get();
        if (UITreeNode* found = FindBelow(*child, id))
            return found;
    }
    return nullptr;
}

std::string LabelOf(const UITreeNode& node)
{
    if (!node.HasChildren())
        return node.text;
    return (node.expanded ? "- " : "+ ") + node.text;
}
}  // namespace

void CJ8UITree::Release()
{
    Clear();
    CJ8UIBase::Release();
    m_backgrounds = {};
}

bool CJ8UITree::Load(LoadContext& file)
{
    if (!CJ8UIBase::Load(file))
        return false;

    const int rowHeight = file.I32();
    const int indent = file.I32();
    m_selectionColor = file.U32();
    if (file.Failed() || rowHeight <= 0 || rowHeight > kLargestSpacing || indent < 0 ||
        indent > kLargestSpacing)
        return false;

    m_rowHeight = rowHeight;
    m_indent = indent;
    m_stale = true;
    return true;
}

void CJ8UITree::CopyTo(CJ8UIBase& target) const
{
    CJ8UIBase::CopyTo(target);
    if (auto* tree = dynamic_cast<CJ8UITree*>(&target))
    {
        tree->m_rowHeight = m_rowHeight;
        tree->m_indent = m_indent;
        tree->m_selectionColor = m_selectionColor;
        tree->m_newNodesExpanded = m_newNodesExpanded;
    }
}

void CJ8UITree::BuildRows(const CJ8UIBase* top, const CJ8UIBase* middle, const CJ8UIBase* bottom)
{
    const CJ8UIBase* patterns[] = {top, middle, bottom};
    for (size_t i = 0; i < m_backgrounds.size(); ++i)
    {
        m_backgrounds[i] = patterns[i] ? CreateControl(patterns[i]->GetType()) : nullptr;
        if (m_backgrounds[i])
            patterns[i]->CopyTo(*m_backgrounds[i]);
    }
    RefreshRows();
}

UITreeNode& CJ8UITree::AddNode(UITreeNode* parent, std::string text, int32_t id, Color color)
{
    UITreeNode& node = *(parent ? *parent : m_root).children.emplace_back(std::make_unique<UITreeNode>());
    node.text = std::move(text);
    node.id = id;
    node.color = color;
    node.expanded = m_newNodesExpanded;
    node.parent = parent;
    m_stale = true;
    return node;
}

void CJ8UITree::Clear()
{
    m_root.children.clear();
    m_selected = nullptr;
    RefreshRows();
}

UITreeNode* CJ8UITree::FindItem(int32_t id) const
{
    return FindBelow(m_root, id);
}

void CJ8UITree::SelectRowEvent(UITreeNode& node, UIMessage message)
{
    m_selected = &node;
    Notify(message);
}

void CJ8UITree::FocusOn(UITreeNode& node)
{
    const UITreeNode* group = &node;
    for (UITreeNode* above = node.parent; above; above = above->parent)
    {
        above->expanded = true;
        group = above;
    }
    for (const auto& other : m_root.children)
        if (other.get() != group)
            other->expanded = false;
    RefreshRows();

    const auto open = std::find_if(m_openNodes.begin(), m_openNodes.end(),
                                   [&](const OpenNode& candidate) { return candidate.node == &node; });
    const int index = static_cast<int>(open - m_openNodes.begin());
    ScrollTo(std::min(index, std::max(m_firstRow, index - RowCount() + 1)));
}

void CJ8UITree::ScrollTo(int firstRow)
{
    m_firstRow = firstRow;
    RefreshRows();
}

int CJ8UITree::GetMaxFirstRow() const
{
    return std::max(0, static_cast<int>(m_openNodes.size()) - RowCount());
}

void CJ8UITree::RefreshRows()
{
    m_stale = false;
    m_openNodes.clear();
    ListOpenNodes(m_root, 0);
    m_firstRow = std::clamp(m_firstRow, 0, GetMaxFirstRow());
    if (CJ8UIScrollBar* scrollBar = ScrollBar())
    {
        scrollBar->SetPageStep(RowCount());
        scrollBar->SetRange(0, GetMaxFirstRow());
        scrollBar->SetCurrentPos(m_firstRow);
    }

    m_labels.resize(std::min<size_t>(RowCount(), m_openNodes.size()));
    for (size_t row = 0; row < m_labels.size(); ++row)
    {
        if (!m_labels[row])
            m_labels[row] = MakeLabel();
        const UITreeNode& node = *m_openNodes[m_firstRow + row].node;
        m_labels[row]->SetColor(node.color);
        m_labels[row]->SetString(LabelOf(node));
    }
}

void CJ8UITree::ListOpenNodes(const UITreeNode& parent, int depth)
{
    for (const auto& node : parent.children)
    {
        m_openNodes.push_back({node.get(), depth});
        if (node->expanded)
            ListOpenNodes(*node, depth + 1);
    }
}

UIPtr<CJ8UIString> CJ8UITree::MakeLabel() const
{
    auto label = MakeUI<CJ8UIString>();
    if (const CJ8UIBase* pattern = FindPart(UIType::String))
        pattern->CopyTo(*label);
    label->SetStyle(text_style::kLineLeft);
    return label;
}

int CJ8UITree::RowCount() const
{
    return std::clamp(GetHeight() / m_rowHeight, 0, kMostRows);
}

Rect CJ8UITree::RowRect(int row) const
{
    const Rect& region = GetRegion();
    const CJ8UIScrollBar* scrollBar = ScrollBar();
    const int top = region.top + row * m_rowHeight;
    return {region.left, top, scrollBar ? scrollBar->GetRegion().left : region.right, top + m_rowHeight};
}

CJ8UIScrollBar* CJ8UITree::ScrollBar() const
{
    return static_cast<CJ8UIScrollBar*>(FindPart(UIType::ScrollBar));
}

UITreeNode* CJ8UITree::NodeAt(Point point) const
{
    for (int row = 0; row < static_cast<int>(m_labels.size()); ++row)
        if (RowRect(row).Contains(point))
            return m_openNodes[m_firstRow + row].node;
    return nullptr;
}

bool CJ8UITree::ReceiveMessage(CJ8UIBase* sender, UIMessage message)
{
    const CJ8UIScrollBar* scrollBar = ScrollBar();
    if (!scrollBar || sender != scrollBar)
        return CJ8UIBase::ReceiveMessage(sender, message);

    ScrollTo(scrollBar->GetCurrentPos());
    return true;
}

MouseResult CJ8UITree::MouseProc(MouseFlags flags, Point point, Point previous)
{
    const UIEventScope event(*this);
    const MouseResult result = CJ8UIBase::MouseProc(flags, point, previous);
    if (result != kMouseInside || !event.IsAlive())
        return result;

    if (const int step = TakeWheelStep(); step != 0 || m_stale)
        ScrollTo(m_firstRow + step);

    UITreeNode* node = flags & (mouse::kLeftPress | mouse::kRightPress) ? NodeAt(point) : nullptr;
    if (!node)
        return result;

    const bool isLeft = (flags & mouse::kLeftPress) != 0;
    if (isLeft && node->HasChildren())
    {
        node->expanded = !node->expanded;
        RefreshRows();
    }
    if (g_pMsgMgr)
        g_pMsgMgr->PlayClickSound();
    SelectRowEvent(*node, isLeft ? UIMessage::TreeLeftPress : UIMessage::TreeRightPress);
    return kMouseTaken;
}

void CJ8UITree::Render()
{
    if (!IsVisible())
        return;
    if (m_stale)
        RefreshRows();

    // The string of the layout only lends its font.
    const CJ8UIBase* pattern = FindPart(UIType::String);
    for (CJ8UIBase* child : GetChildren())
        if (child != pattern)
            RenderChild(*child);

    for (int row = 0; row < RowCount(); ++row)
        RenderRow(row);
}

void CJ8UITree::RenderRow(int row)
{
    Rect rect = RowRect(row);
    if (CJ8UIBase* background = m_backgrounds[row == 0 ? 0 : row + 1 < RowCount() ? 1 : 2].get())
    {
        background->SetPos(rect.TopLeft());
        background->SetRegion(rect);
        background->Render();
    }
    if (row >= static_cast<int>(m_labels.size()))
        return;

    const OpenNode& open = m_openNodes[m_firstRow + row];
    if (open.node == m_selected)
        DrawUIQuad(nullptr, rect, {}, m_selectionColor);

    const UIClipScope clip(rect);
    rect.left += kTextMargin + open.depth * m_indent;
    m_labels[row]->SetRegion(rect);
    m_labels[row]->Render();
}
