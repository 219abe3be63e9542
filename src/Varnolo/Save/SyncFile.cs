using Newtonsoft.Json;
using Stagix;

namespace Varnolo.Save;

/// <summary>The file that records when this machine and the cloud were last in sync.</summary>
internal sealed class SyncFile(string folder, Disk? disk)
{
    private readonly GuardedFile _file = new(Path.Combine(folder, "cloudSave.json"), disk: disk);
    private SyncPoint? _lastSync;

    public SyncPoint LastSync => _lastSync ??= Read();

    public Task Write(SyncPoint sync)
    {
        _lastSync = sync;
        return _file.WriteAsync(JsonConvert.SerializeObject(sync));
    }

    private SyncPoint Read()
    {
        try
        {
            return _file.Read().Text is { } text ? JsonConvert.DeserializeObject<SyncPoint>(text) : default;
        }
        catch (JsonException)
        {
            // Continue as if this machine and the cloud had never been in sync. At worst, an unnecessary copy of a save is kept.
            return default;
        }
    }
}
