using Stagix;
using Varnolo.Art;

namespace Varnolo.Ui.Popups;

/// <summary>The game's pages elsewhere.</summary>
internal static class URLs
{
    public const string Instagram = "https://varnolo.example/instagram";
    public const string Facebook = "https://varnolo.example/facebook";
    public const string TikTok = "https://varnolo.example/tiktok";
    public const string YouTube = "https://varnolo.example/youtube";

    public static readonly IReadOnlyList<(Sprite Sign, string Link)> All =
        [(Signs.Camera, Instagram), (Signs.LetterF, Facebook), (Signs.Music, TikTok), (Signs.Film, YouTube)];
}
