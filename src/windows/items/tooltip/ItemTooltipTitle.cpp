// The head of an item's tooltip: its name, type and price.
#include "base/CodePage.h"
#include "data/TableMgr.h"
#include "input/CursorMgr.h"
#include "ui/J8UITooltip.h"
#include "windows/items/UIItemIcon.h"
#include "windows/items/tooltip/ItemTooltip.h"
#include "windows/shell/Money.h"
#include "world/items/ItemKinds.h"
#include "world/items/ItemPrices.h"
#include "world/items/ItemSlots.h"

using namespace tooltip_colour;

namespace
{
constexpr int32_t kTextCharge = 23;
constexpr int32_t kTextPersonalPrice = 526;
constexpr int32_t kTextUnappraised = 3066;
constexpr int32_t kTextAppraised = 3128;
constexpr int32_t kUITextCurrency = 287;
constexpr int32_t kUITextCountedInMinutes = 1002;
constexpr int32_t kUITextLimitedPeriod = 1003;

constexpr Color kBackground = 0xB3000000;
constexpr Color kLegendaryBackground = 0xB3060639;
constexpr Color kOlive = 0xFFD2D200;
constexpr Color kAppraisedNote = 0xFFCCC0DA;
constexpr Color kPeriodNote = 0xFF9696FF;
constexpr Color kBarterText = 0xFF7DFF7D;

// Compared with a socket's position, not with the number of words found: sockets 0 to 7 feed the
// first line of words, later ones the second.
constexpr size_t kWordsInFirstList = 8;

// A kind without a title id, or whose id is not in the string table, falls back to the kind's
// general text. The result can still be empty, and AddTitleLines then leaves the type line out.
std::string_view TitleTypeText(uint8_t kind)
{
    const int32_t title = KindOf(kind).title;
    return title != 0 && HasTableString(title) ? GetTableString(title) : GetItemKindText(kind);
}

Color AppraisedColour(uint8_t judgeColour)
{
    switch (judgeColour)
    {
    case item_grade::kFine: return kGreen;
    case item_grade::kSuperior: return kYellow;
    default: return 0xFFFF90BE;
    }
}
}  // namespace

// The order of the tests sets the priority: an unappraised item hides its grade, a known appraisal
// outranks the row's grade, and the special rare colour applies only if the state is not
// Appraised. An appraised rare item without appraisal data therefore takes the plain grade colour.
Color ItemTooltip::NameColour() const
{
    if (m_judgeState == JudgeState::Unappraised)
        return 0xFFFE6464;
    if (m_appraisal)
        return AppraisedColour(m_appraisal->judgeColour);
    if (m_judgeState != JudgeState::Appraised && m_row.nameGrade == item_grade::kRare)
        return 0xFFFD7FBE;
    return GetGradeColour(m_row.nameGrade);
}

void ItemTooltip::AddTitleLines()
{
    m_out.Window().SetBackgroundColor(m_row.nameGrade == item_grade::kLegendary ? kLegendaryBackground
                                                                                : kBackground);
    // A worn appearance replaces only the icon. If its id has no row, the item's own icon is used.
    const ItemTableRow* costume = m_item.appearanceId != 0 ? ItemTable::Find(m_item.appearanceId) : nullptr;
    m_out.Icon((costume ? *costume : m_row).iconFile);
    if (m_judgeState == JudgeState::Unappraised)
        m_out.LineIfKnown(kTextUnappraised, kOlive);
    else if (m_judgeState == JudgeState::Appraised)
        m_out.LineIfKnown(kTextAppraised, kAppraisedNote);

    // Collected before the name is written because the title needs the count. An unknown option
    // ends the head here, with only the background, icon and appraisal note set.
    const std::optional<OptionWords> words = CollectOptionWords();
    if (!words)
        return;

    m_out.Blank();
    if (m_setting.isComparison)
        m_out.Line(GetUIString(tooltip_ui_text::kWornNow), kOrange);
    if (m_item.state == ItemState::Sealed)
        AddStateNote(tooltip_text::kSealed, kRed);
    else if (IsOneOf(m_item.state, ItemState::Running, ItemState::Started))
        AddStateNote(tooltip_text::kActive, kGreen);

    AddNameLines(*words);
    if (m_row.periodType != item_period::kPermanent)
    {
        const bool inMinutes = m_row.periodType == item_period::kMinutes;
        m_out.Line(GetUIString(inMinutes ? kUITextCountedInMinutes : kUITextLimitedPeriod), kPeriodNote);
    }
    if (KindOf(m_row.kind).Is(item_trait::kUseNotice))
        m_out.Line(GetLabel(tooltip_text::kNotice), kYellow);
    m_out.Blank();
    if (const std::string_view type = TitleTypeText(m_row.kind); !type.empty())
        m_out.Pair(GetLabel(tooltip_text::kType), type);
    AddValueLine();
}

