namespace Varnolo.Online.Referee;

/// <summary>The recorded moves of a match can't be read or replayed any more.</summary>
internal sealed class DamagedRecordException(string matchId) : InvalidOperationException($"The record of match {matchId} is damaged or cannot be replayed");
