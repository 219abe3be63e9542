using System.Diagnostics;

namespace Varnolo.Server;

/// <summary>
/// What lies in the memory until somebody takes it: answers until games do, and questions until it is their turn. Many who ask
/// for much and take little would fill it together, so there is an end to what waits in all, and whoever lets most of it wait
/// for longest loses his. His game tries again.
/// </summary>
/// <param name="most">So many letters.</param>
sealed class Untaken(int most)
{
    /// <summary>As much room as so many letters is taken by whatever waits, however short it is.</summary>
    private const int Around = 500;

    private sealed record Message(Untaken All, string Account, int Length, Action? Lose) : IDisposable
    {
        private readonly long _since = Stopwatch.GetTimestamp();

        /// <summary>What has only just been sent weighs little, so a crowd in which each lets a little wait keeps nobody from his large save.</summary>
        public double Weight => Length * (1 + Stopwatch.GetElapsedTime(_since).TotalSeconds);

        public void Dispose() => All.Remove(this);
    }

    private readonly HashSet<Message> _waiting = new(ReferenceEqualityComparer.Instance);
    private long _letters;

    /// <summary>Disposing the answer says that the message was taken, or never will be.</summary>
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