// An empty result and nullopt differ: the first means there is nothing to list and the name still
// follows, the second makes AddTitleLines stop.
std::optional<ItemTooltip::OptionWords> ItemTooltip::CollectOptionWords() const
{
    OptionWords words;
    // AddCounterLine reads a counter's options as one 32-bit number, so they must not be looked up
    // here as item ids.
    if (!HasOptions() || m_row.equipPos == equip_pos::kCounter)
        return words;

    const std::span<const uint8_t> sockets = GetSockets(m_item, m_row);
    for (size_t i = 0; i < sockets.size(); ++i)
    {
        // An empty socket adds no word but keeps its position. With only sockets 0 and 8 filled,
        // the count is 2 and each list gets one word.
        if (sockets[i] == 0)
            continue;
        const ItemTableRow* option = ItemTable::Find(sockets[i]);
        if (!option)
            return std::nullopt;

        ++words.count;
        if (i < kWordsInFirstList)
            words.first += option->affixText;
        else
            words.second = words.second.value_or("") + option->affixText;
    }
    return words;
}

void ItemTooltip::AddStateNote(int32_t textId, Color colour)
{
    m_out.Line(GetLabel(textId), colour);
    m_out.Blank();
}

void ItemTooltip::AddNameLines(const OptionWords& words)
{
    // In code page 949 the second byte of a character can equal an ASCII letter, so upper-casing
    // byte by byte would damage Korean names.
    std::string name = cp949::ToUpper(m_row.name);
    // Joined after the upper-casing, so the prefix keeps its own case.
    if (m_appraisal)
        name = m_appraisal->judgePrefix + " " + name;
    m_out.Title(words.count > 0 ? fmt::format("[+{}] {}", words.count, name) : name, m_suffixColour);

    // A legendary item still shows its count, such as [+3], in the title, but its words are not
    // listed.
    if (words.count == 0 || m_row.nameGrade == item_grade::kLegendary)
        return;
    m_out.Line(words.first, kGreen);
    if (words.second)
        m_out.Line(*words.second, kGreen);
}

void ItemTooltip::AddValueLine()
{
    if (IsInShop())
    {
        const bool personal = m_row.subKind == item_sub_kind::kPersonal;
        AddShopPrice(GetLabel(personal ? kTextPersonalPrice : tooltip_text::kPrice));
    }
    else if (m_place != ItemPlace::Elsewhere)
        AddCounterLine();
    else if (g_pCursorMgr->ShowsSellValue())
    {
        // Sells at half the price, divided further by the row's divisor; the minimum of 1 prevents
        // division by zero. Three items at 500 with divisor 5 give 1500 / 10 = 150. The count is
        // widened to 64 bits first so that the product does not overflow 32 bits.
        const int divisor = 2 * std::max<int>(m_row.sellDivisor, 1);
        m_out.Pair(GetLabel(tooltip_text::kPrice), int64_t{m_item.count} * m_row.barterCount / divisor);
    }
}

void ItemTooltip::AddCounterLine()
{
    // A charged item whose period runs from first use gets no charge line, even if it has options.
    const bool endless =
        KindOf(m_row.kind).Is(item_trait::kCharged) && m_row.periodType == item_period::kFromFirstUse;
    if (m_row.equipPos == equip_pos::kCounter && HasOptions() && !endless)
        m_out.Line(kWhite, "{}: {} / {}", GetLabel(kTextCharge), m_item.OptionU32(0), m_row.baseValue);
}

// Returns false only when the item to pay with has no row, and then writes no line.
bool ItemTooltip::AddShopPrice(std::string_view label)
{
    // Tested before barter, so goods bought back show a money price even if the shop trades them
    // for another item.
    if (m_place == ItemPlace::ShopBuyBack)
    {
        m_out.Pair(label, FormatMoney(GetBuyBackPrice(m_item)));
        return true;
    }
    if (m_row.barterItemId != 0)
        return AddBarterPrice(label);

    const int64_t price = m_row.barterCount;
    // The line shows the list price and the reduction, not the net price: a list price of 1000 and
    // a goods price of 900 show 1000 and -100, with the currency word once at the end.
    const int64_t discount = price - GetGoodsPrice(m_row);
    if (discount == 0)
        m_out.Pair(label, FormatMoney(price));
    else
        m_out.Line(kWhite, "{}: {}(-{}){}", label, FormatMoney(price, MoneyWords::NoCurrency),
                   FormatMoney(discount, MoneyWords::NoCurrency), GetUIString(kUITextCurrency));
    return true;
}

bool ItemTooltip::AddBarterPrice(std::string_view label)
{
    const ItemTableRow* payment = ItemTable::Find(m_row.barterItemId);
    if (!payment)
        return false;

    m_out.Line(kWhite, "{}: {} {} {}", label, payment->name, GetGoodsPrice(m_row), GetUIString(kTextPieces));
    m_out.Window().SetTextColor(kBarterText);
    return true;
}
