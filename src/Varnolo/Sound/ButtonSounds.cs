using Stagix;

namespace Varnolo.Sound;

/// <summary>Plays the sounds of all buttons. A tap has only one sound: a refusal replaces the press.</summary>
internal sealed class ButtonSounds : Stagelet
{
    private readonly Noise _press = new(UiSounds.Press, Noise.Slight), _refuse = new(UiSounds.Refuse, Noise.Slight);
    private bool _isPressed;

    protected override void OnEnable()
    {
        Stage.Input.ButtonClicked += Press;
        Stage.Input.ButtonRefused += Refuse;
    }

    protected override void OnDisable()
    {
        Stage.Input.ButtonClicked -= Press;
        Stage.Input.ButtonRefused -= Refuse;
    }

    // The handlers of the tapped button have run by now.
    protected override void Update()
    {
        if (_isPressed && !NoiseManager.HasRefused) _press.Play();
        _isPressed = false;
    }

    private void Press(Button button) => _isPressed |= button.Node.Get<HasOwnSound>() == null;

    private void Refuse(Button button) => _refuse.Play();
}

/// <summary>Marks a button that has its own sound for taps.</summary>
internal sealed class HasOwnSound : Stagelet;
