using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Tests.Online;

public sealed class StoredTextTests
{
    [Fact]
    public void A_map_comes_back_from_its_parts()
    {
        var now = Timestamp.From(DateTime.UnixEpoch);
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
        Assert.Equal(["@time", "b"], ((StoredText)parts[""]!).TakeApart()!.Keys);
        // A marked map is one value.
        Assert.Null(((StoredText)parts["time"]!).TakeApart());
        // Somebody has changed it by hand.
        var spaced = new StoredText(" { \"a\" : 1, \"b\": { } }\n".AsMemory()).TakeApart()!;
        Assert.Equal("""{"a":1,"b":{ }}""", StoredValue.Write(spaced, now));
        Assert.Empty(((StoredText)spaced["b"]!).TakeApart()!);
    }
}
