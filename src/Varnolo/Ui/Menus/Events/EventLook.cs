using SkiaSharp;
using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Economy.Chests;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus.Events;

/// <summary>Shared parts of the popups for events and offers.</summary>
internal static class EventLook
{
    private static readonly ColorScheme
        Red = Panel(0xB8, 0x3E, 0x72),
        Blue = Panel(0x3C, 0x6E, 0xD0),
        Gold = Panel(0xB4, 0x6C, 0x2E),
        Green = Panel(0x25, 0x8C, 0x80),
        Silver = Panel(0x74, 0x7C, 0xA8),
        Halloween1 = Panel(0xC0, 0x56, 0x24), Halloween2 = Panel(0x5E, 0x7A, 0x2C), BlackFriday = Panel(0x40, 0x38, 0x5C), Winter = Panel(0x3E, 0x9C, 0xC8);

    /// <summary>Returns the colour scheme for the colour named in a table.</summary>
    public static ColorScheme GetColorScheme(ILiveEventTitleDisplayData texts) => GetColorScheme(texts.ConvertToOfferBackGroundColor());

    public static ColorScheme GetColorScheme(OfferBackGroundColor colour) => colour switch
    {
        OfferBackGroundColor.Red => Red,
        OfferBackGroundColor.Blue => Blue,
        OfferBackGroundColor.Gold => Gold,
        OfferBackGroundColor.Green => Green,
        OfferBackGroundColor.Silver => Silver,
        OfferBackGroundColor.Halloween1 => Halloween1,
        OfferBackGroundColor.Halloween2 => Halloween2,
        OfferBackGroundColor.BlackFriday => BlackFriday,
        OfferBackGroundColor.Winter => Winter,
        _ => ColorScheme.Panel,
    };

    /// <summary>
    /// Inserts a number into a text from a table. The text is a phrase with a parameter or, if it comes from a server, has "&amp;" in place of the number.
    /// </summary>
    public static CombinedText Write(string text, int number) => CombinedText.FromTable(text.Replace("&", $"{number}", StringComparison.Ordinal), number);

    /// <summary>Returns a countdown that follows the game clock.</summary>
    /// <param name="lead">The text before the time, from a table.</param>
    public static Stagenode BuildClock(DateTime end, Action? ended = null, string lead = "") =>
        new("Clock", Rect.Around(0, 0, PopupFrame.ContentWidth, 80))
        {
            new Countdown { Prefix = CombinedText.FromTable(lead), TimeLeft = () => end - GameClock.UtcNow, Ended = ended }
                .In(Rect.Around(0, 0, lead == "" ? 300 : 600, 80)),
        };

    /// <summary>Returns a paragraph for each line that isn't empty.</summary>
    public static Stagenode[] BuildLines(params IEnumerable<CombinedText> lines) =>
        [.. lines.Where(static line => !line.IsEmpty).Select(static line => (Stagenode)new Paragraph(line))];

    /// <summary>Returns a line above prizes that says who gets them.</summary>
    public static Stagenode BuildPrizeLine(CombinedText text) => new("Prize line", Rect.Around(0, 0, PopupFrame.ContentWidth, 64))
    {
        new Label(text, ColorScheme.Panel.TextStyle(FontSize.Line) with { Color = Palette.Sun }) { Fit = TextFit.Shrink },
    };

    /// <summary>Returns the contents of all chests.</summary>
    public static IEnumerable<Reward> Describe(IEnumerable<Chest> chests, SpriteRepository? sprites) =>
        chests.SelectMany(chest => ChestContents.Describe(chest, sprites));

    /// <summary>Returns a colour scheme that is dark enough for white text.</summary>
    private static ColorScheme Panel(byte red, byte green, byte blue)
    {
        var colour = new SKColor(red, green, blue);
        return new(colour, colour.Toward(new(0x2C, 0x16, 0x6E), .45f), colour.Toward(new(0x20, 0x10, 0x50), .72f));
    }
}
