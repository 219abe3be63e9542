using Stagix;
using Varnolo.App;
using Varnolo.App.Startup;
using Varnolo.Boards;

namespace Varnolo.Tests.App;

/// <summary>The whole game in a window that isn't there, from its first picture on.</summary>
public sealed class StartupTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Theory]
    [InlineData(null)]
    [InlineData("VersionCheck=fail")]
    [InlineData("ResourceLoad=late")]
    [InlineData("InventoryInit=fail")]
    [InlineData("FirebaseInit=hang")]
    public void A_step_that_goes_wrong_does_not_keep_the_player_from_the_game(string? trouble)
    {
        using var host = Start(trouble);
        host.RunUntil(() => { Thread.Sleep(1); return host.Stage.Scenes.FindFirst<BoardSkin>() != null; });
        host.Step(2);
        Assert.Null(host.Stage.Scenes.Find(LoadingScene.BuildIndex));
    }

    private HeadlessHost Start(string? trouble)
    {
        GameOptions.Current = new(Trouble: trouble == null ? null : LoaderTrouble.Parse(trouble));
        var host = new HeadlessHost(dataFolder: _folder);
        host.Stage.Scenes.Show("Game", Game.Build());
        return host;
    }
}
