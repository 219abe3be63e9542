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
if (OperatingSystem.IsWindows() && !Directory.Exists(Path.Combine(AppContext.BaseDirectory, "Resources")))
{
    // Players who start the game inside the downloaded .zip get only the program: Windows doesn't unpack anything else.
    MessageBoxW(0, "Please unpack the whole folder first. Then start varnolo.exe from there.", "Varnolo", 0);
    return 1;
}
if (!HasOpenSsl())
    return ShowError(new Announcement(Phrases.StartFailed, Phrases.StartOpenssl, Reason: "The game needs OpenSSL. Please install the package libssl3."));
LoadingScreen.Prepare();

using var files = new GameFiles(options.Data);
switch (files.Reserve())
{
    case Reservation.OtherGameActivated:
        Log.Info("[Program] The game is already running; bringing its window to the front");
        return 0;
    case Reservation.OtherGameSilent:
        return ShowError(new Announcement(CombinedText.Untranslated("VARNOLO"), Phrases.StartTwice, Reason: "The game is already running."));
    case Reservation.FilesLocked:
        files.BeginLog();
        return ShowError(new Announcement(Phrases.StartFailed, Phrases.StartFailedText, Reason: "Another program has locked the saves."));
}
files.BeginLog();
if (files.SaveProblem != null) Log.Warning($"[Program] Nothing will be saved because {options.Data} isn't writable: {files.SaveProblem}");

// The first log message has to open the console. Write it in the background, so that the window doesn't wait for that.
_ = Task.Run(static () => Log.Info($"[Program] Varnolo {typeof(Game).Assembly.GetName().Version} on {RuntimeInformation.OSDescription}"));

WindowHost? runningHost = null;
AppDomain.CurrentDomain.UnhandledException += OnUnhandledException;
TaskScheduler.UnobservedTaskException += static (_, failure) => Log.Exception(failure.Exception, "[Program] A background task failed");

OnlineOptions.Current = new OnlineOptions(options.Cloud, options.AsksTimeServers, options.Server, UsesOwnServer: true);
GameOptions.Current = Testers.Begin(options.Game with { SavesNothing = files.SaveProblem != null }, files.Folder);
OwnCloud.Begin(files.Folder);

try
{
    using var host = new WindowHost("Varnolo", "varnolo", files.Folder, static stage => stage.Scenes.Show("Game", Game.Build())) { Icon = GameIcon.Image };
    runningHost = host;
    using var singleInstance = files.Folder == null ? null : new SingleInstance(files.Folder, host.BringToFront);
    host.Run(options.Seconds);
    if (options.Picture != null) host.SavePicture(options.Picture);
    return Testers.End();
}
catch (Exception exception) when (LogCrash(exception))
{
    return ShowError(Explain(exception));
}

[DllImport("user32.dll", CharSet = CharSet.Unicode)]
static extern int MessageBoxW(nint window, string text, string title, uint kind);

// Without OpenSSL, the runtime would end the program later without any message.
static bool HasOpenSsl() =>
    !OperatingSystem.IsLinux() || Array.Exists(["libssl.so.3", "libssl.so.1.1"], static library => NativeLibrary.TryLoad(library, out _));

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

Announcement Explain(Exception exception) =>
    new(Phrases.StartFailed, Phrases.CrashText, Reason: $"The game cannot go on: {exception.Message}", files.LogPath);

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
