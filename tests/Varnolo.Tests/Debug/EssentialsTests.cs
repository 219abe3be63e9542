/*
 * Checks small debugging helpers against worked numbers, from sample statistics, flick angles and
 * easing curves to scheduled work and error handling. The plain calculations are called directly.
 * The tests of commands, scheduled work and errors create a HeadlessHost first and move the game
 * on themselves through its Step, Run and Frame calls, so what they expect depends on how many
 * frames or seconds they have asked for. The environment test changes a variable of the whole
 * process and removes it at the end.
 */
using System.Numerics;
using System.Text;
using Newtonsoft.Json;
using SkiaSharp;
using Stagix;
using Varnolo.Debug.Diagnostics;
using Varnolo.Debug.Essentials;
using Varnolo.Debug.Logs;
using Varnolo.Debug.Overlay;
using Varnolo.Debug.Tools;

namespace Varnolo.Tests.Debug;

public class EssentialsTests
{
    private sealed class Settings : JsonStageasset
    {
        /// <summary>
        /// The prefix and the field name together give the variable "game.Retries". Greeting has no
        /// attribute, so its value comes from the file alone.
        /// </summary>
        [EnvironmentOverride("game")] public int Retries = 1;
        public string Greeting = "hello";
    }

    [Fact]
    public void Value_samples_report_their_average_minimum_maximum_and_order()
    {
        var samples = new ValueSamples();
        foreach (var value in new[] { 10f, 20, 30 }) samples.AddValue(value);
        Assert.Equal(20, samples.Average);
        // The smallest sample is 10, yet 0 is expected: the reported range includes zero even if
        // no sample does.
        Assert.Equal(0, samples.Minimum);
        Assert.Equal(30, samples.Maximum);
        // Index 0 is the largest value, so index 2 of 30, 20, 10 is 10. The gaps between
        // neighbouring samples are 10 and 10, which gives the average difference below.
        Assert.Equal(10, samples.GetOrderedValues(2));
        Assert.Equal(10, samples.AverageDifference());
        Assert.Equal("~20.00  0.00 -> 30.00", $"{samples}");
        // With room for two samples, the third pushes out the oldest: 20 and 30 remain, their
        // average is 25, and index 0 is still the largest.
        var limited = new ValueSamples(2);
        foreach (var value in new[] { 10f, 20, 30 }) limited.AddValue(value);
        Assert.Equal(25, limited.Average);
        Assert.Equal(30, limited.GetOrderedValues(0));
        Assert.Equal(20, limited.GetOrderedValues(1));
    }

    [Theory]
    [InlineData(0, 1, 0)]
    [InlineData(1, 0, 90)]
    [InlineData(0, -1, 180)]
    [InlineData(-1, 0, 270)]
    public void A_fast_drag_is_recognised_as_a_flick_in_its_direction(float x, float y, float angle)
    {
        var flick = new Flick(threshold: 50, numSamples: 5);
        flick.Reset(default);
        // The drag starts at the origin and covers one unit per .01 seconds, a speed of 100, which
        // is above the threshold of 50. The check for more than 99 leaves room for rounding.
        // Angles count from positive y towards positive x, so (1, 0) is 90.
        for (var i = 1; i <= 5; i++) flick.MoveTo(new Vector2(x, y) * i, .01f);
        Assert.Equal(angle, flick.GetAngle(), .01f);
        Assert.True(flick.IsFlick && flick.GetSpeed() > 99);
    }

    /// <summary>
    /// Plain numbers are used instead of preset names, so that reordering the enum fails here.
    /// Preset 4 can be followed by hand: 2 × .25² is .125, and 1 − 2 × .25² is .875. The unknown
    /// number 99 yields no function, and the null passes through to the comparison.
    /// </summary>
    [Theory]
    [InlineData(6, .5f, .875f)]
    [InlineData(4, .25f, .125f)]
    [InlineData(4, .75f, .875f)]
    [InlineData(8, .5f, .03125f)]
    [InlineData(11, .5f, .0625f)]
    [InlineData(14, 0f, 0f)]
    [InlineData(15, 1f, 1f)]
    [InlineData(99, 0f, null)]
    public void Each_easing_preset_number_always_selects_the_same_function(int preset, float time, float? value) =>
        Assert.Equal(value, Easing.GetFunction((Easing.Preset)preset)?.Invoke(time));

    /// <summary>
    /// A unit is 1024 of the one below: 1023 stays in bytes, 1536 / 1024 is 1.5, and a negative
    /// count keeps its sign.
    /// </summary>
    [Theory]
    [InlineData(0, "0B")]
    [InlineData(1023, "1023B")]
    [InlineData(1536, "1.5KB")]
    [InlineData(-2048, "-2KB")]
    public void Byte_counts_are_abbreviated(long bytes, string text) => Assert.Equal(text, StagixUtil.BytesToString(bytes));

