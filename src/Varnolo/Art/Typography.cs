using Stagix;

namespace Varnolo.Art;

/// <summary>The text styles of menus and popups. Text on a slab uses the style of its <see cref="ColorScheme"/> instead.</summary>
public static class Typography
{
    /// <summary>The line height for capitals in small tiles.</summary>
    public const float TightLineHeight = .9f;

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

    /// <summary>Returns the line height for a name in a small tile. Scripts without capitals need more space between the lines.</summary>
    public static float GetTileLineHeight(string name) => name.Any(char.IsUpper) ? TightLineHeight : 1.025f;
}
