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
// Check for OpenSSL first. Without it, the runtime would end the program later without any message.
if (OperatingSystem.IsLinux() && !Array.Exists(["libssl.so.3", "libssl.so.1.1"], static library => NativeLibrary.TryLoad(library, out _)))
    return ShowError(new(Phrases.StartFailed, Phrases.StartOpenssl, "The game needs OpenSSL. Please install the package libssl3."));
LoadingScreen.Prepare();

// If the data can't be saved, let the player use a temporary copy of it.
var reason = DataFolder.Check(options.Data);
var data = reason == null ? options.Data : DataFolder.CreateTemporaryCopy(options.Data);
var hasActivatedOther = false;
using var claim = data == null ? null : Claim(data);
if (hasActivatedOther) return 0;
if (data != null && claim == null) return ShowError(new(CombinedText.Untranslated("VARNOLO"), Phrases.StartTwice, "The game is already running."));

using var file = data == null ? null : new FileSink(Path.Combine(data, "log.txt"));
using var logging = file == null ? null : Log.AddSink(file);
if (reason != null) Log.Warning($"[Program] Nothing will be saved because {options.Data} isn't writable: {reason}");
// The first log message has to open the console. Write it in the background, so that the window doesn't wait for that.
_ = Task.Run(static () => Log.Info($"[Program] Varnolo {typeof(Game).Assembly.GetName().Version} on {RuntimeInformation.OSDescription}"));
WindowHost? runningHost = null;
// An exception on another thread ends the program as soon as this handler returns. Only the main thread can show the
// reason in the player's language.
AppDomain.CurrentDomain.UnhandledException += (_, failure) =>
{
    if (failure.ExceptionObject is not Exception exception) return;
    Thread.CurrentThread.IsBackground = true;
    if (runningHost?.TakeOver(exception) == true) Thread.Sleep(Timeout.Infinite);
    Report(exception);
    ShowError(Explain(exception), hasWindow: true);
};
TaskScheduler.UnobservedTaskException += static (_, failure) => Log.Exception(failure.Exception, "[Program] A background task failed");
OnlineOptions.Current = new(options.Cloud, options.AsksTimeServers, options.Server);
GameOptions.Current = Testers.Begin(options.Game with { SavesNothing = reason != null }, data);
OwnCloud.Begin(data);
try
{
    using var host = new WindowHost("Varnolo", "varnolo", data, static stage => stage.Scenes.Show("Game", Game.Build())) { Icon = GameIcon.Image };
    runningHost = host;
    using var singleInstance = data == null ? null : new SingleInstance(data, host.BringToFront);
    host.Run(options.Seconds);
    if (options.Picture != null) host.SavePicture(options.Picture);
    return Testers.End();
}
catch (Exception exception) when (Report(exception))
{
    return ShowError(Explain(exception));
}
finally
{
    if (reason != null && data != null)
    {
        claim?.Dispose();
        file?.Dispose();
        DataFolder.CloseTemporaryCopy(data, options.Data);
    }
}

// If the game is already running, its window comes to the front. If the player has just closed the game, it may
// still be saving, so wait for that.
IDisposable? Claim(string folder)
{
    for (var since = Stopwatch.GetTimestamp(); ; Thread.Sleep(100))
    {
        if (DataFolder.Claim(folder) is { } claim) return claim;
        hasActivatedOther = SingleInstance.TryActivateOther(folder);
        if (hasActivatedOther) Log.Info("[Program] The game is already running; bringing its window to the front");
        if (hasActivatedOther || Stopwatch.GetElapsedTime(since).TotalSeconds > 3) return null;
    }
}

// Logs a crash. Always returns true, so that it can be an exception filter, which runs before anything is disposed.
static bool Report(Exception exception)
{
    Log.Crash(exception, "[Program] The game has crashed");
    return true;
}

// Only mention the log file if it will still exist. A temporary data folder is deleted at the end, and a full disk may prevent logging.
Announcement Explain(Exception exception) => new(
    Phrases.StartFailed, Phrases.CrashText, $"The game cannot go on: {exception.Message}", reason == null && file?.IsOpen == true ? file.Path : null);

int ShowError(Announcement message, bool hasWindow = false)
{
    Log.Error($"[Program] {message.Reason}");
    // With a time limit, the program must quit even if nobody closes this message.
    using var exitTimer = options.Seconds is { } seconds
        ? new Timer(static _ => Environment.Exit(1), null, TimeSpan.FromSeconds(seconds), Timeout.InfiniteTimeSpan)
        : null;
    if (hasWindow) message.ShowBox();
    else message.Show(options.Data, options.Game.Language);
    return 1;
}
