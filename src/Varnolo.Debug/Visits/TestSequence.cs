using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using Varnolo.Core.Utilities;
using Varnolo.Debug.Cheats;
using Varnolo.Languages;

namespace Varnolo.Debug.Visits;

/// <summary>
/// A recorded session, which can be replayed as a test. Its folder contains a copy of the player's initial data, if there was any,
/// and a text file with one line per event. The screen and the board are only written when they change, before the next event.
/// </summary>
public sealed partial class TestSequence
{
    public const string FileName = "visit.txt", DataName = "data";

    private static readonly Dictionary<string, Func<Words, TestPortion>> Kinds = new()
    {
        ["press"] = ButtonNavigationAction.Read,
        ["pit"] = PitNavigationAction.Read,
        ["drag"] = DragNavigationAction.Read,
        ["scroll"] = ScrollNavigationAction.Read,
        ["key"] = KeyNavigationAction.Read,
        ["type"] = TextNavigationAction.Read,
        ["qa"] = QANavigationAction.Read,
        ["cheat"] = CheatNavigationAction.Read,
        ["text"] = TextTestConfirm.Read,
        ["value"] = ValueTestConfirm.Read,
        ["pages"] = PageTestConfirm.Read,
        ["elements"] = UITestConfirm.Read,
        ["stones"] = BoardTestConfirm.Read,
        ["end"] = static _ => new EndConfirm(),
    };

    /// <summary>
    /// Files that aren't copied with the player's data, because they grow with every start or belong to the running program.
    /// </summary>
    private static readonly string[] ExcludedFiles = ["log*.txt", "log*.txt.*", "logs", "events*", "in-use", "outbox", "visits"];

    private static readonly (int Width, int Height) DefaultWindow = (540, 960);

    private readonly List<TestPortion> _steps = [];
    private ScreenState _lastWritten = ScreenState.Unknown;

    private TestSequence(string folder)
    {
        Folder = folder;
        SequenceName = Path.GetFileName(Path.TrimEndingDirectorySeparator(folder));
    }

    public string Folder { get; private set; }

    public string SequenceName { get; private set; }

    /// <summary>The name without spaces.</summary>
    public string TestName => SequenceName.Replace(" ", "");

    public int RandomSeed { get; private init; }

    public DateTimeOffset StartTime { get; private init; }

    public string Language { get; private set; } = Locale.English.Code;

    public (int Width, int Height) Window { get; private set; } = DefaultWindow;

    public string Cheats { get; private init; } = "";

    public IReadOnlyList<TestPortion> Steps => _steps;

    /// <summary>The random values that were drawn during the recording, by step.</summary>
    internal IReadOnlyDictionary<int, (string Key, float Value)[]> RandomDatas { get; private init; } = new Dictionary<int, (string, float)[]>();

    public float Length => _steps.Count == 0 ? 0 : _steps[^1].Time;

    internal string FilePath => Path.Combine(Folder, FileName);

    private string DataFolder => Path.Combine(Folder, DataName);

    /// <summary>
    /// Creates a session with a copy of the player's data. It replaces a session that
    /// is already in the folder, and throws if the folder contains anything else.
    /// </summary>
    public static TestSequence Create(string folder, string? dataFolder, string cheats)
    {
        var isInUse = Directory.Exists(folder) && Directory.EnumerateFileSystemEntries(folder).Any();
        if (isInUse && !File.Exists(Path.Combine(folder, FileName))) throw new IOException($"{folder} does not contain a recorded session");
        var session = new TestSequence(folder)
        {
            RandomSeed = System.Random.Shared.Next(10_000),
            StartTime = GameClock.UtcNow,
            Cheats = cheats,
        };
        if (Directory.Exists(session.DataFolder)) Directory.Delete(session.DataFolder, recursive: true);
        Directory.CreateDirectory(folder);
        File.Delete(Path.Combine(folder, RandomDraws.FileName));
        var header = $"seed {session.RandomSeed}\ntime {session.StartTime:yyyy-MM-ddTHH:mm:ssZ}\n";
        if (cheats != "") header += $"cheats {cheats}\n";
        File.WriteAllText(session.FilePath, header);
        // Only now, because the copy recognises sessions by this file.
        if (dataFolder != null && Directory.Exists(dataFolder)) Copy(dataFolder, session.DataFolder);
        return session;
    }

