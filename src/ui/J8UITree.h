#pragma once

#include "base/Color.h"
#include "ui/J8UIString.h"

#include <array>

class CJ8UIScrollBar;

struct UITreeNode
{
    std::string text;
    int32_t id = 0;
    Color color = kWhite;
    bool expanded = false;
    UITreeNode* parent = nullptr;
    std::vector<std::unique_ptr<UITreeNode>> children;

    bool HasChildren() const { return !children.empty(); }
};

// Rows of nodes that open and close. A press selects a node and is reported to the parent.
class CJ8UITree : public CJ8UIBase
{
public:
    CJ8UITree() : CJ8UIBase(UIType::Tree) {}

    void Release() override;
    bool Load(LoadContext& file) override;
    void CopyTo(CJ8UIBase& target) const override;
    bool ReceiveMessage(CJ8UIBase* sender, UIMessage message) override;
    MouseResult MouseProc(MouseFlags flags, Point point, Point previous) override;
    void Render() override;

    // Keeps copies of three pieces, to draw behind the first row, the middle rows and the last.
    void BuildRows(const CJ8UIBase* top, const CJ8UIBase* middle, const CJ8UIBase* bottom);

    // Appends a node; a null parent is the top level. The node lives until Clear.
    UITreeNode& AddNode(UITreeNode* parent, std::string text, int32_t id, Color color = kWhite);
    void SetNewNodesExpanded(bool expanded) { m_newNodesExpanded = expanded; }
    void Clear();
    UITreeNode* FindItem(int32_t id) const;
    UITreeNode* GetSelectedNode() const { return m_selected; }
    void ClearSelection() { m_selected = nullptr; }

    // Selects a node and reports `message`, as a press on its row does.
    void SelectRowEvent(UITreeNode& node, UIMessage message = UIMessage::TreeLeftPress);
    // Closes the top-level groups that do not hold the node and scrolls it into view.
    void FocusOn(UITreeNode& node);
    void ResetScroll() { ScrollTo(0); }
    void ScrollTo(int firstRow);
    int GetFirstRow() const { return m_firstRow; }
    int GetMaxFirstRow() const;
    // Call after changing a node's text, colour or expansion.
    void RefreshRows();

private:
    struct OpenNode
    {
        UITreeNode* node;
        int depth;
    };

    int RowCount() const;
    Rect RowRect(int row) const;
    CJ8UIScrollBar* ScrollBar() const;
    void ListOpenNodes(const UITreeNode& parent, int depth);
    UIPtr<CJ8UIString> MakeLabel() const;
    void RenderRow(int row);
    UITreeNode* NodeAt(Point point) const;

    UITreeNode m_root;
    UITreeNode* m_selected = nullptr;
    std::vector<OpenNode> m_openNodes;  // the nodes that have a row when scrolled to
    std::vector<UIPtr<CJ8UIString>> m_labels;
    std::array<UIPtr<CJ8UIBase>, 3> m_backgrounds;  // top, middle, bottom
    int m_firstRow = 0;
    int m_rowHeight = 18;
    int m_indent = 12;
    Color m_selectionColor = 0;
    bool m_newNodesExpanded = false;
    bool m_stale = false;  // nodes were added since the rows were filled
};
