using System.Diagnostics;
using Stagix;

namespace Bench;

/// <summary>Kills the process without warning after a given number of file operations.</summary>
sealed class CrashingDisk : Disk
{
    private int _stepsLeft;

    /// <summary>The number of file operations until the crash, or 0 for no crash.</summary>
    public int StepsLeft { set => _stepsLeft = value; }

    /// <summary>Called after a file has been replaced, but before the process can be killed.</summary>
    public Action<string>? Swapped { get; init; }

    /// <summary>Called instead of killing the process, for tests that run several games in one process. After that, the disk refuses all operations.</summary>
    public Action? Ended { get; init; }

    public bool HasEnded { get; private set; }

    public override void Write(string path, string text)
    {
        Perform(() =>
        {
            // A crash in the middle of a write leaves only part of the text.
            if (_stepsLeft == 1) File.WriteAllText(path, text[..(text.Length / 2)]);
            else base.Write(path, text);
        });
    }

    public override void Swap(string fresh, string path, string? backup) => Perform(() =>
    {
        base.Swap(fresh, path, backup);
        Swapped?.Invoke(path);
    });

    public override void SetAside(string path) => Perform(() => base.SetAside(path));

    private void Perform(Action operation)
    {
        if (HasEnded) throw new IOException("The game has ended");
        operation();
        if (Interlocked.Decrement(ref _stepsLeft) != 0) return;
        HasEnded = true;
        if (Ended != null) Ended();
        else Process.GetCurrentProcess().Kill();
    }
}
