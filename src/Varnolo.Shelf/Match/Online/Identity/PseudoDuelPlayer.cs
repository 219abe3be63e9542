namespace Varnolo.Match.Online.Identity;

/// <summary>The record of a made-up player. The game creates none, because its bots aren't online.</summary>
internal sealed class PseudoDuelPlayer : DuelPlayer;
