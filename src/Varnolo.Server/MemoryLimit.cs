using System.Diagnostics;

namespace Varnolo.Server;

/// <summary>
/// Counts what is waiting in memory: answers until games receive them, and requests until it is their turn. Many clients
/// that request much and receive little could fill the memory together. So the total is limited, and the account that has
/// the most waiting for the longest time loses it. Its game tries again.
/// </summary>
/// <param name="most">The limit in characters.</param>
sealed class MemoryLimit(int most)
{
    /// <summary>The memory that every waiting message takes besides its text, as a number of characters.</summary>
    private const int Around = 500;

    private sealed record Message(MemoryLimit All, string Account, int Length, Action? Lose) : IDisposable
    {
        private readonly long _since = Stopwatch.GetTimestamp();

        /// <summary>
        /// Recent messages weigh little. Otherwise a crowd of clients with little data each could keep
        /// players from saving something large.
        /// </summary>
        public double Weight => Length * (1 + Stopwatch.GetElapsedTime(_since).TotalSeconds);

        public void Dispose() => All.Remove(this);
    }

    private readonly HashSet<Message> _waiting = new(ReferenceEqualityComparer.Instance);
    private long _letters;

    /// <summary>Dispose the returned object when the message has been received, or never will be.</summary>
    public IDisposable Add(string account, int length, Action? lose)
    {
        var message = new Message(this, account, length + Around, lose);
        List<Message> late = [];
        lock (_waiting)
        {
            _waiting.Add(message);
            _letters += message.Length;
            while (_letters > most)
            {
                var largest = _waiting.GroupBy(static waiting => waiting.Account).MaxBy(static own => own.Sum(static waiting => waiting.Weight))!.ToList();
                foreach (var one in largest) Remove(one);
                late.AddRange(largest);
            }
        }
        foreach (var one in late) one.Lose?.Invoke();
        return message;
    }

    private void Remove(Message message)
    {
        lock (_waiting)
            if (_waiting.Remove(message)) _letters -= message.Length;
    }
}
