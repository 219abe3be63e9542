using Stagix;
using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Widgets;

namespace Varnolo.Tutorial;

/// <summary>
/// Shows a hand that points at buttons in the menus. The hand only appears when the player hasn't touched anything for a few seconds, and
/// only a few times. Any tap hides it.
/// </summary>
public sealed partial class OnboardingDisplay : StageletServiceReceiver, OnboardingManager.HighlightListener
{
    private const float SecondsToWait = 2;

    // Don't darken the rest of the screen, because all buttons can be pressed.
    private readonly GuidingHand _hand = new() { Dims = false };
    private Stagenode? _target;
    private double _idleSince, _lastPressTime;

    [Injected] private partial UIService UIService { get; }

    private OnboardingManager Manager =>
        field ??= Node.GetAbove<OnboardingManager>() ?? throw new InvalidOperationException("[OnboardingDisplay] The node has no OnboardingManager above it");

    public void OnHighlight(Stagenode target, Animatable? highlighter)
    {
        _target = target;
        _idleSince = Stage.Clock.UnscaledTime;
    }

    public void OnUnHighlight(Stagenode target)
    {
        _target = null;
        _hand.Hide();
    }

    protected override void Awake()
    {
        base.Awake();
        Node.Add(_hand.Build());
        Manager.AddHighlightListener(this);
    }

    protected override void OnDestroy() => Manager.RemoveHighlightListener(this);

    protected override void Update()
    {
        if (_target == null) return;
        var now = Stage.Clock.UnscaledTime;
        var pointer = Stage.Input.Pointer;
        var isInUse = pointer.IsDown || pointer.PressTime != _lastPressTime;
        if (isInUse || !IsReachable(_target))
        {
            _idleSince = now;
            _lastPressTime = pointer.PressTime;
            _hand.Hide();
        }
        else if (_hand.Target == null && now - _idleSince >= SecondsToWait && Manager.TryHint()) _hand.PointAt(_target);
    }

    /// <summary>Whether a tap would reach the target: nothing covers it, and no screen is changing.</summary>
    private bool IsReachable(Stagenode target)
    {
        if (UIService.IsMenuTransitioning) return false;
        var hit = Stage.Input.FindTarget(target.ToWorld(target.Rect.Center));
        while (hit != null && hit != target) hit = hit.Parent;
        return hit != null;
    }
}
