using Stagix;
using Varnolo.Sound;

namespace Varnolo.Tests.Sound;

public sealed class NoiseTests : IDisposable
{
    private static readonly AudioClip Tick = new("Tick", new(.5f, _ => 0)), Tune = new("Tune", new(10, _ => 0));

    private readonly HeadlessHost _host = new();
    private readonly NoiseSet _effects = new() { Sounds = [Tick] };
    private readonly NoiseSet _music = new() { NoiseSetType = NoiseSetType.SingularStream, Sounds = [Tune] };
    private int _heard;

    public NoiseTests()
    {
        _host.Stage.Scenes.Show("Test", new Stagenode("Sounds") { new NoiseManager(), new Stagenode("Sfx") { _effects }, new Stagenode("Music") { _music } });
        _host.Stage.Sound.Played += _ => _heard++;
    }

    public void Dispose() => _host.Dispose();

    [Fact]
    public void An_effect_sounds_seven_times_at_once_and_again_when_it_is_over()
    {
        var noise = new Noise(Tick) { NoiseSetName = "SFX" };
        for (var i = 0; i < 9; i++) noise.Play();
        Assert.Equal(7, _heard);
        _host.Run(1);
        noise.Play();
        Assert.Equal(8, _heard);
        _effects.ChangeActive(false);
        noise.Play();
        Assert.Equal(8, _heard);
    }

    [Fact]
    public void Music_that_pauses_begins_anew_and_music_without_a_name_is_found_by_number()
    {
        new Noise { AudioClip = Tune, NoiseSetName = "music", AudioClipIndex = 1, Loop = true }.Play();
        Assert.Equal(1, _heard);
        NoiseSet.Stream!.Pause();
        NoiseSet.Stream.Resume();
        Assert.Equal(2, _heard);
    }
}
