/*
 * Builds a gallery screen with the clips of four sound groups and the music on buttons, coloured
 * by group, plus one button that pauses the music. Build gathers colour, name and play action into
 * one array, and BuildButton places a button by its index in that array, so the order of the array
 * is the order on screen.
 */
using System.Text.RegularExpressions;
using Stagix;
using Varnolo.Art;
using Varnolo.Sound;

namespace Gallery;

static partial class SoundEntries
{
    private const int Columns = 5;

    public static readonly Entry[] All = [new("sounds", "every sound of the game on a button", Build)];

    private static IEnumerable<Stagenode> Build()
    {
        var sounds = NoiseManager.Build();
        // Switch off the usual button sound, so that each button plays only its own.
        sounds.Get<ButtonSounds>()!.Enabled = false;

        (ColorScheme ColorScheme, string Name, Action Play)[] buttons =
        [
            .. BoardSounds.All.Select(static clip => (ColorScheme.Player, clip.Name, (Action)new Noise(clip, Noise.SlightVariation).Play)),
            .. MatchSounds.All.Select(static clip => (ColorScheme.Go, clip.Name, (Action)new Noise(clip).Play)),
            .. UiSounds.All.Select(static clip => (ColorScheme.Sun, clip.Name, (Action)new Noise(clip, Noise.SlightVariation).Play)),
            .. ResultSounds.All.Select(static clip => (ColorScheme.Opponent, clip.Name, (Action)new Noise(clip).Play)),
            .. Clips.Music.Select(static clip => (
                ColorScheme.Lilac, clip.Name, (Action)new Noise(clip) { NoiseSetName = NoiseManager.MusicName, Loop = true }.Play)),
            (ColorScheme.Off, "StopMusic", static () => NoiseSet.Stream?.Pause()),
        ];
        yield return new("Sky") { new FillsWindow(), new Picture(BackdropArt.Dusk) };
        yield return sounds;
        yield return new("Buttons")
        {
            buttons.Select(static (button, i) => BuildButton(button.ColorScheme, WordBoundaries().Replace(button.Name, " "), button.Play, i)),
        };
    }

    /// <summary>
    /// The index picks column and row: index 7 gives x = 2 * 204 - 408 = 0 and y = 884 - 1 * 116 =
    /// 768. The offset 408 centres exactly five columns, so it has to change together with Columns.
    /// </summary>
    private static Stagenode BuildButton(ColorScheme colorScheme, string name, Action play, int index) =>
        new(name, Rect.Around(index % Columns * 204 - 408, 884 - index / Columns * 116, 188, 92))
        {
            new Picture(SlabArt.Slab(colorScheme, 40, 8)),
            new Button(play),
            new Stagenode("Name", Rect.Around(0, 0, 160, 80)) { new Label(CombinedText.Untranslated(name), BoardTypography.Counter) { Fit = TextFit.Shrink } },
        };

    /// <summary>
    /// Matches the empty gap between a lower-case and an upper-case letter, so Replace adds a space
    /// without losing a character: StopMusic becomes Stop Music.
    /// </summary>
    [GeneratedRegex("(?<=[a-z])(?=[A-Z])")]
    private static partial Regex WordBoundaries();
}
