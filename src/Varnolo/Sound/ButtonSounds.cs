using Stagix;

namespace Varnolo.Sound;

/// <summary>Gives all buttons their sound.</summary>
internal sealed class ButtonSounds : Stagelet
{
    private readonly Noise _press = new(UiSounds.Press, .06f);

    protected override void OnEnable() => Stage.Input.ButtonClicked += Play;

    protected override void OnDisable() => Stage.Input.ButtonClicked -= Play;

    private void Play(Button button)
    {
        if (button.Node.Get<SoundsByItself>() == null) _press.Play();
    }
}

/// <summary>Stands beside a button whose tap is heard in a way of its own.</summary>
internal sealed class SoundsByItself : Stagelet;
