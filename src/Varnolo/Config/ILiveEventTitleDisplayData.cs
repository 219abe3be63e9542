namespace Varnolo.Config;

/// <summary>The text and colours that all event and offer popups have. Each text is a phrase id or comes from the server.</summary>
public interface ILiveEventTitleDisplayData
{
    string Title { get; }
    string SubTitle { get; }

    /// <summary>The name of the popup's colours, as in the table.</summary>
    string OfferBackGroundColor { get; }

    /// <summary>Returns the colours with this name.</summary>
    OfferBackGroundColor ConvertToOfferBackGroundColor() => TableNames.Read<OfferBackGroundColor>(OfferBackGroundColor);
}

/// <summary>The colours of an event's or offer's popup.</summary>
public enum OfferBackGroundColor { None, Red, Blue, Purple, Gold, Green, Silver, Halloween1, Halloween2, BlackFriday, Winter }
