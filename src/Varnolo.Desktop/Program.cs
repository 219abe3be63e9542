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
if (Testers.Play(options.Game) is { } replayExitCode) return replayExitCode;
options = options with { Data = Testers.ChooseData(options.Data) };
if (!HasOpenSsl())
    return ShowError(new Announcement(Phrases.StartFailed, Phrases.StartOpenssl, Reason: "The game needs OpenSSL. Please install the package libssl3."));
LoadingScreen.Prepare();

// If the data can't be saved, let the player use a temporary copy of it.
var saveProblem = DataFolder.Check(options.Data);
var data = saveProblem == null ? options.Data : DataFolder.CreateTemporaryCopy(options.Data);
var hasActivatedOther = false;
using var claim = data == null ? null : Claim(data, out hasActivatedOther);
if (hasActivatedOther) return 0;
if (data != null && claim == null)
    return ShowError(new Announcement(CombinedText.Untranslated("VARNOLO"), Phrases.StartTwice, Reason: "The game is already running."));

using var file = data == null ? null : new FileSink(Path.Combine(data, "log.txt"));
using var logging = file == null ? null : Log.AddSink(file);
if (saveProblem != null) Log.Warning($"[Program] Nothing will be saved because {options.Data} isn't writable: {saveProblem}");

// The first log message has to open the console. Write it in the background, so that the window doesn't wait for that.
_ = Task.Run(static () => Log.Info($"[Program] Varnolo {typeof(Game).Assembly.GetName().Version} on {RuntimeInformation.OSDescription}"));

WindowHost? runningHost = null;
AppDomain.CurrentDomain.UnhandledException += OnUnhandledException;
TaskScheduler.UnobservedTaskException += static (_, failure) => Log.Exception(failure.Exception, "[Program] A background task failed");

OnlineOptions.Current = new OnlineOptions(options.Cloud, options.AsksTimeServers, options.Server);
GameOptions.Current = Testers.Begin(options.Game with { SavesNothing = saveProblem != null }, data);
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
catch (Exception exception) when (LogCrash(exception))
{
    return ShowError(Explain(exception));
}
finally
{
    if (saveProblem != null && data != null)
    {
        // Release the files in the temporary copy, so that it can be deleted.
        claim?.Dispose();
        file?.Dispose();
        DataFolder.CloseTemporaryCopy(data, options.Data);
    }
}

// Without OpenSSL, the runtime would end the program later without any message.
static bool HasOpenSsl() =>
    !OperatingSystem.IsLinux() || Array.Exists(["libssl.so.3", "libssl.so.1.1"], static library => NativeLibrary.TryLoad(library, out _));

// Reserves the data folder. If the game is already running, returns null and brings its window to the front. If the player has just closed that game, it may
// still be saving, so wait for it.
static IDisposable? Claim(string folder, out bool hasActivatedOther)
{
    const double maxWaitSeconds = 3;
    const int retryMilliseconds = 100;
    hasActivatedOther = false;
    var startTime = Stopwatch.GetTimestamp();
    while (true)
    {
        if (DataFolder.Claim(folder) is { } claim) return claim;
        hasActivatedOther = SingleInstance.TryActivateOther(folder);
        if (hasActivatedOther)
        {
            Log.Info("[Program] The game is already running; bringing its window to the front");
            return null;
        }
        if (Stopwatch.GetElapsedTime(startTime).TotalSeconds > maxWaitSeconds) return null;
        Thread.Sleep(retryMilliseconds);
    }
}

// An exception on another thread ends the program as soon as this handler returns. Only the main thread can show the
// reason in the player's language.
void OnUnhandledException(object sender, UnhandledExceptionEventArgs failure)
{
    if (failure.ExceptionObject is not Exception exception) return;
    // Once the main thread has taken over, this one sleeps until the program exits. A background thread doesn't prevent that.
    Thread.CurrentThread.IsBackground = true;
    if (runningHost?.TakeOver(exception) == true) Thread.Sleep(Timeout.Infinite);
    LogCrash(exception);
    ShowError(Explain(exception), hasWindow: true);
}

// Always returns true, so that it can be an exception filter, which runs before anything is disposed.
static bool LogCrash(Exception exception)
{
    Log.Crash(exception, "[Program] The game has crashed");
    return true;
}

Announcement Explain(Exception exception)
{
    // Only mention the log file if it will still exist. A temporary data folder is deleted at the end, and a full disk may prevent logging.
    var logFile = saveProblem == null && file?.IsOpen == true ? file.Path : null;
    return new Announcement(Phrases.StartFailed, Phrases.CrashText, Reason: $"The game cannot go on: {exception.Message}", logFile);
}

// Returns the program's exit code.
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