    [Fact]
    public void A_custom_resolution_keeps_its_aspect_ratio_and_ignores_invalid_sizes()
    {
        var size = new DebugScreenDisplay.CustomSize(1920, 1080);
        Assert.Equal((1280, 720), Sides(size.WithWidth(1280)));
        // Imitates typing 1280 digit by digit. A width of 1 has no whole-number height at 16:9, so
        // the ratio must be carried along and not recomputed from the rounded sides of the step
        // before.
        Assert.Equal((1280, 720), Sides(size.WithWidth(1).WithWidth(12).WithWidth(128).WithWidth(1280)));
        Assert.Equal(size, size.WithWidth(0).WithHeight(-5));
        // Both sides divided by 120 give 9:20, and 1080 / 2400 is .45.
        Assert.Equal("1080x2400 Windowed 9:20 0.450", ScreenShape.Describe(1080, 2400, fillsScreen: false));

        static (int, int) Sides(DebugScreenDisplay.CustomSize size) => (size.Width, size.Height);
    }

    [Fact]
    public void A_command_shows_its_output_or_its_failure()
    {
        using var host = new HeadlessHost();
        var screen = new DebugScreenCmd();
        host.Stage.Scenes.Persistent.Add(new Stagenode("Overlay") { new GuiHost(), new DebugScreenManager(), screen });
        screen.Run("dotnet", "--version");
        // The output arrives from another process, so it is polled for at most 20 seconds. After a
        // timeout Output is still empty and the next assertion fails. The expected text also
        // requires version 10 of the .NET SDK on the machine.
        for (var end = Environment.TickCount64 + 20_000; screen.Output == "" && Environment.TickCount64 < end;) Thread.Sleep(10);
        Assert.StartsWith("[1] - 10.", screen.Output);
        screen.Run("no such program", "");
        Assert.StartsWith("[1] - ", screen.Output);
    }

    [Fact]
    public void Scheduled_work_runs_until_it_is_finished_or_aborted()
    {
        using var host = new HeadlessHost();
        var frameCount = 0;
        var delayedCount = 0;
        var lerpValues = new List<float>();
        var eventCount = 0;
        var source = new SimpleEvent();
        var eachFrame = Run.EachFrame(() => frameCount++);
        var delayed = Run.After(.5f, () => delayedCount++);
        var lerp = Run.Lerp(.1f, lerpValues.Add);
        var eventListener = Run.OnDelegate(source, () => eventCount++);
        // Five frames pass before the frame callback and the listener are aborted. The second that
        // follows is long enough for both the .5 second delay and the .1 second lerp to end by
        // themselves.
        host.Step(5);
        source.Run();
        eventListener.Abort();
        eachFrame.Abort();
        host.Run(1);
        // Raised again after the abort, the event must no longer be counted, so eventCount stays
        // at 1.
        source.Run();
        Assert.Equal(1, delayedCount);
        Assert.Equal(1, eventCount);
        // Five steps were made before the abort; one extra call is tolerated.
        Assert.InRange(frameCount, 5, 6);
        Assert.Equal(1, lerpValues[^1]);
        Assert.True(eachFrame.IsDone && delayed.IsDone && lerp.IsDone && eventListener.IsDone);
    }

    [Fact]
    public void Environment_variables_override_the_values_of_an_asset_file()
    {
        Environment.SetEnvironmentVariable("game.Retries", "5");
        var text = JsonConvert.SerializeObject(new { Greeting = "good day", Retries = 2 });
        // The file is read with and without a UTF-8 byte order mark, which a JSON parser may
        // reject if it is left in the text. The file says 2 retries, so a result of 5 can only
        // come from the variable.
        foreach (var byteOrderMark in new byte[][] { [], [0xEF, 0xBB, 0xBF] })
        {
            var settings = new Settings();
            settings.Read([.. byteOrderMark, .. Encoding.UTF8.GetBytes(text)]);
            Assert.Equal("good day", settings.Greeting);
            Assert.Equal(5, settings.Retries);
        }
        Environment.SetEnvironmentVariable("game.Retries", null);
    }

    [Fact]
    public void The_first_error_pauses_the_game_and_a_slow_frame_makes_the_screen_flash()
    {
        using var host = new HeadlessHost();
        var fail = new HardFail();
        var flash = new SlowFrameFlash();
        host.Stage.Scenes.Persistent.Add(new Stagenode("Overlay") { new Logger(), new GuiHost(), fail, flash });
        host.Step();
        Log.Warning("odd");
        // A warning alone must neither stop the clock nor cause a flash, even after two more
        // frames.
        host.Step(2);
        Assert.Equal(1, host.Stage.Clock.Scale);
        Assert.Equal(0, flash.Strength);
        // A single frame of .03 seconds counts as slow and sets the flash to full strength.
        host.Stage.Frame(.03f);
        Assert.Equal(1, flash.Strength);
        // The flash covers the left half of the window, which is 540 pixels wide.
        using (var picture = SKBitmap.FromImage(host.Picture()))
        {
            Assert.True(IsRed(picture, 10));
            // Half of 540 is 270, so 260 lies just inside the flash and 280 just outside.
            Assert.True(IsRed(picture, 260));
            Assert.False(IsRed(picture, 280));
        }
        Log.Error("broken");
        host.Step(2);
        Assert.Equal(0, host.Stage.Clock.Scale);
        // Disabling the component must let the game continue, because the error has set the
        // clock's scale to 0.
        fail.Enabled = false;
        Assert.Equal(1, host.Stage.Clock.Scale);

        static bool IsRed(SKBitmap picture, int x) => picture.GetPixel(x, 480).Red > 100;
    }
}
