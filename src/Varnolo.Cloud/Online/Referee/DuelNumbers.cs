using Newtonsoft.Json;
using Varnolo.Match.Duels;
using Varnolo.Match.Older;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>What people play to when they meet, and how long their turns last: the same as against bots.</summary>
internal sealed record DuelNumbers
{
    private static readonly SharedTable<DuelNumbers> Table = new("General.json", "general", static text =>
        JsonConvert.DeserializeObject<DuelNumbers>(text) is { TargetScore: > 0, TurnSeconds: > 0 and <= DuelTerms.LongestTurn } numbers
            ? numbers
            : throw new FormatException("Nobody could play a duel by it"));

    [JsonProperty("pvpDefaultWinTargetScore")] public int TargetScore { get; init; } = DuelTerms.UsualTargetScore;
    [JsonProperty("timePerRoundSeconds")] public float TurnSeconds { get; init; } = DuelTerms.UsualTurnSeconds;

    /// <param name="isForOlderBoard">Games there may not know that such a lead wins, too, so the target stays within it.</param>
    public static DuelNumbers Read(CloudSession session, bool isForOlderBoard) => Table.Read(session) is var numbers && isForOlderBoard
        ? numbers with { TargetScore = Math.Min(numbers.TargetScore, BoardVerdict.WinningLead) }
        : numbers;
}
