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

    internal static void Show(Uri link)
    {
        // For an e-mail, only show the support address. The e-mail's text would fill the screen.
        var address = link.Scheme == Uri.UriSchemeMailto ? $"{link.UserInfo}@{link.Host}" : link.IsFile ? link.LocalPath : link.AbsoluteUri;
        Dialog.Ask(true, answer => AddressPanel.Build(Phrases.LinkTitle, MenuIcons.Globe, address, () => answer(true), Phrases.LinkText))
            .LogFailure("[LinkNotice] Could not show the address of a link");
    }
}
