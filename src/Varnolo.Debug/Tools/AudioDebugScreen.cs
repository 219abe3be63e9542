/*
 * Lists the game's audio clips with a volume slider and a test button for each, under a slider for
 * the master volume. OnEnable fetches the clips once, and DrawGUI then redraws the rows from that
 * array in each frame. A slider changes the volume of later tests only, while the master slider
 * writes straight to the stage's sound.
 */
using ImGuiNET;
using Stagix;
using Varnolo.Debug.Overlay;
using Varnolo.Sound;

namespace Varnolo.Debug.Tools;

/// <summary>Plays each of the game's sounds individually.</summary>
internal sealed class AudioDebugScreen : DebugScreen
{
    /// <summary>
    /// Holds only clips whose slider was moved. DrawGUI takes 1 for the others.
    /// </summary>
    private readonly Dictionary<AudioClip, float> _volumes = [];
    private AudioClip[] _clips = [];

    public override string GetName() => "Audio";

    public override void DrawGUI(int width, int height)
    {
        Gui.Bold("Master Volume");
        var master = Stage.Sound.Volume;
        if (Slide("master", ref master, 256)) Stage.Sound.Volume = master;
        Gui.Space(10);
        Gui.Bold("Audio Sources");
        for (var i = 0; i < _clips.Length; i++)
        {
            var clip = _clips[i];
            var volume = _volumes.GetValueOrDefault(_clips[i], 1);
            ImGui.AlignTextToFramePadding();
            Gui.Label($"{i + 1}/{_clips.Length}");
            ImGui.SameLine(64);
            Gui.Label(clip.Name);
            ImGui.SameLine(230);
            if (Slide(clip.Name, ref volume, 196)) _volumes[clip] = volume;
            Gui.Beside();
            if (!Gui.Button("Test", id: $"test {i}")) continue;
            Log.Info($"{clip.Name} is being played");
            Stage.Sound.Play(clip.Sound, volume);
        }
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        _clips = [.. NoiseManager.GetAudioClips()];
    }

    /// <summary>
    /// Returns true in a frame in which the user changed the value. The slider's own number is
    /// hidden by the empty format, because the label shows it as a percentage: 0.5 becomes 50%.
    /// </summary>
    private static bool Slide(string id, ref float volume, float width)
    {
        Gui.Label($"{(int)(volume * 100)}%");
        Gui.Beside();
        ImGui.SetNextItemWidth(width);
        return ImGui.SliderFloat($"##{id}", ref volume, 0, 1, "");
    }
}
