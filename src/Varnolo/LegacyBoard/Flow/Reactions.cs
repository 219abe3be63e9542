using Varnolo.Art;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>Chooses the opponent's facial expression by how the match has changed since the last turn.</summary>
internal sealed class Reactions
{
    private const int LossThreshold = 5, GainThreshold = 5;
    private const float ThinkingChance = .4f;

    private int _opponentLead;

    /// <param name="lead">The opponent's lead in the initial layout.</param>
    public void Begin(int lead) => _opponentLead = lead;

    /// <summary>Returns the opponent's mood when the turn passes to the other player.</summary>
    /// <param name="lead">The opponent's current lead.</param>
    public Mood ChangeTurn(int lead, bool isOpponentsTurn)
    {
        var previousLead = _opponentLead;
        _opponentLead = lead;
        var hasFallenBehind = lead < 0 && previousLead >= 0;
        if (hasFallenBehind || previousLead - lead >= LossThreshold) return Mood.Sad;
        var hasTakenLead = lead > 0 && previousLead < 0;
        if (hasTakenLead || lead - previousLead >= GainThreshold) return Mood.Delighted;
        return isOpponentsTurn && Random.Cosmetic(0, 1) < ThinkingChance ? Mood.Doubtful : Mood.Friendly;
    }
}
