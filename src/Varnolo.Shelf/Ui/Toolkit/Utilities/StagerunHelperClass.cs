using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Ui.Toolkit.Utilities;

/// <summary>Runs routines for objects that aren't components. They call its <see cref="Stagelet.StartRoutine"/>.</summary>
internal sealed class StagerunHelperClass : Stagelet
{
    public static StagerunHelperClass? Instance { get => field.OnStage(); private set; }

    protected override void Awake() => Instance = this;
}
