/*
 * Fills a star progress bar on a headless stage, restarts the level while the bar's node is
 * inactive, and checks the scale of the stars once the node is active again.
 */
using System.Numerics;
using Stagix;
using Varnolo.Match.Session.Stars;
using Varnolo.Ui.Match.Stars;

namespace Varnolo.Tests.Ui.Match;

public sealed class StarBarTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    [Fact]
    public void Stars_that_were_hidden_in_one_level_have_their_full_size_in_the_next()
    {
        var level = new LevelBasedScoringConfig(10, default, [new(1, 10), new(2, 20), new(3, 30)]);
        var bar = new StarProgressionController { IsShown = static () => true };
        var node = bar.Build();
        _host.Stage.Scenes.Show("Bar", [node]);
        bar.BeginLevel(level);
        bar.FillTo(30);
        bar.CompleteAllAnimations();
        _host.Run(1);
        // BeginLevel now runs on an inactive node, after FillTo(30) has matched the last of the
        // three star values. The stars must come back at scale one all the same.
        node.Active = false;
        bar.BeginLevel(level);
        node.Active = true;
        _host.Run(1);
        var stars = node.SelfAndBelow().Where(static child => child.Name == "Star").ToArray();
        Assert.Equal(3, stars.Length);
        Assert.All(stars, static star => Assert.Equal(Vector2.One, star.Scale));
    }

    public void Dispose() => _host.Dispose();
}
