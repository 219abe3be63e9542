using Stagix;
using Varnolo.Sound;

namespace Varnolo.Ui.Toolkit.Buttons;

/// <summary>Plays an animation and a sound when the button on its node is pressed. A node can have a separate one for each state of the button.</summary>
public class ButtonAnimatable : GComponent
{
    public enum Status { Normal = 1, Disabled = 2 }

    public interface StatusProvider { Status GetStatus(); }

    /// <summary>A component on the same node that can replace the animation with its own.</summary>
    public interface Handler
    {
        /// <summary>Called when the button is pressed. Returns true to replace the animation.</summary>
        bool OnPlayButtonAnimation(ButtonAnimatable buttonAnimatable);
    }

    private Button? _button;

    /// <summary>The state of the button in which this component plays. If it is the only one on its node, it plays in every state.</summary>
    public Status PlaysIn { get; init; } = Status.Normal;

    /// <summary>Knows the state of the button.</summary>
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

    /// <summary>Called when the button is pressed.</summary>
    public virtual void PlayButtonAnimation()
    {
        if (!IsStatusPlayable()) return;
        var isReplaced = Node.Get<Handler>()?.OnPlayButtonAnimation(this) == true;
        if (!isReplaced) PlayAnimation();
    }

    /// <summary>Plays the animation and the sound, whatever the state.</summary>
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
