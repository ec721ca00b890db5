// Binary files that are only a row of numbers.

#include "base/ByteWriter.h"
#include "sandbox/builder/Outline.h"

// Each record becomes one file named by its first argument. Its lines' numbers follow one another
// without header or padding: i32 1 2 and then f32 0.5 make twelve bytes.
void BuildRecords(const Build& build)
{
    for (const Node& record : ReadOutlines(build, ".record"))
    {
        if (record.keyword != "record")
            record.Fail("expected a record");

        ByteWriter out;
        for (const Node& line : record.children)
        {
            for (size_t i = 0; i < line.arguments.size(); ++i)
            {
                // The line's keyword sets the type of all its arguments.
                if (line.keyword == "i32")
                    out.I32(line.Int(i));
                else if (line.keyword == "f32")
                    out.F32(line.Number(i));
                else
                    line.Fail("expected i32 or f32");
            }
        }
        record.RejectUnusedOptions();
        build.Write(record.Argument(0), out.Data());
    }
}
