using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>A config table that the cloud and the games share. The cloud's remote value, if any, overrides the shipped file.</summary>
/// <param name="read">Parses the table. Throws if the text is invalid.</param>
internal sealed class SharedTable<T>(string file, string remoteKey, Func<string, T> read) where T : class
{
    private readonly Lazy<T> _shipped = new(() =>
    {
        using var reader = new StreamReader(typeof(Leagues).Assembly.GetManifestResourceStream(file)!);
        return read(reader.ReadToEnd());
    });

    private Tuple<string, T>? _remote;

    public T Read(CloudSession session)
    {
        if (session.Query("SELECT text FROM remote_values WHERE key = $0", static row => row.GetString(0), remoteKey) is not [var text]) return _shipped.Value;
        if (_remote is { } cached && cached.Item1 == text) return cached.Item2;
        T table;
        try
        {
            table = read(text);
        }
        catch (Exception exception)
        {
            // Fall back to the shipped table, because saves and duels don't work without one.
            Log.Error($"[SharedTable] Cannot use the cloud's value of '{remoteKey}': {exception.Message}");
            table = _shipped.Value;
        }
        _remote = new(text, table);
        return table;
    }
}
