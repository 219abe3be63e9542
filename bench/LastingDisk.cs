using System.Diagnostics;
using Varnolo.Core.Files;

namespace Bench;

/// <summary>Lets so many steps happen, and then ends the process without a word.</summary>
sealed class LastingDisk : Disk
{
    private int _stepsLeft;

    public int StepsLeft { set => _stepsLeft = value; }

    /// <summary>Told of every file that is there now, before the end.</summary>
    public Action<string>? Swapped { get; init; }

    public override void Write(string path, string text)
    {
        // A crash in the middle of a write leaves a part of the text.
        if (_stepsLeft == 1) File.WriteAllText(path, text[..(text.Length / 2)]);
        else base.Write(path, text);
        Count();
    }

    public override void Swap(string fresh, string path, string? backup)
    {
        base.Swap(fresh, path, backup);
        Swapped?.Invoke(path);
        Count();
    }

    public override void SetAside(string path)
    {
        base.SetAside(path);
        Count();
    }

    private void Count()
    {
        if (Interlocked.Decrement(ref _stepsLeft) == 0) Process.GetCurrentProcess().Kill();
    }
}
