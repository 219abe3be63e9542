namespace Stagix;

/// <summary>What a <see cref="Stagelet"/> hears of frames and of the whole stage. This stands above it, so that it can tell what its type overrides.</summary>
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
