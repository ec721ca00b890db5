#include "data/Texts.h"

#include "data/TableMgr.h"

J8TableBase<StringTableRow> g_StringTable;

namespace
{

const std::string kNoText;

const std::string& TextOf(const auto* row)
{
    return row ? row->text : kNoText;
}

}  // namespace

const std::string& GetTableString(int32_t id)
{
    return TextOf(g_StringTable.Find(id));
}

const std::string& GetUIString(int32_t id)
{
    return TextOf(UIStringTable::Find(id));
}

const std::string& GetMessageText(int32_t id)
{
    return TextOf(MessageTable::Find(id));
}
