using System.Diagnostics;

namespace Varnolo.Server;

/// <summary>
/// Limits the messages that wait in memory: responses until games receive them, and requests until it is their turn. Otherwise clients that request a lot
/// and receive little could together fill the memory. Above the limit, the messages of the account with the most and oldest data are dropped. Its game
/// then repeats the requests.
/// </summary>
/// <param name="limit">The limit in characters.</param>
sealed class MemoryLimit(int limit)
{
    /// <summary>The memory that every message takes besides its text, as a number of characters.</summary>
    private const int MessageOverhead = 500;

    private sealed record Message(MemoryLimit Owner, string Account, int Length, Action? OnDropped) : IDisposable
    {
        private readonly long _since = Stopwatch.GetTimestamp();

        /// <summary>
        /// The length, weighted by the age. Otherwise a crowd of clients with little recent data each could keep players from saving something large.
        /// </summary>
        public double Weight => Length * (1 + Stopwatch.GetElapsedTime(_since).TotalSeconds);

        public void Dispose() => Owner.Remove(this);
    }

    private readonly HashSet<Message> _messages = new(ReferenceEqualityComparer.Instance);
    private long _totalLength;

    /// <summary>Adds a message. Dispose the returned object when the message has been received, or never will be.</summary>
    /// <param name="onDropped">Called if the message is dropped to free memory.</param>
    public IDisposable Add(string account, int length, Action? onDropped)
    {
        var message = new Message(this, account, length + MessageOverhead, onDropped);
        List<Message> droppedMessages = [];
        lock (_messages)
        {
            _messages.Add(message);
            _totalLength += message.Length;
            while (_totalLength > limit)
            {
                var heaviest = _messages.GroupBy(static item => item.Account)
                    .MaxBy(static items => items.Sum(static item => item.Weight))!
                    .ToList();
                foreach (var dropped in heaviest) Remove(dropped);
                droppedMessages.AddRange(heaviest);
            }
        }
        foreach (var dropped in droppedMessages) dropped.OnDropped?.Invoke();
        return message;
    }

    private void Remove(Message message)
    {
        lock (_messages)
            if (_messages.Remove(message)) _totalLength -= message.Length;
    }
}
