namespace Varnolo.Server;

/// <summary>Lets so many in at a time. Who has used least goes first, so whoever asks for much is passed by everybody else.</summary>
/// <param name="room">For so much in all; whoever is larger has all of it.</param>
sealed class Crowd(int room)
{
    /// <summary>The room that somebody has, until it is disposed.</summary>
    public sealed class Place(Crowd crowd, int size) : IDisposable
    {
        private int _size = size;

        public void Dispose() => KeepOnly(0);

        /// <summary>Gives back what was not needed after all.</summary>
        public void KeepOnly(int size)
        {
            lock (crowd._waiting)
            {
                if (size >= _size) return;
                crowd._left += _size - size;
                _size = size;
                crowd.LetIn();
            }
        }
    }

    private readonly PriorityQueue<(TaskCompletionSource Turn, int Size), double> _waiting = new();
    private readonly int _all = room;
    private int _left = room;

    /// <param name="rank">The lowest goes first.</param>
    /// <returns>His turn, which ends when it is disposed.</returns>
    public async Task<Place> Enter(double rank, int size = 1, CancellationToken cancellation = default)
    {
        size = Math.Min(size, _all);
        var turn = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        lock (_waiting)
        {
            _waiting.Enqueue((turn, size), rank);
            LetIn();
        }
        await using (cancellation.Register(() => turn.TrySetCanceled(cancellation))) await turn.Task;
        return new(this, size);
    }

    private void LetIn()
    {
        while (_waiting.TryPeek(out var next, out _) && (next.Size <= _left || next.Turn.Task.IsCanceled))
        {
            _waiting.Dequeue();
            if (next.Turn.TrySetResult()) _left -= next.Size;
        }
    }
}
