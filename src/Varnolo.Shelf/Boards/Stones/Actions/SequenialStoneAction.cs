namespace Varnolo.Boards.Stones.Actions;

/// <summary>A second, misspelt name for <see cref="StoneActionSequence"/>. Nothing derives from it at present.</summary>
internal abstract class SequenialStoneAction : StoneActionSequence;
