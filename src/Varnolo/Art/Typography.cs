using Stagix;

namespace Varnolo.Art;

/// <summary>The text styles of menus and popups. Text on a slab uses the style of its <see cref="ColorScheme"/> instead.</summary>
public static class Typography
{
    /// <summary>For less important icons, timers and labels, such as those of closed tabs.</summary>
    public static readonly Color Soft = Color.Hex(0xC9B8F6);

    /// <summary>For labels above a value or below a name.</summary>
    public static readonly TextStyle Caption = BoardTypography.Name with { Size = FontSize.Tag, Color = Soft, LetterSpacing = .04f };

    /// <summary>For amounts and names in sockets and counters.</summary>
    public static readonly TextStyle Plain = BoardTypography.Name with { Size = FontSize.Line, Color = Color.White };

    /// <summary>For longer text.</summary>
    public static readonly TextStyle Text = BoardTypography.Body;

    /// <summary>For text that must stand out from a picture, a card or the sky.</summary>
    public static TextStyle Bold(float size) => BoardTypography.Title with { Size = size, OutlineWidth = .2f, LineHeight = 1.05f };

    /// <summary>
    /// Returns the style of a name in a small tile, and the height that it needs. Scripts without capitals have more space between the lines. Without more
    /// room, their text would be smaller.
    /// </summary>
    /// <param name="height">The height for capitals.</param>
    public static (TextStyle Style, float Height) FitTile(string name, TextStyle style, float height)
    {
        const float forCapitals = .9f;
        var lineHeight = name.Any(char.IsUpper) ? forCapitals : 1.025f;
        return (style with { LineHeight = lineHeight }, height * lineHeight / forCapitals);
    }
}
