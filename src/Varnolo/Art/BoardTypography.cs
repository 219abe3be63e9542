using Stagix;

namespace Varnolo.Art;

/// <summary>The text styles of boards and their banners. Everything else uses <see cref="Typography"/>, whose styles are variations of these.</summary>
public static class BoardTypography
{
    private static readonly Color Ink = Palette.Night.Toward(Palette.Dusk, .35f);

    public static readonly TextStyle Headline = new(112) { Outline = Ink, OutlineWidth = .2f, LetterSpacing = .025f };
    public static readonly TextStyle Title = new(72) { Outline = Ink, LetterSpacing = .02f };
    public static readonly TextStyle Button = new(60) { Outline = Ink with { A = .85f }, OutlineWidth = .16f, LetterSpacing = .03f };
    public static readonly TextStyle Number = new(76) { Outline = Ink };
    public static readonly TextStyle Name = new(46) { Color = Palette.Cream };

    /// <summary>For one or two words on a golden background.</summary>
    public static readonly TextStyle Caption = new(30) { Color = Color.Hex(0x7A4208) };

    /// <summary>For small badges, such as the numbers of the rounds.</summary>
    public static readonly TextStyle Tag = new(28) { Outline = Ink with { A = .7f }, OutlineWidth = .14f, LetterSpacing = .04f };

    public static readonly TextStyle Counter = new(40);
    public static readonly TextStyle Body = new(40) { Weight = FontWeight.Text, Color = Palette.Cream, Softness = 0 };
    public static readonly TextStyle Small = new(32) { Weight = FontWeight.Text, Color = new(.81f, .74f, .96f), Softness = 0 };
}
