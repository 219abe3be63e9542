/*
 * Poses the end of each OffClip and then the end of each OnClip, for all pairs within a set of
 * transitions, and expects full alpha and scale. An entering clip must therefore undo whatever any
 * leaving clip of its set changed.
 */
using System.Numerics;
using Stagix;
using Varnolo.Ui.Navigation;

namespace Varnolo.Tests.Ui.Navigation;

public sealed class ViewTransitionTests
{
    [Fact]
    public void A_view_reappears_completely_after_every_kind_of_transition()
    {
        using var host = new HeadlessHost();
        var group = new Group();
        var player = new ClipPlayer();
        var view = new Stagenode("View") { group, player };
        host.Stage.Scenes.Show("Test", view);
        foreach (var transitions in new[] { ViewTransitions.Default, ViewTransitions.Bars })
            foreach (var leaving in transitions.TransitionDataSets)
                foreach (var entering in transitions.TransitionDataSets)
                {
                    // The node isn't reset between pairs, so leftovers from earlier ones would
                    // show up too.
                    player.Pose(leaving.OffClip, atEnd: true);
                    player.Pose(entering.OnClip, atEnd: true);
                    Assert.Equal(1, group.Alpha);
                    Assert.Equal(Vector2.One, view.Scale);
                }
    }
}
