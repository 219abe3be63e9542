using Stagix;

namespace Varnolo.Ui.Toolkit;

/// <summary>Shows and hides its node with an animation. Requests during an animation are ignored.</summary>
public sealed class AnimatedDisplayer : GComponent
{
    private bool _showing, _isAnimating;

    /// <summary>Whether the node is visible or appearing.</summary>
    public bool Showing { get => _showing; init => _showing = value; }

    /// <summary>Whether to switch the node off while it is hidden.</summary>
    public bool DisableOnHide { get; init; } = true;

    /// <summary>Whether to hide the node with the show animation reversed, instead of with <see cref="HideAnimation"/>.</summary>
    public bool Reversible { get; init; } = true;
    public Clip? ShowAnimation { get; init; }
    public Clip? HideAnimation { get; init; }

    private Animatable Player => field ??= Node.Get<Animatable>() ?? Node.Add<Animatable>();

    public Callback Show() => ChangeIfIdle(show: true);

    public Callback Hide() => ChangeIfIdle(show: false);

    protected override void Awake() => SetInstantly(_showing);

    private Callback ChangeIfIdle(bool show)
    {
        if (_isAnimating) return Callback.Instant;
        var wouldAnimationBeVisible = Node.Parent?.IsSwitchedOn() != false;
        if (wouldAnimationBeVisible) return ChangeAnimated(show);
        ChangeInstantly(show);
        return Callback.Instant;
    }

    internal void ChangeInstantly(bool show)
    {
        if (_showing != show) SetInstantly(show);
    }

    private void SetInstantly(bool show)
    {
        if (show) Player.SetLastFrame(ShowAnimation);
        else if (Reversible) Player.SetFirstFrame(ShowAnimation);
        else Player.SetLastFrame(HideAnimation);
        _showing = show;
        SwitchNode();
    }

    /// <summary>Starts an animation, even if another one is playing.</summary>
    internal Callback ChangeAnimated(bool show)
    {
        if (_showing == show) return Callback.Instant;
        _showing = show;
        // A node that disappears stays on until the end of the animation.
        if (show) SwitchNode();

        var result = new Callback();
        var isComplete = false;
        _isAnimating = true;
        var animation = StartAnimation();
        animation.Then(() => isComplete = true);
        // This also runs if the node is switched off during the animation. Otherwise, that would block all others.
        animation.WhenSettled(() =>
        {
            _isAnimating = false;
            SwitchNode();
            // The caller may start the next animation now, so this comes last.
            if (isComplete) result.Call();
        });
        return result;
    }

    private Callback StartAnimation()
    {
        if (_showing) return Player.PlayForward(ShowAnimation);
        return Reversible ? Player.PlayReverse(ShowAnimation) : Player.PlayForward(HideAnimation);
    }

    private void SwitchNode()
    {
        if (DisableOnHide) Node.Active = _showing;
    }
}
