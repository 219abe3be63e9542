namespace Varnolo.Boards.Stones.Actions;

/// <summary>The former name of <see cref="StoneActionSequence"/>, for older code that still derives from it.</summary>
internal abstract class SequenialStoneAction : StoneActionSequence;
