using Stagix;

namespace Varnolo.Tutorial;

// These components do nothing. They mark nodes so that code can find them in the tree.

/// <summary>The background behind slides and goals.</summary>
internal sealed class DialogueBackgroundView : Stagelet;

/// <summary>The view that shows what's new in a level.</summary>
internal sealed class LevelGoalView : Stagelet;

/// <summary>A panel whose headline names the topic.</summary>
internal sealed class TextHeaderMarker : Stagelet;
