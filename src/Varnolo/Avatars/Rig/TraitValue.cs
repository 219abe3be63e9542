using System.Globalization;
using System.Text.RegularExpressions;
using Newtonsoft.Json;
using SkiaSharp;
using Stagix;
using Varnolo.Config;

namespace Varnolo.Avatars.Rig;

/// <summary>A trait of an avatar that can be coloured, such as "Skin", and its colour.</summary>
public partial class TraitValue
{
    public TraitValue() { }

    public TraitValue(string id, string hexColor)
    {
        Name = id;
        Color = HexToColor(hexColor);
    }

    [JsonProperty("name")] public string Name { get; set; } = "";
    [JsonProperty("color"), JsonConverter(typeof(ColorConverter))] public Color Color { get; set; } = Color.White;

    public TraitValue Copy() => new() { Name = Name, Color = Color };

    /// <summary>Returns six hexadecimal digits, without the alpha value.</summary>
    public string ToHex() => ((uint)(SKColor)Color & 0xFFFFFF).ToString("X6", CultureInfo.InvariantCulture);

    /// <summary>Whether the text is a valid colour. Data from outside could contain anything.</summary>
    public static bool IsColor(string? hex) => hex != null && HexColor().IsMatch(hex);

    public static bool IsOpaqueColor(string? hex) => IsColor(hex) && HexToColor(hex!).A == 1;

    /// <summary>Parses "#RRGGBB" or "0xRRGGBB", with two optional digits for the alpha value.</summary>
    public static Color HexToColor(string hex)
    {
        hex = hex.Replace("0x", "").Replace("#", "");
        return new(ParseChannel(0), ParseChannel(2), ParseChannel(4), hex.Length == 8 ? ParseChannel(6) : 1);

        float ParseChannel(int start) => byte.Parse(hex.AsSpan(start, 2), NumberStyles.HexNumber, CultureInfo.InvariantCulture) / 255f;
    }

    [GeneratedRegex(@"^(#|0x)?[0-9A-Fa-f]{6}([0-9A-Fa-f]{2})?\z")]
    private static partial Regex HexColor();

    private sealed class ColorConverter : JsonConverter<Color>
    {
        public override void WriteJson(JsonWriter writer, Color value, JsonSerializer serializer) =>
            serializer.Serialize(writer, new Parts(value.R, value.G, value.B, value.A));

        public override Color ReadJson(JsonReader reader, Type objectType, Color existingValue, bool hasExistingValue, JsonSerializer serializer) =>
            serializer.Deserialize<Parts>(reader) is { } parts ? new(parts.R, parts.G, parts.B, parts.A) : Color.White;

        private sealed record Parts(
            [property: JsonProperty("r")] float R,
            [property: JsonProperty("g")] float G,
            [property: JsonProperty("b")] float B,
            [property: JsonProperty("a")] float A);
    }
}

/// <summary>A trait as stored in tables.</summary>
public sealed record TraitData([property: JsonProperty("name")] string Name, [property: JsonProperty("color")] string Color) : IValidatedConfigData
{
    public bool ValidateData() => TraitValue.IsColor(Color);
}
