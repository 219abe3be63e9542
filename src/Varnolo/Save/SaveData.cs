namespace Varnolo.Save;

public interface ISaveData
{
    void MarkAsDirty();
    bool IsDirty();
    void ClearDirty();
}

/// <summary>The base class of providers' records. It tracks whether the record has changed since its last upload to the cloud.</summary>
public class SaveData : ISaveData
{
    private bool _isDirty;

    public void MarkAsDirty() => _isDirty = true;

    public bool IsDirty() => _isDirty;

    public void ClearDirty() => _isDirty = false;
}
