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
        var promising = candidates.Any(static turn => turn.BeginsWithCaptureOrFreeMove)
            ? candidates.Where(static turn => turn.BeginsWithCaptureOrFreeMove || turn.BeginsWithPowerup || turn.EndsGame)
            : candidates;
        var threshold = storeDifference + PowerupsStoreCountDifferenceThreshold;
        T[] options = [.. promising.Where(turn => !turn.UsesPowerup || turn.StoreDifference >= threshold)];
        // If every turn would waste a powerup, one of them has to be played anyway.
        if (options.Length == 0) options = [.. candidates];

        var percentile = DifficultyPercentile + (storeDifference < -BoostScoreDifference ? BoostScoreAmount : 0);
        var target = options[(int)((1 - Math.Clamp(percentile / 100, 0, 1)) * (options.Length - 1))];
        T[] equallyGood = [.. options.Where(turn => turn.StoreDifference == target.StoreDifference)];
        T[] withoutPowerup = [.. equallyGood.Where(static turn => !turn.UsesPowerup)];
        var chosen = Core.Utilities.CoreU.RawChooseOne(withoutPowerup.Length > 0 ? withoutPowerup : equallyGood);
        Log.Info($"Selected Move Index: {Array.IndexOf(options, chosen)} of {options.Length}");
        return chosen;
    }

    public override string ToString() => $"Skill Level Difficulty Percentile: {DifficultyPercentile}%";
}
