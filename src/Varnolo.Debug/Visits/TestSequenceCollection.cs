using Stagix;

namespace Varnolo.Debug.Visits;

/// <summary>How fast a replay runs that somebody watches.</summary>
internal enum Acceleration { None, Low, Medium, High, Ultra }

/// <summary>The visits that lie in one folder.</summary>
internal sealed class TestSequenceCollection(string folder)
{
    private const string SpeedKey = "VISIT_SPEED";

    public string Folder { get; } = folder;

    /// <summary>Chosen on the screen of recordings, and kept.</summary>
    public static Acceleration TestAcceleration
    {
        get => (Acceleration)Math.Clamp(Stage.Current.Prefs.GetInt(SpeedKey, (int)Acceleration.Medium), 0, (int)Acceleration.Ultra);
        set => Stage.Current.Prefs.Set(SpeedKey, (int)value);
    }

    public static float Speed => AccelerationFactor(TestAcceleration);

    public static float AccelerationFactor(Acceleration acceleration) =>
        acceleration switch { Acceleration.Low => 2, Acceleration.Medium => 3, Acceleration.High => 4, Acceleration.Ultra => 10, _ => 1 };

    /// <summary>The names, sorted. What cannot be read is listed all the same, so that it can be deleted.</summary>
    public IEnumerable<string> Names => !Directory.Exists(Folder) ? [] :
        Directory.EnumerateDirectories(Folder)
            .Where(static visit => File.Exists(Path.Combine(visit, TestSequence.FileName)))
            .Select(static visit => Path.GetFileName(visit)!)
            .Order();

    public TestSequence GetTestSequence(string name) => TestSequence.Load(Path.Combine(Folder, name));

    public void Delete(string name) => Directory.Delete(Path.Combine(Folder, name), recursive: true);

    /// <summary>A name that nobody has yet.</summary>
    public string FindFreeName(string wanted)
    {
        var clean = TestSequence.Clean(wanted);
        var name = clean;
        for (var i = 2; Directory.Exists(Path.Combine(Folder, name)); i++) name = $"{clean} {i}";
        return name;
    }
}
