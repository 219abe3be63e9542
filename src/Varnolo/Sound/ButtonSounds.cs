using Stagix;

namespace Varnolo.Sound;

/// <summary>Gives all buttons their sound. A tap has one answer: what says no is heard in place of the press.</summary>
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

    // By now whoever was tapped has answered.
    protected override void Update()
    {
        if (_isPressed && !NoiseManager.HasRefused) _press.Play();
        _isPressed = false;
    }

    private void Press(Button button) => _isPressed |= button.Node.Get<SoundsByItself>() == null;

    private void Refuse(Button button) => _refuse.Play();
}

/// <summary>Stands beside a button whose tap is heard in a way of its own.</summary>
internal sealed class SoundsByItself : Stagelet;
