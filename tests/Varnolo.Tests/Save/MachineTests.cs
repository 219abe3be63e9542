using Stagix.Tests;
using Varnolo.Core.Services;

namespace Varnolo.Tests.Save;

/// <summary>
/// Two machines that share one player's cloud. Their clocks show the number of seconds passed to <see cref="Start"/>. Progress is written as the number
/// of gems and the completed tutorials, such as "30 both,offline".
/// </summary>
public abstract class MachineTests : IDisposable
{
    private protected readonly TestDisk _disk = new(), _otherDisk = new();
    private protected readonly TestCloud _cloud = new();

    public void Dispose()
    {
        _disk.Dispose();
        _otherDisk.Dispose();
    }

    private protected Machine Start(int at = 0, params IService[] extraServices) => new(_disk.Folder, _cloud, at, _disk, extraServices);

    private protected Machine StartOther(int at = 0) => new(_otherDisk.Folder, _cloud, at, _otherDisk);

    /// <summary>Starts the game, quits it immediately, and returns the progress that it had loaded.</summary>
    private protected string Reopen(int at = 0)
    {
        using var machine = Start(at);
        return machine.State;
    }
}
