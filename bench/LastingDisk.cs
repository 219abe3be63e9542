using System.Diagnostics;
using Stagix;

namespace Bench;

/// <summary>Lets so many steps happen, and then ends the process without a word.</summary>
sealed class LastingDisk : Disk
{
    private int _stepsLeft;

    public int StepsLeft { set => _stepsLeft = value; }

    /// <summary>Told of every file that is there now, before the end.</summary>
    public Action<string>? Swapped { get; init; }

    /// <summary>What ends instead of the process, where several games run in it. The disk takes nothing more.</summary>
    public Action? Ended { get; init; }

    public bool HasEnded { get; private set; }

    public override void Write(string path, string text)
    {
        Take(() =>
        {
            // A crash in the middle of a write leaves a part of the text.
            if (_stepsLeft == 1) File.WriteAllText(path, text[..(text.Length / 2)]);
            else base.Write(path, text);
        });
    }

    public override void Swap(string fresh, string path, string? backup) => Take(() =>
    {
        base.Swap(fresh, path, backup);
        Swapped?.Invoke(path);
    });

    public override void SetAside(string path) => Take(() => base.SetAside(path));

    private void Take(Action step)
    {
        if (HasEnded) throw new IOException("The game has ended");
        step();
        if (Interlocked.Decrement(ref _stepsLeft) != 0) return;
        HasEnded = true;
        if (Ended == null) Process.GetCurrentProcess().Kill();
        Ended?.Invoke();
    }
}
