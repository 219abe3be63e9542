namespace Stagix;

/// <summary>
/// The callbacks of a <see cref="Stagelet"/> for frames and for the whole stage. They are in a base class so that a
/// component can find out which ones its type overrides.
/// </summary>
public abstract class StageListener : Stageobject
{
    private protected StageListener() { }

    protected virtual void FixedUpdate() { }
    protected virtual void Update() { }
    protected virtual void LateUpdate() { }
    protected virtual void OnFocusChanged(bool focused) { }
    protected virtual void OnPaused(bool paused) { }
    protected virtual void OnQuit() { }
}
