using Stagix;

namespace Varnolo.Art;

/// <summary>
/// Six font sizes, of which a screen should use at most four. Text on a slab takes its style from the slab's
/// <see cref="ColorScheme"/>, all other text from here.
/// </summary>
public static class Typography
{
    public const float Tag = 32, Line = 44, Title = 56, Action = 76, Headline = 104, Prize = 144;

    /// <summary>For secondary icons, timers and names, such as tabs that aren't open.</summary>
    public static readonly Color Soft = Color.Hex(0xC9B8F6);

    /// <summary>For labels above a value or below a name.</summary>
    public static readonly TextStyle Caption = Type.Name with { Size = Tag, Color = Soft, LetterSpacing = .04f };

    /// <summary>For amounts and names in sockets and counters.</summary>
    public static readonly TextStyle Plain = Type.Name with { Size = Line, Color = Color.White };

    /// <summary>For longer text.</summary>
    public static readonly TextStyle Text = Type.Body;

    /// <summary>For text that must stand out from a picture, a card or the sky.</summary>
    public static TextStyle Bold(float size) => Type.Title with { Size = size, OutlineWidth = .2f, LineHeight = 1.05f };
}
