using System.Collections;
using Stagix;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Toolkit;

namespace Varnolo.Ui.Results.Stars;

/// <summary>Stars that land one after another. For a special rank, three stars land and then merge into the special one.</summary>
public sealed class AnimatedRankDisplay : RankDisplay
{
    internal const float LandingSeconds = .3f;

    private Rank _rank;

    public float StarSpacing { get; init; } = .8f;
    public float SpecialStarSpacing { get; init; } = 1.5f;
    public bool ClearOnDisable { get; init; } = true;

    public Callback DisplayRankAnimated(Rank rank)
    {
        _rank = rank;
        if (!Star.IsSpecialRank(rank)) return ShowStars(rank);
        ShowStars(Rank.Three);
        var shown = new Callback();
        StartRoutine(MergeIntoSpecialStar(shown));
        return shown;
    }

    /// <summary>Stops the animation and shows its final state.</summary>
    public void Finish()
    {
        StopRoutines();
        foreach (var star in Stars) star.StopRoutines();
        DisplayRank(_rank);
    }

    /// <summary>The time until the last star has landed, in seconds. Its light lasts longer.</summary>
    public float GetLandingTime(Rank rank)
    {
        var lastStarDelay = Star.IsSpecialRank(rank) ? StarSpacing * 3 + SpecialStarSpacing : StarSpacing * Math.Max(0, (int)rank - 1);
        return LandingSeconds + lastStarDelay;
    }

    /// <summary>Marks the stars that the player had before.</summary>
    public void DisplayOldRank(Rank rank)
    {
        foreach (var star in AnimatedStars) star.DisplayOldRank(rank);
    }

    protected override void Awake() => Clear();

    protected override void OnDisable()
    {
        if (ClearOnDisable) Clear();
    }

    private IEnumerable<AnimatedStar> AnimatedStars => Stars.OfType<AnimatedStar>();

    /// <summary>The first three stars, from left to right.</summary>
    private IEnumerable<AnimatedStar> NormalStars => AnimatedStars.Where(static star => !star.IsSpecial);

    /// <summary>Lets one to three normal stars land, one after another.</summary>
    private Callback ShowStars(Rank rank)
    {
        if (rank < Rank.One) return Callback.After(1);
        var starCount = (int)rank;
        var last = Callback.Instant;
        foreach (var (index, star) in NormalStars.Take(starCount).Index()) last = star.ShowStarAfter(StarSpacing * index);
        return last;
    }

    /// <summary>Replaces the three normal stars with the special one, once they have all landed.</summary>
    /// <param name="shown">Called when the normal stars have disappeared.</param>
    private IEnumerator MergeIntoSpecialStar(Callback shown)
    {
        yield return Wait.Seconds(StarSpacing * 3);
        // If there is no star for the rank, the three normal ones stay.
        if (AnimatedStars.FirstOrDefault(star => star.Rank == _rank) is not { } special)
        {
            shown.Call();
            yield break;
        }
        // The normal stars all fly to the special one at the same time, so it's enough to wait for the last of them.
        var merged = Callback.Instant;
        foreach (var star in NormalStars.ToArray()) merged = star.Upgrade(special);
        merged.Then(shown.Call);
        special.ShowStarAfter(SpecialStarSpacing);
    }
}
