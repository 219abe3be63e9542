namespace Stagix.Tests;

public class ApplicationTests
{
    [Fact]
    public void Preferences_survive_and_a_broken_file_is_set_aside()
    {
        var folder = Directory.CreateTempSubdirectory("stagix").FullName;
        var path = Path.Combine(folder, "preferences.json");
        var prefs = new Stageprefs(path);
        prefs.Set("volume", .25f);
        prefs.Set("name", "Mira");
        prefs.Save();
        Assert.Equal((.25f, "Mira"), (new Stageprefs(path).GetFloat("volume"), new Stageprefs(path).GetString("name")));

        File.WriteAllText(path, "{ broken");
        prefs = new(path);
        prefs.Set("name", "Noa");
        prefs.Save();
        Assert.Equal("{ broken", File.ReadAllText(path + ".broken1"));
        Assert.Equal("Noa", new Stageprefs(path).GetString("name"));
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void Voices_are_mixed_muted_and_end()
    {
        var mixer = new Mixer(new Clock(() => 0));
        var tone = new Sound(.01f, static _ => .5f);
        Span<float> samples = stackalloc float[300];
        mixer.Join(new(tone, mixer.Effects, 1, false));
        mixer.Mix(samples);
        Assert.InRange(samples[200], .4f, .5f);
        mixer.Effects.IsMuted = true;
        mixer.Mix(samples);
        Assert.Equal(0, samples[100]);
        mixer.Mix(samples);
        Assert.True(mixer.IsSilent);
    }
}
