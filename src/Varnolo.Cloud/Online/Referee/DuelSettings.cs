/*
 * Parses the duel numbers from a shared JSON table, rejects unplayable ones, and fits the target
 * score to the requested board at each read.
 */
using Newtonsoft.Json;
using Varnolo.Match.Duels;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>The target score and the length of turns in duels between people. They are the same as against bots.</summary>
internal sealed record DuelSettings
{
    /// <summary>
    /// JSON that parses to null fails this pattern too and throws; a turn of exactly MaxTurnSeconds
    /// passes.
    /// </summary>
    private static readonly SharedTable<DuelSettings> Table = new("General.json", "general", static text =>
        JsonConvert.DeserializeObject<DuelSettings>(text) is { TargetScore: > 0, TurnSeconds: > 0 and <= DuelTerms.MaxTurnSeconds } numbers
            ? numbers
            : throw new FormatException("Invalid target score or turn length"));

    /// <summary>
    /// The JSON is applied after this initializer, so a table without the key keeps the default.
    /// </summary>
    [JsonProperty("pvpDefaultWinTargetScore")] public int TargetScore { get; init; } = DuelTerms.DefaultTargetScore;
    [JsonProperty("timePerRoundSeconds")] public float TurnSeconds { get; init; } = DuelTerms.DefaultTurnSeconds;

    public static DuelSettings Read(CloudSession session, bool isForOlderBoard)
    {
        var numbers = Table.Read(session);
        // Copies the record, so that fitting the target for one board leaves the table's own
        // numbers unchanged.
        return numbers with { TargetScore = DuelTerms.FitTarget(numbers.TargetScore, isForOlderBoard) };
    }
}
