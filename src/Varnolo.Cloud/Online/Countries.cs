using System.Globalization;

namespace Varnolo.Online;

/// <summary>Players' cards call countries by their English names, which are the same on every machine.</summary>
public static class Countries
{
    // A machine without languages knows no countries.
    private static readonly Lazy<Dictionary<string, string>> Codes = new(static () =>
        CultureInfo.GetCultures(CultureTypes.SpecificCultures)
            .Where(static culture => culture.Name.Length > 0)
            .Select(static culture => new RegionInfo(culture.Name))
            .DistinctBy(static region => region.EnglishName)
            .ToDictionary(static region => region.EnglishName, static region => region.TwoLetterISORegionName));

    public static bool Exists(string englishName) => Codes.Value.ContainsKey(englishName);

    /// <summary>
    /// What this machine calls the country on somebody's card. Others may have newer names for it; what is no country is left out,
    /// since anybody could write there whatever he wants others to read.
    /// </summary>
    public static string Recognize(string? name, string? code) =>
        name != null && Exists(name) ? name : Codes.Value.FirstOrDefault(country => country.Value == code).Key ?? "";

    /// <summary>The country's name in the culture's language; what is no country stays as it is.</summary>
    public static string Translate(string englishName, CultureInfo culture)
    {
        var language = (culture.IsNeutralCulture ? culture : culture.Parent).Name;
        return language != "" && englishName != "" && Codes.Value.TryGetValue(englishName, out var code)
            ? new RegionInfo($"{language}-{code}").NativeName
            : englishName;
    }
}
