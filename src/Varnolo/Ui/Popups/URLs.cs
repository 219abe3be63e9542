using Stagix;
using Varnolo.Art;
using Varnolo.Core;

namespace Varnolo.Ui.Popups;

/// <summary>The game's pages on other sites, as far as the build has their addresses.</summary>
internal static class URLs
{
    private static readonly (Sprite Sign, string Key)[] Pages =
        [(MenuIcons.Camera, "Instagram"), (MenuIcons.LetterF, "Facebook"), (MenuIcons.Music, "TikTok"), (MenuIcons.Film, "YouTube")];

    public static IReadOnlyList<(Sprite Sign, Uri Link)> Read(Resources resources) =>
    [
        .. from page in Pages
        let link = BuildSettings.Read(resources, page.Key)
        where link != null
        select (page.Sign, new Uri(link)),
    ];
}
