using System.Diagnostics;

namespace Varnolo.Server;

/// <summary>
/// What was sent but lies in the memory until games take it. Many who ask for much and take little would fill it together,
/// so there is an end to what waits in all, and whoever lets most of it wait for longest is hung up on. His game calls again.
/// </summary>
sealed class Untaken
{
    /// <summary>So many letters. Honest games take theirs within moments.</summary>
    private const int Most = 8 * 1024 * 1024;

    private sealed record Message(Untaken All, string Account, int Length, Action? HangUp) : IDisposable
    {
        private readonly long _since = Stopwatch.GetTimestamp();

        /// <summary>What has only just been sent weighs little, so a crowd in which each lets a little wait keeps nobody from his large save.</summary>
        public double Weight => Length * (1 + Stopwatch.GetElapsedTime(_since).TotalSeconds);

        public void Dispose() => All.Remove(this);
    }

    private readonly HashSet<Message> _waiting = new(ReferenceEqualityComparer.Instance);
    private long _letters;

    /// <summary>Disposing the answer says that the message was taken, or never will be.</summary>
    public IDisposable Add(string account, int length, Action? hangUp)
    {
        var message = new Message(this, account, length, hangUp);
        List<Message> late = [];
        lock (_waiting)
        {
            _waiting.Add(message);
            _letters += length;
            while (_letters > Most)
            {
                var most = _waiting.GroupBy(static waiting => waiting.Account).MaxBy(static own => own.Sum(static waiting => waiting.Weight))!.ToList();
                foreach (var one in most) Remove(one);
                late.AddRange(most);
            }
        }
        foreach (var one in late) one.HangUp?.Invoke();
        return message;
    }

    private void Remove(Message message)
    {
        lock (_waiting)
            if (_waiting.Remove(message)) _letters -= message.Length;
    }
}
