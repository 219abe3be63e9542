/*
 * Tests two popups that share one backdrop, on a headless host. The constructor builds both with
 * the same backdrop animation and puts them into one scene, initially closed. The tests open, hide
 * and switch off popups at various moments of their movement and compare `IsShowingPopup` with
 * `IsDark`, since the backdrop must be visible exactly as long as some popup needs it.
 */
using Stagix;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Tests.Ui.Toolkit;

public sealed class PopupBookTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly Stagenode _backdrop = Backdrop.Build(), _root;
    private readonly PopupBook _first, _second;

    public PopupBookTests()
    {
        // The popups are built here and not in field initializers because `CreatePopup` is an
        // instance method that reads `_backdrop`.
        _first = CreatePopup();
        _second = CreatePopup();
        _root = new Stagenode("Root") { _backdrop, CreateNode(_first), CreateNode(_second) }.Fill();
        _host.Stage.Scenes.Show("Test", _root);
        _host.Step();
    }

    /// <summary>
    /// Looks at the state in the tree, so it is also false while a parent of the shade is switched
    /// off.
    /// </summary>
    private bool IsDark => _backdrop.Find("Shade")!.ActiveInTree;

    public void Dispose() => _host.Dispose();

    [Fact]
    public void The_shared_backdrop_stays_until_the_last_popup_closes()
    {
        Assert.False(IsDark || _first.IsShowingPopup());
        _first.Popup();
        _host.Run(1);
        _second.Popup();
        _host.Run(1);
        _first.Hide();
        _host.Run(1);
        Assert.True(IsDark && _second.IsShowingPopup() && !_first.IsShowingPopup());

        // The content is 600 high around the centre and ends at 300, so a tap at 900 misses it and
        // reaches the backdrop, which closes the popup.
        _host.Tap(0, 900);
        _host.Run(1);
        Assert.False(IsDark || _second.IsShowingPopup());
    }

    [Fact]
    public void Only_the_last_of_several_rapid_show_and_hide_requests_counts()
    {
        // The pauses reach from no time at all to well into the movement, so that the opposite
        // request meets the popup at different stages.
        foreach (var pause in new[] { 0, .02f, .1f, .2f })
        {
            _first.Popup();
            _host.Run(pause);
            _first.Hide();
            _host.Run(1);
            Assert.False(_first.IsShowingPopup() || IsDark);

            _first.Popup();
            _first.Hide();
            _host.Run(pause);
            _first.Popup();
            _host.Run(1);
            Assert.True(_first.IsShowingPopup() && IsDark);
            _first.Hide();
            _host.Run(1);
        }
    }

    [Fact]
    public void Deactivating_a_popup_also_hides_its_backdrop()
    {
        // The last pause lets the popup come to rest first; the shorter ones switch it off while
        // it is still opening.
        foreach (var pause in new[] { 0, .02f, .1f, 1 })
        {
            _first.Popup();
            _host.Run(pause);
            _first.Node.Active = false;
            _host.Run(1);
            Assert.False(IsDark);
            // Switching the node on again must not bring back the popup that was open before.
            _first.Node.Active = true;
            _host.Run(1);
            Assert.False(_first.IsShowingPopup());
        }

        _first.Popup();
        _host.Run(1);
        Assert.True(_first.IsShowingPopup() && IsDark);
        // Off and on without a frame in between, so the popup has to react to the deactivation
        // itself and can't rely on noticing it in a later frame.
        _root.Active = false;
        _root.Active = true;
        _host.Run(1);
        Assert.False(_first.IsShowingPopup() || IsDark);
    }

    [Fact]
    public void A_scene_can_be_unloaded_while_popups_are_moving()
    {
        using var log = new ErrorLog();
        _second.Popup();
        _host.Run(1);
        // One popup opens while the other closes, so both of them and the shared backdrop are in
        // motion when the scene goes.
        _first.Popup();
        _second.Hide();
        _host.Run(.1f);
        Assert.True(_first.InTransition && _second.InTransition);
        _host.Stage.Scenes.Unload(_root.Scene!);
        _host.Run(1);
        Assert.True(_root.IsDestroyed);
        Assert.Empty(log.Errors.Concat(log.Warnings));
    }

    private PopupBook CreatePopup() => new() { BackCast = _backdrop.Get<Animatable>() };

    private static Stagenode CreateNode(PopupBook book) =>
        new Stagenode("Popup") { book, new Stagenode("Content", Rect.Around(0, 0, 600, 600)) { new Page() } }.Fill();
}
