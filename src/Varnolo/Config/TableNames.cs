using System.Globalization;

namespace Varnolo.Config;

/// <summary>Parses enum values that are stored by name in tables and saves.</summary>
public static class TableNames
{
    /// <summary>Returns the value with exactly this name or decimal number, otherwise the default value, which means "none".</summary>
    public static T Read<T>(string? name) where T : struct, Enum
    {
        name = name?.Trim();
        if (int.TryParse(name, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number)) return (T)Enum.ToObject(typeof(T), number);
        return Enum.GetNames<T>().Contains(name) ? Enum.Parse<T>(name!) : default;
    }
}

/// <summary>The text and colours that all event and offer popups have. Each text is a phrase id or comes from the server.</summary>
public interface ILiveEventTitleDisplayData
{
    string Title { get; }
    string SubTitle { get; }

    /// <summary>The name of the popup's colours.</summary>
    string OfferBackGroundColor { get; }

    OfferBackGroundColor ConvertToOfferBackGroundColor() => TableNames.Read<OfferBackGroundColor>(OfferBackGroundColor);
}

/// <summary>The colours of an event's or offer's popup.</summary>
public enum OfferBackGroundColor { None, Red, Blue, Purple, Gold, Green, Silver, Halloween1, Halloween2, BlackFriday, Winter }
