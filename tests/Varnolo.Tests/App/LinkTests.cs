using Stagix;
using Varnolo.App;
using Varnolo.Ui.Parts;

namespace Varnolo.Tests.App;

public class LinkTests
{
    [Theory]
    [InlineData("mailto:help@varnolo.example?subject=a%20b&body=c", "help@varnolo.example")]
    [InlineData("https://varnolo.example/a?b=c", "https://varnolo.example/a?b=c")]
    [InlineData("file:///bin/sh", null)]
    public void A_link_that_cannot_be_opened_shows_its_address(string link, string? address)
    {
        using var host = new HeadlessHost();
        host.Stage.Scenes.Show("Links", new Stagenode("Links") { new LinkNotice() });
        host.Run(async () => Assert.False(await host.Stage.OpenLink(new(link))));
        Assert.Equal(address != null, Dialog.IsOpen);
        if (address == null) return;
        var dialog = host.Stage.Scenes.Persistent.Roots.Last();
        Assert.Contains(dialog.AllBelow<Label>(), label => label.Text == address);
        dialog.AllBelow<Varnolo.Ui.Widgets.SideButton>().Single().Clicked!();
        Assert.Equal(address, host.Stage.Input.Clipboard.Text);
    }
}
