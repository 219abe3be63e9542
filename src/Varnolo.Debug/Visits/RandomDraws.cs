using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Debug.Visits;

/// <summary>Observes the random values that the game draws in each step of a session. They are stored in a file of their own.</summary>
internal abstract class RandomDraws : IDisposable
{
    public const string FileName = "draws.txt";

    // The number of values observed per step. Later ones are only used for animations and depend on the frame rate.
    private const int MaxPerStep = 20;

    protected RandomDraws()
    {
        Random.OnRandomGenerated += OnRandomGenerated;
        ThreadSafeRandom.OnRandomGenerated += OnRandomGenerated;
    }

    /// <summary>The number of the current step.</summary>
    protected int Step { get; private set; } = -1;

    /// <summary>The values that have been drawn in this step.</summary>
    protected List<(string Key, float Value)> Drawn { get; } = [];

    /// <summary>Returns a session's recorded values by step. The result is empty if the session has no such file.</summary>
    public static IReadOnlyDictionary<int, (string Key, float Value)[]> Read(string folder)
    {
        var file = Path.Combine(folder, FileName);
        var draws = new Dictionary<int, (string, float)[]>();
        var lineNumber = 0;
        if (!File.Exists(file)) return draws;
        foreach (var line in File.ReadLines(file))
        {
            lineNumber++;
            try
            {
                var words = new Words(line);
                draws[(int)words.ReadNumber("The step")] = [.. ReadDraws(words)];
            }
            catch (FormatException failure)
            {
                throw new InvalidDataException($"{file}:{lineNumber}: {failure.Message}", failure);
            }
        }
        return draws;
    }

    /// <summary>
    /// Called whenever the random generators are reseeded. That can happen several times in a step, and only the values after the last time count.
    /// </summary>
    public virtual void BeginStep(int step)
    {
        Step = step;
        Drawn.Clear();
    }

    public virtual void Dispose()
    {
        Random.OnRandomGenerated -= OnRandomGenerated;
        ThreadSafeRandom.OnRandomGenerated -= OnRandomGenerated;
    }

    /// <summary>Called after a value has been added to <see cref="Drawn"/>.</summary>
    protected virtual void OnDrawn(string key, float value) { }

    private void OnRandomGenerated(string key, float value)
    {
        // Ignore values that are drawn on other threads, because they don't depend on the seed.
        if (Drawn.Count == MaxPerStep || SynchronizationContext.Current is not MainThread) return;
        Drawn.Add((key, value));
        OnDrawn(key, value);
    }

    private static IEnumerable<(string, float)> ReadDraws(Words words)
    {
        while (!words.IsEmpty) yield return (words.ReadNext("The name of the random value"), words.ReadNumber("The random value"));
    }
}

/// <summary>Writes the random values of a session that is being recorded.</summary>
internal sealed class RecordedDraws(TestSequence session) : RandomDraws
{
    private readonly string _file = Path.Combine(session.Folder, FileName);

    public override void BeginStep(int step)
    {
        if (step != Step) WriteStep();
        base.BeginStep(step);
    }

    public override void Dispose()
    {
        base.Dispose();
        WriteStep();
    }

    /// <summary>Writes the values of the current step as a line of the file.</summary>
    private void WriteStep()
    {
        if (Drawn.Count == 0) return;
        List<string> words = [$"{Step}"];
        foreach (var (key, value) in Drawn)
        {
            words.Add(key);
            words.Add(Words.FormatNumber(value));
        }
        File.AppendAllText(_file, $"{Words.Join(words)}\n");
        Drawn.Clear();
    }
}

/// <summary>
/// Compares the random values of a replay with the recorded ones. Logs one warning per step that differs, but doesn't end the replay: any difference that
/// matters shows up at the next comparison of the board.
/// </summary>
internal sealed class ComparedDraws(TestSequence session) : RandomDraws
{
    private bool _hasDiffered;

    public override void BeginStep(int step)
    {
        base.BeginStep(step);
        _hasDiffered = false;
    }

    protected override void OnDrawn(string key, float value)
    {
        var recorded = session.RandomDatas.GetValueOrDefault(Step) ?? [];
        if (_hasDiffered || Drawn.Count > recorded.Length) return;
        var expected = recorded[Drawn.Count - 1];
        if (expected.Key == key && Words.FormatNumber(expected.Value) == Words.FormatNumber(value)) return;
        _hasDiffered = true;
        Log.Warning($"[RandomDraws] Random values desynchronized: \n\n\tExpected {expected.Key}:{expected.Value} \n\n\tGot {key}:{value}");
    }
}
