namespace Stagix;

/// <summary>What a label says. It is asked again whenever <see cref="PlayerCulture"/> has changed.</summary>
public interface IPhrase
{
    string Say();
}
