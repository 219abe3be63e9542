using System.Diagnostics;
using System.Runtime.InteropServices;
using Stagix;
using Varnolo.App;
using Varnolo.App.Startup;
using Varnolo.Art;
using Varnolo.Desktop;
using Varnolo.Languages;
using Varnolo.Online;

using var console = Log.AddSink(new ConsoleSink());
if (Options.Parse(args) is not { } options) return 2;
if (Testers.Play(options.Game) is { } played) return played;
options = options with { Data = Testers.ChooseData(options.Data) };
// The runtime would end the program without a word as soon as it needs it.
if (OperatingSystem.IsLinux() && !Array.Exists(["libssl.so.3", "libssl.so.1.1"], static library => NativeLibrary.TryLoad(library, out _)))
    return Refuse(new(Phrases.StartFailed, Phrases.StartOpenssl, "The game needs OpenSSL. Please install the package libssl3."));
LoadingScreen.Prepare();

// Who cannot save can play all the same, with what he has.
var reason = DataFolder.Check(options.Data);
var data = reason == null ? options.Data : DataFolder.Borrow(options.Data);
var isShown = false;
using var claim = data == null ? null : Claim(data);
if (isShown) return 0;
if (data != null && claim == null) return Refuse(new(CombinedText.Untranslated("VARNOLO"), Phrases.StartTwice, "The game is open already."));

using var file = data == null ? null : new FileSink(Path.Combine(data, "log.txt"));
using var logging = file == null ? null : Log.AddSink(file);
if (reason != null) Log.Warning($"[Program] Nothing will be saved, for {options.Data} cannot be written: {reason}");
// The first line has to find the console, and the window need not wait for that.
_ = Task.Run(static () => Log.Info($"[Program] Varnolo {typeof(Game).Assembly.GetName().Version} on {RuntimeInformation.OSDescription}"));
WindowHost? running = null;
// What fails on another thread ends the program as soon as this returns. Only the main thread can explain it in the player's language.
AppDomain.CurrentDomain.UnhandledException += (_, failure) =>
{
    if (failure.ExceptionObject is not Exception exception) return;
    Thread.CurrentThread.IsBackground = true;
    if (running?.TakeOver(exception) == true) Thread.Sleep(Timeout.Infinite);
    Report(exception);
    Refuse(Explain(exception), hasWindow: true);
};
TaskScheduler.UnobservedTaskException += static (_, failure) => Log.Exception(failure.Exception, "[Program] Work in the background failed");
OnlineOptions.Current = new(options.Cloud, options.AsksTimeServers, options.Server);
GameOptions.Current = Testers.Begin(options.Game with { SavesNothing = reason != null }, data);
OwnCloud.Begin(data);
try
{
    using var host = new WindowHost("Varnolo", "varnolo", data, static stage => stage.Scenes.Show("Game", Game.Build())) { Icon = GameIcon.Image };
    running = host;
    using var doorbell = data == null ? null : new Doorbell(data, host.ComeForward);
    host.Run(options.Seconds);
    if (options.Picture != null) host.SavePicture(options.Picture);
    return Testers.End();
}
catch (Exception exception) when (Report(exception))
{
    return Refuse(Explain(exception));
}
finally
{
    if (reason != null && data != null)
    {
        claim?.Dispose();
        file?.Dispose();
        DataFolder.GiveBack(data, options.Data);
    }
}

// Who starts the game twice wants to see it. Who closes it and opens it again at once comes while it still saves.
IDisposable? Claim(string folder)
{
    for (var since = Stopwatch.GetTimestamp(); ; Thread.Sleep(100))
    {
        if (DataFolder.Claim(folder) is { } claim) return claim;
        isShown = Doorbell.Ring(folder);
        if (isShown) Log.Info("[Program] The game is open already, and its window comes to the front");
        if (isShown || Stopwatch.GetElapsedTime(since).TotalSeconds > 3) return null;
    }
}

static bool Report(Exception exception)
{
    Log.Crash(exception, "[Program] The game had to end");
    return true;
}

// What was borrowed is gone with the game, and a full disk takes no reports.
Announcement Explain(Exception exception) => new(
    Phrases.StartFailed, Phrases.CrashText, $"The game cannot go on: {exception.Message}", reason == null && file?.IsOpen == true ? file.Path : null);

int Refuse(Announcement message, bool hasWindow = false)
{
    Log.Error($"[Program] {message.Reason}");
    // A program that shall quit by itself must not wait for somebody to read this.
    using var end = options.Seconds is { } seconds
        ? new Timer(static _ => Environment.Exit(1), null, TimeSpan.FromSeconds(seconds), Timeout.InfiniteTimeSpan)
        : null;
    if (hasWindow) message.ShowBox();
    else message.Show(options.Data, options.Game.Language);
    return 1;
}
