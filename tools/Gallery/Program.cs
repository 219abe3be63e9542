using System.Globalization;
using Gallery;
using Stagix;
using Varnolo.Languages;

// Without arguments, lists all entries. With a name, shows that entry in a window. Other uses:
// --pictures DIR [NAME...] saves entries as PNG files, without a window.
// --film FILE NAME SECONDS [EVERY] saves what follows the entry's moment in one PNG, with every second frame or so side by side.
// --texts [NAME...] lists texts that aren't phrases or have too little room.
// Before all of these, there can be --language CODE and then --window 540x960.
using var log = Log.AddSink(new ErrorSink());
if (args is ["--language", var code, .. var others] && Locale.Find(code) is { } locale)
{
    args = others;
    Translator.Speak(locale);
}
if (args is ["--window", var size, .. var rest] && size.Split('x') is [var wide, var high] && int.TryParse(wide, out var width) && int.TryParse(high, out var height))
{
    args = rest;
    Entry.AskedWindow = (width, height);
}
var asked = args switch
{
    ["--pictures", _, .. var some] => some,
    ["--texts", .. var some] => some,
    ["--film", _, var one, ..] => [one],
    _ => args,
};
if (asked.FirstOrDefault(static name => Entry.All.All(entry => entry.Name != name)) is { } unknown)
{
    Console.Error.WriteLine($"There is no entry '{unknown}'. Without arguments, all entries are listed");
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
            var spoken = Translator.Locale;
            using var host = entry.Open();
            host.SavePicture(Path.Combine(folder, $"{entry.Name}.png"));
            if (entry.Language != null) Translator.Speak(spoken);
        }
        return ErrorSink.Errors == 0 ? 0 : 1;

    case ["--texts", .. var names]:
        var problems = (names.Length == 0 ? Entry.All.Where(static entry => !entry.IsSample) : names.Select(Find)).SelectMany(TextCheck.Find).ToArray();
        foreach (var problem in problems) Console.WriteLine(problem);
        return problems.Length == 0 ? 0 : 1;

    case ["--film", var file, var name, var seconds, .. var every]:
        using (var host = Find(name).Open(scale: .5f))
            Film.Save(host, file, float.Parse(seconds, CultureInfo.InvariantCulture), every is [var frames] ? int.Parse(frames, CultureInfo.InvariantCulture) : 2);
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
