/*
 * Checks how noise sets limit, mute, pause and blend sounds. The Played event counts how many
 * sounds start, while the samples of the two tunes grow with time, so that a mixed sample reveals
 * the playback position. Running the host and mixing both move playback on, so each measurement
 * adds a tenth of a second.
 */
using Stagix;
using Varnolo.Sound;

namespace Varnolo.Tests.Sound;

public sealed class NoiseTests : IDisposable
{
    private static readonly AudioClip Tick = new("Tick", new(.5f, _ => 0)), Tune = new("Tune", new(10, time => time / 16));
    /// <summary>
    /// Mirrors Tune, so the sign of a sample tells which version is playing.
    /// </summary>
    private static readonly AudioClip OtherTune = new("Other", new(10, time => -time / 16));
    private static readonly AudioClip Fanfare = new("Fanfare", new(.01f, _ => 0)) { MusicReturnSeconds = 1 };

    private readonly HeadlessHost _host = new();
    private readonly NoiseSet _effects = new() { Sounds = [Tick, Fanfare] };
    private readonly NoiseSet _music = new() { NoiseSetType = NoiseSetType.SingularStream, Sounds = [Tune, OtherTune] };
    private int _playCount;

    public NoiseTests()
    {
        _host.Stage.Scenes.Show("Test", new Stagenode("Sounds") { new NoiseManager(), new Stagenode("Sfx") { _effects }, new Stagenode("Music") { _music } });
        _host.Stage.Sound.Played += _ => _playCount++;
    }

    public void Dispose() => _host.Dispose();

    [Fact]
    public void An_effect_plays_at_most_seven_times_at_once()
    {
        var noise = new Noise(Tick) { NoiseSetName = "SFX" };
        for (var i = 0; i < 9; i++) noise.Play();
        Assert.Equal(7, _playCount);
        // One second outlasts the half second of Tick and frees its places.
        _host.Run(1);
        noise.Play();
        Assert.Equal(8, _playCount);
        _effects.ChangeActive(false);
        noise.Play();
        Assert.Equal(8, _playCount);
    }

    [Fact]
    public void Music_starts_over_after_a_pause_but_continues_where_it_left_off_after_muting()
    {
        new Noise { AudioClip = Tune, NoiseSetName = "music", AudioClipIndex = 1 }.Play();
        _host.Run(6);
        _music.Pause();
        _music.Resume();
        // The second count comes from Resume, which starts the tune anew.
        Assert.Equal(2, _playCount);

        _host.Run(6);
        _music.ChangeActive(false);
        Assert.Equal(0, PlayTenthOfSecond());
        _host.Run(20);
        _music.ChangeActive(true);
        // After about 6.1 seconds of play a sample is near .68, so the 20 muted seconds haven't
        // moved the position.
        Assert.Equal(.68f, PlayTenthOfSecond(), .05f);
    }

    [Fact]
    public void Music_switches_versions_seamlessly_and_is_quieter_during_a_fanfare()
    {
        new Noise(Tune) { NoiseSetName = "music", Loop = true }.Play();
        _host.Run(3);
        new Noise(OtherTune) { NoiseSetName = "music", Loop = true }.Play();
        Assert.Equal(.34f, PlayTenthOfSecond(), .04f);
        _host.Run(2.9f);
        // 3 + .1 + 2.9 + .1 = 6.1 seconds, the position that Tune would have reached, now with a
        // negative sign.
        Assert.Equal(-.68f, PlayTenthOfSecond(), .05f);

        new Noise(Fanfare).Play();
        _host.Run(.9f);
        // One second after the fanfare began, the music is still lowered. At full volume, 7.1
        // seconds would give about -.8.
        Assert.Equal(-.4f * .7f, PlayTenthOfSecond(), .04f);
        _host.Run(2.4f);
        Assert.InRange(PlayTenthOfSecond(), -1, -.8f);
    }

    /// <summary>Returns the last sample of the next tenth of a second. The samples of a tune encode its playback position.</summary>
    private float PlayTenthOfSecond()
    {
        var samples = new float[Stagix.Sound.SampleRate / 10];
        _host.Stage.Sound.Mix(samples);
        return samples[^1];
    }
}
