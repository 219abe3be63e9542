using Stagix;
using Varnolo.Art;
using Varnolo.Avatars;
using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>A menu for online play with an evening background. It is rebuilt whenever the player opens it.</summary>
public abstract partial class OnlineMenu : PlaceMenu
{
    /// <summary>The upper edge of the titles of pages without a wallet.</summary>
    protected const float TitleTop = 40;

    private readonly Stagenode _page = new Stagenode("Page") { new RtlLayout() }.Fill();

    [Injected] protected partial CharacterManager CharacterManager { get; }
    [Injected] protected partial IAvatarService AvatarService { get; }
    [Injected] private partial ISaveGame SaveGame { get; }

    protected OnlineMenu() => Content = new Stagenode("Online") { BuildEvening(), _page }.Fill();

    protected PlayerProfile Player => CharacterManager.Player;

    /// <summary>Whether the player is waiting for an opponent. This hides the bars, so that they can't leave for another menu.</summary>
    protected virtual bool IsWaiting => false;

    protected virtual TopBarState TopBar => IsWaiting ? TopBarState.None : TopBarState.WalletBar;

    /// <summary>Switches back to the player's own avatar, from which the transition to the next opponent starts.</summary>
    protected void TransitionToPlayerAvatar()
    {
        if (AvatarService.PlayerAvatarSet != null) AvatarService.TransitionToPlayer();
    }

    protected abstract IEnumerable<Stagenode> Build();

    /// <summary>Returns a part of a page without bars. It is larger in wide windows.</summary>
    /// <param name="middle">The height on the canvas that is in the middle of a wide window.</param>
    protected static Stagenode BuildLarge(float middle, params IEnumerable<Stagenode> contents) => BuildLarge(middle, Grid.Width, contents);

    /// <param name="width">The width of the contents in a wide window, before they are enlarged.</param>
    /// <inheritdoc cref="BuildLarge(float, IEnumerable{Stagenode})"/>
    protected static Stagenode BuildLarge(float middle, float width, params IEnumerable<Stagenode> contents) =>
        new Stagenode("Large") { new FillsWideWindow(middle, width), new RtlLayout(), contents }.Fill();

    protected override void EnableView()
    {
        GiveName();
        Refresh();
        // A popup may have been opening when the player started the search.
        if (IsWaiting) UIService.CloseAllPopups();
        base.EnableView();
    }

    protected override void SetBars()
    {
        UIService.SetBottomBar(IsWaiting ? BottomBarState.None : BottomBarState.Navigation);
        UIService.SetTopPanel(TopBar);
    }

    protected void Refresh()
    {
        foreach (var child in _page.Children.ToArray()) child.DestroyNow();
        _page.Add(Build());
        Content!.Get<Curtain>()?.Lower();
    }

    /// <summary>Gives players without a name a random one, so that opponents have something to see.</summary>
    private void GiveName()
    {
        if (!string.IsNullOrEmpty(Player.Username)) return;
        Player.SetUsername($"Player#{Random.Range(1000, 10000)}");
        SaveGame.ScheduleSave();
    }

    /// <summary>Enlarges its node in wide windows as far as the width allows, and puts a height of the canvas in the middle.</summary>
    private sealed class FillsWideWindow(float middle, float width) : WideLayout
    {
        protected override WidePlace FindPlace(Rect wideWindow) =>
            new(From: new(0, Canvas.Height / 2 - middle), To: default, Math.Min(1.5f, (wideWindow.Width - 2 * Grid.Margin) / width));
    }
}
