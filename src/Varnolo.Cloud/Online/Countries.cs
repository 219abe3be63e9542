using System.Globalization;

namespace Varnolo.Online;

/// <summary>The countries on players' cards. A card contains the English name, which is the same on every machine.</summary>
public static class Countries
{
    // A machine without culture data only has the invariant culture, whose name is empty.
    private static readonly Lazy<Dictionary<string, string>> Codes = new(static () =>
        CultureInfo.GetCultures(CultureTypes.SpecificCultures)
            .Where(static culture => culture.Name.Length > 0)
            .Select(static culture => new RegionInfo(culture.Name))
            .DistinctBy(static region => region.EnglishName)
            .ToDictionary(static region => region.EnglishName, static region => region.TwoLetterISORegionName));

    public static bool Exists(string englishName) => Codes.Value.ContainsKey(englishName);

    /// <summary>
    /// Returns this machine's name for the country on a player's card, because other machines may use a newer name. Returns an empty string
    /// for unknown countries, so that players can't write messages there.
    /// </summary>
    public static string Recognize(string? name, string? code)
    {
        if (name != null && Exists(name)) return name;
        return Codes.Value.FirstOrDefault(country => country.Value == code).Key ?? "";
    }

    /// <summary>The country's name in the culture's language. Unknown names are returned unchanged.</summary>
    public static string Translate(string englishName, CultureInfo culture)
    {
        var language = (culture.IsNeutralCulture ? culture : culture.Parent).Name;
        return language != "" && englishName != "" && Codes.Value.TryGetValue(englishName, out var code)
            ? new RegionInfo($"{language}-{code}").NativeName
            : englishName;
    }
}
