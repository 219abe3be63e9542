using Stagix;
using Varnolo.Sound;

namespace Varnolo.Ui.Toolkit.Buttons;

/// <summary>
/// Plays an animation and a sound when the button on its node is pressed. A node can have several of these components, one for each state that its
/// <see cref="StatusProvider"/> returns.
/// </summary>
public class ButtonAnimatable : GComponent
{
    public enum Status { Normal = 1, Disabled = 2 }

    public interface StatusProvider { Status GetStatus(); }

    /// <summary>A component on the same node that may handle the press itself. It returns true if it did.</summary>
    public interface Handler { bool OnPlayButtonAnimation(ButtonAnimatable buttonAnimatable); }

    private Button? _button;

    /// <summary>The button's state in which this component plays. Ignored if it is the only one on its node.</summary>
    public Status PlaysIn { get; init; } = Status.Normal;
    public StatusProvider? Provider { get; init; }
    public Clip? ButtonAnimation { get; init; }
    public Noise? Sound { get; init; }

    private Animatable Player => field ??= Node.Get<Animatable>() ?? Node.Add<Animatable>();

    public void Init()
    {
        if (_button != null) return;
        _button = Node.Get<Button>() ?? throw new InvalidOperationException($"[ButtonAnimatable] '{Node.Name}' has no button");
        _button.Clicked += PlayButtonAnimation;
    }

    public virtual void PlayButtonAnimation()
    {
        if (!IsStatusPlayable()) return;
        var isHandled = Node.Get<Handler>()?.OnPlayButtonAnimation(this) == true;
        if (!isHandled) PlayAnimation();
    }

    public virtual void PlayAnimation()
    {
        Player.Play(ButtonAnimation);
        Sound?.Play();
    }

    protected override void Awake() => Init();

    protected override void OnDestroy()
    {
        if (_button != null) _button.Clicked -= PlayButtonAnimation;
    }

    private bool IsStatusPlayable()
    {
        var isOnlyOne = Node.GetAll<ButtonAnimatable>().Count() <= 1;
        return isOnlyOne || Provider?.GetStatus() == PlaysIn;
    }
}
