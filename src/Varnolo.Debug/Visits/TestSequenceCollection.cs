using Stagix;

namespace Varnolo.Debug.Visits;

/// <summary>The speed of a replay that is being watched.</summary>
internal enum Acceleration { None, Low, Medium, High, Ultra }

/// <summary>The recorded sessions in a folder.</summary>
internal sealed class TestSequenceCollection(string folder)
{
    private const string SpeedKey = "VISIT_SPEED";

    public string Folder { get; } = folder;

    /// <summary>The speed selected on the recording screen. It is saved in the preferences.</summary>
    public static Acceleration TestAcceleration
    {
        get => (Acceleration)Math.Clamp(Stage.Current.Prefs.GetInt(SpeedKey, (int)Acceleration.Medium), 0, (int)Acceleration.Ultra);
        set => Stage.Current.Prefs.Set(SpeedKey, (int)value);
    }

    public static float Speed => AccelerationFactor(TestAcceleration);

    public static float AccelerationFactor(Acceleration acceleration) => acceleration switch
    {
        Acceleration.Low => 2,
        Acceleration.Medium => 3,
        Acceleration.High => 4,
        Acceleration.Ultra => 10,
        _ => 1,
    };

    /// <summary>The names of all sessions, sorted. Invalid sessions are included, so that they can be deleted.</summary>
    public IEnumerable<string> Names
    {
        get
        {
            if (!Directory.Exists(Folder)) return [];
            var sessions = Directory.EnumerateDirectories(Folder).Where(static session => File.Exists(Path.Combine(session, TestSequence.FileName)));
            return sessions.Select(static session => Path.GetFileName(session)).Order();
        }
    }

    public TestSequence GetTestSequence(string name) => TestSequence.Load(Path.Combine(Folder, name));

    public void Delete(string name) => Directory.Delete(Path.Combine(Folder, name), recursive: true);

    /// <summary>Returns a name that isn't used yet.</summary>
    public string FindFreeName(string wanted)
    {
        var clean = TestSequence.Clean(wanted);
        var name = clean;
        for (var i = 2; Directory.Exists(Path.Combine(Folder, name)); i++) name = $"{clean} {i}";
        return name;
    }
}
