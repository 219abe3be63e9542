using Stagix;

namespace Varnolo.Ui.Toolkit.Effects;

/// <summary>Marks the node under which a scene keeps its effects.</summary>
internal sealed class EffectManager : Stagelet;
