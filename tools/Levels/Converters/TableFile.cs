using System.Security.Cryptography;
using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Varnolo.Match.Engine;

namespace Levels.Converters;

/// <summary>A table in its shipped form: one row per line, no null values, and a baseline hashed from the rows.</summary>
sealed record TableFile(string Path, string Text)
{
    private static readonly JsonSerializerSettings Settings = new() { NullValueHandling = NullValueHandling.Ignore, Converters = [new StoneSpeedWriter()] };

    public static TableFile Of<TRow>(string name, string listName, IEnumerable<TRow> rows)
    {
        var lines = string.Join(",\n", rows.Select(static row => "    " + JsonConvert.SerializeObject(row, Settings)));
        var baseline = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(lines)))[..12];
        return new($"src/Varnolo/Resources/Data/{name}.json", $$"""
            {
              "baseline": "{{baseline}}",
              "{{listName}}": [
            {{lines}}
              ]
            }

            """);
    }

    /// <summary>The number of duplicate rows that were merged.</summary>
    public int Duplicates { get; init; }

    public bool IsFresh => File.Exists(Path) && File.ReadAllText(Path) == Text;

    /// <summary>Replaces the file in one step, so that other programs never read half a table.</summary>
    public void Write()
    {
        var tempPath = Path + ".next";
        File.WriteAllText(tempPath, Text);
        File.Move(tempPath, Path, overwrite: true);
    }

    /// <summary>Omits speeds that equal the defaults, so that the defaults can still be changed in one place.</summary>
    private sealed class StoneSpeedWriter : JsonConverter<StoneSpeedConfig>
    {
        private static readonly JObject Defaults = JObject.FromObject(StoneSpeedConfig.CreateDefault());

        public override void WriteJson(JsonWriter writer, StoneSpeedConfig? value, JsonSerializer serializer) =>
            new JObject(JObject.FromObject(value!).Properties().Where(static speed => !JToken.DeepEquals(speed.Value, Defaults[speed.Name]))).WriteTo(writer);

        public override StoneSpeedConfig ReadJson(JsonReader reader, Type objectType, StoneSpeedConfig? existingValue, bool hasExistingValue, JsonSerializer serializer) =>
            throw new NotSupportedException();
    }
}
