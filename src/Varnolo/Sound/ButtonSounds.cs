using Stagix;

namespace Varnolo.Sound;

/// <summary>Plays the sounds of all buttons. Each tap makes only one sound: if the tap is refused, the refusal sound replaces the normal one.</summary>
internal sealed class ButtonSounds : Stagelet
{
    private readonly Noise _pressNoise = new(UiSounds.Press, Noise.SlightVariation), _refuseNoise = new(UiSounds.Refuse, Noise.SlightVariation);
    private bool _isPressed;

    protected override void OnEnable()
    {
        Stage.Input.ButtonClicked += OnClicked;
        Stage.Input.ButtonRefused += OnRefused;
    }

    protected override void OnDisable()
    {
        Stage.Input.ButtonClicked -= OnClicked;
        Stage.Input.ButtonRefused -= OnRefused;
    }

    // Runs after the handlers of the tapped button, so it is known whether one of them has refused the tap.
    protected override void Update()
    {
        if (_isPressed && !NoiseManager.HasRefused) _pressNoise.Play();
        _isPressed = false;
    }

    private void OnClicked(Button button) => _isPressed |= button.Node.Get<HasOwnSound>() == null;

    private void OnRefused(Button button) => _refuseNoise.Play();
}

/// <summary>Marks a button that plays its own sound when tapped.</summary>
internal sealed class HasOwnSound : Stagelet;
