using Varnolo.Match.Older;

namespace Varnolo.Players.Profiles;

/// <summary>Chooses a turn from a ranked list according to a difficulty: 100 plays the best turn, 0 the worst.</summary>
/// <param name="DifficultyPercentile">In percent.</param>
/// <param name="BoostScoreDifference">How many stones the opponent may fall behind before it plays better.</param>
/// <param name="BoostScoreAmount">How much better it then plays, in percent.</param>
/// <param name="PowerupsStoreCountDifferenceThreshold">How many stones a powerup must gain to be used.</param>
public readonly record struct SkillLevel(
    float DifficultyPercentile, int BoostScoreDifference, float BoostScoreAmount, int PowerupsStoreCountDifferenceThreshold)
{
    /// <summary>Returns null only if there are no candidates.</summary>
    /// <param name="candidates">Sorted from best to worst.</param>
    /// <param name="storeDifference">The current number of stones in the opponent's store minus those in the player's.</param>
    public T? Choose<T>(IReadOnlyList<T> candidates, int storeDifference) where T : class, ICandidateTurn
    {
        if (candidates.Count == 0) return null;
        var eager = candidates.Any(static turn => turn.BeginsWithCaptureOrFreeMove)
            ? candidates.Where(static turn => turn.BeginsWithCaptureOrFreeMove || turn.BeginsWithPowerup || turn.EndsGame)
            : candidates;
        var threshold = storeDifference + PowerupsStoreCountDifferenceThreshold;
        T[] left = [.. eager.Where(turn => !turn.UsesPowerup || turn.StoreDifference >= threshold)];
        // If every turn would waste a powerup, one of them has to be played anyway.
        if (left.Length == 0) left = [.. candidates];

        var percentile = DifficultyPercentile + (storeDifference < -BoostScoreDifference ? BoostScoreAmount : 0);
        var target = left[(int)((1 - Math.Clamp(percentile / 100, 0, 1)) * (left.Length - 1))];
        T[] equals = [.. left.Where(turn => turn.StoreDifference == target.StoreDifference)];
        T[] thrifty = [.. equals.Where(static turn => !turn.UsesPowerup)];
        var chosen = Core.Utilities.CoreU.RawChooseOne(thrifty.Length > 0 ? thrifty : equals);
        Log.Info($"Selected Move Index: {Array.IndexOf(left, chosen)} of {left.Length}");
        return chosen;
    }

    public override string ToString() => $"Skill Level Difficulty Percentile: {DifficultyPercentile}%";
}
