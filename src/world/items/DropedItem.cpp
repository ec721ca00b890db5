/*
 * Gives an item on the ground its model, its effect and a floating name coloured by grade. Setup
 * does all of this from the item's table row; until it has succeeded there is no label, which is
 * why Tick and RenderLabel check for one. The label is placed anew at each drawing, so it follows
 * the item.
 */
#include "world/items/DropedItem.h"

#include "data/TableMgr.h"
#include "engine/character/J8ShapePart.h"
#include "engine/fx/J8FXManager.h"
#include "ui/UITextLabel.h"

namespace
{
constexpr int kGroundEffect = 2;
constexpr int kLabelPoints = 10;
constexpr float kLabelHeight = 0.9f;

Color LabelColourOf(uint8_t grade)
{
    switch (grade)
    {
    case item_grade::kNoSockets: return kWhite;
    case item_grade::kFine: return 0xFFFFFF00;
    case item_grade::kSuperior: return 0xFF32FF00;
    case item_grade::kRare: return 0xFFFFFFA0;
    case item_grade::kPrecious: return 0xFFFF00FF;
    default: return 0xFFFF4040;
    }
}
}  // namespace

CDropedItem::CDropedItem() = default;

CDropedItem::~CDropedItem()
{
    m_effect.Stop();
}

void CDropedItem::Setup(const ItemInstance& item, bool present, int ownerSid)
{
    m_item = item;
    const ItemTableRow* row = ItemTable::Find(item.itemId);
    if (!row)
        return;

    // Both an empty name and the word null mean no model; the item still gets its label and
    // effect.
    if (!row->groundModel.empty() && row->groundModel != "null")
        LoadFromFile(row->groundModel);
    PosSet(item.posX, item.posY, item.posZ);
    ReCalcMatrix();
    if (present)
        FinishClip();

    CreateLabel(row->name);
    // Ends the effect of an earlier Setup before the reference is replaced. The new one starts at
    // GetPos(), so the position must be set by now.
    m_effect.Stop();
    if (g_pFXManager)
        m_effect = g_pFXManager->TriggerFX(kGroundEffect, GetPos());
    m_ownerSid = ownerSid;
}

void CDropedItem::CreateLabel(const std::string& name)
{
    m_label = MakeUI<CUITextLabel>();
    m_label->SetFont(g_strUIFontFace, kLabelPoints);
    m_label->SetString(name);
    m_label->SetColor(LabelColourOf(m_item.grade));
    m_label->AddStyle(text_style::kOutline);
}

void CDropedItem::Tick(float frame)
{
    CJ8Shape::Tick(frame);
    if (m_label)
        m_label->Tick();
}

void CDropedItem::RenderLabel()
{
    if (!m_labelOn || !m_label)
        return;

    m_label->PlaceInWorld(GetPos() + Vector3{0, kLabelHeight, 0});
    m_label->Render();
}

bool CDropedItem::HitTest(int x, int y) const
{
    for (int index = 0; index < GetPartCount(); ++index)
    {
        // The collision mesh is roomier than the little model.
        CJ8ShapePart* part = GetPart(index);
        // The base class is named outright to test its mesh rather than that of the part. One part
        // that is hit is enough.
        if (part && part->CJ8TransformCollision::Pick(true, x, y) != CJ8ShapePart::kMissed)
            return true;
    }
    return false;
}
