/*
 * Rewrites the quick slot file without the records that carry one character's name, keeping the
 * header word and the order of the rest.
 */
#include "procedures/select/QuickSlotFile.h"

#include "base/ByteReader.h"
#include "base/ByteWriter.h"
#include "base/Log.h"
#include "platform/Files.h"

namespace
{

constexpr std::string_view kFile = "data\\QuickSlot.dat";
constexpr size_t kRecordSize = 516;
constexpr size_t kNameSize = 21;

}  // namespace

void RemoveQuickSlotRecords(std::string_view characterName)
{
    const std::optional<Bytes> file = platform::ReadFile(kFile);
    if (!file)
        return;

    ByteReader in(*file);
    const uint16_t header = in.U16();
    const uint16_t count = in.U16();
    if (in.Failed())
        return WriteLog("{} has no header", kFile);
    // With 3 records announced and 1300 bytes left, the loop below takes two (1032 bytes) and
    // drops the last 268.
    if (in.Remaining() < count * kRecordSize)
        WriteLog("{} is cut short; its whole records are kept", kFile);

    ByteWriter kept;
    for (int i = 0; i < count && in.Remaining() >= kRecordSize; ++i)
    {
        const ByteSpan record = in.Take(kRecordSize);
        if (ByteReader(record).FixedText(kNameSize) != characterName)
            kept.Append(record);
    }

    // Counted from the bytes kept, not from the old count, so it matches after a removal or a
    // cut-short file: 1032 bytes give 2.
    const auto keptCount = static_cast<uint16_t>(kept.Data().size() / kRecordSize);
    platform::SaveFile(kFile, ByteWriter().U16(header).U16(keptCount).Append(kept.Data()).Data());
}
