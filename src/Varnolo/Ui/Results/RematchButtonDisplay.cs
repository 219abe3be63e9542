using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Match.Online;
using Varnolo.Match.Session.Games;
using Varnolo.Ui.Toolkit.Buttons;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results;

/// <summary>The button that asks a friend for a rematch. Its icon shows the state of the request. Hidden when the friend has left.</summary>
/// <param name="getPreviousGame">Returns the last game, or null if the board doesn't keep it.</param>
internal sealed class RematchButtonDisplay(Func<GameMode?> getPreviousGame, Action clicked) : Widget, ButtonAnimatable.StatusProvider
{
    private readonly MainButton _rematch = new(Phrases.FriendsRematch);

    public override Vector2 PreferredSize => _rematch.PreferredSize;

    /// <summary>Whether the players have reached the maximum number of rematches.</summary>
    public bool IsRematchExpired => getPreviousGame() is { Parameters.LimitRematch.Enabled: true } game && game.GetRemainingRematches() == 0;

    public ButtonAnimatable.Status GetStatus() => IsRematchExpired ? ButtonAnimatable.Status.Disabled : ButtonAnimatable.Status.Normal;

    public void Show(RematchAnswer friendsAnswer)
    {
        Node.Active = true;
        _rematch.IsInteractable = !IsRematchExpired;
        ShowRematchIcon(IsRematchExpired ? IconArt.Lock : null);
        if (friendsAnswer == RematchAnswer.WantsRematch) OnRematchRequest();
        else if (friendsAnswer == RematchAnswer.HasLeft) OnRematchRequestDenied();
    }

    public void OnTapRematch()
    {
        if (IsRematchExpired) return;
        SetRematchWaiting();
        clicked();
    }

    public void SetRematchWaiting() => ShowRematchIcon(MenuIcons.Clock);

    public void OnRematchRequest() => ShowRematchIcon(IconArt.Check);

    public void OnRematchRequestDenied() => Node.Active = false;

    /// <summary>Replaces the icon on the button, or removes it if null.</summary>
    public void ShowRematchIcon(Sprite? icon) => _rematch.Icon = icon;

    protected override void Build()
    {
        _rematch.Clicked = OnTapRematch;
        Node.Add(_rematch.In(Rect.Around(default, Node.Size)));
    }
}
