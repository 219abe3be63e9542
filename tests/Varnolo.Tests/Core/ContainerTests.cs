/*
 * Pins down how the three dictionary types treat duplicate keys, missing keys and incomplete data,
 * including after a round trip through JSON. Each test changes one container step by step, so
 * later assertions depend on the calls before them.
 */
using Newtonsoft.Json;
using Varnolo.Core.Containers;

namespace Varnolo.Tests.Core;

public class ContainerTests
{
    [Fact]
    public void A_multi_dictionary_drops_keys_without_values()
    {
        var listeners = new MultiDictionary<string, string>();
        // Adding no values must not create the key.
        listeners.AddTo("gold", []);
        Assert.False(listeners.ContainsKey("gold"));

        listeners.AddTo("gold", ["a", "b", "b"]);
        // This changes nothing, as gold already has an "a", whereas AddTo above kept both "b"
        // values.
        listeners.AddUniqueTo("gold", "a");
        listeners.AddUniqueTo("gems", "b");
        Assert.Equal(["a", "b", "b", "b"], listeners.AllValues);
        // The index runs across all keys: 0 to 2 belong to gold and 3 to gems. An index past the
        // end gives the default pair instead of throwing.
        Assert.Equal(new("gems", "b"), listeners.GetPairAt(3));
        Assert.Equal(default, listeners.GetPairAt(4));

        // Removes one "b" per key: gold keeps its second one, while gems loses its only value and
        // is dropped.
        listeners.RemoveFromAll("b");
        Assert.Equal(["gold"], listeners.Keys);
        Assert.Equal(["a", "b"], listeners["gold"]);
        Assert.Throws<ArgumentOutOfRangeException>(() => listeners.RemoveFromAt("gold", 2));
        listeners.RemoveFromAt("gold", 0);
        listeners.RemoveFrom("gold", "b");
        Assert.Empty(listeners);
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 2)]
    public void An_ordered_dictionary_keeps_its_order_when_serialised(bool optimize, int duplicateValue)
    {
        // The flag is static and would affect later uses of this dictionary type, so the finally
        // block resets it.
        Dictum<string, int>.Optimize = optimize;
        try
        {
            var dictum = new Dictum<string, int> { ["a"] = 1, ["b"] = 2 };
            // Adding an existing key replaces its value and moves it to the end, which gives the
            // order b, a.
            dictum.Add("a", 3);
            dictum = JsonConvert.DeserializeObject<Dictum<string, int>>(JsonConvert.SerializeObject(dictum))!;
            Assert.Equal(["b", "a"], dictum.Keys);
            Assert.Equal([2, 3], dictum.Values);
            dictum.Remove("b");
            Assert.Equal(3, dictum.Get("a"));
            Assert.Throws<IndexOutOfRangeException>(() => dictum["b"]);
            Assert.Throws<KeyNotFoundException>(() => dictum.Remove("b"));

            // With a duplicate key in the JSON, the first value wins normally and the last one
            // when Optimize is set.
            var duplicates = JsonConvert.DeserializeObject<Dictum<string, int>>("""{"keys":["a","a"],"values":[1,2]}""")!;
            Assert.Equal(duplicateValue, duplicates["a"]);
        }
        finally
        {
            Dictum<string, int>.Optimize = false;
        }
    }

    [Fact]
    public void A_scriptable_dictionary_repairs_manually_edited_data()
    {
        // There are fewer values than keys, so the missing one is filled with null. Without keys,
        // the values are dropped.
        var settings = JsonConvert.DeserializeObject<StringDataSet>("""{"keys":["a","b"],"values":["1"]}""")!;
        Assert.Equal(["1", null!], settings.Values);
        Assert.Empty(JsonConvert.DeserializeObject<StringDataSet>("""{"keys":null,"values":["1"]}""")!);

        settings.Add("c", "3");
        Assert.Throws<ArgumentException>(() => settings.Add("c", "4"));
        // The indexer only replaces values of existing keys. New keys need Add, which in turn
        // rejects existing ones.
        Assert.Throws<ArgumentOutOfRangeException>(() => settings["d"] = "4");
        Assert.DoesNotContain(KeyValuePair.Create("a", "99"), settings.AsEnumerable());
        // Removing a pair goes by its key alone: "a" is removed although its value is "1".
        Assert.True(settings.Remove(new KeyValuePair<string, string>("a", "99")));
        settings = JsonConvert.DeserializeObject<StringDataSet>(JsonConvert.SerializeObject(settings))!;
        Assert.Equal([new("b", null!), new("c", "3")], settings.ToArray());
        // Two pairs don't fit into an array of three from index 2.
        Assert.Throws<ArgumentException>(() => settings.CopyTo(new KeyValuePair<string, string>[3], 2));
    }
}
