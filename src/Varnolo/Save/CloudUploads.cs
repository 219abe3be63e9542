using Varnolo.Core.Services;

namespace Varnolo.Save;

/// <summary>
/// Uploads saves in the background, one at a time and with a pause after each. If a save can't be uploaded, a later one uploads its changes.
/// </summary>
internal sealed class CloudUploads
{
    /// <summary>
    /// The minimum time between two uploads, in seconds. A player who tries on ten
    /// colours causes ten saves, but the cloud needs only the first and the last.
    /// </summary>
    private const float MinInterval = 5;

    private enum Backlog
    {
        None,

        /// <summary>The last save wasn't uploaded. Another save follows after the pause.</summary>
        Postponed,

        /// <summary>The last upload failed. It is repeated with the next save, or when the player leaves.</summary>
        Failed,
    }

    private Backlog _backlog;
    private float _pauseSeconds;

    /// <summary>The last upload, which may still be running. Its result is null if there hasn't been one.</summary>
    public Task<Result<ISaveResult>?> Last { get; private set; } = Task.FromResult<Result<ISaveResult>?>(null);

    /// <summary>Whether there are changes that a later save must upload.</summary>
    public bool HasBacklog => _backlog != Backlog.None;

    public void EndPause() => _pauseSeconds = 0;

    /// <summary>Returns whether the save that starts now may be uploaded. If not, adds it to the backlog.</summary>
    /// <param name="ignoresPause">Whether only a running upload postpones this one.</param>
    public bool AdmitSave(bool ignoresPause)
    {
        var isUploading = !Last.IsCompleted;
        var isPausing = _pauseSeconds > 0 && !ignoresPause;
        var mustWait = isUploading || isPausing;
        _backlog = mustWait ? Backlog.Postponed : Backlog.None;
        return !mustWait;
    }

    public void Start(Func<Task<Result<ISaveResult>>> write) => Last = Upload(write);

    /// <summary>Called every frame. Returns true if a pause has just ended and a postponed upload can start.</summary>
    public bool AdvancePause(float seconds)
    {
        if (_pauseSeconds <= 0) return false;
        _pauseSeconds -= seconds;
        return _pauseSeconds <= 0 && _backlog == Backlog.Postponed;
    }

    private async Task<Result<ISaveResult>?> Upload(Func<Task<Result<ISaveResult>>> write)
    {
        var result = await write();
        if (!result.IsSuccess)
        {
            Log.Warning("[GameStateService] Failed to save to cloud");
            if (_backlog == Backlog.None) _backlog = Backlog.Failed;
        }
        _pauseSeconds = MinInterval;
        return result;
    }
}
