using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Debug.Visits;

/// <summary>
/// Records the random values of each step of a session in a separate file. If a replay draws different values, it logs one warning
/// per step and continues, because any difference that matters shows up at the next comparison of the board.
/// </summary>
internal sealed class RandomDraws : IDisposable
{
    public const string FileName = "draws.txt";

    // The number of values recorded per step. Later ones are only used for animations and depend on the frame rate.
    private const int MaxPerStep = 20;

    private readonly string _file;
    private readonly IReadOnlyDictionary<int, (string Key, float Value)[]>? _expected;
    private readonly List<(string Key, float Value)> _drawn = [];
    private int _step = -1;
    private bool _hasDiffered;

    /// <param name="expected">The recorded values by step for a replay, or null for a recording.</param>
    private RandomDraws(string folder, IReadOnlyDictionary<int, (string, float)[]>? expected)
    {
        _file = Path.Combine(folder, FileName);
        _expected = expected;
        Random.OnRandomGenerated += OnRandomGenerated;
        ThreadSafeRandom.OnRandomGenerated += OnRandomGenerated;
    }

    private bool IsRecording => _expected == null;

    public static RandomDraws Record(TestSequence session) => new(session.Folder, null);

    public static RandomDraws Confirm(TestSequence session) => new(session.Folder, session.RandomDatas);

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
    /// Starts recording or comparing the values of a step. Called whenever the random generators are reseeded. If that happens again in the same step, its
    /// earlier values are dropped.
    /// </summary>
    public void BeginStep(int step)
    {
        var isNewStep = step != _step;
        if (IsRecording && isNewStep) WriteStep();
        _step = step;
        _hasDiffered = false;
        _drawn.Clear();
    }

    public void Dispose()
    {
        Random.OnRandomGenerated -= OnRandomGenerated;
        ThreadSafeRandom.OnRandomGenerated -= OnRandomGenerated;
        if (IsRecording) WriteStep();
    }

    private void OnRandomGenerated(string key, float value)
    {
        // Ignore values that are drawn on other threads, because they don't depend on the seed.
        if (_drawn.Count == MaxPerStep || SynchronizationContext.Current is not MainThread) return;
        _drawn.Add((key, value));
        if (_expected != null && !_hasDiffered) Compare(key, value, _expected.GetValueOrDefault(_step) ?? []);
    }

    /// <summary>Compares the latest value with the recorded one, if there is one.</summary>
    private void Compare(string key, float value, (string Key, float Value)[] expectedDraws)
    {
        if (_drawn.Count > expectedDraws.Length) return;
        var expected = expectedDraws[_drawn.Count - 1];
        if (expected.Key == key && Words.FormatNumber(expected.Value) == Words.FormatNumber(value)) return;
        _hasDiffered = true;
        Log.Warning($"[RandomDraws] Random values desynchronized: \n\n\tExpected {expected.Key}:{expected.Value} \n\n\tGot {key}:{value}");
    }

    private static IEnumerable<(string, float)> ReadDraws(Words words)
    {
        while (!words.IsEmpty) yield return (words.ReadNext("The name of the random value"), words.ReadNumber("The random value"));
    }

    /// <summary>Writes the values of the current step as a line of the file.</summary>
    private void WriteStep()
    {
        if (_drawn.Count == 0) return;
        List<string> words = [$"{_step}"];
        foreach (var (key, value) in _drawn)
        {
            words.Add(key);
            words.Add(Words.FormatNumber(value));
        }
        File.AppendAllText(_file, $"{Words.Join(words)}\n");
        _drawn.Clear();
    }
}