    /// <summary>Loads a complete session. If it is invalid, throws an exception with the file and line number.</summary>
    public static TestSequence Load(string folder)
    {
        var file = Path.Combine(folder, FileName);
        if (!File.Exists(file)) throw new InvalidDataException($"{file} does not exist");
        var header = new Dictionary<string, string>();
        var steps = new List<TestPortion>();
        var screenState = ScreenState.Unknown;
        var lineNumber = 0;
        try
        {
            foreach (var line in File.ReadLines(file))
            {
                lineNumber++;
                if (line.Length == 0 || line[0] == '#') continue;
                var first = line.To(" ");
                var rest = line.From(" ");
                if (first == "screen") screenState = screenState with { Screen = rest };
                else if (first == "board") screenState = screenState with { Board = rest };
                else if (char.IsAsciiDigit(line[0])) steps.Add(Read(line, screenState, lineNumber));
                else if (first is "seed" or "time" or "language" or "window" or "cheats") header[first] = rest;
                else throw new FormatException($"Unexpected line: {first}");
            }
            // Errors in the header are reported for the first line.
            lineNumber = 1;
            var session = ReadHeader(folder, header);
            session._steps.AddRange(steps);
            return session;
        }
        catch (Exception exception) when (exception is FormatException or KeyNotFoundException or OverflowException)
        {
            throw new InvalidDataException($"{file}:{lineNumber}: {exception.Message}", exception);
        }
    }

    private static TestSequence ReadHeader(string folder, Dictionary<string, string> header)
    {
        var cheats = header.GetValueOrDefault("cheats", "");
        if (!CheatBook.TryRead(cheats, out _, out var problem)) throw new FormatException(problem.Split('\n')[0]);
        var language = header.GetValueOrDefault("language", Locale.English.Code);
        if (Locale.Find(language) == null) throw new FormatException($"Unknown language: {language}");
        return new TestSequence(folder)
        {
            RandomSeed = int.Parse(header["seed"], CultureInfo.InvariantCulture),
            StartTime = DateTimeOffset.Parse(header["time"], CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal),
            Language = language,
            Window = header.TryGetValue("window", out var size) ? ReadWindow(new Words(size)) : DefaultWindow,
            Cheats = cheats,
            RandomDatas = RandomDraws.Read(folder),
        };
    }

    private static (int Width, int Height) ReadWindow(Words words)
    {
        var width = (int)words.ReadNumber("The width");
        var height = (int)words.ReadNumber("The height");
        return (width, height);
    }

    /// <summary>Copies the player's initial data to another folder, so that a replay doesn't change the original.</summary>
    public void CopyData(string target)
    {
        if (Directory.Exists(DataFolder)) Copy(DataFolder, target);
    }

    /// <summary>Records the language and the window's size, which aren't known until the game has started.</summary>
    internal void RecordWindow(int width, int height, Locale language)
    {
        Window = (width, height);
        Language = language.Code;
        File.AppendAllText(FilePath, $"language {Language}\nwindow {width} {height}\n\n");
    }

    /// <summary>Adds a step to the session. It is written to the file immediately, so that it isn't lost if the program crashes.</summary>
    internal void Record(TestPortion step)
    {
        var text = new StringBuilder();
        if (step.ScreenState.Screen != _lastWritten.Screen) text.Append($"screen {step.ScreenState.Screen}\n");
        if (step.ScreenState.Board != _lastWritten.Board) text.Append($"board {step.ScreenState.Board}\n");
        _lastWritten = step.ScreenState;
        File.AppendAllText(FilePath, $"{text}{Words.FormatNumber(step.Time)} {step.Write()}\n");
        _steps.Add(step);
    }

    /// <summary>Renames the session and its folder.</summary>
    public void SetName(string newName)
    {
        var target = Path.Combine(Path.GetDirectoryName(Path.GetFullPath(Folder))!, Clean(newName));
        if (target == Path.GetFullPath(Folder)) return;
        Directory.Move(Folder, target);
        Folder = target;
        SequenceName = Path.GetFileName(target);
    }

    /// <summary>Converts a name to one that a folder can have.</summary>
    public static string Clean(string name)
    {
        var clean = InvalidCharacters().Replace(name.Trim(), "-");
        return clean == "" ? "visit" : clean;
    }

    private static TestPortion Read(string line, ScreenState screenState, int lineNumber)
    {
        var words = new Words(line);
        var time = words.ReadNumber("The time");
        var kind = words.ReadNext("The step");
        if (!Kinds.TryGetValue(kind, out var read)) throw new FormatException($"Unknown step: {kind}");
        var step = read(words);
        if (!words.IsEmpty) throw new FormatException($"Too many words: {words.ReadRest()}");
        step.Time = time;
        step.ScreenState = screenState;
        step.Line = lineNumber;
        return step;
    }

    private static void Copy(string source, string target)
    {
        Directory.CreateDirectory(target);
        var excluded = ExcludedFiles.SelectMany(pattern => Directory.EnumerateFileSystemEntries(source, pattern)).ToHashSet();
        foreach (var entry in Directory.EnumerateFileSystemEntries(source))
        {
            // This session and earlier ones can be in the player's folder.
            var isSession = File.Exists(Path.Combine(entry, FileName));
            if (isSession || excluded.Contains(entry)) continue;
            var copy = Path.Combine(target, Path.GetFileName(entry));
            if (Directory.Exists(entry)) Copy(entry, copy);
            else File.Copy(entry, copy, overwrite: true);
        }
    }

    [GeneratedRegex(@"[^\w\- ]+")]
    private static partial Regex InvalidCharacters();
}
