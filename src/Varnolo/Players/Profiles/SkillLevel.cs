using Varnolo.Core.Utilities;
using Varnolo.Match.Older;

namespace Varnolo.Players.Profiles;

/// <summary>A bot's skill, which determines the turn that it chooses from a ranked list.</summary>
/// <param name="DifficultyPercentile">From 100, which plays the best turn, to 0, which plays the worst.</param>
/// <param name="BoostScoreDifference">How many stones the bot may fall behind before it plays better.</param>
/// <param name="BoostScoreAmount">How much better it then plays, in percent.</param>
/// <param name="PowerupsStoreCountDifferenceThreshold">How many stones a powerup must gain for the bot to use it.</param>
public readonly record struct SkillLevel(
    float DifficultyPercentile, int BoostScoreDifference, float BoostScoreAmount, int PowerupsStoreCountDifferenceThreshold)
{
    /// <summary>Chooses a turn. Returns null only if there are no candidates.</summary>
    /// <param name="candidates">The possible turns, from best to worst.</param>
    /// <param name="storeDifference">The number of stones in the bot's store minus those in the player's.</param>
    public T? Choose<T>(IReadOnlyList<T> candidates, int storeDifference) where T : class, ICandidateTurn
    {
        if (candidates.Count == 0) return null;
        var options = FindOptions(candidates, storeDifference);
        var target = options[FindPosition(options.Length, storeDifference)];
        T[] equallyGood = [.. options.Where(turn => turn.StoreDifference == target.StoreDifference)];
        T[] withoutPowerup = [.. equallyGood.Where(static turn => !turn.UsesPowerup)];
        var best = withoutPowerup.Length > 0 ? withoutPowerup : equallyGood;
        var chosen = best[ThreadSafeRandom.Range(0, best.Length)];
        Log.Info($"Selected Move Index: {Array.IndexOf(options, chosen)} of {options.Length}");
        return chosen;
    }

    public override string ToString() => $"Skill Level Difficulty Percentile: {DifficultyPercentile}%";

    /// <summary>Returns the turns that the bot considers, from best to worst: captures and extra turns if there are any, without wasted powerups.</summary>
    private T[] FindOptions<T>(IReadOnlyList<T> candidates, int storeDifference) where T : class, ICandidateTurn
    {
        var promising = candidates.Any(static turn => turn.BeginsWithCaptureOrFreeMove)
            ? candidates.Where(static turn => turn.BeginsWithCaptureOrFreeMove || turn.BeginsWithPowerup || turn.IsOver)
            : candidates;
        var threshold = storeDifference + PowerupsStoreCountDifferenceThreshold;
        T[] options = [.. promising.Where(turn => !turn.UsesPowerup || turn.StoreDifference >= threshold)];
        // If every promising turn would waste a powerup, allow all turns, because the bot has to play one.
        return options.Length > 0 ? options : [.. candidates];
    }

    /// <summary>Returns the position of the turn that matches the bot's skill, in a list from best to worst.</summary>
    private int FindPosition(int optionCount, int storeDifference)
    {
        var isFarBehind = storeDifference < -BoostScoreDifference;
        var percentile = isFarBehind ? DifficultyPercentile + BoostScoreAmount : DifficultyPercentile;
        var weakness = 1 - Math.Clamp(percentile / 100, 0, 1);
        return (int)(weakness * (optionCount - 1));
    }
}
