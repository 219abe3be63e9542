using Varnolo.Core.Services;

namespace Varnolo.Save;

internal enum SaveQueueState { Loading, Idle, Saving }

/// <summary>
/// Runs saves one after another, and none before the start-up load has ended. Whatever is asked for before a save
/// begins is part of it; what is asked for while it runs becomes the next one. So no request is ever lost.
/// </summary>
/// <param name="save">Takes the state at once and answers when it is safe. It does not throw.</param>
internal sealed class SaveQueue(Func<Task<Result<ISaveResult>>> save)
{
    private TaskCompletionSource<Result<ISaveResult>>? _waiting;
    private Task _running = Task.CompletedTask;
    private bool _isUrgent;

    public SaveQueueState State { get; private set; } = SaveQueueState.Loading;

    /// <summary>Whether a save was asked for and has not begun.</summary>
    public bool IsWaiting => _waiting != null;

    /// <summary>Asks for a save; <see cref="Advance"/> begins it.</summary>
    public Task<Result<ISaveResult>> Request() => (_waiting ??= new(TaskCreationOptions.RunContinuationsAsynchronously)).Task;

    /// <summary>Asks for a save that begins as soon as it can.</summary>
    public Task<Result<ISaveResult>> RequestNow()
    {
        var request = Request();
        _isUrgent = true;
        Advance();
        return request;
    }

    public void EndLoading()
    {
        if (State == SaveQueueState.Loading) State = SaveQueueState.Idle;
        if (_isUrgent) Advance();
    }

    /// <summary>Begins the save that waits, unless the load or another save runs.</summary>
    public void Advance()
    {
        if (State == SaveQueueState.Idle && _waiting != null) _running = Run(_waiting);
    }

    /// <summary>Saves all that was asked for, and what others still ask for meanwhile.</summary>
    public async Task Finish()
    {
        while (State != SaveQueueState.Loading)
        {
            Advance();
            if (State == SaveQueueState.Idle) return;
            await _running;
        }
    }

    private async Task Run(TaskCompletionSource<Result<ISaveResult>> request)
    {
        State = SaveQueueState.Saving;
        _waiting = null;
        _isUrgent = false;
        var result = await save();
        State = SaveQueueState.Idle;
        request.SetResult(result);
        if (_isUrgent) Advance();
    }
}
