/*
 * Writes a map as text, splits that text into its top-level fields with StoredText.TakeApart, and
 * checks that writing the parts again gives the same text.
 */
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Tests.Online;

public sealed class StoredTextTests
{
    [Fact]
    public void Stored_text_can_be_split_into_fields_and_written_back_unchanged()
    {
        var now = Timestamp.From(DateTime.UnixEpoch);
        // Braces, quotes, colons and backslashes inside strings must not be taken for structure,
        // nor a key that merely starts with "@" for a marker.
        var map = new Dictionary<string, object?>
        {
            ["plain"] = 1L,
            ["@marked"] = "}\",:{[\\",
            ["a\"\\:,}\n"] = new List<object?> { new Dictionary<string, object?>(), null, -1.5, true, "" },
            ["\u0001\tü/"] = 2L,
            ["time"] = now,
            ["number"] = double.NaN,
            [""] = new Dictionary<string, object?> { ["@time"] = "none", ["b"] = new List<object?>() },
        };
        var text = StoredValue.Write(map, now);
        var parts = new StoredText(text.AsMemory()).TakeApart()!;
        Assert.Equal(map.Keys, parts.Keys);
        Assert.Equal(text, StoredValue.Write(parts, now));
        // Splitting goes one level at a time, so a nested object stays a StoredText until it is
        // taken apart itself.
        Assert.Equal(["@time", "b"], ((StoredText)parts[""]!).TakeApart()!.Keys);
        // An object with a marker such as "@time" is a single value, so it isn't split.
        Assert.Null(((StoredText)parts["time"]!).TakeApart());
        // An operator may have edited the text by hand.
        var spaced = new StoredText(" { \"a\" : 1, \"b\": { } }\n".AsMemory()).TakeApart()!;
        // Spaces between the fields disappear, but the value of "b" keeps its inner space because
        // it is copied as text.
        Assert.Equal("""{"a":1,"b":{ }}""", StoredValue.Write(spaced, now));
        Assert.Empty(((StoredText)spaced["b"]!).TakeApart()!);
    }
}
