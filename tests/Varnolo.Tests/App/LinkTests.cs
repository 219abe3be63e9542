/*
 * Checks how addresses are shown and read. A link that the headless game cannot open appears in a
 * dialog whose button copies it, unless its scheme is refused, and a page from the build settings
 * becomes an absolute URI. The first test runs a small scene with a LinkNotice, the second just
 * needs a project folder on disk.
 */
using Stagix;
using Varnolo.App;
using Varnolo.Core;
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
        // OpenLink returns false in all three cases, so only the dialog tells a shown address from
        // a refused one.
        host.Run(async () => Assert.False(await host.Stage.OpenLink(new(link))));
        Assert.Equal(address != null, Dialog.IsOpen);
        if (address == null) return;
        var dialog = host.Stage.Scenes.Persistent.Roots.Last();
        Assert.Contains(dialog.AllBelow<Label>(), label => label.Text == address);
        dialog.AllBelow<Varnolo.Ui.Widgets.SideButton>().Single().Clicked!();
        Assert.Equal(address, host.Stage.Input.Clipboard.Text);
    }

    [Theory]
    [InlineData("", null)]
    [InlineData("varnolo.example/new", "https://varnolo.example/new")]
    [InlineData("http://varnolo.example/new", "http://varnolo.example/new")]
    public void Pages_in_the_build_settings_need_no_https(string setting, string? address)
    {
        var folder = Directory.CreateTempSubdirectory("varnolo").FullName;
        Directory.CreateDirectory(Path.Combine(folder, "ProjectSettings"));
        File.WriteAllText(Path.Combine(folder, "ProjectSettings", "Config.json"), $$"""{"keys":["DownloadPage"],"values":["{{setting}}"]}""");
        // A setting without a scheme gets https, http is kept, and an empty one gives null.
        Assert.Equal(address, BuildSettings.ReadPage(new(folder), "DownloadPage")?.AbsoluteUri);
        Directory.Delete(folder, recursive: true);
    }
}
