using System.IO.Pipes;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;

namespace Stagix;

/// <summary>
/// Hangs at a data folder that a program has claimed. Who comes second rings, and the first one brings its window to the
/// front. Other folders have bells of their own.
/// </summary>
public sealed class Doorbell : IDisposable
{
    private const byte Coming = 1;
    private const int AnyProcess = -1;

    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(1);

    private readonly CancellationTokenSource _end = new();

    /// <param name="answer">Done when the window comes; false when it is about to close.</param>
    public Doorbell(string folder, Func<Task<bool>> answer) => _ = Task.Run(() => Listen(NameOf(folder), answer));

    /// <summary>Answers whether somebody is there whose window comes.</summary>
    public static bool Ring(string folder)
    {
        using var patience = new CancellationTokenSource(Patience);
        // Windows lets only the program that the player has just started decide who comes to the front.
        if (OperatingSystem.IsWindows()) AllowSetForegroundWindow(AnyProcess);
        try
        {
            using var line = new NamedPipeClientStream(".", NameOf(folder), PipeDirection.In, PipeOptions.Asynchronous | PipeOptions.CurrentUserOnly);
            line.Connect(Patience / 10);
            var answer = new byte[1];
            return line.ReadAsync(answer, patience.Token).AsTask().GetAwaiter().GetResult() == 1 && answer[0] == Coming;
        }
        catch (Exception exception) when (exception is IOException or TimeoutException or UnauthorizedAccessException or OperationCanceledException)
        {
            return false;
        }
    }

    public void Dispose() => _end.Cancel();

    private async Task Listen(string name, Func<Task<bool>> answer)
    {
        try
        {
            while (true)
            {
                await using var line = new NamedPipeServerStream(
                    name, PipeDirection.Out, 1, PipeTransmissionMode.Byte, PipeOptions.Asynchronous | PipeOptions.CurrentUserOnly);
                await line.WaitForConnectionAsync(_end.Token);
                if (await answer().WaitAsync(_end.Token)) await Reply(line);
            }
        }
        catch (OperationCanceledException)
        {
            // The program ends.
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Doorbell] Who starts the program again will have to look for its window: {exception.Message}");
        }
    }

    private async Task Reply(NamedPipeServerStream line)
    {
        try
        {
            await line.WriteAsync(new[] { Coming }, _end.Token);
        }
        catch (IOException)
        {
            // Nobody waits any more.
        }
    }

    /// <summary>The same for all who mean the same folder, and short, since systems limit it.</summary>
    private static string NameOf(string folder) =>
        $"stagix-{Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(Path.TrimEndingDirectorySeparator(folder))))[..16]}";

    [DllImport("user32.dll")]
    private static extern bool AllowSetForegroundWindow(int process);
}
