namespace Stagix;

/// <summary>The text of a label. It is requested again whenever <see cref="PlayerCulture"/> has changed.</summary>
public interface IPhrase
{
    string GetText();
}
