using Varnolo.Core.Services;

namespace Varnolo.Save;

internal enum SaveQueueState { Loading, Idle, Saving }

/// <summary>
/// Runs saves one at a time, once the startup load has finished. All requests made before a save
/// starts are combined into it. Requests made while it runs are combined into the next one.
/// </summary>
/// <param name="save">Captures the state immediately and completes when it has been stored. Must not throw.</param>
internal sealed class SaveQueue(Func<Task<Result<ISaveResult>>> save)
{
    /// <summary>The request for the next save, or null if there is none.</summary>
    private TaskCompletionSource<Result<ISaveResult>>? _pendingRequest;

    /// <summary>Whether the next save starts as soon as possible, rather than at the end of a frame.</summary>
    private bool _isUrgent;

    /// <summary>Whether a save had already been requested when the last frame ended.</summary>
    private bool _wasWaiting;

    private Task _running = Task.CompletedTask;

    public SaveQueueState State { get; private set; } = SaveQueueState.Loading;

    /// <summary>Requests a save, which starts at the end of the next frame, unless <see cref="StartRequested"/> is called before that.</summary>
    public Task<Result<ISaveResult>> Request() => (_pendingRequest ??= new(TaskCreationOptions.RunContinuationsAsynchronously)).Task;

    /// <summary>Requests a save that starts as soon as possible.</summary>
    public Task<Result<ISaveResult>> RequestNow()
    {
        var request = Request();
        _isUrgent = true;
        StartRequested();
        return request;
    }

    public void EndLoading()
    {
        if (State == SaveQueueState.Loading) State = SaveQueueState.Idle;
        if (_isUrgent) StartRequested();
    }

    /// <summary>Starts the requested save, if any, unless the load or another save is running.</summary>
    public void StartRequested()
    {
        if (State == SaveQueueState.Idle && _pendingRequest != null) _running = Run(_pendingRequest);
    }

    /// <summary>
    /// Called at the end of every frame. Starts a save one frame after its request, because the frame that handles the player's tap is already busy.
    /// </summary>
    public void EndFrame()
    {
        if (_wasWaiting) StartRequested();
        _wasWaiting = _pendingRequest != null;
    }

    /// <summary>Runs all requested saves, including any that are requested in the meantime.</summary>
    public async Task FinishAll()
    {
        while (State != SaveQueueState.Loading)
        {
            StartRequested();
            if (State == SaveQueueState.Idle) return;
            await _running;
        }
    }

    private async Task Run(TaskCompletionSource<Result<ISaveResult>> request)
    {
        State = SaveQueueState.Saving;
        _pendingRequest = null;
        _isUrgent = false;
        var result = await save();
        State = SaveQueueState.Idle;
        request.SetResult(result);
        if (_isUrgent) StartRequested();
    }
}
