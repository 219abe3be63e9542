namespace Varnolo.Players.SaveGame;

public enum ChestNodeState { Locked, Available, Completed }

/// <summary>The player's progress as shown on the saga map.</summary>
public interface INodeSaveDataProvider
{
    /// <summary>The player's next level.</summary>
    int MaxPlayerProgress { get; }

    int NextBossChest { get; }

    /// <summary>Returns the player's stars on a level, or 0 if it was never played.</summary>
    int GetRank(int level);

    ChestNodeState GetChestState(int level);
}
