using Stagix;
using Varnolo.Art;
using Varnolo.Core.Timing;
using Varnolo.Ui.Parts;

namespace Varnolo.App;

/// <summary>Shows the address of a link to the player if no program can open it.</summary>
internal sealed class LinkNotice : Stagelet
{
    protected override void Awake()
    {
        Stage.LinkRefused += Show;
        Own(new Subscription(() => Stage.LinkRefused -= Show));
    }

    internal static void Show(Uri link) =>
        Dialog.Ask(escape: true, answer => AddressPanel.Build(Phrases.LinkTitle, MenuIcons.Globe, GetAddress(link), () => answer(true), Phrases.LinkText))
            .LogFailure("[LinkNotice] Could not show the address of a link");

    private static string GetAddress(Uri link)
    {
        // For an e-mail, only show the support address. The e-mail's text would fill the screen.
        if (link.Scheme == Uri.UriSchemeMailto) return $"{link.UserInfo}@{link.Host}";
        return link.IsFile ? link.LocalPath : link.AbsoluteUri;
    }
}
