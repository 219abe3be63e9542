using System.Globalization;

namespace Varnolo.Config;

/// <summary>Reads the values that tables and saves name by their names.</summary>
public static class TableNames
{
    /// <summary>The value with exactly this name or decimal number; for anything else the one that means none.</summary>
    public static T Read<T>(string? name) where T : struct, Enum
    {
        name = name?.Trim();
        return int.TryParse(name, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number) ? (T)Enum.ToObject(typeof(T), number)
            : Enum.GetNames<T>().Contains(name) ? Enum.Parse<T>(name!)
            : default;
    }
}

/// <summary>What the popups of all events and offers have: ids of phrases, or texts from afar.</summary>
public interface ILiveEventTitleDisplayData
{
    string Title { get; }
    string SubTitle { get; }

    /// <summary>The name of the coat.</summary>
    string OfferBackGroundColor { get; }

    OfferBackGroundColor ConvertToOfferBackGroundColor() => TableNames.Read<OfferBackGroundColor>(OfferBackGroundColor);
}

/// <summary>The coat that the popup of an event or offer wears.</summary>
public enum OfferBackGroundColor { None, Red, Blue, Purple, Gold, Green, Silver, Halloween1, Halloween2, BlackFriday, Winter }
