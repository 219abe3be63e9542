using Stagix;
using Varnolo.Avatars;
using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;

namespace Varnolo.Ui.Online;

/// <summary>A menu of online play in the evening light, built anew whenever the player comes.</summary>
public abstract partial class OnlineMenu : PlaceMenu
{
    private readonly Stagenode _page = new Stagenode("Page") { new ReadingLine() }.Fill();

    [Injected] protected partial CharacterManager CharacterManager { get; }
    [Injected] protected partial IAvatarService AvatarService { get; }
    [Injected] private partial ISaveGame SaveGame { get; }

    protected OnlineMenu() => Content = new Stagenode("Online") { BuildEvening(), _page }.Fill();

    protected PlayerProfile Player => CharacterManager.Player;

    /// <summary>While the player waits for somebody, no bar leads away: he would not see who comes.</summary>
    protected virtual bool IsWaiting => false;

    protected virtual TopBarState TopBar => IsWaiting ? TopBarState.None : TopBarState.WalletBar;

    /// <summary>Whoever plays next begins from the player's own face.</summary>
    protected void TransitionToPlayerAvatar()
    {
        if (AvatarService.PlayerAvatarSet != null) AvatarService.TransitionToPlayer();
    }

    protected abstract IEnumerable<Stagenode> Build();

    protected override void EnableView()
    {
        GiveName();
        Refresh();
        // Such as one that was still on its way when he tapped.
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
        foreach (var part in Build()) _page.Add(part);
        Content!.Get<Curtain>()?.Lower();
    }

    /// <summary>Others must call the player something.</summary>
    private void GiveName()
    {
        if (!string.IsNullOrEmpty(Player.Username)) return;
        Player.SetUsername($"Player#{System.Random.Shared.Next(1000, 10000)}");
        SaveGame.ScheduleSave();
    }
}
