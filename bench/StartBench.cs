using System.Diagnostics;
using System.Globalization;
using System.Text.RegularExpressions;

namespace Bench;

/// <summary>
/// Starts one or more builds of the game in turn, each time with a fresh copy of the same data
/// folder, and measures how long players wait. It needs a display, for example from <c>xvfb-run</c>.
/// </summary>
static partial class StartBench
{
    private const int Starts = 10;

    private static readonly TimeSpan StartTimeout = TimeSpan.FromSeconds(30), IdleTime = TimeSpan.FromSeconds(3);

    private sealed record Start(double FirstPicture, double FirstMove, double Megabytes);

    /// <param name="arguments">The programs, optionally followed by <c>--data</c> and the data folder to start them with.</param>
    public static void Run(string[] arguments)
    {
        var (programs, folder) = arguments is [.. var named, "--data", var given] ? (named, given) : (arguments, null);
        var starts = programs.ToDictionary(static program => program, static _ => new List<Start>());
        for (var i = 0; i < Starts; i++)
            foreach (var program in programs) starts[program].Add(Measure(program, folder));
        Console.WriteLine("median (best): first picture and first possible move in ms, idle memory in MB");
        foreach (var (program, measured) in starts)
            Console.WriteLine(
                $"{Describe(measured, static start => start.FirstPicture)}  {Describe(measured, static start => start.FirstMove)}  "
                + $"{Describe(measured, static start => start.Megabytes)}  {program}");
    }

    private static string Describe(List<Start> starts, Func<Start, double> getValue)
    {
        var ordered = starts.Select(getValue).Order().ToArray();
        return $"{ordered[ordered.Length / 2],6:F0} ({ordered[0]:F0})";
    }

    private static Start Measure(string program, string? dataFolder)
    {
        var folder = Directory.CreateTempSubdirectory("starts").FullName;
        foreach (var file in dataFolder == null ? [] : Directory.EnumerateFiles(dataFolder)) File.Copy(file, Path.Combine(folder, Path.GetFileName(file)));
        File.Delete(Path.Combine(folder, "log.txt"));
        string[] command = program.EndsWith(".dll", StringComparison.Ordinal) ? ["dotnet", program] : [program];
        using var game = Process.Start(new ProcessStartInfo(command[0], [.. command[1..], "--data", folder, "--time-servers", "off"])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        })!;
        game.OutputDataReceived += static (_, _) => { };
        game.BeginOutputReadLine();
        game.BeginErrorReadLine();

        var log = "";
        var since = Stopwatch.GetTimestamp();
        while (!MoveLine.IsMatch(log) && !MapLine.IsMatch(log) && Stopwatch.GetElapsedTime(since) < StartTimeout)
        {
            Thread.Sleep(50);
            if (File.Exists(Path.Combine(folder, "log.txt"))) log = ReadShared(Path.Combine(folder, "log.txt"));
        }
        Thread.Sleep(IdleTime);
        game.Refresh();
        var megabytes = game.WorkingSet64 / 1e6;
        var startTime = game.StartTime.ToUniversalTime();
        game.Kill();
        game.WaitForExit();
        Directory.Delete(folder, recursive: true);

        return new(ReadFirstPicture(log), ReadFirstMove(log, startTime), megabytes);
    }

    /// <summary>Returns the milliseconds until the first picture, or NaN if the game hasn't shown one.</summary>
    private static double ReadFirstPicture(string log)
    {
        var line = PictureLine.Match(log);
        return line.Success ? double.Parse(line.Groups[1].ValueSpan, CultureInfo.InvariantCulture) : double.NaN;
    }

    /// <summary>Returns the milliseconds until the player could make a move or use the map, or NaN if it took too long.</summary>
    private static double ReadFirstMove(string log, DateTime startTime)
    {
        var line = MoveLine.Match(log);
        if (!line.Success) line = MapLine.Match(log);
        if (!line.Success) return double.NaN;
        const DateTimeStyles utc = DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal;
        return (DateTime.Parse(line.Groups[1].ValueSpan, CultureInfo.InvariantCulture, utc) - startTime).TotalMilliseconds;
    }

    private static string ReadShared(string path)
    {
        using var reader = new StreamReader(new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete));
        return reader.ReadToEnd();
    }

    [GeneratedRegex(@"First frame shown (\d+) ms")]
    private static partial Regex PictureLine { get; }

    [GeneratedRegex(@"^(\S+) .*Processing Move StartTurn", RegexOptions.Multiline)]
    private static partial Regex MoveLine { get; }

    [GeneratedRegex(@"^(\S+) .*Showing \(SagaMenu\)", RegexOptions.Multiline)]
    private static partial Regex MapLine { get; }
}
