using Stagix;

namespace Varnolo.Tutorial;

// These do nothing. They tell whoever looks through the tree what a node is there for.

/// <summary>What lies behind slides and goals.</summary>
internal sealed class DialogueBackgroundView : Stagelet;

/// <summary>Tells what is new in a level.</summary>
internal sealed class LevelGoalView : Stagelet;

/// <summary>A panel whose headline names what is explained.</summary>
internal sealed class TextHeaderMarker : Stagelet;
