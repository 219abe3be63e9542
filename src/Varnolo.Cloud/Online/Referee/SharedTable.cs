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

    /// <summary>The last remote value, and the table to use for it. A single reference, because several threads read and replace it.</summary>
    private Remote? _remote;

    private sealed record Remote(string Text, T Table);

    public T Read(CloudSession session)
    {
        var texts = session.Query("SELECT text FROM remote_values WHERE key = $0", static row => row.GetString(0), remoteKey);
        if (texts.Count == 0) return _shipped.Value;
        var remote = _remote;
        if (remote?.Text != texts[0])
        {
            remote = new Remote(texts[0], Parse(texts[0]));
            _remote = remote;
        }
        return remote.Table;
    }

    private T Parse(string text)
    {
        try
        {
            return read(text);
        }
        catch (Exception exception)
        {
            // Fall back to the shipped table, because saves and duels don't work without one.
            Log.Error($"[SharedTable] Cannot use the cloud's value of '{remoteKey}': {exception.Message}");
            return _shipped.Value;
        }
    }
}
