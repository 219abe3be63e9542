using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Match.Session.Games;
using Varnolo.Ui.Toolkit.Buttons;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results;

/// <summary>Asks the friend for another match. The sign on it tells how that stands, and it goes when he has gone.</summary>
/// <param name="previous">The game that was played, if any board knows of one.</param>
internal sealed class RematchButtonDisplay(Func<GameMode?> previous, Action clicked) : Widget, ButtonAnimatable.StatusProvider
{
    private readonly MainButton _rematch = new(Phrases.FriendsRematch);

    public override Vector2 PreferredSize => _rematch.PreferredSize;

    /// <summary>As many matches as the game allows have been played.</summary>
    public bool IsRematchExpired => previous() is { Parameters.LimitRematch.Enabled: true } game && game.GetRemainingRematches() == 0;

    public ButtonAnimatable.Status GetStatus() => IsRematchExpired ? ButtonAnimatable.Status.Disabled : ButtonAnimatable.Status.Normal;

    /// <param name="friendsAnswer">Whether the friend wants to go on; null while he has said nothing.</param>
    public void Show(bool? friendsAnswer)
    {
        Node.Active = true;
        _rematch.IsInteractable = !IsRematchExpired;
        ShowRematchIcon(IsRematchExpired ? IconArt.Lock : null);
        if (friendsAnswer == true) OnRematchRequest();
        else if (friendsAnswer == false) OnRematchRequestDenied();
    }

    public void OnTapRematch()
    {
        if (IsRematchExpired) return;
        SetRematchWaiting();
        clicked();
    }

    public void SetRematchWaiting() => ShowRematchIcon(Signs.Clock);

    public void OnRematchRequest() => ShowRematchIcon(IconArt.Check);

    public void OnRematchRequestDenied() => Node.Active = false;

    /// <summary>There is one at a time, or none.</summary>
    public void ShowRematchIcon(Sprite? icon) => _rematch.Sign = icon;

    protected override void Build()
    {
        _rematch.Clicked = OnTapRematch;
        Node.Add(_rematch.In(Rect.Around(default, Node.Size)));
    }
}
