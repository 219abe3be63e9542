namespace Varnolo.Save;

public interface ISaveData
{
    void MarkAsDirty();
    bool IsDirty();
    void ClearDirty();
}

/// <summary>The base of a provider's record: it knows whether the cloud lacks its latest state.</summary>
public class SaveData : ISaveData
{
    private bool _isDirty;

    public void MarkAsDirty() => _isDirty = true;

    public bool IsDirty() => _isDirty;

    public void ClearDirty() => _isDirty = false;
}
