using Stagix;
using Varnolo.App;
using Varnolo.Desktop;

using var console = Log.AddSink(new ConsoleSink());
if (Options.Parse(args) is not { } options) return 2;

if (DataFolder.Check(options.Data) is { } reason)
{
    Log.Error($"[Program] The data folder cannot be written: {reason}");
    WindowHost.ShowMessage("Varnolo", $"Varnolo cannot keep its files in\n{options.Data}\n\n{reason}");
    return 1;
}

using var file = new FileSink(Path.Combine(options.Data, "log.txt"));
using var logging = Log.AddSink(file);
using var host = new WindowHost("Varnolo", options.Data);
host.Stage.Scenes.Show("Match", SingleMatch.Build());
host.Run(options.Seconds);
if (options.Picture != null) host.SavePicture(options.Picture);
return 0;
