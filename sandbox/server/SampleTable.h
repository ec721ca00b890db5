#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>

namespace stand_in
{

// One of the sample's tables, read from the text that the client's table is made of.
class SampleTable
{
public:
    // "tb_ItemMaking", with the files of all its topics.
    explicit SampleTable(std::string_view name);

    // 0 for an empty cell. A row that does not exist is the client's fault, as it named the row.
    int32_t Number(int32_t id, std::string_view column) const;
    double Exact(int32_t id, std::string_view column) const;
    std::string Text(int32_t id, std::string_view column) const;

private:
    using Row = std::map<std::string, std::string, std::less<>>;

    std::map<int32_t, Row> m_rows;
};

}  // namespace stand_in
