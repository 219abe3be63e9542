namespace Varnolo.Boards.Stones.Actions;

/// <summary>Another name for <see cref="StoneActionSequence"/>.</summary>
internal abstract class SequenialStoneAction : StoneActionSequence;
