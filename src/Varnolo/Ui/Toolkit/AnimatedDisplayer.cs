using Stagix;

namespace Varnolo.Ui.Toolkit;

/// <summary>
/// Shows and hides its node with an animation. Requests during an animation are ignored. If the node is switched off meanwhile, it still
/// ends up shown or hidden as intended.
/// </summary>
public sealed class AnimatedDisplayer : GComponent
{
    private bool _showing, _transitioning;

    /// <summary>Whether the node is visible or appearing.</summary>
    public bool Showing { get => _showing; init => _showing = value; }

    /// <summary>Whether to switch the node off while it is hidden.</summary>
    public bool DisableOnHide { get; init; } = true;

    /// <summary>Whether to hide the node with the show animation reversed.</summary>
    public bool Reversible { get; init; } = true;
    public Clip? ShowAnimation { get; init; }
    public Clip? HideAnimation { get; init; }

    private Animatable Player => field ??= Node.Get<Animatable>() ?? Node.Add<Animatable>();

    private bool CanAnimate => Node.Parent?.IsSwitchedOn() != false;

    public Callback Show()
    {
        if (_transitioning) return Callback.Instant;
        if (CanAnimate) return ShowAnimated();
        SetShow();
        return Callback.Instant;
    }

    public Callback Hide()
    {
        if (_transitioning) return Callback.Instant;
        if (CanAnimate) return HideAnimated();
        SetHide();
        return Callback.Instant;
    }

    public Callback ShowAnimated()
    {
        if (_showing) return Callback.Instant;
        SetShowing(shown: true);
        return Animate(ShowAnimation, reverse: false);
    }

    public Callback HideAnimated()
    {
        if (!_showing) return Callback.Instant;
        _showing = false;
        return Animate(Reversible ? ShowAnimation : HideAnimation, Reversible);
    }

    /// <summary>Shows the node without an animation.</summary>
    public void SetShow()
    {
        if (!_showing) SetInstantly(shown: true);
    }

    /// <summary>Hides the node without an animation.</summary>
    public void SetHide()
    {
        if (_showing) SetInstantly(shown: false);
    }

    public void SetDisplay(bool active)
    {
        if (active) SetShow();
        else SetHide();
    }

    public Callback Display(bool active) => active ? Show() : Hide();

    public Callback Display(bool active, bool animated)
    {
        if (animated) return Display(active);
        SetDisplay(active);
        return Callback.Instant;
    }

    protected override void Awake() => SetInstantly(_showing);

    private void SetInstantly(bool shown)
    {
        if (shown) Player.SetLastFrame(ShowAnimation);
        else if (Reversible) Player.SetFirstFrame(ShowAnimation);
        else Player.SetLastFrame(HideAnimation);
        SetShowing(shown);
    }

    private void SetShowing(bool shown)
    {
        _showing = shown;
        if (DisableOnHide) Node.Active = shown;
    }

    private Callback Animate(Clip? clip, bool reverse)
    {
        var result = new Callback();
        _transitioning = true;
        var play = reverse ? Player.PlayReverse(clip) : Player.PlayForward(clip);
        play.Then(() =>
        {
            Finish();
            result.Call();
        });
        // If the node is switched off during the animation, the action above never runs.
        play.WhenSettled(Finish);
        return result;
    }

    private void Finish()
    {
        if (!_transitioning) return;
        _transitioning = false;
        SetShowing(_showing);
    }
}
