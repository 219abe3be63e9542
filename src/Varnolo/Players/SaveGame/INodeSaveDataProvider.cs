namespace Varnolo.Players.SaveGame;

public enum ChestNodeState { Locked, Available, Completed }

/// <summary>What the saga map shows of the player's way.</summary>
public interface INodeSaveDataProvider
{
    /// <summary>The level that waits for the player.</summary>
    int MaxPlayerProgress { get; }

    int NextBossChest { get; }

    /// <summary>The stars of a level; 0 when it was never played.</summary>
    int GetRank(int level);

    ChestNodeState GetChestState(int level);
}
