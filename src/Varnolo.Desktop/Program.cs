using System.Runtime.InteropServices;
using Stagix;
using Varnolo.App;
using Varnolo.App.Startup;
using Varnolo.Art;
using Varnolo.Desktop;
using Varnolo.Online;

using var console = Log.AddSink(new ConsoleSink());
if (Options.Parse(args) is not { } options) return 2;
if (Testers.Play(options.Game) is { } played) return played;
options = options with { Data = Testers.ChooseData(options.Data) };
// The runtime would end the program without a word as soon as it needs it.
if (OperatingSystem.IsLinux() && !Array.Exists(["libssl.so.3", "libssl.so.1.1"], static library => NativeLibrary.TryLoad(library, out _)))
    return Refuse("The game needs OpenSSL. Please install the package libssl3.");
LoadingScreen.Prepare();

// Who cannot save can play all the same, with what he has.
var reason = DataFolder.Check(options.Data);
var data = reason == null ? options.Data : DataFolder.Borrow(options.Data);
using var claim = data == null ? null : Claim(data);
if (data != null && claim == null) return Refuse("The game is open already.");

using var file = data == null ? null : new FileSink(Path.Combine(data, "log.txt"));
using var logging = file == null ? null : Log.AddSink(file);
if (reason != null) Log.Warning($"[Program] Nothing will be saved, for {options.Data} cannot be written: {reason}");
// The first line has to find the console, and the window need not wait for that.
_ = Task.Run(static () => Log.Info($"[Program] Varnolo {typeof(Game).Assembly.GetName().Version} on {RuntimeInformation.OSDescription}"));
// What fails on another thread ends the program as soon as this returns.
AppDomain.CurrentDomain.UnhandledException += (_, failure) => { if (failure.ExceptionObject is Exception exception && Report(exception)) GiveUp(exception); };
TaskScheduler.UnobservedTaskException += static (_, failure) => Log.Exception(failure.Exception, "[Program] Work in the background failed");
OnlineOptions.Current = new(options.Cloud, options.AsksTimeServers, options.Server);
GameOptions.Current = Testers.Begin(options.Game with { SavesNothing = reason != null }, data);
try
{
    using var host = new WindowHost("Varnolo", "varnolo", data, static stage => stage.Scenes.Show("Game", Game.Build())) { Icon = GameIcon.Image };
    host.Run(options.Seconds);
    if (options.Picture != null) host.SavePicture(options.Picture);
    return Testers.End();
}
catch (Exception exception) when (Report(exception))
{
    return GiveUp(exception);
}
finally
{
    if (reason != null && data != null)
    {
        claim?.Dispose();
        file?.Dispose();
        Directory.Delete(data, recursive: true);
    }
}

// Who closes the game and opens it again at once comes while it still saves.
static IDisposable? Claim(string data)
{
    for (var tries = 1; ; tries++)
    {
        if (DataFolder.Claim(data) is { } claim) return claim;
        if (tries == 30) return null;
        Thread.Sleep(100);
    }
}

static bool Report(Exception exception)
{
    Log.Crash(exception, "[Program] The game had to end");
    return true;
}

int GiveUp(Exception exception) => Refuse($"The game cannot go on: {exception.Message}");

int Refuse(string message)
{
    Log.Error($"[Program] {message}");
    // A program that shall quit by itself must not wait for somebody to read this.
    using var end = options.Seconds is { } seconds
        ? new Timer(static _ => Environment.Exit(1), null, TimeSpan.FromSeconds(seconds), Timeout.InfiniteTimeSpan)
        : null;
    WindowHost.ShowMessage("Varnolo", message);
    return 1;
}
