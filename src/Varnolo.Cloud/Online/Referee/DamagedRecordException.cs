namespace Varnolo.Online.Referee;

/// <summary>What was accepted cannot be read or played any more.</summary>
internal sealed class DamagedRecordException(string matchId) : InvalidOperationException($"The record of {matchId} cannot be played");
