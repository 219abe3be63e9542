using Stagix;
using Varnolo.Art;
using Varnolo.Core;

namespace Varnolo.Ui.Popups;

/// <summary>Links to the game's pages on other sites. Pages without an address in the build settings are hidden.</summary>
internal static class URLs
{
    private static readonly (Sprite Icon, string Key)[] Pages =
        [(MenuIcons.Camera, "Instagram"), (MenuIcons.LetterF, "Facebook"), (MenuIcons.Music, "TikTok"), (MenuIcons.Film, "YouTube")];

    public static IReadOnlyList<(Sprite Icon, Uri Link)> Read(Resources resources) =>
    [
        .. from page in Pages
        let link = BuildSettings.ReadPage(resources, page.Key)
        where link != null
        select (page.Icon, link),
    ];
}
