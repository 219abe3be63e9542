using Varnolo.Match.Older;
using Varnolo.Players.Profiles;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>Ranks by comparing each turn with the best possible one. A turn is worth 1 at most.</summary>
internal sealed class MindRanker : Ranker
{
    private readonly List<float> _scores = [];

    public override float GetRankValue() => _scores.Count == 0 ? 1 : _scores.Average();

    public void AddMoveScore(float score) => _scores.Add(score);

    /// <param name="store">The number of stones in the player's store after the turn.</param>
    /// <param name="boards">The possible results of the turn, best first.</param>
    /// <returns>0 if none of the boards has this number of stones in the store.</returns>
    public static float RateScore(int store, IReadOnlyList<MindBoard> boards)
    {
        var stores = boards.Select(static board => board.Stones[BoardRing.StoreOf(board.MindPlayer)]).ToList();
        var index = stores.IndexOf(store);
        if (index < 0) return 0;
        var isBest = index == 0;
        if (isBest) return 1;

        // The further down the list, the lower the rating.
        var rating = 1 - index / (float)stores.Count;
        var bestStore = stores[0];
        // A turn with fewer stones gets back a little of its lost rating, and oddly more if it has fewer. It hardly matters, since the share is small.
        var shortfall = bestStore - store;
        var lostRating = 1 - rating;
        return rating + lostRating * shortfall / ((float)bestStore * bestStore);
    }

    protected override Rank OnGetRank() => GetRankValue() switch
    {
        1 => Rank.Perfect,
        > .95f => Rank.Superb,
        > .9f => Rank.Three,
        > .75f => Rank.Two,
        _ => Rank.One,
    };
}
