/*
 * Taps three buttons on a headless stage, one working, one disabled and one that refuses in its
 * own action, and compares the names of the clips played with one expected sound per button.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;
using Varnolo.Ui.Widgets;

namespace Varnolo.Tests.Sound;

public sealed class ButtonSoundsTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly List<string> _playedSounds = [];

    public ButtonSoundsTests()
    {
        var names = Clips.Effects.ToDictionary(static clip => clip.Sound, static clip => clip.Name);
        _host.Stage.Sound.Played += sound => _playedSounds.Add(names[sound]);
    }

    public void Dispose() => _host.Dispose();

    [Fact]
    public void Each_tap_plays_exactly_one_sound()
    {
        var screen = new Stagenode("Screen", Rect.Around(0, 0, 1080, 1920));
        Button open = new(), off = new() { IsInteractable = false };
        // This button is interactable, yet its action plays Refuse and shows a notice. Expecting a
        // single Refuse shows that the usual Press isn't added to it.
        var locked = new Button(() =>
        {
            new Noise(UiSounds.Refuse).Play();
            Notice.Show(screen, CombinedText.Untranslated("Not yet"));
        });
        Button[] buttons = [open, off, locked];
        for (var i = 0; i < buttons.Length; i++)
            screen.Add(new Stagenode($"Button {i}", Rect.Around(0, 200 * i, 100, 100)) { buttons[i], new Picture(SlabArt.Groove) });
        _host.Stage.Scenes.Show("Test", [NoiseManager.Build(), screen]);
        _host.Step(2);
        foreach (var button in buttons) _host.Tap(button.Node);
        _host.Run(.5f);
        Assert.Equal(["Press", "Refuse", "Refuse"], _playedSounds);
    }
}
