using System.IO.Pipes;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;

namespace Stagix;

/// <summary>
/// Brings a program's window to the front when the player starts the program again with the same data folder. The running program listens, and the new one
/// calls <see cref="TryActivateOther"/>. Each folder has its own instance.
/// </summary>
public sealed class SingleInstance : IDisposable
{
    private const byte Accepted = 1;
    private const int AnyProcess = -1;

    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(1);
    private static readonly TimeSpan ConnectionTimeout = TimeSpan.FromMilliseconds(100);

    private readonly CancellationTokenSource _end = new();

    /// <param name="bringToFront">Brings the window to the front, or returns false if it is about to close.</param>
    public SingleInstance(string folder, Func<Task<bool>> bringToFront)
    {
        var name = GetPipeName(folder);
        Task.Run(() => Listen(name, bringToFront));
    }

    /// <summary>Asks the program that uses the folder, if any, to bring its window to the front. Returns whether it did.</summary>
    public static bool TryActivateOther(string folder)
    {
        using var timeout = new CancellationTokenSource(Timeout);
        // On Windows, only the program that the player has just started may bring a window to the front. Let the other program do so too.
        if (OperatingSystem.IsWindows()) AllowSetForegroundWindow(AnyProcess);
        try
        {
            using var pipe = new NamedPipeClientStream(".", GetPipeName(folder), PipeDirection.In, PipeOptions.Asynchronous | PipeOptions.CurrentUserOnly);
            pipe.Connect(ConnectionTimeout);
            var reply = new byte[1];
            var length = pipe.ReadAsync(reply, timeout.Token).AsTask().GetAwaiter().GetResult();
            return length == 1 && reply[0] == Accepted;
        }
        catch (Exception exception) when (exception is IOException or TimeoutException or UnauthorizedAccessException or OperationCanceledException)
        {
            return false;
        }
    }

    public void Dispose() => _end.Cancel();

    /// <summary>Brings the window to the front whenever another program connects, until this object is disposed.</summary>
    private async Task Listen(string name, Func<Task<bool>> bringToFront)
    {
        try
        {
            while (true)
            {
                await using var pipe = new NamedPipeServerStream(
                    name, PipeDirection.Out, 1, PipeTransmissionMode.Byte, PipeOptions.Asynchronous | PipeOptions.CurrentUserOnly);
                await pipe.WaitForConnectionAsync(_end.Token);
                if (await bringToFront().WaitAsync(_end.Token)) await Reply(pipe);
            }
        }
        catch (OperationCanceledException)
        {
            // The program is closing.
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[SingleInstance] Starting the program again won't bring its window to the front: {exception.Message}");
        }
    }

    private async Task Reply(NamedPipeServerStream pipe)
    {
        try
        {
            await pipe.WriteAsync(new[] { Accepted }, _end.Token);
        }
        catch (IOException)
        {
            // The other program has stopped waiting.
        }
    }

    /// <summary>Returns the name of a folder's pipe. It is short because systems limit its length.</summary>
    private static string GetPipeName(string folder)
    {
        var path = Path.TrimEndingDirectorySeparator(folder);
        var hash = SHA256.HashData(Encoding.UTF8.GetBytes(path));
        return $"stagix-{Convert.ToHexStringLower(hash)[..16]}";
    }

    [DllImport("user32.dll")]
    private static extern bool AllowSetForegroundWindow(int process);
}
