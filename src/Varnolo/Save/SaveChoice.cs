namespace Varnolo.Save;

/// <summary>How far the player has come, as he would say it himself.</summary>
public readonly record struct SaveProgress(int Level, int Stars)
{
    public bool IsLessThan(SaveProgress other) => Level < other.Level || Stars < other.Stars;
}

/// <summary>A provider that knows how far the player has come.</summary>
public interface IProgressGauge : ISaveDataProvider
{
    SaveProgress Progress { get; }
}

/// <summary>Two saves between which only the player can choose: the one here, with which he goes on meanwhile, and the cloud's.</summary>
public sealed record SaveChoice(SaveProgress Here, SaveProgress InCloud);
