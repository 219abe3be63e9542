using Varnolo.Core.Services;

namespace Varnolo.Economy;

/// <summary>The chests that bosses guard.</summary>
public interface IBossChests : IService
{
    /// <summary>Chooses the chest of a boss's level and opens it; false when there is none, and then nothing has happened.</summary>
    /// <param name="closed">The player has seen all that was in it.</param>
    bool TryOpen(int bossLevel, Action closed);
}
