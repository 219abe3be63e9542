/*
 * Drives a book of three sliding pages through moves on a headless host and checks where it comes
 * to rest. The constructor shows `_root` with `_book` and the three page nodes, and `_first` as
 * the default page. The tests then request moves through the book or a page and let time pass with
 * `_host.Run`, often cutting a move short halfway. `AssertRestsOn` closes most of them by checking
 * the whole resting shape of the tree, since pages leave `_root` while they move. xUnit builds a
 * new instance for each test case, so no state carries over.
 */
using Stagix;
using Varnolo.Ui.Menus.Inventories;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Tests.Ui.Toolkit;

public sealed class PageTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly Book _book;
    private readonly Page _first = CreateSlidingPage(), _second = CreateSlidingPage(), _third = CreateSlidingPage();
    private readonly Stagenode _root;

    public PageTests()
    {
        _book = new() { DefaultPage = _first };
        _root = new Stagenode("Book") { _book, CreateNode("First", _first), CreateNode("Second", _second), CreateNode("Third", _third) }.Fill();
        _host.Stage.Scenes.Show("Test", _root);
        _host.Step();
    }

    public void Dispose() => _host.Dispose();

    [Fact]
    public void During_a_transition_both_pages_are_temporarily_moved_out_of_the_book()
    {
        var events = new List<string>();
        _second.OnPageShown = () => events.Add("shown");
        // The text is built when the callback runs, so it records whether the book had already
        // come to rest by the time the waiting caller is told.
        _first.GoToAndWait(_second).Then(() => events.Add($"arrived, {(_book.InTransition ? "moving" : "at rest")}"));
        // The request alone moves nothing yet; the transition begins once the host runs.
        Assert.False(_book.InTransition);
        _host.Run(.15f);
        Assert.True(_book.InTransition && _first.Node.ActiveInTree && _second.Node.ActiveInTree);
        Assert.NotEqual(_root, _second.Node.Parent);

        _host.Run(.4f);
        Assert.Equal(["shown", "arrived, at rest"], events);
        AssertRestsOn(_second);
    }

    [Fact]
    public void Backward_transitions_play_in_reverse()
    {
        // Pages are ordered as their nodes are under `_root`, so going from the third to the
        // second runs against that order and the slide has to be mirrored.
        _book.GoToPage(_third);
        _host.Run(1);
        _book.GoToPage(_second);
        _host.Run(.15f);
        // The page to the left comes in from the left.
        Assert.True(_second.Node.WorldPosition.X < 0 && _third.Node.WorldPosition.X > 0);
        _host.Run(1);
        AssertRestsOn(_second);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(.15f)]
    public void A_page_that_is_locked_again_while_it_opens_stays_locked(float pauseSeconds)
    {
        var locker = new Locker { Locked = _first, Unlocked = _second };
        _root.Add(locker);
        // Unlocking starts the way to `_second` and locking calls it back. Without a pause the two
        // requests follow each other directly; with .15 s the slide is already under way.
        foreach (var isLocked in new[] { false, true })
        {
            locker.IsLocked = isLocked;
            locker.UpdateDisplay();
            _host.Run(pauseSeconds);
        }
        _host.Run(1);
        AssertRestsOn(_first);
    }

    [Theory]
    [InlineData("book switched off")]
    [InlineData("parent switched off")]
    [InlineData("another page opened")]
    [InlineData("page switched off")]
    [InlineData("page destroyed")]
    [InlineData("window resized")]
    public void A_page_book_still_works_after_an_interrupted_transition(string interruption)
    {
        // Each round interrupts the same book at a later moment and inherits what the round before
        // left behind, so `OpenPage` has to bring `_first` back even if it was switched off.
        foreach (var seconds in new[] { 0, .02f, .15f, .29f })
        {
            _book.OpenPage(_first);
            var arrived = false;
            _first.GoToAndWait(_second).Then(() => arrived = true);
            _host.Run(seconds);
            Interrupt(interruption);
            _host.Run(1);
            // Only the switched-off book needs this. It stays off for the whole second above, so
            // its move can't simply finish late.
            _root.Active = true;
            _host.Step();

            // `_first` is both the page being left and the default page, so this check can't tell
            // which of the two the book falls back to.
            if (interruption is "book switched off" or "parent switched off") AssertRestsOn(_first);
            if (interruption == "another page opened") AssertRestsOn(_third);
            if (interruption == "window resized") AssertRestsOn(_second);
            // The last two page interruptions hit `_first`, which is being left, not the target.
            // The move therefore still arrives, as it does after a resize; otherwise the callback
            // must never run.
            Assert.Equal(interruption is "window resized" or "page switched off" or "page destroyed", arrived);
            Assert.False(_book.InTransition);

            // A leftover of the interrupted move would show up here, in an ordinary move that
            // follows it.
            _book.GoToPage(_third);
            _host.Run(1);
            AssertRestsOn(_third);
            // A destroyed page can't be opened again for another round, so this case is only tried
            // with a pause of 0.
            if (interruption == "page destroyed") return;
        }
    }

    [Fact]
    public void Showing_a_nested_page_opens_every_page_that_contains_it()
    {
        Page inner = CreateSlidingPage(), deep = CreateSlidingPage(), outside = CreateSlidingPage(), inside = CreateSlidingPage();
        var innerBook = new Book { DefaultPage = inner };
        var outerBook = new Book { DefaultPage = outside };
        _host.Stage.Scenes.Show("Nested", new Stagenode("Outer")
        {
            outerBook, CreateNode("Outside", outside),
            new Stagenode("Inside") { inside, new Stagenode("Inner") { innerBook, CreateNode("Shallow", inner), CreateNode("Deep", deep) }.Fill() }.Fill(),
        }.Fill());
        _host.Step();
        // `deep` belongs to the inner book, whose node lies within the page `inside` of the outer
        // book. Showing it must therefore turn the outer book from `outside` to `inside` too.
        deep.Show();
        _host.Run(.2f);
        Assert.True(outerBook.InTransition);
        _host.Run(1);
        Assert.True(deep.IsShowing() && inside.IsShowing() && deep.Node.ActiveInTree);
    }

    [Fact]
    public void Leaving_a_page_waits_for_its_closing_animation()
    {
        var wave = AddClosingAnimation(_first);
        _book.GoToPage(_second);
        _host.Run(.4f);
        // The slide is over, as `_first` is back under `_root`, but the closing animation takes .5
        // s and keeps the book in transition.
        Assert.True(_book.InTransition && _first.Node.Parent == _root);

        // The book doesn't wait for an animation that can no longer end.
        wave.Node.Active = false;
        _host.Run(.4f);
        AssertRestsOn(_second);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_page_can_send_the_book_elsewhere_while_it_is_switched_on(bool hasSeparateTransitions)
    {
        if (hasSeparateTransitions) _first.PostInTransition = Transitions.Slide;
        // `_second` is inactive at this point, so the detour runs only when the book switches the
        // page on, in the middle of the book's own work on that move.
        _second.Node.Add(new Detour(() =>
        {
            _book.OpenPage(_first);
            // Cleared between the two calls, so that the move to `_third` starts under other
            // settings than the move it replaces.
            _first.PostInTransition = null;
            _book.GoToPage(_third);
        }));
        _book.GoToPage(_second);
        _host.Run(1);
        AssertRestsOn(_third);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Opening_a_page_also_ends_a_move_that_a_listener_begins_meanwhile(bool hasClosingAnimation)
    {
        if (hasClosingAnimation) AddClosingAnimation(_second);
        // The listener asks for `_third` as soon as `_second` counts as shown, which may happen
        // while `OpenPage` below is finishing the first move. The explicit `OpenPage` has to win.
        _second.OnPageShown = () => _book.GoToPage(_third);
        _book.GoToPage(_second);
        _host.Run(.15f);
        _book.OpenPage(_second);
        _host.Run(1);
        AssertRestsOn(_second);
    }

    /// <summary>
    /// Registers a .5 s rotation as an animation that the page plays when it is left. The animation
    /// is returned so that a test can switch off its node while the book waits for it.
    /// </summary>
    private static Animatable AddClosingAnimation(Page page)
    {
        var wave = new Animatable(new(new ClipTrack(ClipProperty.Rotation, Curve.Between(0, 90, .5f))));
        page.Node.Add(new Stagenode("Hand") { wave });
        page.Node.Add(new TransitionAnimatable { EndPageTransitions = [new(wave, wave.AnimationClip)] });
        return wave;
    }

    private static Page CreateSlidingPage() => new() { PostTransition = Transitions.Slide };

    private static Stagenode CreateNode(string name, Page page) => new Stagenode(name) { page }.Fill();

    /// <summary>
    /// Applies one of the interruptions named in the theory. Any unknown name ends in the last
    /// branch and resizes the window, so a new case needs its own branch.
    /// </summary>
    private void Interrupt(string interruption)
    {
        if (interruption == "book switched off") _root.Active = false;
        else if (interruption == "parent switched off")
        {
            // `_root` itself stays active and only its new parent is switched off and on, so the
            // book is disabled through the tree and not by its own flag.
            var parent = new Stagenode("Parent").Fill();
            _root.Scene!.Add(parent);
            _root.SetParent(parent);
            parent.Active = false;
            _host.Step();
            parent.Active = true;
        }
        else if (interruption == "another page opened") _third.Set();
        else if (interruption == "page switched off") _first.Node.Active = false;
        else if (interruption == "page destroyed") _first.Node.Destroy();
        else _host.Stage.View.Resize(1600, 900);
    }

    /// <summary>
    /// At rest, `page` is current, its node is the only active child and lies exactly on `_root`.
    /// The children must equal the book's pages in order, which fails if a moved page was not put
    /// back in its place or a helper node was left behind.
    /// </summary>
    private void AssertRestsOn(Page page)
    {
        Assert.Equal(page, _book.CurrentPage);
        Assert.Equal(page.Node, Assert.Single(_root.Children, static child => child.Active));
        Assert.Equal(_book.GetPages().Select(static each => each.Node), _root.Children);
        Assert.Equal(_root.WorldPosition, page.Node.WorldPosition);
    }

    /// <summary>
    /// Runs the action from within `OnEnable`, so that it reenters the book while the book is
    /// activating a page.
    /// </summary>
    private sealed class Detour(Action take) : Stagelet
    {
        protected override void OnEnable() => take();
    }

    /// <summary>
    /// Takes its answer from a property. The test calls `UpdateDisplay` after each change to make
    /// the display ask again.
    /// </summary>
    private sealed class Locker : LockerDisplay
    {
        public bool IsLocked { get; set; } = true;

        protected override bool OnShouldLock() => IsLocked;
    }
}
