using Newtonsoft.Json;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Online.Cloud;

namespace Varnolo.Config;

internal enum LastFetchStatus { Success = 0, Failure = 1 }

/// <summary>
/// Downloads the remote values for all tables, and the baselines that they need, from the cloud. Startup only waits briefly. Values that arrive later apply
/// from the next launch. Until then, the game uses the last downloaded values or the shipped tables.
/// </summary>
/// <param name="downloadTimeout">How long startup waits for each download.</param>
internal sealed partial class RemoteConfigManager(TimeSpan? downloadTimeout = null) : ValueInitializationService<LastFetchStatus>
{
    private static readonly TimeSpan RequestTimeout = TimeSpan.FromSeconds(10);

    private readonly TimeSpan _downloadTimeout = downloadTimeout ?? TimeSpan.FromSeconds(.25);

    [Injected] private partial ICloud Cloud { get; }
    [Injected] private partial OwnCloud? OwnCloud { get; }
    [Injected] private partial ConfigFiles Files { get; }

    private IReadOnlyDictionary<string, string> _values = new Dictionary<string, string>();

    /// <summary>Returns the value for a key, or an empty string if there is none.</summary>
    public string GetValue(string key) => _values.GetValueOrDefault(key) ?? "";

    /// <summary>Downloads a file from the cloud to this machine.</summary>
    public Task Download(string objectPath, string localPath) => SendRequest(async cancellation =>
    {
        await Cloud.Download(objectPath, localPath, cancellation);
        return Unit.Value;
    });

    /// <summary>
    /// Starts a download and waits briefly for it. It runs on other threads, because the main thread is busy building the first screens. After a timeout, the
    /// download continues in the background.
    /// </summary>
    public async Task<T> RunWithTimeout<T>(Func<Task<T>> fetch)
    {
        var download = Task.Run(fetch);
        try
        {
            return await download.WaitAsync(_downloadTimeout, GameClock.Instance);
        }
        catch (TimeoutException)
        {
            _ = download.ContinueWith(LogDelayedDownload, TaskScheduler.Default);
            throw;
        }
    }

    private static void LogDelayedDownload(Task download)
    {
        var failure = download.Exception?.InnerException;
        if (failure != null) Log.Info($"[RemoteConfigManager] A delayed download failed: {failure.Message}");
        else Log.Info("[RemoteConfigManager] A delayed download has finished; it will apply from the next launch");
    }

    protected override async Task<LastFetchStatus> OnInitializationStep()
    {
        try
        {
            _values = await RunWithTimeout(Fetch);
            Log.Info($"Remote data loaded and ready for use. Last fetch time {GameClock.UtcNow}.");
            return LastFetchStatus.Success;
        }
        catch (TimeoutException)
        {
            Log.Warning("[RemoteConfigManager] Fetching the remote values timed out; they will apply from the next launch");
        }
        catch (Exception exception)
        {
            Log.Error($"Config.FetchAsync was unsuccessful\n{nameof(LastFetchStatus)}: {LastFetchStatus.Failure} ({exception.Message})");
        }
        _values = ReadSavedValues();
        return LastFetchStatus.Failure;
    }

    private async Task<IReadOnlyDictionary<string, string>> Fetch()
    {
        var values = await SendRequest(cancellation => OwnCloud?.RemoteValues ?? Cloud.FetchRemoteValues(cancellation));
        await SaveValues(values);
        return values;
    }

    private async Task SaveValues(IReadOnlyDictionary<string, string> values)
    {
        var file = Files.LastRemoteValues;
        if (file == null) return;
        var text = JsonConvert.SerializeObject(values);
        try
        {
            var saved = await Task.Run(file.Read);
            if (saved.Text != text) await file.WriteAsync(text);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[RemoteConfigManager] Could not save the remote values for offline use: {exception.Message}");
        }
    }

    private IReadOnlyDictionary<string, string> ReadSavedValues()
    {
        var text = Files.LastRemoteValues?.Read().Text;
        if (text == null) return _values;
        // An unreadable value is skipped and doesn't affect the others.
        var settings = new JsonSerializerSettings { Error = static (_, failure) => failure.ErrorContext.Handled = true };
        return JsonConvert.DeserializeObject<Dictionary<string, string>>(text, settings) ?? _values;
    }

    private async Task<T> SendRequest<T>(Func<CancellationToken, Task<T>> request)
    {
        var cancellation = new CancellationTokenSource();
        try
        {
            return await GetResponse().WaitAsync(RequestTimeout, GameClock.Instance);
        }
        finally
        {
            // The request may still be running after a timeout.
            cancellation.Cancel();
        }

        async Task<T> GetResponse()
        {
            await Cloud.Initialize();
            return await request(cancellation.Token);
        }
    }
}
