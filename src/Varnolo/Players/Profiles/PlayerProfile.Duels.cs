using Varnolo.Online.Referee;

namespace Varnolo.Players.Profiles;

// The player's online matches, and the trophies that they win there.
public sealed partial class PlayerProfile
{
    /// <summary>The most trophies that the player has ever had.</summary>
    public int MostTrophies => Math.Max(SavedMostTrophies, SavedTrophies);

    /// <summary>The duel in progress, or null. If there is one at startup, the game was closed during it, and it must be settled.</summary>
    public HeldDuel? HeldDuel
    {
        get => SavedHeldDuelId == "" ? null : new(SavedHeldDuelId, SavedHeldDuelMeetsPerson, SavedHeldDuelHasCostLife);
        set
        {
            SavedHeldDuelId = value?.MatchId ?? "";
            SavedHeldDuelMeetsPerson = value?.MeetsPerson ?? false;
            SavedHeldDuelHasCostLife = value?.HasCostLife ?? false;
        }
    }

    public bool IsHeldDuel(string matchId) => HeldDuel?.MatchId == matchId;

    /// <summary>Whether the duel's result has already been applied to the player's trophies, coins and lives.</summary>
    public bool IsSettledDuel(string matchId) => LastDuelId == matchId;

    /// <remarks>Clamps the number, because a friend's server may send any value.</remarks>
    public void SetTrophies(int trophies)
    {
        // Remember the old number if it was the highest.
        SavedMostTrophies = Math.Max(SavedMostTrophies, SavedTrophies);
        SavedTrophies = Math.Clamp(trophies, 0, DuelDocument.MaxTrophies);
    }

    /// <summary>Counts an online match.</summary>
    public void PlayedMultiplayerMatch() => MultiplayerMatchesPlayed++;
}
