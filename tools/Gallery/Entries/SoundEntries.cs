using Stagix;
using Varnolo.Art;
using Varnolo.Sound;
using Type = Varnolo.Art.Type;

namespace Gallery;

static class SoundEntries
{
    private const int Columns = 3;

    public static readonly Entry[] All = [new("sounds", "every sound of the game on a button", Build)];

    private static IEnumerable<Stagenode> Build()
    {
        AudioClip[] clips = [.. Clips.Effects, .. Clips.Music];
        yield return new("Sky") { new FillsWindow(), new Picture(BackdropArt.Dusk) };
        yield return NoiseManager.Build();
        yield return new("Buttons") { clips.Select((clip, i) => BuildButton(clip, i, Clips.Music.Contains(clip))) };
    }

    private static Stagenode BuildButton(AudioClip clip, int index, bool isMusic)
    {
        var noise = new Noise(clip) { NoiseSetName = isMusic ? NoiseManager.MusicName : NoiseManager.EffectsName, Loop = isMusic };
        return new(clip.Name, Rect.Around(index % Columns * 340 - 340, 850 - index / Columns * 170, 310, 120))
        {
            new Picture(isMusic ? PanelArt.Lilac : PanelArt.Player),
            new Label(clip.Name, Type.Counter) { Fit = TextFit.Shrink },
            new Button(noise.Play),
        };
    }
}
