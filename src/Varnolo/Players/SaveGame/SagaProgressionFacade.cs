namespace Varnolo.Players.SaveGame;

/// <summary>Reads and changes the progress on a map.</summary>
public sealed class SagaProgressionFacade(SagaProgression sagaProgression, ISaveGame? saveGame = null)
{
    public int GetNextLevel() => sagaProgression.NextLevel;

    /// <summary>Unlocks the next level and returns its number. The caller must save the progress.</summary>
    public int UnlockNextLevel() => ++sagaProgression.NextLevel;

    public int GetStarsForLevel(int level) => Find(level)?.Stars ?? 0;

    public int GetAttemptsForLevel(int level) => Find(level)?.AttemptCount ?? 0;

    public int GetTotalStars() => sagaProgression.LevelStates.Where(state => state.LevelNumber < sagaProgression.NextLevel).Sum(static state => state.Stars);

    /// <summary>Records the result of a level. A worse result doesn't reduce the stars.</summary>
    public void SetLevelResult(int level, int stars)
    {
        var state = Find(level);
        if (state == null)
        {
            state = new(level, stars);
            sagaProgression.LevelStates.Add(state);
        }
        state.Stars = Math.Max(state.Stars, stars);
        state.AttemptCount++;
        saveGame?.ScheduleSave();
    }

    public bool IsLevelPlayable(int level) => level <= sagaProgression.NextLevel;

    public void ClearData() => sagaProgression.ResetData();

    public int GetNextBossChest() => sagaProgression.NextBossChest;

    private LevelState? Find(int level) => sagaProgression.LevelStates.Find(state => state.LevelNumber == level);
}
