using System.Runtime.InteropServices;
using Stagix;
using Varnolo.App;
using Varnolo.Desktop;
using Varnolo.Online;

using var console = Log.AddSink(new ConsoleSink());
if (Options.Parse(args) is not { } options) return 2;

if (DataFolder.Check(options.Data) is { } reason) return Refuse($"The game cannot keep its files in {options.Data}: {reason}");
using var claim = DataFolder.Claim(options.Data);
if (claim == null) return Refuse("The game is open already.");

using var file = new FileSink(Path.Combine(options.Data, "log.txt"));
using var logging = Log.AddSink(file);
Log.Info($"[Program] Varnolo {typeof(Game).Assembly.GetName().Version} on {RuntimeInformation.OSDescription}");
AppDomain.CurrentDomain.UnhandledException += static (_, failure) => Log.Error($"[Program] The game was torn down: {failure.ExceptionObject}");
TaskScheduler.UnobservedTaskException += static (_, failure) => Log.Exception(failure.Exception, "[Program] Work in the background failed");
OnlineOptions.Current = new(options.Cloud, options.AsksTimeServers);
GameOptions.Current = options.Game;
try
{
    using var host = new WindowHost("Varnolo", options.Data);
    host.Stage.Scenes.Show("Game", Game.Build());
    host.Run(options.Seconds);
    if (options.Picture != null) host.SavePicture(options.Picture);
    return 0;
}
catch (Exception exception)
{
    Log.Exception(exception, "[Program] The game had to end");
    return Refuse($"The game cannot go on: {exception.Message}");
}

int Refuse(string message)
{
    Log.Error($"[Program] {message}");
    // A program that shall quit by itself must not wait for somebody to read this.
    using var end = options.Seconds is { } seconds ? new Timer(static _ => Environment.Exit(1), null, TimeSpan.FromSeconds(seconds), Timeout.InfiniteTimeSpan) : null;
    WindowHost.ShowMessage("Varnolo", message);
    return 1;
}
