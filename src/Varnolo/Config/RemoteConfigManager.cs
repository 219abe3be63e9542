using Newtonsoft.Json;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;

namespace Varnolo.Config;

public enum LastFetchStatus { Success = 0, Failure = 1 }

/// <summary>
/// Fetches what the tables need from the cloud: the remote values, once for all of them, and baselines. It never keeps
/// the start waiting for long; without the cloud the values of the last time serve, or else the shipped tables.
/// </summary>
public sealed class RemoteConfigManager(TimeSpan? patience = null) : ValueInitializationService<LastFetchStatus>
{
    private readonly TimeSpan _patience = patience ?? TimeSpan.FromSeconds(10);
    private ICloud _cloud = null!;
    private ConfigFiles _files = null!;
    private IReadOnlyDictionary<string, string> _values = new Dictionary<string, string>();

    /// <summary>The text under a key; empty where there is none.</summary>
    public string GetValue(string key) => _values.GetValueOrDefault(key) ?? "";

    /// <summary>Copies a file from the cloud to this machine.</summary>
    public Task Download(string objectPath, string localPath) => Ask(async cancellation =>
    {
        await _cloud.Download(objectPath, localPath, cancellation);
        return Unit.Value;
    });

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _cloud);
        dependencyResolver.Inject(out _files);
    }

    protected override async Task<LastFetchStatus> OnInitializationStep()
    {
        try
        {
            _values = await Ask(_cloud.FetchRemoteValues);
            await KeepValues();
            Log.Info($"Remote data loaded and ready for use. Last fetch time {DateTime.UtcNow}.");
            return LastFetchStatus.Success;
        }
        catch (Exception exception)
        {
            Log.Error($"Config.FetchAsync was unsuccessful\n{nameof(LastFetchStatus)}: {LastFetchStatus.Failure} ({exception.Message})");
            _values = RecallValues();
            return LastFetchStatus.Failure;
        }
    }

    private async Task KeepValues()
    {
        if (_files.LastRemoteValues is not { } file) return;
        var text = JsonConvert.SerializeObject(_values);
        try
        {
            if ((await Task.Run(file.Read)).Text != text) await file.WriteAsync(text);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[RemoteConfigManager] The remote values could not be kept for a start without the cloud: {exception.Message}");
        }
    }

    private IReadOnlyDictionary<string, string> RecallValues()
    {
        if (_files.LastRemoteValues?.Read().Text is not { } text) return _values;
        // A value that cannot be read costs only itself.
        return JsonConvert.DeserializeObject<Dictionary<string, string>>(text, new JsonSerializerSettings { Error = static (_, failure) => failure.ErrorContext.Handled = true }) ?? _values;
    }

    private async Task<T> Ask<T>(Func<CancellationToken, Task<T>> question)
    {
        var impatience = new CancellationTokenSource();
        try
        {
            return await Answer().WaitAsync(_patience);
        }
        finally
        {
            impatience.Cancel();
        }

        async Task<T> Answer()
        {
            await _cloud.Initialize();
            return await question(impatience.Token);
        }
    }
}
