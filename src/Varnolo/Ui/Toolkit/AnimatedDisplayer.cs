using Stagix;

namespace Varnolo.Ui.Toolkit;

/// <summary>
/// Shows and hides its node. <see cref="Show"/> and <see cref="Hide"/> play an animation, but are ignored while another one is playing.
/// <see cref="ShowAnimated"/> and <see cref="HideAnimated"/> replace the other one. <see cref="SetShow"/> and <see cref="SetHide"/> play none.
/// </summary>
public sealed class AnimatedDisplayer : GComponent
{
    private bool _showing, _transitioning;

    /// <summary>Whether the node is visible or appearing.</summary>
    public bool Showing { get => _showing; init => _showing = value; }

    /// <summary>Whether to switch the node off while it is hidden.</summary>
    public bool DisableOnHide { get; init; } = true;

    /// <summary>Whether to hide the node with the show animation reversed, instead of with <see cref="HideAnimation"/>.</summary>
    public bool Reversible { get; init; } = true;
    public Clip? ShowAnimation { get; init; }
    public Clip? HideAnimation { get; init; }

    private Animatable Player => field ??= Node.Get<Animatable>() ?? Node.Add<Animatable>();

    private bool IsParentVisible => Node.Parent?.IsSwitchedOn() != false;

    /// <summary>Shows the node with an animation, if that would be visible. Does nothing while another animation is playing.</summary>
    public Callback Show()
    {
        if (_transitioning) return Callback.Instant;
        if (IsParentVisible) return ShowAnimated();
        SetShow();
        return Callback.Instant;
    }

    /// <summary>Hides the node with an animation, if that would be visible. Does nothing while another animation is playing.</summary>
    public Callback Hide()
    {
        if (_transitioning) return Callback.Instant;
        if (IsParentVisible) return HideAnimated();
        SetHide();
        return Callback.Instant;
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

    /// <summary>Like <see cref="Show"/>, but also replaces another animation.</summary>
    public Callback ShowAnimated()
    {
        if (_showing) return Callback.Instant;
        _showing = true;
        SwitchNode();
        return Animate(ShowAnimation, reverse: false);
    }

    /// <summary>Like <see cref="Hide"/>, but also replaces another animation.</summary>
    public Callback HideAnimated()
    {
        if (!_showing) return Callback.Instant;
        // The node is switched off when the animation has ended.
        _showing = false;
        return Reversible ? Animate(ShowAnimation, reverse: true) : Animate(HideAnimation, reverse: false);
    }

    protected override void Awake() => SetInstantly(_showing);

    private void SetInstantly(bool shown)
    {
        if (shown) Player.SetLastFrame(ShowAnimation);
        else if (Reversible) Player.SetFirstFrame(ShowAnimation);
        else Player.SetLastFrame(HideAnimation);
        _showing = shown;
        SwitchNode();
    }

    private void SwitchNode()
    {
        if (DisableOnHide) Node.Active = _showing;
    }

    private Callback Animate(Clip? clip, bool reverse)
    {
        var result = new Callback();
        var isComplete = false;
        _transitioning = true;
        var playback = reverse ? Player.PlayReverse(clip) : Player.PlayForward(clip);
        playback.Then(() =>
        {
            isComplete = true;
            EndTransition();
            // The caller may start the next animation now, so this comes last.
            result.Call();
        });
        playback.WhenSettled(() =>
        {
            // Without this, switching the node off during the animation would block all others.
            if (!isComplete) EndTransition();
        });
        return result;
    }

    private void EndTransition()
    {
        _transitioning = false;
        SwitchNode();
    }
}
