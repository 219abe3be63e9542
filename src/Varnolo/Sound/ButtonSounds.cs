using Stagix;

namespace Varnolo.Sound;

/// <summary>Plays the sounds of all buttons. A tap has only one sound: a refusal replaces the press.</summary>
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

    // By now, the tapped button's handlers have run, so one of them may have refused the tap.
    protected override void Update()
    {
        if (_isPressed && !NoiseManager.HasRefused) _pressNoise.Play();
        _isPressed = false;
    }

    private void OnClicked(Button button) => _isPressed |= button.Node.Get<HasOwnSound>() == null;

    private void OnRefused(Button button) => _refuseNoise.Play();
}

/// <summary>Marks a button that has its own sound for taps.</summary>
internal sealed class HasOwnSound : Stagelet;
