/*
 * Checks how a ViewController swaps one PageView for another, with fades or at once, and how a
 * newly opened view ignores input for a short time. Each test puts both views on a headless stage
 * before it creates the controller with the first page, then calls Show and lets Run advance stage
 * and controller together. The assertions depend on where the elapsed time falls within the two
 * fades, so a change to a clip's length can move a check into another phase.
 */
using Stagix;
using Varnolo.Ui.Navigation;

namespace Varnolo.Tests.Ui.Navigation;

public sealed class ViewControllerTests
{
    public enum Page { None, First, Second }

    /// <summary>
    /// Fading out takes .5 seconds and fading in .1. At .2 seconds the old view is therefore still
    /// leaving, and by .8 both fades have ended even if they ran one after the other (.6).
    /// </summary>
    private static readonly Clip On = Fade(0, 1, seconds: .1f), Off = Fade(1, 0, seconds: .5f);

    [Theory]
    [InlineData(false, Page.None)]
    [InlineData(true, Page.Second)]
    public void A_new_view_replaces_the_previous_one(bool immediate, Page viewDuringTransition)
    {
        using var host = new HeadlessHost();
        PageView[] views = [new(Page.First), new(Page.Second)];
        host.Stage.Scenes.Show("Test", new Stagenode("Pages") { views.Select(static view => view.Node) });
        var pages = new ViewController<Page>(views, Page.First);
        Run(.2f);

        pages.Show(Page.Second, On, Off, immediate);
        Run(.2f);
        Assert.Equal(viewDuringTransition, pages.CurrentView);
        Assert.True(views[0].Content!.Active);

        Run(.6f);
        Assert.Equal(Page.Second, pages.CurrentView);
        Assert.True(views[1].IsShowing);
        Assert.False(views[0].Content!.Active);
        Assert.True(views[1].Content!.Active);
        Assert.False(pages.IsTransitioning);

        void Run(float seconds) => ViewControllerTests.Run(host, pages, seconds);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_first_view_can_be_replaced_while_it_is_being_painted(bool immediate)
    {
        using var host = new HeadlessHost();
        PageView[] views = [new(Page.First), new(Page.Second)];
        host.Stage.Scenes.Show("Test", new Stagenode("Pages") { views.Select(static view => view.Node) });
        var pages = new ViewController<Page>(views, Page.First);
        // One step without a controller update catches the first view while it is still being
        // painted.
        host.Step();
        Assert.True(views[0].IsBeingPainted);

        pages.Show(Page.Second, On, Off, immediate);
        Run(host, pages, .8f);
        Assert.True(views[1].IsShowing);
        Assert.False(views[0].Content!.Active);
    }

    /// <summary>Input right after a view opens was probably meant for the previous one, such as a second tap on its button.</summary>
    [Fact]
    public void A_view_ignores_input_for_a_moment_after_it_opens()
    {
        using var host = new HeadlessHost();
        var dismissCount = 0;
        PageView[] views = [new(Page.First), new(Page.Second, secondsToSettle: .2f) { OnDismiss = () => dismissCount++ }];
        host.Stage.Scenes.Show("Test", new Stagenode("Pages") { views.Select(static view => view.Node) });
        var pages = new ViewController<Page>(views, Page.First);
        for (var visit = 1; visit <= 2; visit++)
        {
            pages.Show(Page.Second, On, Off, immediate: true);
            for (var i = 0; i < 5; i++)
            {
                // GoBack returns true even while the view ignores it, so only the count shows that
                // nothing was dismissed. The checks fall at about 0, .05, .1, .15 and .2 seconds
                // after Show, and the second visit proves that the wait starts afresh with each
                // opening.
                Assert.True(views[1].GoBack());
                Assert.Equal(visit - 1, dismissCount);
                Assert.False(views[1].Content!.Get<Group>()!.Interactable);
                Run(host, pages, .05f);
            }
            Run(host, pages, .2f);
            Assert.True(views[1].GoBack());
            Assert.Equal(visit, dismissCount);
            Assert.True(views[1].Content!.Get<Group>()!.Interactable);
            pages.Show(Page.First, On, Off, immediate: true);
            Run(host, pages, .6f);
        }
    }

    private static void Run(HeadlessHost host, ViewController<Page> pages, float seconds)
    {
        // The controller gets its update here, after the stage has stepped. The time is rounded up
        // to whole frames.
        for (var time = 0f; time < seconds; time += HeadlessHost.FrameTime)
        {
            host.Step();
            pages.UpdateViewController();
        }
    }

    private static Clip Fade(float from, float to, float seconds) => new(new ClipTrack(ClipProperty.Alpha, Curve.Between(from, to, seconds)));

    private sealed class PageView : View, IView<Page>
    {
        public PageView(Page page, float? secondsToSettle = null)
        {
            SecondsToSettle = secondsToSettle;
            ViewType = page;
            // Content must exist before the node below is built, which takes it as a child. The
            // node itself needs no variable, because the tests reach it through the view's Node.
            Content = new Stagenode("Content");
            _ = new Stagenode($"{page}") { this, new ClipPlayer(), new Group(), Content };
        }

        public Page ViewType { get; }

        // The base class would inject services, which this test doesn't have.
        protected override void Awake() { }
    }
}
