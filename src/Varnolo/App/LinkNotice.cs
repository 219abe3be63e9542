using Stagix;
using Varnolo.Art;
using Varnolo.Core.Timing;
using Varnolo.Ui.Parts;

namespace Varnolo.App;

/// <summary>Where nothing opens a link, the player reads where it leads.</summary>
internal sealed class LinkNotice : Stagelet
{
    protected override void Awake()
    {
        Stage.LinkRefused += Show;
        Own(new Subscription(() => Stage.LinkRefused -= Show));
    }

    internal static void Show(Uri link)
    {
        // Of a mail the support's address will do; its text would fill the screen.
        var address = link.Scheme == Uri.UriSchemeMailto ? $"{link.UserInfo}@{link.Host}" : link.IsFile ? link.LocalPath : link.AbsoluteUri;
        Dialog.Ask(true, answer => AddressPanel.Build(Phrases.LinkTitle, Signs.Globe, address, () => answer(true), Phrases.LinkText))
            .LogFailure("[LinkNotice] The player could not be told");
    }
}
