using Stagix;

namespace Varnolo.Art;

/// <summary>
/// Six sizes of type, at most four on a screen. Words on a slab come from its <see cref="Coat"/>, words anywhere else
/// from here.
/// </summary>
public static class Words
{
    public const float Tag = 32, Line = 44, Title = 56, Action = 76, Headline = 104, Prize = 144;

    /// <summary>Signs, clocks and names where the player is not.</summary>
    public static readonly Color Soft = Color.Hex(0xC9B8F6);

    /// <summary>Above a value or below a name.</summary>
    public static readonly TextStyle Caption = Type.Name with { Size = Tag, Color = Soft, LetterSpacing = .04f };

    /// <summary>Amounts and names in sockets and counters.</summary>
    public static readonly TextStyle Plain = Type.Name with { Size = Line, Color = Color.White };

    /// <summary>What is read and not only seen.</summary>
    public static readonly TextStyle Text = Type.Body;

    /// <summary>Whatever must stand out from a picture, a card or the sky.</summary>
    public static TextStyle Bold(float size) => Type.Title with { Size = size, OutlineWidth = .2f, LineHeight = 1.05f };
}
