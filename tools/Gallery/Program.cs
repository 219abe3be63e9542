using System.Globalization;
using Gallery;
using Stagix;
using Varnolo.Languages;

// Without arguments, lists all entries. With a name, shows that entry in a window. Other uses:
// --pictures DIR [NAME...] saves entries as PNG files, without a window.
// --film FILE NAME SECONDS [INTERVAL] saves the frames that follow the entry's picture side by side in one PNG. An interval of 3 takes
//     every third frame. The default is 2.
// --texts [NAME...] lists texts that can't be translated, have too little room, or overlap.
// All of these can be preceded by --language CODE, --window 540x960, or both in this order.
using var log = Log.AddSink(new ErrorSink());
if (args is ["--language", var code, .. var argsAfterLanguage] && Locale.Find(code) is { } locale)
{
    args = argsAfterLanguage;
    Translator.SetLanguage(locale);
}
if (args is ["--window", var size, .. var argsAfterWindow]
    && size.Split('x') is [var widthText, var heightText]
    && int.TryParse(widthText, out var width)
    && int.TryParse(heightText, out var height))
{
    args = argsAfterWindow;
    Entry.WindowOverride = (width, height);
}
var requestedNames = args switch
{
    ["--pictures", _, .. var names] => names,
    ["--texts", .. var names] => names,
    ["--film", _, var name, ..] => [name],
    _ => args,
};
if (requestedNames.FirstOrDefault(static name => Entry.All.All(entry => entry.Name != name)) is { } unknown)
{
    Console.Error.WriteLine($"There is no entry '{unknown}'. Run the gallery without arguments to list all entries");
    return 2;
}

switch (args)
{
    case []:
        foreach (var entry in Entry.All) Console.WriteLine($"{entry.Name,-16} {entry.About}");
        return 0;

    case ["--pictures", var folder, .. var names]:
        Directory.CreateDirectory(folder);
        foreach (var entry in names.Length == 0 ? Entry.All : names.Select(Find))
        {
            var previousLocale = Translator.Locale;
            using var host = entry.Open();
            host.SavePicture(Path.Combine(folder, $"{entry.Name}.png"));
            if (entry.Language != null) Translator.SetLanguage(previousLocale);
        }
        return ErrorSink.Errors == 0 ? 0 : 1;

    case ["--texts", .. var names]:
        var problems = (names.Length == 0 ? Entry.All.Where(static entry => !entry.IsSample) : names.Select(Find)).SelectMany(TextCheck.Find).ToArray();
        foreach (var problem in problems) Console.WriteLine(problem);
        return problems.Length == 0 ? 0 : 1;

    case ["--film", var file, var name, var seconds, .. var interval]:
        var frameInterval = interval is [var frames] ? int.Parse(frames, CultureInfo.InvariantCulture) : 2;
        using (var host = Find(name).Open(scale: .5f))
            Film.Save(host, file, float.Parse(seconds, CultureInfo.InvariantCulture), frameInterval);
        return ErrorSink.Errors == 0 ? 0 : 1;

    default:
        using (var host = new WindowHost($"Gallery: {args[0]}", "varnolo-gallery", null, Find(args[0]).Show)) host.Run();
        return 0;
}

static Entry Find(string name) => Entry.All.First(entry => entry.Name == name);

/// <summary>Prints errors and counts them. An entry that failed silently would leave a gap that looks intended.</summary>
sealed class ErrorSink : ILogSink
{
    public static int Errors { get; private set; }

    public void Write(LogLevel level, string message, Exception? exception)
    {
        if (level == LogLevel.Info) return;
        if (level == LogLevel.Error) Errors++;
        Console.Error.WriteLine(exception == null ? message : $"{message}: {exception}");
    }
}
