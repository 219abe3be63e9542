using Stagix;

namespace Varnolo.Art;

/// <summary>
/// The font sizes and text styles of menus and popups. Text on a slab uses the style of its <see cref="ColorScheme"/> instead of these styles.
/// </summary>
public static class Typography
{
    /// <summary>The font sizes, from small to large. A screen should use at most four of them.</summary>
    public const float Tag = 32, Line = 44, Title = 56, Action = 76, Headline = 104, Prize = 144;

    /// <summary>For less important icons, timers and labels, such as those of closed tabs.</summary>
    public static readonly Color Soft = Color.Hex(0xC9B8F6);

    /// <summary>For labels above a value or below a name.</summary>
    public static readonly TextStyle Caption = BoardTypography.Name with { Size = Tag, Color = Soft, LetterSpacing = .04f };

    /// <summary>For amounts and names in sockets and counters.</summary>
    public static readonly TextStyle Plain = BoardTypography.Name with { Size = Line, Color = Color.White };

    /// <summary>For longer text.</summary>
    public static readonly TextStyle Text = BoardTypography.Body;

    /// <summary>For text that must stand out from a picture, a card or the sky.</summary>
    public static TextStyle Bold(float size) => BoardTypography.Title with { Size = size, OutlineWidth = .2f, LineHeight = 1.05f };
}
