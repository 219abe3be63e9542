namespace Varnolo.Art;

/// <summary>The font sizes of menus and popups, from small to large. A screen should use at most four of them.</summary>
public static class FontSize
{
    public const float Tag = 32, Line = 44, Title = 56, Action = 76, Headline = 104, Prize = 144;
}
